import { mkdirSync, readdirSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { mock } from "node:test";
import { parseArgs } from "node:util";
import type { Page } from "playwright-core";
import { createAccounts } from "../journeys/support/accounts";
import { BUILT, DEVICES, type Device, startApp } from "../journeys/support/app";
import { startProductDatabases } from "../server/products/testing";
import { readSettingsRecords, saveSettingsRecords } from "../src/settings/settings";
import { PRIMARY_SCREENS } from "../src/shell/navigation/screens";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { LONG, prepareHardCases, UPRIGHT, WIDE } from "../src/testing/kitchen/hardCases";
import { findProduct } from "../src/testing/kitchen/history";
import { build } from "./build";
import { ensureChromium } from "./chromium";
import { noteDrawings, PICTURE_TIME, takeHelpPictures } from "./helpPictures/takeHelpPictures";
import { settle } from "./settle";
import { ROOT } from "./steps";

// Pictures of the running app with a full kitchen.
//   npm run screenshots                     takes those of the README and of the guide anew
//   npm run screenshots -- /help/02-pantry  takes those of the guide whose addresses have this in them
//   npm run screenshots -- --screens FOLDER takes every main screen on every device, in three themes

/** The README tells one evening: what can be cooked, what it lacks, and the list for the shop. */
const README_PICTURES: readonly { readonly name: string; readonly open: (page: Page) => Promise<unknown> }[] = [
  { name: "home", open: (page) => choose(page, "Home") },
  { name: "recipe", open: openRecipe },
  {
    name: "shop",
    async open(page) {
      await page.getByRole("button", { name: "To Shopping List" }).click();
      await page.locator(".pv-screen-message").getByRole("button").click();
      await page.getByPlaceholder("Search shopping").scrollIntoViewIfNeeded();
    },
  },
];

/** Where room is short: large text, a small phone and a narrow window. */
const LAYOUTS = [
  { name: "large-text", device: "phone", viewport: { width: 390, height: 844 }, textSize: "200%" },
  { name: "small", device: "phone", viewport: { width: 360, height: 640 }, textSize: "100%" },
  { name: "narrow", device: "desktop", viewport: { width: 480, height: 860 }, textSize: "100%" },
] as const;

const { values, positionals: wanted } = parseArgs({
  options: { screens: { type: "string" } },
  allowPositionals: true,
});
const folder = values.screens;

ensureChromium();
if (wanted.length === 0 || isBuildOld()) await build();
mock.timers.enable({ apis: ["Date"], now: PICTURE_TIME });
const accounts = createAccounts();
const databases = await startProductDatabases();
databases.openFoodFacts = findProduct;
const app = await startApp({
  userAi: accounts.plugin,
  productDatabases: databases.addresses,
  // Photos are drawn with the page, not when they come to it.
  browserArgs: ["--disable-checker-imaging", "--disable-partial-raster"],
});
/** The README shows an ordinary evening. */
const fillHardCases = folder ? await prepareHardCases() : undefined;
try {
  if (folder) await takeEveryScreen(folder);
  else {
    await noteDrawings();
    await takeHelpPictures(app, accounts, wanted);
    if (wanted.length === 0) await takeReadmePictures(join(ROOT, "docs"));
  }
} finally {
  await app.close();
  await databases.close();
}

/** Whether a screen has changed since. The guide's own texts and pictures are no reason to build for a minute. */
function isBuildOld(): boolean {
  const changedAt = (path: string) => statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const builtAt = changedAt(join(BUILT, "framework/index.html"));
  return ["src", "framework"]
    .flatMap((root) =>
      readdirSync(join(ROOT, root), { recursive: true, encoding: "utf8" }).map((path) => join(root, path)),
    )
    .some((path) => !/^src.(help|testing)\b|\.test\./.test(path) && changedAt(join(ROOT, path)) > builtAt);
}

async function takeReadmePictures(to: string): Promise<void> {
  mkdirSync(to, { recursive: true });
  const page = await openKitchen("phone", { deviceScaleFactor: 2 });
  for (const { name, open } of README_PICTURES) {
    await open(page);
    await settle(page);
    writeFileSync(join(to, `${name}.webp`), await toWebp(page, await page.screenshot()));
  }
}

async function openRecipe(page: Page, title = "Spaghetti with tomato and basil"): Promise<void> {
  const close = page.getByRole("button", { name: "Close viewer" });
  if (await close.isVisible()) await close.click();
  await choose(page, "Recipes");
  await page.getByPlaceholder("Search recipes").fill(title);
  await page.locator(".pv-recipe-card:visible", { hasText: title }).first().click();
}

/** Named as the pictures of the design, so that they can be laid side by side. */
async function takeEveryScreen(to: string): Promise<void> {
  mkdirSync(to, { recursive: true });
  for (const layout of LAYOUTS) await takeTightScreens(to, layout);
  for (const device of ["phone", "desktop"] as const) await takeWork(to, device);
  for (const theme of ["fresh", "dark-kitchen", "high-contrast"] as const) {
    for (const device of Object.keys(DEVICES) as Device[]) {
      const page = await openKitchen(device, { theme });
      const take = async (name: string) => {
        await settle(page);
        await page.screenshot({ path: join(to, `${name}-${device}-${theme}.png`) });
      };
      for (const { id, label } of PRIMARY_SCREENS) {
        const name = id === "dashboard" ? "Home" : label;
        await choose(page, name);
        await take(name.toLowerCase());
      }
      await openRecipe(page);
      await take("recipe");
      for (const title of [UPRIGHT, WIDE]) {
        await openRecipe(page, title);
        await take(`recipe-${title.split(" ", 1)[0]!.toLowerCase()}`);
      }
      await page.context().close();
    }
  }
}

async function takeTightScreens(to: string, layout: (typeof LAYOUTS)[number]): Promise<void> {
  const { name, device, viewport, textSize } = layout;
  const page = await openKitchen(device, { viewport });
  await page.addStyleTag({ content: `:root { font-size: ${textSize} }` });
  const take = async (screen: string) => {
    await settle(page);
    await page.screenshot({ path: join(to, `${screen}-${device}-${name}.png`) });
  };
  for (const screen of ["Home", "Pantry", "Recipes", "Shop"]) {
    await choose(page, screen);
    await take(screen.toLowerCase());
  }
  await choose(page, "Recipes");
  await page.getByRole("button", { name: "Add Recipe", exact: true }).click();
  await take("import");
  await openRecipe(page, LONG);
  await take("recipe-long");
  await page.context().close();
}

/** What stands in place of the list of recipes, or over it. */
async function takeWork(to: string, device: Device): Promise<void> {
  const page = await openKitchen(device);
  const take = async (name: string) => {
    await settle(page);
    await page.screenshot({ path: join(to, `${name}-${device}-fresh.png`) });
  };
  await choose(page, "Recipes");
  await page.getByRole("button", { name: "Add Recipe", exact: true }).click();
  await take("import");
  await page.getByRole("button", { name: "Open Recipe Book Library" }).click();
  await take("books");
  await page.getByLabel("Recipe workspace").selectOption("meal-plan");
  await take("planner");
  await page.getByRole("button", { name: "Add recipes", exact: true }).click();
  await take("planner-add");
  await choose(page, "Home");
  await page.getByRole("button", { name: /^Use soon/ }).click();
  await take("use-soon");
  await page.getByRole("button", { name: "What can I cook?" }).click();
  await take("use-soon-recipes");
  await page.context().close();
}

type KitchenOptions = { deviceScaleFactor?: number; theme?: string; viewport?: { width: number; height: number } };

async function openKitchen(device: Device, { theme, ...options }: KitchenOptions = {}): Promise<Page> {
  const fill = () => {
    fillKitchen();
    fillHardCases?.();
    if (theme) saveSettingsRecords({ ...readSettingsRecords().merged, appearanceTheme: theme });
  };
  const context = await app.openHousehold(device, fill, { deviceScaleFactor: 1, ...options });
  await context.clock.setFixedTime(PICTURE_TIME);
  const page = await context.newPage();
  await page.goto(app.url);
  return page;
}

function choose(page: Page, screen: string): Promise<void> {
  return page.getByRole("button", { name: screen, exact: true }).click();
}

/** A fifth of the size, by the browser's own encoder. */
async function toWebp(page: Page, png: Buffer): Promise<Buffer> {
  const address = await page.evaluate(
    async (source) => {
      const image = new Image();
      image.src = source;
      await image.decode();
      const canvas = document.createElement("canvas");
      canvas.width = image.width;
      canvas.height = image.height;
      canvas.getContext("2d")?.drawImage(image, 0, 0);
      return canvas.toDataURL("image/webp", 0.8);
    },
    `data:image/png;base64,${png.toString("base64")}`,
  );
  return Buffer.from(address.slice(address.indexOf(",") + 1), "base64");
}
