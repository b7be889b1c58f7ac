import { collapseSpaces } from "../../base/text";

/** Takes the elements and texts of a page in their order, and gives what a reader sees, line by line. */
export interface TextWriter {
  open(tag: string): void;
  text(text: string): void;
  close(tag: string): void;
  lines(): string[];
}

const UNSEEN: ReadonlySet<string> = new Set(
  "head script style noscript template svg iframe nav button select textarea".split(" "),
);
const BLOCKS: ReadonlySet<string> = new Set(
  `address article aside blockquote br caption dd details div dl dt fieldset figcaption figure footer form h1 h2 h3 h4 h5
  h6 header hr li main ol p pre section summary table tbody tfoot thead title ul`.split(/\s+/),
);

/** A table cell, or the page itself. The last line is still being written. */
interface Cell {
  readonly lines: string[];
}

interface Row {
  readonly cells: string[][];
}

export function createTextWriter(): TextWriter {
  const page: Cell = { lines: [""] };
  const open: (Cell | Row)[] = [page];
  let unseen = 0;
  let preformatted = 0;

  /** The lines of the innermost cell. */
  let lines = page.lines;
  const breakLine = () => {
    if (lines.at(-1) !== "") lines.push("");
  };
  const leave = () => {
    open.pop();
    lines = (open.findLast((frame) => "lines" in frame) as Cell).lines;
  };

  return {
    open(tag) {
      if (unseen > 0 || UNSEEN.has(tag)) unseen += 1;
      else if (tag === "tr") open.push({ cells: [] });
      else if (isCell(tag) && "cells" in open.at(-1)!) {
        lines = [""];
        open.push({ lines });
      } else if (BLOCKS.has(tag) || isCell(tag)) breakLine();
      if (tag === "pre") preformatted += 1;
    },
    text(text) {
      if (unseen > 0) return;
      const [first = "", ...others] = preformatted > 0 ? text.split(/\r?\n/) : [text.replace(/\s+/g, " ")];
      lines[lines.length - 1] += first;
      for (const line of others) lines.push(line);
    },
    close(tag) {
      if (tag === "pre") preformatted -= 1;
      if (unseen > 0) {
        unseen -= 1;
      } else if (isCell(tag)) {
        const cell = open.at(-1)!;
        const row = open.at(-2);
        if (!("lines" in cell) || !row || !("cells" in row)) return breakLine();
        leave();
        row.cells.push(tidy(cell.lines));
      } else if (tag === "tr") {
        const row = open.at(-1)!;
        if (!("cells" in row)) return;
        leave();
        lines.push(...joinCells(row.cells), "");
      } else if (BLOCKS.has(tag)) {
        breakLine();
      }
    },
    lines: () => tidy(page.lines),
  };
}

const isCell = (tag: string) => tag === "td" || tag === "th";

/** «250», «g» and «flour» are one line, whose cells can still be told apart. A table that only lays out the page keeps the lines of its cells. */
function joinCells(cells: readonly (readonly string[])[]): readonly string[] {
  return cells.every((lines) => lines.length <= 1) ? [cells.map(([line = ""]) => line).join("\t")] : cells.flat();
}

function tidy(lines: readonly string[]): string[] {
  return lines.map((line) => line.split("\t").map(collapseSpaces).join("\t").trim()).filter((line) => line !== "");
}
