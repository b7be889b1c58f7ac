import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import type { BrowserContextOptions, Locator, Page, PageScreenshotOptions } from "playwright-core";
import sharp from "sharp";
import { createAccounts } from "../../journeys/support/accounts";
import { type Device, type RunningApp, startApp } from "../../journeys/support/app";
import { openInApp } from "../../journeys/support/apps";
import { makeNextBuild } from "../../journeys/support/builds";
import { fillWholeKitchen } from "../../src/testing/kitchen/fillWholeKitchen";
import { settle } from "../settle";
import { ROOT } from "../steps";
import { HELP_PICTURES } from ".";
import { findPlaces } from "./findPlaces";
import { looksAlike } from "./looksAlike";
import type { Accounts, HelpPicture, Section } from "./picture";

/** A control that isn't found shall stop the work soon. */
const LONGEST_WAIT_MS = 15_000;
/** What lies above and below a section that is longer than the window. */
const FRAME_HEIGHT = 260;

/** Where the pictures lie with their markers, to be looked at. */
const MARKED = join(ROOT, "dist/marked");

interface TakenPicture {
  readonly size: readonly number[];
  readonly places: readonly (readonly number[])[];
  readonly hash: string;
}

/** Time stands still in all pictures, so that the same screen gives the same file. */
export const PICTURE_TIME = new Date("2027-03-11T17:30:00Z");

/** Takes the guide's pictures whose addresses have one of these texts in them, or all. */
export async function takeHelpPictures(app: RunningApp, accounts: Accounts, wanted: readonly string[]): Promise<void> {
  const isWanted = ({ src }: HelpPicture) => wanted.length === 0 || wanted.some((text) => src.includes(text));
  const all = Object.values(HELP_PICTURES).flat();
  if (!all.some(isWanted)) throw new Error(`No picture of the guide is called ${wanted.join(", ")}.`);
  for (const [chapter, pictures] of Object.entries<readonly HelpPicture[]>(HELP_PICTURES)) {
    const file = join(ROOT, `src/help/pictures/${chapter}.generated.json`);
    const known = new Map<string, TakenPicture>(Object.entries(JSON.parse(readFileSync(file, "utf8"))));
    for (const picture of pictures.filter(isWanted)) {
      const { plugin: _, ...untouched } = createAccounts();
      Object.assign(accounts, untouched);
      picture.accounts?.(accounts);
      const taken = await withBuild(app, picture, (built) => takePicture(built, picture)).catch((error) => {
        throw new Error(`${picture.src} can't be taken. ${error.message}`);
      });
      known.set(picture.src, taken);
      console.log(`${taken.size.join(" × ")}  ${await drawMarkers(picture.src, taken)}`);
      writeFileSync(file, formatPictures([...known].filter(([src]) => pictures.some((row) => row.src === src))));
    }
  }
}

/** Google's pages are drawn by hand. */
export async function noteDrawings(): Promise<void> {
  const folder = "/guides/google";
  const names = readdirSync(join(ROOT, "public", folder)).map((name) => `${folder}/${name}`);
  const drawings = names.map(async (src) => {
    const content = readFileSync(join(ROOT, "public", src));
    const { width, height } = await sharp(content).metadata();
    return [src, { size: [width, height], places: [], hash: hashOf(content) }] as const;
  });
  writeFileSync(join(ROOT, "src/help/pictures/drawings.generated.json"), formatPictures(await Promise.all(drawings)));
}

/** Some pictures need a build of their own. */
async function withBuild<T>(app: RunningApp, { variables }: HelpPicture, take: (app: RunningApp) => Promise<T>) {
  if (!variables) return take(app);
  const before = { ...process.env };
  Object.assign(process.env, variables);
  const folder = await makeNextBuild();
  process.env = before;
  const own = await startApp({ folder });
  try {
    return await take(own);
  } finally {
    await own.close();
    rmSync(folder, { recursive: true });
  }
}

/** A line for each picture, so that a change shows which ones are new. */
function formatPictures(pictures: Iterable<readonly [src: string, taken: TakenPicture]>): string {
  const lines = Array.from(pictures, ([src, taken]) => `  ${JSON.stringify(src)}: ${JSON.stringify(taken)}`);
  return `{\n${lines.sort().join(",\n")}\n}\n`;
}

const hashOf = (content: Buffer) => createHash("sha256").update(content).digest("hex").slice(0, 8);

async function takePicture(app: RunningApp, picture: HelpPicture): Promise<TakenPicture> {
  const page = await openPage(app, picture);
  try {
    return await takeFrom(page, picture);
  } catch (error) {
    const file = join(MARKED, "failed.png");
    await page.screenshot({ path: file });
    throw new Error(`${(error as Error).message}\nHow far it came: ${file}`);
  } finally {
    await page.context().close();
  }
}

async function takeFrom(page: Page, { src, open, controls, scale }: HelpPicture): Promise<TakenPicture> {
  const shown = await open(page);
  await settle(page);
  const sections = listSections(shown);
  const clip = sections && (await showWhole(page, sections));
  // No control shall look pressed, nor half way to somewhere.
  await page.mouse.move(0, 0);
  const png = await photograph(page, { clip, animations: "disabled", scale: scale === 1 ? "css" : "device" });
  const frame = clip ?? { x: 0, y: 0, ...page.viewportSize()! };
  const targets = await Promise.all((controls?.(page) ?? []).map((control) => control.elementHandle()));
  const places = await page.evaluate(findPlaces, { frame, targets });

  const file = join(ROOT, "public", src);
  const before = existsSync(file) ? readFileSync(file) : undefined;
  const packed = await pack(png, src);
  // Git names only those that somebody would see to be new.
  const content = before && (await looksAlike(before, packed)) ? before : packed;
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
  return { size: [frame.width, frame.height], places, hash: hashOf(content) };
}

/** On a busy machine something may still be on its way: the page is done when it looks the same twice. */
async function photograph(page: Page, options: PageScreenshotOptions): Promise<Buffer> {
  let before = await page.screenshot(options);
  for (let tries = 0; tries < 10; tries += 1) {
    await page.waitForTimeout(300);
    const now = await page.screenshot(options);
    if (now.equals(before)) return now;
    before = now;
  }
  throw new Error("Something on the page never stands still.");
}

async function openPage(app: RunningApp, picture: HelpPicture): Promise<Page> {
  const { device = "phone", kitchen, app: platform, prepare } = picture;
  const newHousehold = (kind: Device = device, options: BrowserContextOptions = {}) => {
    const exact = { ...options, deviceScaleFactor: 2, locale: "en-GB", timezoneId: "UTC" };
    if (kitchen === "new") return app.newHousehold(kind, exact);
    return app.openHousehold(kind, kitchen ?? fillWholeKitchen, exact);
  };
  const context = platform
    ? (await openInApp({ newHousehold }, platform, { homeWifi: true })).context
    : await newHousehold();
  // The app itself serves its page at an address of its own, by which this is known there.
  if (platform) await context.addInitScript(`globalThis.ProvendiAIConnectionMode = "${platform}"`);
  if (platform) await context.addInitScript("globalThis.ProvendiAIConnectVersion = 2");
  // Run by tsx, functions call this.
  await context.addInitScript("globalThis.__name ??= (named) => named");
  await context.clock.setFixedTime(PICTURE_TIME);
  context.setDefaultTimeout(LONGEST_WAIT_MS);
  await prepare?.(context, app);
  const page = await context.newPage();
  await page.goto(app.url);
  return page;
}

function listSections(shown: Section): readonly Locator[] | undefined {
  if (!shown) return undefined;
  return Array.isArray(shown) ? shown : [shown as Locator];
}

/** Brings all of the sections into the window, however long they are, and gives their place. */
async function showWhole(page: Page, sections: readonly Locator[]) {
  // What lies on a card's ground gets some of that around it.
  const isCard = await sections[0]!.evaluate((element) => !/, 0\)$/.test(getComputedStyle(element).backgroundColor));
  const margin = isCard && sections.length === 1 ? 0 : 12;
  const measure = async () => {
    const boxes = (await Promise.all(sections.map((section) => section.boundingBox()))).filter((box) => box !== null);
    const x = Math.floor(Math.min(...boxes.map((box) => box.x)));
    const y = Math.floor(Math.min(...boxes.map((box) => box.y)));
    const width = Math.ceil(Math.max(...boxes.map((box) => box.x + box.width))) - x;
    const height = Math.ceil(Math.max(...boxes.map((box) => box.y + box.height))) - y;
    return { x: x - margin, y: y - margin, width: width + 2 * margin, height: height + 2 * margin };
  };
  const { width, height } = page.viewportSize()!;
  const needed = (await measure()).height + FRAME_HEIGHT;
  if (needed > height) {
    await page.setViewportSize({ width, height: needed });
    await settle(page);
  }
  await sections[0]!.evaluate((element) => element.scrollIntoView({ block: "center" }));
  await settle(page);
  return measure();
}

/** A palette of 128 colours is enough for our screens. */
function pack(png: Buffer, src: string): Promise<Buffer> {
  const image = sharp(png);
  return src.endsWith(".jpg")
    ? image.jpeg({ quality: 80, mozjpeg: true }).toBuffer()
    : image.png({ palette: true, colours: 128, effort: 10, compressionLevel: 9 }).toBuffer();
}

/** The picture as the guide shows it, to be looked at. */
async function drawMarkers(src: string, { size: [width = 0], places }: TakenPicture): Promise<string> {
  const file = join(MARKED, `${basename(src)}.webp`);
  mkdirSync(dirname(file), { recursive: true });
  const image = sharp(join(ROOT, "public", src));
  const { width: pixels, height: lines } = await image.metadata();
  const markers = places.map(
    ([x, y], index) => `<g transform="translate(${(x! * pixels) / 100} ${(y! * lines) / 100}) scale(${pixels / width})">
      <circle r="11.5" fill="#222" stroke="#fff" stroke-width="2" />
      <text y="5" fill="#fff" font-size="13" font-weight="700" text-anchor="middle">${index + 1}</text></g>`,
  );
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${pixels}" height="${lines}">${markers.join("")}</svg>`;
  await image.composite([{ input: Buffer.from(svg) }]).toFile(file);
  return file;
}
