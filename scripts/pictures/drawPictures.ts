import { copyFileSync, existsSync, linkSync, mkdirSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { canonicalJsonSha256 } from "../../src/base/hash";
import { compareCodeUnits } from "../../src/base/order";
import { CONNECTED_MIL_INGREDIENTS } from "../../src/catalogue/catalogueTables";
import { FULL_PICTURES, ingredientImageSlug, THUMBNAILS } from "../../src/catalogue/display/pictures";
import { fingerprintInputs, ROOT } from "../steps";
import { choosePicture, type Picture } from "./choosePicture";
import { drawPicture } from "./drawing/drawPicture";

interface PlannedPicture {
  readonly picture: Picture;
  /** Ingredients that look the same share their files. */
  readonly file: string;
}

/** Files stay here when the page is built anew, so that only pictures that are new have to be drawn. */
const DRAWN = join(ROOT, "dist/pictures");
const AT_ONCE = 16;
/** What every picture is drawn with. */
const TOOLS = [
  "scripts/pictures/drawing",
  "node_modules/sharp/package.json",
  "node_modules/@lobehub/fluent-emoji-3d/package.json",
];

/** Puts a full picture and a thumbnail of every ingredient into the folder, and the map that lists them. */
export async function drawPictures(folder: string): Promise<void> {
  const pictures = planPictures();
  await drawMissing([...pictures.values()]);
  for (const [address, size] of [
    [FULL_PICTURES, "full"],
    [THUMBNAILS, "small"],
  ] as const) {
    const target = join(folder, address);
    rmSync(target, { recursive: true, force: true });
    mkdirSync(target, { recursive: true });
    for (const [slug, { file }] of pictures) share(join(DRAWN, `${file}-${size}.webp`), join(target, `${slug}.jpg`));
  }
  const slugs = [...pictures.keys()].sort(compareCodeUnits);
  const map = Object.fromEntries(slugs.map((slug) => [slug, `${FULL_PICTURES}${slug}.jpg`]));
  writeFileSync(join(folder, "ingredient-image-map.json"), JSON.stringify(map));
}

function planPictures(): Map<string, PlannedPicture> {
  const tools = fingerprintInputs(TOOLS);
  return new Map(
    CONNECTED_MIL_INGREDIENTS.map((ingredient) => {
      const picture = choosePicture(ingredient);
      const file = canonicalJsonSha256([tools, picture]).slice(0, 20);
      return [ingredientImageSlug(ingredient.ingredientName), { picture, file }];
    }),
  );
}

async function drawMissing(pictures: readonly PlannedPicture[]): Promise<void> {
  mkdirSync(DRAWN, { recursive: true });
  const needed = new Map(pictures.map((planned) => [planned.file, planned]));
  for (const name of readdirSync(DRAWN)) {
    if (!needed.has(name.replace(/-\w+\.\w+$/, ""))) rmSync(join(DRAWN, name));
  }
  const missing = [...needed.values()].filter(({ file }) => !existsSync(join(DRAWN, `${file}-small.webp`)));
  const drawNext = async () => {
    for (let next = missing.pop(); next; next = missing.pop()) {
      const [full, small] = await drawPicture(next.picture);
      writeFileSync(join(DRAWN, `${next.file}-full.webp`), full);
      writeFileSync(join(DRAWN, `${next.file}-small.webp`), small);
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, drawNext));
}

/** Gives a file a second name, or a copy where the disk knows no second names. */
function share(file: string, name: string): void {
  try {
    linkSync(file, name);
  } catch {
    copyFileSync(file, name);
  }
}
