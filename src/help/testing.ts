import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { decodeHTML } from "entities/decode";
import { parseSync, Visitor } from "vite";
import { collapseSpaces } from "../base/text";

const ROOT = join(import.meta.dirname, "../..");

/** What no screen shows: tests, the guide itself, pages for developers, and words that are only read. */
const OTHER_CODE = /\.test\.|\btesting\b|^help\/(?!screen)|^dev\/|^catalogue\/|^parsing\//;

/** Every whole text in the code of the screens. Of one that is put together, its fixed parts. */
export function readScreenTexts(): ReadonlySet<string> {
  return readTexts("src", (file) => !OTHER_CODE.test(file));
}

/** The names of the foods and dishes that the pictures show. */
export function readKitchenTexts(): ReadonlySet<string> {
  return readTexts("src/testing/kitchen", () => true);
}

function readTexts(folder: string, isWanted: (file: string) => boolean): ReadonlySet<string> {
  const texts = new Set<string>();
  const add = (text: string) => texts.add(collapseSpaces(text.includes("&") ? decodeHTML(text) : text));
  const visitor = new Visitor({
    Literal: ({ value }) => void (typeof value === "string" && add(value)),
    JSXText: ({ value }) => void add(value),
    TemplateElement: ({ value }) => void add(value.cooked ?? ""),
  });
  for (const file of readdirSync(join(ROOT, folder), { recursive: true, encoding: "utf8" })) {
    if (/\.tsx?$/.test(file) && isWanted(file)) visitor.visit(parse(join(folder, file)));
  }
  return texts;
}

function parse(file: string) {
  return parseSync(file, readFileSync(join(ROOT, file), "utf8")).program;
}

interface NamedControl {
  /** The picture's address, or the file where several share what finds the control. */
  readonly picture: string;
  readonly name: string | RegExp;
}

/** Playwright's ways to find a control by what stands on it, and our own `button`. */
const FINDERS = new Set(["getByLabel", "getByPlaceholder", "getByText", "getByTitle", "button"]);
const NAMING = new Set(["name", "hasText"]);

/** The names by which the guide's pictures find their controls. */
export function readPictureControls(): readonly NamedControl[] {
  const folder = "scripts/helpPictures";
  return readdirSync(join(ROOT, folder)).flatMap((file) => {
    const found: NamedControl[] = [];
    collectNames(parse(join(folder, file)) as unknown as Node, join(folder, file), found);
    return found;
  });
}

type Node = { readonly type: string; readonly [member: string]: unknown };
const isNode = (value: unknown): value is Node => typeof (value as Node | null)?.type === "string";

function collectNames(node: Node, picture: string, found: NamedControl[]): void {
  const add = (value: unknown) => {
    const { value: name } = Object(value);
    if (typeof name === "string" || name instanceof RegExp) found.push({ picture, name });
  };
  if (node.type === "Property" && NAMING.has(nameOf(node.key))) add(node.value);
  if (node.type === "CallExpression") {
    const callee = node.callee as Node;
    if (FINDERS.has(nameOf(callee.property ?? callee))) for (const argument of node.arguments as Node[]) add(argument);
  }
  const source = (node.properties as readonly Node[] | undefined)?.find?.(({ key }) => nameOf(key) === "src");
  const owner = source ? String(Object(source.value).value) : picture;
  for (const child of Object.values(node).flat()) if (isNode(child)) collectNames(child, owner, found);
}

function nameOf(node: unknown): string {
  return String(Object(node).name);
}
