/** What an error says, or the fallback for one that says nothing. */
export function messageOf(error: unknown, fallback: string): string {
  return (error instanceof Error && error.message) || fallback;
}
