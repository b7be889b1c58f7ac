/*
 * Plays the installed Android and Windows apps around the page: `heard` and `onHeard` give what
 * the page tells its app, while `tellPage` and `sendFromWindows` speak in the app's place. The
 * tests share one running app, started before them at a fixed address, and open contexts of their
 * own in it. They cover updates, downloads, recipes sent by the extension, and joining a household
 * by Wi-Fi, code or cable. Messages arrive when they like, so most steps wait for a visible text
 * or a message before the next one is sent.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import { addPantryIngredientsToProfile } from "../src/pantry/membership";
import { savePantryItemStock } from "../src/pantry/pantryOperations";
import { writeRecipeVault } from "../src/recipes/vault/vaultStore";
import { saveHouseholdSyncPreference } from "../src/settings/settings";
import { MY_PANTRY_ID } from "../src/storage/keys";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { type Device, type RunningApp, startApp } from "./support/app";
import {
  ANDROID_ADDRESS,
  ANDROID_LAUNCH,
  type AppPlatform,
  openInApp,
  sendFromWindows,
  tellPage,
  WINDOWS_LAUNCH,
} from "./support/apps";

let app: RunningApp;
beforeAll(async () => {
  app = await startWhenFree();
});
// If the start failed, `app` is still undefined and there is nothing to close.
afterAll(() => app?.close());

/** There is one such address on each machine, and other working copies run these tests as well. */
async function startWhenFree(): Promise<RunningApp> {
  for (;;) {
    try {
      return await startApp(ANDROID_ADDRESS);
    } catch (error) {
      // Only a taken address is worth another try, once a second. Another error would come back
      // each time and keep the loop going, so it is thrown.
      if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
  }
}

const file = { url: "/downloads/app.apk", sha256: "a".repeat(64), fileName: "app.apk" };
/**
 * Offers release 0.2.14 as update 7. Android gets a version name and code besides the file,
 * Windows the bare file. The tests compare what the page hands on with these values.
 */
const manifest = {
  schemaVersion: 1,
  releaseVersion: "0.2.14",
  updateNumber: 7,
  buildId: "b",
  publishedAt: "2027-01-01",
  downloads: { android: { ...file, versionName: "0.2.14-rc2", versionCode: 96 }, windows: file },
};
/**
 * The star at the end also matches an address with a query behind the name.
 */
const MANIFEST = "**/downloads/provendi-native-update.json*";
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const mark = (page: Page) => page.locator(".pv-device-status");
/**
 * The app's own answer about an update. Tests spread it and change single members, so the versions
 * and the platform stay the same throughout.
 */
const status = { state: "update-available", currentVersion: "0.2.12", availableVersion: "0.2.14", platform: "android" };

// While the app answers for its updates, the page must not look for them itself. The requests it
// might make are recorded and aborted, and the list has to be empty at the end.
test("an app that looks for its own updates is asked, and told to install one", async () => {
  const { context, heard } = await openInApp(app, "android");
  const asked: string[] = [];
  await context.route(/downloads|content-status/, (route) => {
    asked.push(route.request().url());
    return route.abort();
  });
  const page = await context.newPage();
  await page.goto(app.url + ANDROID_LAUNCH);
  const buildId = await page.locator('meta[name="provendi-build"]').getAttribute("content");
  // The page reports the build that its own `meta` element names, so the expected message is read
  // from the page and not written down here.
  await expect.poll(() => heard).toContainEqual({ to: "content", message: `ready:${buildId}` });
  const wants = (message: string) => expect.poll(() => heard).toContainEqual({ to: "updates", message });
  await wants("get-update-status");
  // It says nothing, and nothing waits for it.
  await expect.poll(() => mark(page).getAttribute("title")).toBe("Up to date");

  await tellPage(page, "update-status", status);
  await page.getByText("Provendi AI update 0.2.14 is available").waitFor();

  // The last answer was none, so the app is asked once more. By the time it answers, its user has left.
  await tellPage(page, "update-status", { ...status, state: "unavailable", availableVersion: null });
  // Emptied in place, because the app's side keeps adding to this same array. Otherwise the
  // `get-update-status` from the start would satisfy the next wait.
  heard.length = 0;
  await button(page, "Update").click();
  await wants("get-update-status");
  // Stands for the user leaving between the click and the answer. The page itself stays open, so
  // its reaction to the late answer can be seen.
  await page.evaluate(() => window.dispatchEvent(new Event("pagehide")));
  await tellPage(page, "update-status", status);
  // The button becoming usable again shows that the page has dealt with the answer. Checked
  // earlier, the missing `install-update` would prove nothing.
  await expect.poll(() => button(page, "Update").isEnabled()).toBe(true);
  expect(heard.filter(({ message }) => message === "install-update")).toEqual([]);
  // The same click with the user still there does lead to the installation, so it was the leaving
  // that held it back above.
  await button(page, "Update").click();
  await wants("install-update");
  await tellPage(page, "update-status", { ...status, state: "native-update-required" });
  await page.getByText("Application update required").waitFor();
  await mark(page).click();
  await page.getByText("This update needs a newer installed Provendi app.").waitFor();
  expect(asked).toEqual([]);
});

// Without updates of its own the app gets a `provendi:` link. The test catches these links, then
// moves the clock to count how often the page repeats the first one.
test("an app that only opens the page is handed its update, and asked again twice at most", async () => {
  const { context } = await openInApp(app, "android", { updates: false });
  // Runs anew in each document of the context. The links are therefore kept in `sessionStorage`,
  // from where a reloaded page takes up the earlier ones and adds to them.
  await context.addInitScript(() => {
    const links: string[] = JSON.parse(sessionStorage.getItem("links") ?? "[]");
    document.addEventListener("click", (event) => {
      const link = (event.target as Element).closest<HTMLAnchorElement>('a[href^="provendi:"]');
      if (!link) return;
      // Keeps the browser from following an address that only an installed app could open.
      event.preventDefault();
      links.push(link.href);
      sessionStorage.setItem("links", JSON.stringify(links));
    });
  });
  await context.route(MANIFEST, (route) => route.fulfill({ json: manifest }));
  const page = await context.newPage();
  const links = () => page.evaluate<string[]>(() => JSON.parse(sessionStorage.getItem("links") ?? "[]"));
  // Installed before the page loads, so the page's timers are already under the test's control
  // when they are set.
  await page.clock.install();
  await page.goto(app.url + ANDROID_LAUNCH);
  await page.getByText("Your installed Android version is 0.2.13.").waitFor();
  await button(page, "Update Provendi").click();
  await expect.poll(links).toHaveLength(1);
  const asked = new URL((await links())[0]!).searchParams;
  // A query holds text, so the numbers 96 and 7 come back as "96" and "7". The file's relative
  // address has been resolved against the app's.
  expect(Object.fromEntries(asked)).toEqual({
    url: new URL(file.url, app.url).href,
    sha256: file.sha256,
    releaseVersion: "0.2.14",
    versionCode: "96",
    updateNumber: "7",
  });

  // Each round is ten seconds. One link is there from the click, the second has come after 10
  // seconds and the third after 20. After 30 and 40 there are still three, so the page has stopped
  // asking.
  for (const count of [2, 3, 3, 3]) {
    for (let second = 0; second < 10; second += 1) {
      await page.clock.runFor(1000);
      // Goes second by second and lets the page become idle in between, so work that a timer has
      // set off can finish before the next timers fire.
      await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
    }
    await expect.poll(links).toHaveLength(count);
  }
  // The app comes back with the version and code that the manifest offers, as it would after
  // installing. The page then counts as up to date and drops its note about the handoff.
  await page.goto(`${app.url}?provendiAndroidVersion=0.2.14&provendiAndroidVersionCode=96&provendiAndroidUpdateFlow=1`);
  await expect.poll(() => mark(page).getAttribute("title")).toBe("Up to date");
  expect(await page.getByText("Provendi Update 7").count()).toBe(0);
  await expect
    .poll(() => page.evaluate(() => localStorage.getItem("provendi:android-update-reopen-handoff")))
    .toBeNull();
});

test("an old Windows app gets its last update by hand; without an answer all else goes on", async () => {
  const { context } = await openInApp(app, "windows", { updates: false });
  // Decides what the next request for the manifest gets: an object is sent as JSON, `null` gives a
  // 404, and `undefined` leaves the request open. It is read at each request, so the test can
  // change it between two clicks.
  let answer: object | null | undefined;
  await context.route(MANIFEST, (route) => {
    if (answer === undefined) return;
    return answer ? route.fulfill({ json: answer }) : route.fulfill({ status: 404 });
  });
  await context.route("**/downloads/app.apk", (route) => route.fulfill({ body: "setup" }));
  const page = await context.newPage();
  await page.goto(app.url + WINDOWS_LAUNCH);
  await mark(page).click();
  const panel = page.getByRole("dialog", { name: "Device status" });
  // The server accepts the request and never answers.
  await panel.getByText("The installed software update could not be checked.").waitFor();
  // An update number of 0 isn't accepted: the page shows an alert that offers Retry. The proper
  // manifest then has to work without reopening the panel.
  answer = { ...manifest, updateNumber: 0 };
  await panel.getByRole("button", { name: "Check again" }).click();
  await panel.getByRole("alert").waitFor();
  answer = manifest;
  await panel.getByRole("button", { name: "Retry" }).click();
  await panel.getByText("An update for the installed Provendi software is available.").waitFor();
  await page.keyboard.press("Escape");

  // The wait begins before the click, because a download that starts at once would otherwise be
  // missed. It is awaited only after the click.
  const download = page.waitForEvent("download");
  await button(page, "Update Provendi").click();
  expect((await download).suggestedFilename()).toBe("app.apk");
  await page.getByText("Finish installing Provendi Update 7").waitFor();
  // The page can't see whether the setup has been run, so the request to finish it has to outlast
  // a reload.
  await page.reload();
  await page.getByText("Finish installing Provendi Update 7").waitFor();
});

test("the Android app can read a file whose address the page has released; elsewhere its scripts change nothing", async () => {
  const { context } = await openInApp(app, "android");
  const page = await context.newPage();
  await page.goto(app.url + ANDROID_LAUNCH);
  // Runs as one piece in the page. Between the click and the revoking there is no pause, as in a
  // page that releases its address straight after offering the download.
  const read = await page.evaluate(async () => {
    const address = URL.createObjectURL(new Blob(["flour, ", "eggs"], { type: "text/plain" }));
    const link = Object.assign(document.createElement("a"), { href: address, download: "backup.txt" });
    link.click();
    URL.revokeObjectURL(address);
    const pins = (window as never as { __pvAiDownloadPins: Pins }).__pvAiDownloadPins;
    // The first read has already been started when the file was pinned, so the loop below begins
    // with its promise and calls the reader only for the parts after it. The size is 7 characters
    // of "flour, " and 4 of "eggs", 11 bytes in all.
    const { reader, firstRead, fileName, size } = pins.get(address);
    let text = "";
    for (let part = await firstRead; !part.done; part = await reader.read())
      text += new TextDecoder().decode(part.value);
    pins.release(address);
    // A fetch that fails means that the address itself no longer works. The text above has
    // therefore come through the pin and not through the address.
    const isGone = await fetch(address).then(
      () => false,
      () => true,
    );
    return { text, fileName, size, isGone, isForgotten: pins.get(address) === undefined };
  });
  expect(read).toEqual({ text: "flour, eggs", fileName: "backup.txt", size: 11, isGone: true, isForgotten: true });

  // Is sent into the page, where `window` is that of the page or frame it runs in. It returns
  // those of the two names that exist there.
  const findNames = () => ["__pvAiDownloadPins", "ProvendiAIConnectionMode"].filter((name) => name in window);
  expect(await page.evaluate(findNames)).toHaveLength(2);
  await page.evaluate(() =>
    document.body.append(Object.assign(document.createElement("iframe"), { src: "/release.json" })),
  );
  // The frame must have reached its own address first. While it is still blank, the empty result
  // below would say nothing.
  await expect.poll(() => page.frames()[1]?.url()).toContain("/release.json");
  expect(await page.frames()[1]!.evaluate(findNames)).toEqual([]);
  // The same server under another host name is another origin to the browser, and there the app's
  // scripts must leave the page alone.
  await page.goto(app.url.replace("127.0.0.1", "localhost"));
  expect(await page.evaluate(findNames)).toEqual([]);
});

// Sends drafts while somebody cooks, then follows the queue: Banana Bread is discarded, Banana
// Soup is saved, and Cake arrives during that save and is cancelled. At the end only the soup may
// be among the recipes.
test("recipes that the browser extension sends wait for who is cooking, and open one after the other", async () => {
  // Stands in for the app where `openInApp` asks for a new household, and opens one whose kitchen
  // is already filled.
  const filled = { newHousehold: (device?: Device, options = {}) => app.openHousehold(device!, fillKitchen, options) };
  const { context } = await openInApp(filled, "windows");
  const page = await context.newPage();
  await page.goto(app.url + WINDOWS_LAUNCH);
  // The server gives a draft only to the browser that made it.
  const makeDraft = (name: string) =>
    page.evaluate(async (recipeText) => {
      const body = JSON.stringify({ sourceType: "document", recipeText });
      const headers = { "Content-Type": "application/json" };
      const answer = await fetch("/api/import/recipe-source", { method: "POST", headers, body });
      return (await answer.json()).recipeId as string;
    }, `${name}\n3 bananas\n250 g flour\nMash the bananas.`);
  const [bread, soup, cake] = [
    await makeDraft("Banana Bread"),
    await makeDraft("Banana Soup"),
    await makeDraft("Cake"),
  ];
  const send = (importRecipeId: string) => ({ type: "provendi-clipwell-import", importRecipeId });

  await page.locator(".pv-recipe-card:visible", { hasText: "Lentil and tomato curry" }).first().click();
  await page.getByRole("dialog").getByRole("button", { name: "Cook", exact: true }).click();
  await page.locator(".pv-step-text").waitFor();
  // Four messages, of which two must count: "a/b" is no usable id, and the second Banana Bread
  // repeats the first. None of them may take the cook away from the current step, which the next
  // two lines check.
  await sendFromWindows(page, send(bread), send("a/b"), send(soup), send(bread));
  await page.getByText("A recipe is waiting. Finish or close your current task").waitFor();
  await page.locator(".pv-step-text").waitFor();

  await button(page, "Home").click();
  const title = page.getByLabel("Recipe title");
  const asked = page.getByRole("dialog", { name: "Leave Import Review?" });
  await asked.getByText("Another recipe is ready to review.").waitFor();
  // The question about leaving lies over the first draft and hasn't replaced it. Keep reviewing
  // must leave it there too, until the next recipe is asked for by hand.
  expect(await title.inputValue()).toBe("Banana Bread");
  await asked.getByRole("button", { name: "Keep reviewing" }).click();
  await button(page, "Review next recipe").click();
  await asked.getByRole("button", { name: "Discard and leave" }).click();
  await expect.poll(() => title.inputValue()).toBe("Banana Soup");
  // With the soup open, nothing more is waiting: neither the unusable id nor the repeated bread
  // has taken a place in the queue.
  await button(page, "Review next recipe").waitFor({ state: "detached" });

  await button(page, "Save Recipe").click();
  await page.getByRole("dialog").getByRole("button", { name: "Save Recipe" }).waitFor();
  // In the very moment in which this one is saved.
  await page.evaluate((data) => {
    const { webview } = (window as unknown as { chrome: { webview: EventTarget } }).chrome;
    const buttons = [...document.querySelectorAll<HTMLElement>('[role="dialog"] button')];
    // The click and the message follow each other in one script, so the page gets no turn in
    // between. Two calls from the test would leave a gap in which the save might already be over.
    buttons.find(({ textContent }) => textContent === "Save Recipe")!.click();
    webview.dispatchEvent(new MessageEvent("message", { data }));
  }, send(cake));
  await page.waitForFunction(
    () => document.querySelector<HTMLInputElement>(".pv-import-review-content input")?.value === "Cake",
  );
  await button(page, "Cancel").click();
  await page.getByText("Banana Soup").first().waitFor();
  // The soup is visible by now, so the list has been drawn, and the discarded bread must not be in
  // it.
  expect(await page.getByText("Banana Bread").count()).toBe(0);
});

const foodId = (name: string) => [...getCatalogueItems().values()].find((item) => item.name === name)!.id;

/** A device with one food and one recipe of its own, inside an app that finds others on the home Wi-Fi. */
async function openOnHomeWifi(platform: AppPlatform, food: string, recipe: string, prepare = () => {}) {
  // Fills the device's storage as the household is opened. `prepare` goes first, so a setting it
  // saves is there before the food and the recipe.
  const fill = () => {
    prepare();
    addPantryIngredientsToProfile([food], MY_PANTRY_ID);
    savePantryItemStock(food, { quantity: 500 });
    writeRecipeVault([
      { id: recipe, title: recipe, servings: 2, ingredients: [], instructions: [], tags: [] } as never,
    ]);
  };
  const filled = { newHousehold: (device?: Device, options = {}) => app.openHousehold(device!, fill, options) };
  const opened = await openInApp(filled, platform, { homeWifi: true });
  const page = await opened.context.newPage();
  const said: { type: string; [member: string]: unknown }[] = [];
  // Messages to other parts of the app are left out. Those to `connection` are JSON text and are
  // parsed here, so the tests can look at their members.
  opened.onHeard(({ to, message }) => {
    if (to === "connection") said.push(JSON.parse(message as string));
  });
  await page.goto(app.url + (platform === "android" ? ANDROID_LAUNCH : WINDOWS_LAUNCH));
  // Looks through everything said so far, so a message that came before the call counts as well.
  // With several of one type it gives the latest.
  const waitFor = async (type: string) => {
    await expect.poll(() => said.map((message) => message.type)).toContain(type);
    return said.findLast((message) => message.type === type)!;
  };
  // Waits until the page has introduced itself, so that a test doesn't speak to a page that isn't
  // ready to answer.
  await waitFor("descriptor");
  // `members` are spread last and would replace `v` and `type`. Whoever passes on a received
  // message has to take these two out first.
  const tell = (type: string, members: object = {}) => tellPage(page, "connect", { v: 2, type, ...members });
  return { page, said, waitFor, tell };
}

/**
 * Counted across the tests of this module, so no two sessions share an id. The first ends in
 * 000000000001, the second in 000000000002.
 */
let sessions = 0;
const newSession = (expectedJoiningDeviceId: unknown) => {
  sessions += 1;
  const sessionId = `0a1b2c3d-0000-4000-8000-${`${sessions}`.padStart(12, "0")}`;
  return { sessionId, sessionHash: "a".repeat(64), expectedJoiningDeviceId };
};

/**
 * Each device started with one food and one recipe of its own. Two foods in the pantry and both
 * recipes therefore mean that the two kitchens have come together.
 */
async function seesBoth(page: Page): Promise<void> {
  await button(page, "Recipes").click();
  for (const recipe of ["Pea soup", "Rye bread"]) await page.getByText(recipe).first().waitFor();
  await button(page, "Pantry").click();
  await page.getByText("Enough (2)").waitFor();
}

// Plays both apps: what one page says is carried to the other by hand, from the computer's
// household to the phone's receipt and back to both as committed. The computer also starts with
// sharing by hand, which must not keep its kitchen from the phone.
test("phone and computer join on the home Wi-Fi, and both have the food and recipes of both", async () => {
  const phone = await openOnHomeWifi("android", foodId("Salt"), "Pea soup");
  const shareByHand = () => saveHouseholdSyncPreference({ mode: "manual" });
  const computer = await openOnHomeWifi("windows", foodId("Butter"), "Rye bread", shareByHand);
  // It is slow, and begins only then: its kitchen comes long after the phone's first exchange.
  await computer.page.route("**/api/household-sync", async (route) => {
    // Holds back only the requests that push, by five seconds. Everything else goes through at
    // once, so the phone is connected well before the computer's food and recipes arrive.
    if (route.request().postDataJSON().action === "push") await new Promise((resolve) => setTimeout(resolve, 5000));
    await route.continue();
  });
  const card = phone.page.locator(".pv-section-card", { hasText: "Home Wi-Fi connection" });
  await card.getByRole("button", { name: "Connect to Windows" }).click();
  // The session is bound to the id that the phone gave when it asked to connect. The same binding
  // travels with the household and comes back in the offer.
  const binding = newSession((await phone.waitFor("connect")).browserDeviceId);
  const steps = ["Find device", "Confirm", "Connect", "Share household"];
  // Each stage that the app reports has to move the mark to its own step: "searching" to "Find
  // device", and so on to "syncing" and "Share household".
  for (const [index, stage] of ["searching", "confirming", "connecting", "syncing"].entries()) {
    await phone.tell("progress", { stage, message: "One moment" });
    await card.locator('[aria-current="step"]', { hasText: steps[index]! }).waitFor();
  }

  await computer.tell("household-needed", { binding, peerName: "Phone" });
  // Takes out `v` and `type`, or "provide-household" would overwrite the type "household-offer"
  // when the rest is passed on.
  const { v: _v, type: _type, ...household } = await computer.waitFor("provide-household");
  // The app delivers it twice.
  await Promise.all([phone.tell("household-offer", household), phone.tell("household-offer", household)]);
  const { receipt } = await phone.waitFor("membership-ready");
  await computer.tell("membership-committed", { receipt });
  await phone.tell("membership-committed", { receipt });
  await card.getByText("Connected. Your household updates automatically.").waitFor();
  // A progress message that arrives after the joining must not take the card back to searching.
  await phone.tell("progress", { stage: "searching", message: "Late" });
  await card.getByText("Connected. Your household updates automatically.").waitFor();
  await seesBoth(phone.page);
  await seesBoth(computer.page);
  // Counted after both kitchens have come together: two equal offers at the same time may lead to
  // one joining and one receipt.
  expect(phone.said.filter(({ type }) => type === "membership-ready")).toHaveLength(1);

  // One that belongs to another household stays there.
  await mark(phone.page).click();
  await button(phone.page, "Devices & Sync").click();
  // A new session for the same phone but with another household's id, so it is the household that
  // makes the phone refuse. Its own food and recipes have to be there afterwards.
  const other = { ...household, householdId: "household-other", binding: newSession(binding.expectedJoiningDeviceId) };
  await phone.tell("household-offer", other);
  await phone.page.getByText("This phone already belongs to another household.").waitFor();
  await seesBoth(phone.page);
});

// Cuts the joining at its worst moment: the server has taken the phone in, but the answer doesn't
// reach the page. After a reload the page has to finish by itself, with no second offer.
test("a phone whose page is closed while it joins is in one household afterwards, and tells its app again", async () => {
  const phone = await openOnHomeWifi("android", foodId("Salt"), "Pea soup");
  const computer = await openOnHomeWifi("windows", foodId("Butter"), "Rye bread");
  const binding = newSession((await phone.waitFor("descriptor")).browserDeviceId);
  await computer.tell("household-needed", { binding, peerName: "Phone" });
  const { v: _v, type: _type, ...household } = await computer.waitFor("provide-household");

  // The household has taken the phone in, and the page never hears of it.
  let isJoined = false;
  await phone.page.route("**/api/household-sync", async (route) => {
    const { action } = route.request().postDataJSON();
    if (action !== "join-household") return route.continue();
    // Carries the request to the server and gives the page no answer. `isJoined` is set only once
    // the server has replied, so the reload can't come too early.
    await route.fetch();
    isJoined = true;
  });
  await phone.tell("household-offer", household);
  await expect.poll(() => isJoined).toBe(true);
  // Without this, the reloaded page's own attempt to join would be held back in the same way.
  await phone.page.unroute("**/api/household-sync");
  await phone.page.reload();
  const { receipt } = await phone.waitFor("membership-ready");
  await phone.page.reload();
  // As long as the app hasn't confirmed the membership, the page reports it after each reload. The
  // app may have missed the first report.
  await expect.poll(() => phone.said.filter(({ type }) => type === "membership-ready").length).toBeGreaterThan(1);
  for (const device of [phone, computer]) await device.tell("membership-committed", { receipt });
  await seesBoth(phone.page);
  await seesBoth(computer.page);
});

test("a phone that hears nothing more of its computer for a minute says so, and can try again", async () => {
  const { context, heard } = await openInApp(app, "android", { homeWifi: true });
  const page = await context.newPage();
  // The clock has to be in place before the page loads, so that the minute of silence can be
  // skipped below.
  await page.clock.install();
  await page.goto(app.url + ANDROID_LAUNCH);
  await button(page, "Connect to Windows").click();
  await tellPage(page, "connect", { v: 2, type: "progress", stage: "confirming", message: "Compare the words" });
  await page.getByText("Compare the words").waitFor();
  // One second more than a minute after the last progress message.
  await page.clock.runFor(61_000);
  await page.getByText("This is taking longer than expected.").waitFor();
  // Forgets the first request to connect, so the one found below must come from Retry connection.
  heard.length = 0;
  await button(page, "Retry connection").click();
  await page.getByText("Finding your other device automatically.").waitFor();
  await expect.poll(() => heard.map(({ message }) => message)).toContainEqual(expect.stringContaining('"connect"'));
});

// A desktop page creates the household and the Windows app joins it by code. When a phone then
// asks that computer for a household, it must refuse and say who can do it.
test("a computer that joined somebody else's household can't bring a phone into it", async () => {
  const home = await (await app.newHousehold("desktop")).newPage();
  await home.goto(`${app.url}?screen=account-connections`);
  await button(home, "Manage Devices & Sync").click();
  await home.getByLabel("Provendi Setup").selectOption("Shared household");
  await button(home, "Create household").click();
  await button(home, "New code").click();
  const code = await home.locator("strong.pv-code").innerText();

  const { context, heard } = await openInApp(app, "windows", { homeWifi: true });
  const page = await context.newPage();
  await page.goto(`${app.url}${WINDOWS_LAUNCH}#join-household=${code}`);
  await button(page, "Join household").click();
  await page.getByRole("dialog", { name: "Join This Household?" }).getByRole("button", { name: /^Join/ }).click();
  await page.getByText("Connected. This device has received").waitFor();
  await page.goto(`${app.url}${WINDOWS_LAUNCH}&screen=account-connections`);
  await button(page, "Manage Devices & Sync").click();
  const binding = newSession("device-phone");
  await tellPage(page, "connect", { v: 2, type: "household-needed", binding, peerName: "Phone" });
  await page.getByText("Only the household's home device can connect a phone or tablet.").first().waitFor();
  // Searches the whole of what the app has heard, whatever part of it the message was meant for.
  // The refusal is on the screen by then, so the page has made its decision.
  expect(JSON.stringify(heard)).not.toContain("provide-household");
  // The focus makes the home device look again at who belongs to the household. It has to find two
  // devices, itself and the computer, and no phone.
  await home.evaluate(() => window.dispatchEvent(new Event("focus")));
  await expect.poll(() => home.locator(".pv-device").count()).toBe(2);
});

// Acts as the Windows app that lists phones at the cable. The first phone joins with the code
// meant for it, and the second code is left to expire.
test("a phone at the computer's cable joins under its new name, and a code that nobody uses ends in a sentence", async () => {
  const { context, onHeard } = await openInApp(app, "windows", { usb: true });
  const page = await context.newPage();
  await page.clock.install();
  // Read anew for each answer, so the test changes what the next scan finds by assigning another
  // list.
  let devices: object[] = [];
  const asked: Record<string, unknown>[] = [];
  onHeard(({ to, message }) => {
    const request = message as Record<string, unknown>;
    if (to !== "host" || request.type !== "provendi-usb-household") return;
    asked.push(request);
    const { requestId, action } = request;
    // The answer repeats the request's id and action, which tell the page what it belongs to. It
    // is sent from inside a listener, so nothing waits for it here.
    void sendFromWindows(page, { type: "provendi-usb-household-response", requestId, action, ok: true, devices });
  });
  await page.goto(`${app.url}${WINDOWS_LAUNCH}&screen=account-connections`);
  await button(page, "Manage Devices & Sync").click();
  await page.getByLabel("Provendi Setup").selectOption("Shared household");
  await button(page, "Create household").click();
  await button(page, "Set up through USB").click();
  await page.getByText("No USB-connected Android devices were found.").waitFor();
  const phoneAtCable = { model: "Pixel", suggestedName: " Pixel  9 ", provendiInstalled: true };
  // Of the two phones one has not yet allowed the connection. The page asks for that one to be
  // unlocked, and the pairing below has to go to the other, with serial 2.
  devices = [
    { ...phoneAtCable, serial: "1", state: "unauthorized" },
    { ...phoneAtCable, serial: "2", state: "device" },
  ];
  await button(page, "Scan again").click();
  await page.getByText("Unlock this device and select Allow").waitFor();
  // Typed with two spaces and expected with one: the page tidies the name before it passes it to
  // the app.
  await page.getByLabel("Household device name").fill("Anna's  phone");
  const connect = button(page, "Set up and connect household");
  await connect.click();
  await expect
    .poll(() => asked.at(-1))
    .toMatchObject({ action: "open-pairing", serial: "2", deviceName: "Anna's phone" });

  // Its own app finds computers on the home Wi-Fi, and the code counts all the same.
  const phone = await openInApp(app, "android", { homeWifi: true });
  const opened = await phone.context.newPage();
  // The code and the name are taken from the last request to the app, which is the one that opened
  // the pairing.
  const { pairingCode, deviceName } = asked.at(-1)!;
  await opened.goto(`${app.url}${ANDROID_LAUNCH}#join-household=${pairingCode}~device-name=${deviceName}`);
  await button(opened, "Join household").click();
  await opened.getByRole("dialog", { name: "Join This Household?" }).getByRole("button", { name: /^Join/ }).click();
  await page.getByText("Anna's phone is connected to the household").waitFor();

  await page.getByLabel("Household device name").fill("Kitchen tablet");
  await connect.click();
  await page.getByText("Waiting for Kitchen tablet to confirm").waitFor();
  // Jumps 31 minutes ahead, past the life of the second code, which no device has used.
  await page.clock.fastForward(31 * 60_000);
  await page.getByText("did not confirm the connection before the one-use code expired").waitFor();
});

/**
 * The part of the page's `__pvAiDownloadPins` that the download test uses. `get` gives `undefined`
 * after a release, which the test checks although the type doesn't say so.
 */
interface Pins {
  get(address: string): {
    reader: ReadableStreamDefaultReader<Uint8Array>;
    firstRead: Promise<ReadableStreamReadResult<Uint8Array>>;
    fileName: string;
    size: number;
  };
  release(address: string): void;
}
