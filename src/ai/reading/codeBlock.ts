/** An answer without the marks of a code block, which models like to put around it. */
export function withoutCodeMarks(answer: string): string {
  return /^```(?:json)?([\s\S]*)```$/i.exec(answer)?.[1] ?? answer;
}
