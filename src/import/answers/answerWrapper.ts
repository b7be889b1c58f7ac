/** What an AI account has answered, without the phrases and marks of a chat around it. */
export interface UnwrappedAnswer {
  readonly text: string;
  readonly isJson: boolean;
}

const FENCE = /^(?:`{3,}|~{3,})\s*([a-z-]*)\s*$/i;
const FORMAT_WORD = /^(?:markdown|md|(?:plain ?)?text|json)$/i;
/** «Sure! Here's the complete recipe text from your photo:» */
const GREETING =
  /^(?:(?:sure|certainly)[,.!]\s*)?(?:here(?:['’]s| is| are)|below is)\s+(?:(?:the|your|complete|full|printed|recipe)\s+)*(?:transcription|text|recipe)(?:\s+(?:from|of)\s+(?:(?:the|your|this|these)\s+)?(?:image|photo|photograph)s?)?\s*[:.!]?$/i;
const FAREWELL =
  /^(?:(?:i )?hope this helps[.!]?|let me know if you(?:['’]d| would| want| need)\b.*|would you like me to\b.*\?)$/i;

export function stripAccountAnswerWrapper(answer: string): UnwrappedAnswer {
  let isJson = false;
  const note = (word: string | undefined) => {
    isJson ||= word?.toLowerCase() === "json";
    return word !== undefined;
  };
  const lines = answer
    .trim()
    .split(/\r?\n/)
    .filter((line) => !note(FENCE.exec(line.trim())?.[1]));
  const isAround = (line: string, phrase: RegExp) => line === "" || phrase.test(line);
  const clean = (at: number) => cleanAnswerLine(lines.at(at) ?? "");
  while (lines.length > 0 && (isAround(clean(0), GREETING) || note(FORMAT_WORD.exec(clean(0))?.[0]))) lines.shift();
  while (lines.length > 0 && isAround(clean(-1), FAREWELL)) lines.pop();
  const text = lines.join("\n").trim();
  return { text, isJson: isJson || /^[[{]|"(?:recipe_name|ingredient_sections|instruction_groups)"\s*:/.test(text) };
}

const FRACTION = /\\d?frac\s*\{\s*(\d+)\s*\}\s*\{\s*(\d+)\s*\}/g;

/** One line without Markdown, and without the formulas in which some models write fractions. */
export function cleanAnswerLine(line: string): string {
  return line
    .trim()
    .replace(/^> ?/, "")
    .replace(/^#{1,6}\s+/, "")
    .replace(/^[-*+•]\s+/, "")
    .replace(/\*\*|__/g, "")
    .replace(/^([*_])(\S(?:.*?\S)?)\1(?=\s|$)/, "$2")
    .replace(/^`([^`]+)`$/, "$1")
    .replace(FRACTION, "$1/$2")
    .replace(/\$([\d\s./¼½¾⅓⅔–—-]+)\$/g, "$1")
    .trim();
}
