import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { createAccounts } from "./support/accounts";
import { BUILT, type RunningApp, startApp } from "./support/app";

const ADDRESS = "/publisher-drive-setup";
const SAVE = "Save private publisher setup";
const SECRET = "GOCSPX-private";

const accounts = createAccounts();
let installed: RunningApp;
let app: RunningApp;
beforeAll(async () => {
  installed = await startApp({ host: "localhost", userAi: accounts.plugin });
  app = await startApp({ host: "localhost" });
});
afterAll(async () => {
  await installed.close();
  await app.close();
});

test("the installed app takes a setup of the right size, and nothing of it is told", async () => {
  const page = await installed.open("desktop");
  const told: string[] = [];
  page.on("console", (message) => told.push(message.text()));
  await page.goto(new URL(ADDRESS, installed.url).href);
  await page.getByText("Choose the existing Google Desktop setup JSON").waitFor();
  const save = page.getByRole("button", { name: SAVE });
  await save.click();
  expect(await page.getByText("Choose the existing Google Desktop setup JSON").isVisible()).toBe(true);

  const give = async (text: string, outcome: string) => {
    const buffer = Buffer.from(text);
    const file = { name: "setup.json", mimeType: "application/json", buffer };
    await page.getByLabel("Private Desktop setup JSON").setInputFiles(file);
    await save.click();
    await expect.poll(() => page.getByLabel("Private Desktop setup JSON").inputValue()).toBe("");
    await page.getByText(outcome).waitFor();
    expect(await page.locator("body").innerText()).not.toContain("GOCSPX");
    return accounts.actions.length;
  };
  // Two bytes for each letter: what counts is what is sent.
  const setupOf = (bytes: number) => `"${"é".repeat((bytes - 2) >> 1)}${bytes % 2 ? "e" : ""}"`;
  expect(await give(setupOf(19), "The setup file could not be accepted.")).toBe(0);
  expect(await give(setupOf(16_385), "The setup file could not be accepted.")).toBe(0);
  expect(await give(`{"client_secret": "${SECRET}"`, "The setup file could not be accepted.")).toBe(0);
  expect(await give(setupOf(20), "Publisher setup saved.")).toBe(1);
  accounts.driveRefusal = "reading_busy";
  expect(await give(setupOf(16_384), "Finish or cancel the current Google operation")).toBe(2);
  accounts.driveRefusal = "foreign_project";
  await give(`{"client_secret": "${SECRET}"}`, "check that it belongs to Provendi Windows Test");
  expect(told.join()).not.toContain("GOCSPX");
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain("GOCSPX");
});

test("anywhere else the page says where it belongs, and none of the developer's pages is there", async () => {
  const page = await app.open("phone");
  await page.goto(new URL(ADDRESS, app.url).href);
  await page.getByText("Open this page in the installed Provendi development app").waitFor();
  expect(await page.getByRole("button", { name: SAVE }).isDisabled()).toBe(true);
  expect(await page.getByLabel("Private Desktop setup JSON").isDisabled()).toBe(true);

  for (const path of [
    "/framework/dev/link-tester",
    "/framework/dev/recipe-timing-maintenance",
    "/framework/dev/stock-seeder?auto=1",
    "/framework/dev/till-slip-review",
    "/admin/help-capture",
    "/show-me-how-admin",
    "/api/dev/link-tester",
    "/api/dev/recipe-timing-maintenance",
    "/api/dev/help-capture-state",
  ]) {
    const method = path.startsWith("/api") ? "POST" : "GET";
    const { status } = await fetch(new URL(path, app.url), { method });
    expect([path, status]).toEqual([path, 404]);
  }
  const files = readdirSync(BUILT, { recursive: true, encoding: "utf8" }).filter((name) => /\.(js|html)$/.test(name));
  const slipped = files.filter((name) => readFileSync(join(BUILT, name), "utf8").includes("Fill Zero Stock"));
  expect(slipped).toEqual([]);
  expect(files.length).toBeGreaterThan(50);
});
