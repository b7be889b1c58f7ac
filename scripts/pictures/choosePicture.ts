import { existsSync } from "node:fs";
import type { ConnectedMilIngredient } from "../../src/catalogue/catalogueData";
import { toConnectedMilInflectionKey } from "../../src/catalogue/identity/keys";
import { findEmojiFile } from "./drawing/emoji";
import { isShape } from "./drawing/shapes";
import { PICTURES } from "./table";

/** A drawing of the picture package, named by its emoji, or a shape of our own. */
export interface Drawing {
  readonly name: string;
  /** Where it isn't the drawing's own. */
  readonly colour?: string | undefined;
}

export interface Picture {
  readonly main: Drawing;
  /** The food that stands beside its vessel. */
  readonly beside?: Drawing | undefined;
}

type PicturedIngredient = Pick<ConnectedMilIngredient, "ingredientName" | "category" | "subcategory">;

/** What holds a food, or never stands beside one. */
const VESSELS = new Set(
  "jar bottle wine vial glass tin carton tub bowl grains dish packet 🥛 🍵 🥤 🍨 🧂 🧊".split(" "),
);

const { byPhrase, byShelf, longestPhrase } = readTable(PICTURES);

/**
 * The last words of a name tell what a food is: lemon pepper is pepper. What comes in a vessel, by its name or by its
 * shelf, shows the food that the name tells beside it.
 */
export function choosePicture({ ingredientName, category, subcategory }: PicturedIngredient): Picture {
  const words = toConnectedMilInflectionKey(ingredientName).split(" ");
  const shelf = byShelf.get(subcategory);
  const named = findDrawing(words, () => true);
  if (named && isVessel(named.drawing)) {
    // "Coconut ice cream" names the food before the vessel, "peanut butter" within its name.
    const beside =
      findDrawing(words.slice(0, named.start), isFood) ?? findDrawing(words.slice(0, named.end - 1), isFood);
    return { main: beside ? named.drawing : fillFromShelf(named.drawing, shelf), beside: beside?.drawing };
  }
  if (named && shelf && isVessel(shelf)) return { main: { name: shelf.name }, beside: named.drawing };
  const main = named?.drawing ?? shelf ?? byShelf.get(category);
  if (!main) throw new Error(`No picture in scripts/pictures/table.ts fits ${ingredientName} (${subcategory})`);
  return { main };
}

function fillFromShelf(vessel: Drawing, shelf: Drawing | undefined): Drawing {
  return vessel.colour || !isShape(vessel.name) ? vessel : { name: vessel.name, colour: shelf?.colour };
}

function isVessel({ name }: Drawing): boolean {
  return VESSELS.has(name);
}

function isFood(drawing: Drawing): boolean {
  return !isVessel(drawing);
}

/** The drawing of the phrase that ends last and where it stands; of several, that of the longest. */
function findDrawing(words: readonly string[], accept: (drawing: Drawing) => boolean) {
  for (let end = words.length; end > 0; end -= 1) {
    for (let start = Math.max(0, end - longestPhrase); start < end; start += 1) {
      const drawing = byPhrase.get(words.slice(start, end).join(" "));
      if (drawing && accept(drawing)) return { drawing, start, end };
    }
  }
  return undefined;
}

function readTable(table: string) {
  const byPhrase = new Map<string, Drawing>();
  const byShelf = new Map<string, Drawing>();
  // A long list goes on in lines that begin with a blank.
  for (const row of table.replace(/\n +/g, " ").split("\n")) {
    if (row === "" || row.startsWith("# ")) continue;
    const [, name = "", colour, list = ""] = /^([^\s:]+)(?: (#[0-9a-f]{6}))?: (.+)$/.exec(row) ?? [];
    if (name === "") throw new Error(`scripts/pictures/table.ts: "${row}" is no row`);
    if (!isShape(name) && !existsSync(findEmojiFile(name))) {
      throw new Error(`scripts/pictures/table.ts: there is no drawing "${name}"`);
    }
    const [known, entries] = list.startsWith("/")
      ? [byShelf, list.slice(1).split(" / ")]
      : [byPhrase, list.split(",").map(toConnectedMilInflectionKey)];
    for (const entry of entries) {
      if (known.has(entry)) throw new Error(`scripts/pictures/table.ts: "${entry}" has two pictures`);
      known.set(entry, { name, colour });
    }
  }
  const longestPhrase = Math.max(...[...byPhrase.keys()].map((phrase) => phrase.split(" ").length));
  return { byPhrase, byShelf, longestPhrase };
}
