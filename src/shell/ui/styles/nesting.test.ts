import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const SOURCES = join(import.meta.dirname, "../../..");

/** Browsers take no "&" for ::before or ::placeholder, and say nothing of the rule that they leave out. */
test("no rule hangs on a part that is no element", () => {
  const files = readdirSync(SOURCES, { recursive: true, encoding: "utf8" }).filter((file) => file.endsWith(".css"));
  const lost = files.flatMap((file) => {
    const css = readFileSync(join(SOURCES, file), "utf8").replace(/\/\*.*?\*\//gs, "");
    const open: string[] = [];
    return [...css.matchAll(/([^{};]*)([{};])/g)].flatMap(([, text = "", mark]) => {
      const selector = text.trim();
      if (mark === "}") open.pop();
      if (mark !== "{") return [];
      open.push(selector);
      const isLost = selector.includes("&") && open.slice(0, -1).some((outer) => outer.includes("::"));
      return isLost ? `${file}: ${open.join(" { ")}` : [];
    });
  });
  expect(lost, "Write it on the element: [data-theme] &::before").toEqual([]);
});
