import type { BrowserContextOptions, Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type Device, NOT_OFFERED_SETUP, type RunningApp, startApp } from "./support/app";
import { openInApp } from "./support/apps";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp({ browserArgs: ["--use-fake-device-for-media-stream"] });
});
afterAll(() => app.close());

async function openNew(device: Device, path = "", options: BrowserContextOptions = {}) {
  const context = await app.newHousehold(device, { ...NOT_OFFERED_SETUP, ...options });
  const page = await context.newPage();
  await page.goto(app.url + path);
  return page;
}
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();
/** Goes on to the next question, which comes once the answer is saved. */
async function goOn(page: Page): Promise<void> {
  const readStep = () => page.locator(".pv-setup-progress").getAttribute("aria-label");
  const before = await readStep();
  await page.locator('.pv-setup-actions [data-setup-default="true"]').click();
  await expect.poll(readStep).not.toBe(before);
}
const dialogs = (page: Page) => page.getByRole("dialog");
const begin = (page: Page) => press(page, "Click here to start");

test("what was shared with a new device comes first, and the next start offers the setup", async () => {
  const page = await openNew("phone", "?sharedCapture=1&title=Soup&url=https%3A%2F%2Fsoup.example%2Fpea");
  await dialogs(page).waitFor();
  await page.waitForLoadState("networkidle");
  expect(await page.getByText("Welcome to Provendi!").count()).toBe(0);
  await page.goto(app.url);
  await page.getByText("Welcome to Provendi!").waitFor();
  await page.context().close();
});

test("of two windows, one offers a new device its setup, once; Settings has it until it is finished", async () => {
  const context = await app.newHousehold("phone", NOT_OFFERED_SETUP);
  const pages = [await context.newPage(), await context.newPage()];
  await Promise.all(pages.map((page) => page.goto(app.url)));
  const countOffers = async () => (await Promise.all(pages.map((page) => dialogs(page).count()))).join("");
  await expect.poll(countOffers).toMatch(/10|01/);
  const page = pages[(await dialogs(pages[0]!).count()) === 1 ? 0 : 1]!;
  await press(page, "Not now");
  await press(page, "Exit setup");
  await expect.poll(countOffers).toBe("00");

  await press(page, "Open menu");
  await dialogs(page).getByRole("button", { name: "Settings", exact: true }).click();
  await page.getByRole("button", { name: "Setup & Permissions" }).click();
  await page.getByText("Needs setup").waitFor();
  expect(await dialogs(page).count()).toBe(1);
  await press(page, "Run setup");
  await begin(page);
  await context.close();
});

test("alone and without a network, a small phone that takes what is recommended is set up to the end, and opens on the chosen screen", async () => {
  const page = await openNew("phone", "", { viewport: { width: 360, height: 640 } });
  await begin(page);
  const recommended = page.getByRole("radio", { name: "(Recommended)" }).locator("strong");
  const bar = page.locator(".pv-setup-actions");
  const isAboveBar = async (shown: Locator) => {
    const [box, edge] = [await shown.boundingBox(), await bar.boundingBox()];
    // Either may end on half a pixel.
    return box !== null && edge !== null && box.y + box.height < edge.y + 1;
  };
  await expect.poll(() => isAboveBar(recommended)).toBe(true);
  // What the browser says at its start is kept until somebody wants it.
  await page.evaluate(() => {
    const offer = { prompt: async () => {}, userChoice: Promise.resolve({ outcome: "accepted" }) };
    window.dispatchEvent(Object.assign(new Event("beforeinstallprompt", { cancelable: true }), offer));
  });
  await page.context().setOffline(true);
  await goOn(page);
  await page.getByLabel("Open Provendi on").selectOption("Shop");
  await goOn(page);
  await press(page, "Install");
  await page.getByText("Installed on this device.").waitFor();
  await goOn(page);
  const alone = page.getByRole("button", { name: "Use this phone by itself" });
  await expect.poll(() => isAboveBar(alone)).toBe(true);
  await alone.click();
  await press(page, "Allow microphone");
  await page.getByText("Microphone permission is blocked.").waitFor();
  await page.context().grantPermissions(["microphone"]);
  const tracks = await page.evaluateHandle(() => {
    const taken: MediaStreamTrack[] = [];
    const devices = navigator.mediaDevices;
    const ask = devices.getUserMedia.bind(devices);
    devices.getUserMedia = async (wanted) => {
      const stream = await ask(wanted);
      taken.push(...stream.getTracks());
      return stream;
    };
    return taken;
  });
  await press(page, "Allow microphone");
  await page.getByText("Microphone access is ready").waitFor();
  expect(await tracks.evaluate((taken) => taken.map(({ readyState }) => readyState))).toEqual(["ended"]);
  await goOn(page);
  await page.getByText("Not required").waitFor();
  await press(page, "Finish setup");
  await expect.poll(() => dialogs(page).count()).toBe(0);
  await page.context().setOffline(false);
  await page.goto(app.url);
  await page.locator('.pv-bottom-nav [aria-current="page"]', { hasText: "Shop" }).waitFor();
  await page.context().close();
});

test("a computer makes the household, and a phone joins it by an invitation with its name, at one tap after the code", async () => {
  const home = await openNew("desktop");
  await begin(home);
  for (let step = 0; step < 3; step += 1) await goOn(home);
  await press(home, "Create household");
  await home.getByText("Household ready.").waitFor();
  const code = await home.locator("strong.pv-code").innerText();

  const phone = await openNew("phone", `#join-household=${code.toLowerCase()}~device-name=Anna%27s%20Phone`);
  await press(phone, "Join household");
  await phone.getByText("This device will join as “Anna's Phone”.").waitFor();
  await press(phone, "Join Household");
  await phone.getByText("Connected. This device has received").waitFor();
  await goOn(phone);
  await goOn(phone);
  await press(phone, "Finish setup");

  const late = await openNew("phone", `#join-household=${code}`);
  await press(late, "Join household");
  await press(late, "Join Household");
  await late.getByRole("alert").waitFor();
  expect(await late.getByLabel("Household connection code").inputValue()).toBe(code);

  await phone.goto(`${app.url}#join-household=ABC234`);
  await phone.getByText("This device already belongs to").waitFor();
  await phone.getByText("Anna's Phone").first().waitFor();

  await press(phone, "Change uses");
  await begin(phone);
  await phone.getByRole("radio", { name: "Independent device" }).click();
  await press(phone, "Continue");
  await press(phone, "Unlink and Continue");
  await phone.getByRole("heading", { name: "What will this device be used for?" }).waitFor();
  await Promise.all([home, phone, late].map((page) => page.context().close()));
});

test("on a full device the last step stays, and says why", async () => {
  const page = await openNew("desktop");
  await begin(page);
  await page.getByRole("radio", { name: "Independent device" }).click();
  for (let step = 0; step < 5; step += 1) await goOn(page);
  await page.evaluate(() => {
    for (let size = 1_000_000; size > 0; size = Math.floor(size / 2)) {
      try {
        for (let index = 0; ; index += 1) localStorage.setItem(`filler-${size}-${index}`, "x".repeat(size));
      } catch {}
    }
  });
  await press(page, "Finish setup");
  await page.getByRole("alert").waitFor();
  await press(page, "Close dialog");
  await press(page, "Exit setup");
  await expect.poll(() => dialogs(page).count()).toBe(0);
  await page.context().close();
});

test("an app that connects devices by itself begins with that, and its setup has this way, too", async () => {
  const newHousehold: typeof app.newHousehold = (device, options) =>
    app.newHousehold(device, { ...options, ...NOT_OFFERED_SETUP });
  const { context } = await openInApp({ newHousehold }, "windows", { homeWifi: true });
  const page = await context.newPage();
  await page.goto(app.url);
  await press(page, "Open menu");
  await dialogs(page).getByRole("button", { name: "Settings", exact: true }).click();
  await page.getByRole("button", { name: "Setup & Permissions" }).click();
  await press(page, "Run setup");
  await begin(page);
  await page.getByRole("radio", { name: "Connected household device" }).click();
  for (let step = 0; step < 3; step += 1) await goOn(page);
  await page.getByRole("heading", { name: "Home Wi-Fi connection" }).waitFor();
  expect(await page.getByLabel("Household connection code").count()).toBe(0);
  await page.evaluate(() => {
    location.hash = "join-household=abc234";
  });
  await expect.poll(() => page.getByLabel("Household connection code").inputValue()).toBe("ABC234");
  await context.close();
});
