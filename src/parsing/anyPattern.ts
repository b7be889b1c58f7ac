import { groupBy } from "../base/groups";

/** A browser compiles a pattern at its first two uses, all at once: a long one would hold up the page. */
const LONGEST_JOINED = 4000;
const joinedPatterns: RegExp[] = [];
/** The patterns that take longest to compile. */
export const LONG_PATTERNS: readonly RegExp[] = joinedPatterns;

/**
 * One test for a list of patterns: whether any of them is in a text. Most lines have none, which is found out far
 * sooner at once than pattern by pattern, and sooner still where beginnings that many share, such as an amount with its
 * unit, are only read once.
 */
export function holdsAnyOf(patterns: readonly RegExp[]): (text: string) => boolean {
  // A list in which every pattern begins at the start of the text is only tried there.
  const alike = groupBy(patterns, ({ source, flags }) => `${flags.replace("g", "")}${source.startsWith("^")}`);
  const joined = [...alike.values()].flatMap(joinPatterns);
  joinedPatterns.push(...joined);
  return (text) => joined.some((pattern) => pattern.test(text));
}

function joinPatterns(patterns: readonly RegExp[]): RegExp[] {
  const trees: Tree[] = [new Map()];
  let length = 0;
  // In this order, those that begin alike come together.
  for (const terms of patterns.map(({ source }) => splitTerms(source)).sort()) {
    length += countUnshared(trees.at(-1)!, terms);
    if (length > LONGEST_JOINED) {
      trees.push(new Map());
      length = terms.join("").length;
    }
    addTerms(trees.at(-1)!, terms);
  }
  return trees.map((tree) => new RegExp(writeTree(tree), patterns[0]!.flags.replace("g", "")));
}

/** What may follow a beginning, term by term. The pattern that ends somewhere has `END` there. */
interface Tree extends Map<string, Tree> {}
const END = "";

function addTerms(tree: Tree, terms: readonly string[]): void {
  let at = tree;
  for (const term of [...terms, END]) {
    const next: Tree = at.get(term) ?? new Map();
    at.set(term, next);
    at = next;
  }
}

/** How much longer a pattern makes the tree. */
function countUnshared(tree: Tree, terms: readonly string[]): number {
  let at: Tree | undefined = tree;
  const shared = terms.findIndex((term) => {
    at = at?.get(term);
    return !at;
  });
  return shared < 0 ? 0 : terms.slice(shared).join("").length;
}

function writeTree(tree: Tree): string {
  // Whatever follows a pattern's end no longer matters.
  if (tree.size === 0 || tree.has(END)) return "";
  const branches = [...tree].map(([term, next]) => term + writeTree(next));
  return branches.length > 1 ? `(?:${branches.join("|")})` : branches[0]!;
}

const ATOM = /\\(?:[pP]\{[^}]*\}|u[\da-f]{4}|.)|\[(?:\\.|[^\]\\])*\]|\((?:\?(?:<?[=!]|:|<\w+>))?|./isy;
const REPETITION = /(?:[*+?]|\{\d+(?:,\d*)?\})\??|/y;

function readAt(form: RegExp, source: string, at: number): string {
  form.lastIndex = at;
  return form.exec(source)![0];
}

/** The terms of a pattern that follow each other; groups are opened, since nothing is taken out of the text here. */
function splitTerms(source: string): readonly string[] {
  // A pattern that repeats what it has found needs its groups.
  if (source.includes("\\k<")) return [source];
  const terms: string[] = [];
  for (let at = 0; at < source.length; ) {
    const atom = readAt(ATOM, source, at);
    if (atom === "|") return [`(?:${source})`];
    const start = at + atom.length;
    const end = atom.startsWith("(") ? findGroupEnd(source, start) : start;
    const repetition = readAt(REPETITION, source, end);
    const isOpened = /^\((?!\?<?[=!])/.test(atom);
    const inner = isOpened ? splitTerms(source.slice(start, end - 1)) : [source.slice(at, end)];
    if (repetition === "") terms.push(...inner);
    else terms.push(isOpened ? `(?:${inner.join("")})${repetition}` : `${inner[0]}${repetition}`);
    at = end + repetition.length;
  }
  return terms;
}

function findGroupEnd(source: string, start: number): number {
  let at = start;
  for (let depth = 1; depth > 0; ) {
    const atom = readAt(ATOM, source, at);
    if (atom.startsWith("(")) depth += 1;
    else if (atom === ")") depth -= 1;
    at += atom.length;
  }
  return at;
}
