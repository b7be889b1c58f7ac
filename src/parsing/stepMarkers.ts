/** The number that a method step carries in print, such as "Step 3." or "3)". */
interface StepMarker {
  /** The digits as printed. */
  readonly number: string;
  readonly marker: string;
  readonly body: string;
}

const LEADING_MARKER = /^\s*((?:step\s+)?(\d+)(?:\.\)|[.):]))\s+(.+)$/is;

export function parseStepMarker(line: string | null | undefined): StepMarker | undefined {
  const [, marker, number, body] = LEADING_MARKER.exec(line ?? "") ?? [];
  if (marker === undefined || number === undefined || body === undefined) return undefined;
  return { number, marker: marker.replace(/\s+/g, " "), body: body.trim() };
}

/** The line without its step marker. */
export function stripStepMarker(line: string | null | undefined): string {
  return parseStepMarker(line)?.body ?? (line ?? "").trim();
}

/** Blanks before a marker. They are looked for from the start of a run only, so that long runs cost no more. */
const BLANKS_BEFORE_MARKER = /(?<!\s|\bstep|\bmark|\bgas)\s+(?=(?:step\s+)?(\d+)(?:\.\)|[.):])\s)/gi;
/** «Method 1. Mix» */
const LONGEST_HEADING = 40;
const SENTENCE_END = /[.!?…]["')\]”’]?$/;

/**
 * Cuts a run-on paragraph before each of its steps. A number inside a sentence ("Bake at 180. Cool") looks like a
 * marker, too: only one that follows a sentence or a line, or that counts on from the last step, begins a step.
 */
export function splitAtStepMarkers(text: string | null | undefined): string[] {
  const source = text ?? "";
  const pieces: string[] = [];
  let start = 0;
  let nextNumber = Number(parseStepMarker(source)?.number ?? 0) + 1;
  for (const { 0: blanks, 1: number, index } of source.matchAll(BLANKS_BEFORE_MARKER)) {
    const beginsStep =
      // A first number far inside a sentence is a photo's: «cut the pumpkin into very small cubes 1. Chop the onion 2».
      (Number(number) === nextNumber && (nextNumber > 1 || index < LONGEST_HEADING)) ||
      blanks.includes("\n") ||
      SENTENCE_END.test(source.slice(Math.max(start, index - 2), index));
    if (!beginsStep) continue;
    pieces.push(source.slice(start, index));
    start = index + blanks.length;
    nextNumber = Number(number) + 1;
  }
  pieces.push(source.slice(start));
  return pieces.map((piece) => piece.trim()).filter((piece) => piece !== "");
}
