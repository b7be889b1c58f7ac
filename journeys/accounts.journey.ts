/*
 * Walks through connecting and disconnecting accounts for reading photos, in a real page against a
 * running app. The first test follows a Gemini code from the clipboard to the erasing of the
 * device and gathers whatever might reveal it on the way. The second plays the account service
 * itself: it changes the fields of `accounts` and sets handlers for the page's actions, then waits
 * until the page shows the new state before it goes on.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { GEMINI_CODE, startGemini } from "../server/ai/accounts/testing";
import { createAccounts } from "./support/accounts";
import { startApp } from "./support/app";

/**
 * A string has to match the whole name, so "Disconnect" doesn't find "Disconnect Poe". An
 * expression brings its own anchors.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: typeof name === "string" });

test("a code from Google is saved, known after a reload and found nowhere, until the device is erased", async () => {
  const gemini = await startGemini();
  gemini.keys.add(GEMINI_CODE);
  const app = await startApp({ geminiAddress: gemini.address });
  const household = await app.newHousehold("phone", { permissions: ["clipboard-read", "clipboard-write"] });
  const page = await household.newPage();
  // Gathers console messages and requested addresses from before the first page load. The page's
  // content and the stored data join them later, and one check at the end covers the lot.
  const said: string[] = [];
  page.on("console", (message) => said.push(message.text()));
  page.on("request", (request) => said.push(request.url()));

  await page.goto(`${app.url}?screen=account-connections&connection=gemini`);
  await button(page, "Open Gemini guide").tap();
  await button(page, "I already copied my code").tap();
  await page.getByRole("checkbox", { name: /^I allow Provendi/ }).check();
  await page.evaluate((code) => navigator.clipboard.writeText(code), GEMINI_CODE);
  await button(page, "Paste code").tap();
  await button(page, "ENTER").tap();
  await page.getByText("Gemini is connected on this device.").waitFor();

  await page.reload();
  await button(page, /^Gemini: Gemini connected\./).tap();
  await button(page, "Disconnect").waitFor();
  // Taken after the reload, while the connection still stands. The state holds cookies and local
  // storage, and IndexedDB because it is asked for.
  said.push(await page.content(), JSON.stringify(await household.storageState({ indexedDB: true })));
  expect(said.join()).not.toContain(GEMINI_CODE);

  await button(page, "Open menu").tap();
  await page.getByRole("dialog", { name: "Provendi Menu" }).getByText("Data & Backup").tap();
  // By its key: the screen's other parts may still arrive above it.
  await page.locator("summary", { hasText: "Erase This Device" }).press("Enter");
  await button(page, "Erase This Device").press("Enter");
  const dialog = page.getByRole("dialog", { name: "Erase All Provendi Data on This Device?" });
  await dialog.getByRole("textbox").fill("ERASE THIS DEVICE");
  await dialog.getByRole("button", { name: "Erase This Device" }).tap();
  await page.getByText("Your code stays valid at Google").waitFor();
  // Looked at before Continue is tapped, so the cookie has to be gone through the erasing itself
  // and not through the reload that follows.
  expect((await household.cookies(`${app.url}api/user-ai`)).map(({ name }) => name).join()).not.toContain("gemini");
  // The wait for `load` begins together with the tap. Started afterwards, it could miss the event
  // and hang.
  await Promise.all([page.waitForEvent("load"), button(page, "Continue").tap()]);
  await button(page, /^Gemini: Gemini is not connected\./).waitFor();
  await app.close();
  await gemini.close();
});

test("Google and Poe read once they are connected and chosen, and clean up behind them", async () => {
  const accounts = createAccounts();
  const app = await startApp({ userAi: accounts.plugin });
  const household = await app.newHousehold("phone");
  const page = await household.newPage();
  await page.goto(`${app.url}?screen=account-connections&connection=google-drive`);

  const google = page.getByRole("region", { name: "Google photo reader connection" });
  await google.getByRole("checkbox").check();
  // The handler runs when the page asks to connect. It leaves the sign-in waiting, so the page has
  // to show that state before the test completes it below.
  accounts.onAction["drive connect"] = () => {
    accounts.driveSignIn = { id: "s", status: "waiting", message: "Choose your Google account." };
  };
  await google.getByRole("button", { name: "Connect Google" }).tap();
  await google.getByText("Choose your Google account.").waitFor();
  accounts.driveSignIn = { id: "s", status: "complete" };
  accounts.drive = { state: "ready", message: "Google is ready.", capabilityVerified: true, id: "google-1" };
  await google.getByText("Selected", { exact: true }).waitFor();
  await button(page, /^Google photo reader: Google is ready/).waitFor();
  // What the page fetches once it is idle would be missing without a network.
  await page.waitForLoadState("networkidle");
  await household.setOffline(true);
  await button(page, /^Google photo reader: Offline/).waitFor();
  await household.setOffline(false);
  await button(page, /^Google photo reader: Google is ready/).waitFor();

  const id = "01234567-0123-4123-8123-0123456789ab";
  accounts.operation = { id, status: "recovery-required", recovery: { temporaryName: "Provendi 17" } };
  // The page looks at the account again when its window gets the focus, and so learns of the
  // unfinished operation.
  await page.evaluate(() => window.dispatchEvent(new Event("focus")));
  const name = google.getByLabel("Type the exact temporary document name");
  const confirm = google.getByRole("button", { name: "Confirm temporary document removal" });
  await google.getByLabel(/^I checked the same Google account/).check();
  // One space too many must keep the button disabled: the name has to be typed exactly.
  await name.fill("Provendi 17 ");
  expect(await confirm.isDisabled()).toBe(true);
  await name.fill("Provendi 17");
  // The operation is cleared only if the exact name arrives, so the button's disappearance below
  // also shows what the page has sent.
  accounts.onAction["drive resolve-recovery"] = ({ temporaryName }) => {
    if (temporaryName === "Provendi 17") accounts.operation = undefined;
  };
  await confirm.tap();
  await confirm.waitFor({ state: "detached" });

  await page.locator("summary", { hasText: "Advanced reader connections" }).press("Enter");
  accounts.onAction["poe connect"] = () => {
    accounts.poe = { supported: true, connected: true };
  };
  await button(page, "Connect Poe").tap();
  const recipes = page.getByRole("checkbox", { name: "Recipe photos" });
  await recipes.tap();
  await expect.poll(() => recipes.isChecked()).toBe(true);
  accounts.onAction["poe disconnect"] = () => {
    accounts.poe = { supported: true, connected: false };
  };
  await button(page, "Disconnect Poe").tap();
  await recipes.waitFor({ state: "detached" });
  // After disconnecting, no key in local storage may still contain "poe".
  expect(await page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes("poe")))).toEqual([]);
  await app.close();
});
