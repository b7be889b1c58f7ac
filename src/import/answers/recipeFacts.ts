import { extractRecipeTimingFromText, parseDurationMinutes } from "../../parsing/recipeTimes";

const LABELS = [
  ["prepMinutes", "prep(?:aration)?"],
  ["cookMinutes", "cook(?:ing)?"],
  ["totalMinutes", "total"],
] as const;

const UNIT = String.raw`(?:hours?|hrs?|h|minutes?|mins?|m)\b\.?`;
const DURATION = String.raw`(?:\d[\d./,]*(?:\s*(?:-|–|—|to)\s*\d+)?\s*${UNIT}(?:\s+(?:and\s+)?)?)+`;
const RANGE = /\d\s*(?:-|–|—|to)\s*\d/;
const LABEL = `(?:${LABELS.map(([, label]) => label).join("|")})`;

const FACT = new RegExp(
  [
    String.raw`^(?:serves|makes|yields?|ready in)\s+(?:about\s+)?\d`,
    String.raw`^(?:serves?|servings?|makes|yields?|${LABEL}(?:\s+time)?)\s*:`,
    String.raw`^${LABEL}\s+time\b`,
    String.raw`^(?:prep|preparation|total)\s+${DURATION}$`,
  ].join("|"),
  "i",
);
const COOKED = new RegExp(`^cook(?:ing)?\\s+${DURATION}$`, "i");
const splitFacts = (line: string) => line.split(/\s*[■▊|]\s*/);

/**
 * The lines that say how long the recipe takes and how much it makes. «Cook 25 mins» does so beside another such line;
 * alone it is a step.
 */
export function findFacts(lines: readonly string[]): readonly string[] {
  const isFact = (line = "") => {
    const parts = splitFacts(line);
    return parts.some((part) => FACT.test(part)) && parts.every((part) => FACT.test(part) || COOKED.test(part));
  };
  return lines.filter(
    (line, at) => isFact(line) || (COOKED.test(line) && (isFact(lines[at - 1]) || isFact(lines[at + 1]))),
  );
}

interface StatedTimes {
  readonly prepMinutes?: number | null;
  readonly cookMinutes?: number | null;
  readonly totalMinutes?: number | null;
  /** Those that name no one time, such as «Prep time: 10-15 minutes». */
  readonly unclear: readonly string[];
}

/** The times among a recipe's facts. One of none is a time, too. */
export function readStatedTimes(facts: readonly string[]): StatedTimes {
  const parts = facts.flatMap(splitFacts);
  const unclear: string[] = [];
  const times = LABELS.flatMap(([member, label]) => {
    const stated = new RegExp(`^${label}(?:\\s+time)?\\s*:?\\s+(.+)$`, "i");
    const part = parts.find((candidate) => stated.test(candidate));
    const value = (part && stated.exec(part)?.[1]) ?? "";
    if (/^0\s*(?:m|mins?|minutes?)?\.?$/i.test(value)) return [[member, 0]];
    if (!part || !RANGE.test(value)) return part ? [[member, parseDurationMinutes(value) ?? null]] : [];
    unclear.push(part);
    return [[member, null]];
  });
  return { ...extractRecipeTimingFromText(parts.join("\n")), ...Object.fromEntries(times), unclear };
}
