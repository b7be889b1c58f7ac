/*
 * Signs in to OpenRouter through the app's own pages and checks what the device keeps and shows
 * afterwards. The tests share one OpenRouter and one app, and read the former's recorded requests
 * and issued keys as evidence. The first test launches its own browser on a fresh profile, so that
 * the profile's files can be searched for the key once it is closed. The second works in a
 * household window of the app and watches the connection mark, whose state must follow the network
 * and the other window.
 */
import { mkdtempSync, readdirSync, readFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { DEVICES, type RunningApp, startApp } from "./support/app";
import { openBrowser } from "./support/browser";
import { startOpenRouter } from "./support/openRouter";

let openRouter: Awaited<ReturnType<typeof startOpenRouter>>;
let app: RunningApp;
beforeAll(async () => {
  // OpenRouter has to be up first, because the app's browser is started with the arguments it
  // hands out.
  openRouter = await startOpenRouter();
  app = await startApp({ browserArgs: openRouter.browserArgs });
});
afterAll(async () => {
  await app.close();
  await openRouter.close();
});

/**
 * Without exact, names match as substrings regardless of case: "Connect OpenRouter" would also
 * find "Disconnect OpenRouter".
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).tap();
const mark = (page: Page) => page.getByRole("button", { name: /Open OpenRouter connection controls/ });
const isMarked = (page: Page, state: string) => expect.poll(() => mark(page).getAttribute("data-state")).toBe(state);

test("a person connects an OpenRouter account, and nothing on the device shows its key", async () => {
  const profile = mkdtempSync(join(tmpdir(), "provendi-profile-"));
  const { context: device, page } = await openBrowser(profile, { ...DEVICES.phone, args: openRouter.browserArgs });
  const seen: string[] = [];
  page.on("console", (message) => seen.push(message.text()));
  page.on("framenavigated", (frame) => seen.push(frame.url()));
  await page.goto(app.url);
  await press(page, "Open menu");
  await press(page, "Account & Connections");
  await press(page, "OpenRouter");
  await press(page, "Connect OpenRouter");
  await page.getByRole("link", { name: "Cancel" }).tap();
  await page.getByRole("heading", { name: "Connection needs attention" }).waitFor();
  await page.getByRole("link", { name: "Return to Provendi" }).tap();

  await mark(page).tap();
  await press(page, "Connect OpenRouter");
  const approve = page.getByRole("link", { name: "Authorize" });
  const stranger = await device.newPage();
  // The same link is opened in a second tab, which shares local storage with the first but has a
  // session storage of its own.
  await stranger.goto((await approve.getAttribute("href"))!);
  await stranger.getByText("This sign-in could not be matched to Provendi.").waitFor();
  // The list covers the whole run, so this holds only while no earlier test has completed a
  // sign-in.
  expect(openRouter.requests).not.toContain("POST /api/v1/auth/keys");
  await stranger.close();
  await approve.tap();
  await page.getByText("Your existing connection is ready to use.").waitFor();
  await isMarked(page, "connected");
  await press(page, "Home");
  await isMarked(page, "connected");

  // Both stores must be read while the page is open; the files are read after closing, when the
  // browser no longer writes to them.
  const stores = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]));
  await device.close();
  const [key] = openRouter.keys;
  const files = readdirSync(profile, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  const kept = files.map((file) => readFileSync(join(file.parentPath, file.name)));
  // Text may lie on disk in either encoding: "ab" is 61 62 as UTF-8 but 61 00 62 00 as UTF-16LE,
  // and a search for one misses the other.
  const holdsKey = (content: Buffer) => [key!, Buffer.from(key!, "utf16le")].some((form) => content.includes(form));
  expect(kept.filter(holdsKey)).toEqual([]);
  expect([...seen, stores].filter((text) => text.includes(key!))).toEqual([]);
  // The search does find what lies there.
  expect(kept.some((content) => content.includes("openrouter-shared-generation"))).toBe(true);
});

test("paid use is asked for, a lost network is told, and a disconnect reaches every window", async () => {
  const page = await app.open("phone", "?screen=account-connections&connection=openrouter");
  await press(page, "Connect OpenRouter");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await page.getByText("Manage connection").tap();
  await page.getByText("Advanced reading settings").tap();
  await press(page, "Allow paid AI");
  await press(page, "Keep free only");
  await page.getByText("Free AI only").waitFor();
  await press(page, "Allow paid AI");
  await press(page, "Allow paid use");
  await page.getByText("Paid AI is allowed").waitFor();

  await page.context().setOffline(true);
  await isMarked(page, "offline");
  await page.context().setOffline(false);
  await isMarked(page, "connected");

  // A page of the same context shares its storage, and it isn't reloaded below: the disconnect has
  // to reach it while it is open.
  const other = await page.context().newPage();
  await other.goto(app.url);
  await isMarked(other, "connected");
  await press(page, "Disconnect OpenRouter");
  await press(page, "Disconnect");
  await page.getByText("OpenRouter was disconnected from this device.").waitFor();
  await isMarked(other, "setup-required");

  await press(page, "Connect OpenRouter");
  await page.getByRole("link", { name: "Authorize" }).tap();
  await page.getByText("Manage connection").tap();
  await page.getByText("Advanced reading settings").tap();
  // Paid use was allowed before the disconnect, so a new connection must begin without that
  // permission.
  await page.getByText("Free AI only").waitFor();
  expect(page.scriptErrors).toEqual([]);
});
