import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const SOURCES = join(import.meta.dirname, "../../..");

/** Each rule with those around it, the outermost first. */
const RULES = readdirSync(SOURCES, { recursive: true, encoding: "utf8" })
  .filter((file) => file.endsWith(".css"))
  .flatMap((file) => {
    const css = readFileSync(join(SOURCES, file), "utf8").replace(/\/\*.*?\*\//gs, "");
    const open: string[] = [];
    return [...css.matchAll(/([^{};]*)([{};])/g)].flatMap(([, text = "", mark]) => {
      if (mark === "}") open.pop();
      if (mark !== "{") return [];
      open.push(text.trim());
      return [{ file, path: [...open] }];
    });
  });

const describe = (rules: typeof RULES) => rules.map(({ file, path }) => `${file}: ${path.join(" { ")}`);

/** Browsers take no "&" for ::before or ::placeholder, and say nothing of the rule that they leave out. */
test("no rule hangs on a part that is no element", () => {
  const lost = RULES.filter(
    ({ path }) => path.at(-1)!.includes("&") && path.slice(0, -1).some((outer) => outer.includes("::")),
  );
  expect(describe(lost), "Write it on the element: [data-theme] &::before").toEqual([]);
});

/** With one such rule, a single tick makes browsers style the whole page anew. */
test("what the root has decides how the root looks, and nothing within it", () => {
  const slow = RULES.filter(({ path }) => {
    const selectors = path.filter((one) => !one.startsWith("@")).join(" ");
    const plain = selectors.replace(/\([^()]*\)/g, "").replace(/\(.*?\)/g, "");
    return plain.split(",").some((one) => /:root:has\s+\S/.test(one));
  });
  expect(describe(slow), "Write it on the page, or on what it has").toEqual([]);
});
