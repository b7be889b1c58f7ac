import { mkdtempSync } from "node:fs";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { FastifyInstance } from "fastify";
import { type BrowserContext, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { findChromium } from "../../scripts/chromium";
import { createAppServer } from "../../server/app";
import { openPublicPage } from "../../server/publicPage";
import { readSettingsRecords } from "../../src/settings/settings";
import { CURRENT_DEVICE_SETUP_VERSION, STORAGE_KEYS } from "../../src/storage/keys";
import { LOOSE_WRITE } from "../../src/storage/turns";
import { installDeviceStore } from "../../src/testing/deviceStore";

/** Dialogs stand still at once, so that no tap waits for them. Whoever tests what moves asks for `MOVING`. */
const STILL = { reducedMotion: "reduce" } satisfies BrowserContextOptions;
export const MOVING = { reducedMotion: "no-preference" } satisfies BrowserContextOptions;

const agent = (device: string) =>
  `Mozilla/5.0 (Linux; Android 15; ${device}) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0`;

/** For a new device that is still offered its setup. All others were offered it before. */
export const NOT_OFFERED_SETUP = { storageState: { cookies: [], origins: [] } } satisfies BrowserContextOptions;

/** What can't be read stays as it is. */
export function markSetupOffered(store: Storage): Storage {
  const { device } = readSettingsRecords();
  const offered = { ...device.value, deviceSetupPromptedVersion: CURRENT_DEVICE_SETUP_VERSION };
  if (device.status !== "malformed") store.setItem(STORAGE_KEYS.deviceSettings, JSON.stringify(offered));
  return store;
}

/** The app lays its screens out by the kind of device that the browser names. */
export const DEVICES = {
  phone: {
    ...STILL,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    userAgent: `${agent("Pixel 9")} Mobile Safari/537.36`,
  },
  tablet: {
    ...STILL,
    viewport: { width: 820, height: 1180 },
    hasTouch: true,
    userAgent: `${agent("Pixel Tablet")} Safari/537.36`,
  },
  desktop: { ...STILL, viewport: { width: 1280, height: 860 } },
} satisfies Record<string, BrowserContextOptions>;

export type Device = keyof typeof DEVICES;

/** A step on a busy machine takes far longer than on a quiet one. */
export const LONGEST_STEP_MS = 120_000;

export const BUILT = join(import.meta.dirname, "../../dist/client");

/** In journeys, a site on this address plays the open web. */
export const WEB_ADDRESS = "127.0.0.2";
const openLocalSite: typeof openPublicPage = (address, options) =>
  openPublicPage(address, { ...options, isAllowed: (ip) => ip === WEB_ADDRESS });

/**
 * Gives each page of a device a window of its own. As tabs of one window, the browser would draw all but the front one
 * once a second, and every tap there waits for that.
 */
function openWindows(context: BrowserContext): void {
  const openFirst = context.newPage.bind(context);
  let count = 0;
  context.newPage = async () => {
    const [first] = context.pages();
    if (!first) return openFirst();
    const devtools = await context.newCDPSession(first);
    const { browserContextId } = (await devtools.send("Target.getTargetInfo")).targetInfo;
    count += 1;
    const url = `about:blank#${count}`;
    const opened = context.waitForEvent("page", (page) => page.url() === url);
    await devtools.send("Target.createTarget", { url, newWindow: true, browserContextId });
    await devtools.detach();
    return opened;
  };
}

type StoredState = Exclude<BrowserContextOptions["storageState"], string | undefined>;

/**
 * Playwright closes the page that fills a new profile's store as soon as it has written. A busy browser then loses the
 * last of it. Another document hears of a text once the browser itself has it, and of the last one after all others.
 */
async function fillStore(context: BrowserContext, { origin, localStorage: texts }: StoredState["origins"][number]) {
  const page = await context.newPage();
  await page.route("**/*", (route) => route.fulfill({ contentType: "text/html", body: "" }));
  await page.goto(origin);
  await page.evaluate(async (texts) => {
    const { contentWindow: listener } = document.body.appendChild(document.createElement("iframe"));
    const all = new Promise<void>((resolve) => {
      listener?.addEventListener("storage", ({ key }) => key === texts.at(-1)?.name && resolve());
    });
    for (const { name, value } of texts) localStorage.setItem(name, value);
    if (texts.length > 0) await all;
  }, texts);
  await page.close();
}

/** Who answers for the user's AI accounts and for the product databases. */
type AccountOptions = Pick<Parameters<typeof createAppServer>[0], "geminiAddress" | "productDatabases" | "userAi">;

async function serve(
  folder: string,
  port: number,
  dataFolder: string,
  accounts: AccountOptions,
): Promise<FastifyInstance> {
  const server = await createAppServer({ folder, dataFolder, openPage: openLocalSite, ...accounts });
  await server.listen({ host: "localhost", port });
  return server;
}

/**
 * The built app on a port of its own, in a real browser. Each household is a fresh browser profile. On plain "localhost"
 * it has no offline worker, which fetches the whole build for each: journeys that always have their server do without.
 */
export async function startApp({
  folder = BUILT,
  host = "provendi.localhost",
  port: wantedPort = 0,
  browserArgs = [] as string[],
  ...accounts
}: { folder?: string; host?: string; port?: number; browserArgs?: string[] } & AccountOptions = {}) {
  const dataFolder = mkdtempSync(join(tmpdir(), "provendi-data-"));
  let server = await serve(folder, wantedPort, dataFolder, accounts);
  const { port } = server.server.address() as AddressInfo;
  const url = `http://${host}:${port}/framework/`;
  const browser = await chromium.launch({ executablePath: findChromium() ?? undefined, args: browserArgs });

  const looseWrites: string[] = [];
  async function openProfile(options: BrowserContextOptions): Promise<BrowserContext> {
    // A page without scripts reads no store, and could fill none.
    const hasStore = typeof options.storageState === "object" && options.javaScriptEnabled !== false;
    const stored = hasStore ? (options.storageState as StoredState) : undefined;
    const context = await browser.newContext({ ...options, storageState: undefined });
    context.setDefaultTimeout(LONGEST_STEP_MS);
    await context.addCookies(stored?.cookies ?? []);
    for (const origin of stored?.origins ?? []) await fillStore(context, origin);
    openWindows(context);
    context.on("console", (message) => {
      if (message.text().includes(LOOSE_WRITE)) looseWrites.push(message.text());
    });
    return context;
  }

  async function stopServer(): Promise<void> {
    const closed = server.close();
    // The browser opens connections in advance. They would hold the server up.
    server.server.closeAllConnections();
    await closed;
  }

  const keep = (store: Storage): BrowserContextOptions["storageState"] => {
    const localStorage = Array.from({ length: store.length }, (_, index) => {
      const name = store.key(index) ?? "";
      return { name, value: store.getItem(name) ?? "" };
    });
    return { cookies: [], origins: [{ origin: new URL(url).origin, localStorage }] };
  };

  /** A new household's device. */
  const newHousehold = (device: Device = "phone", options: BrowserContextOptions = {}): Promise<BrowserContext> =>
    openProfile({ ...DEVICES[device], storageState: keep(markSetupOffered(installDeviceStore())), ...options });

  return {
    url,
    stopServer,
    /** The server again, at the same address but perhaps with another build. */
    async restartServer(served = folder) {
      await stopServer();
      server = await serve(served, port, dataFolder, accounts);
    },
    newHousehold,
    /** The device of a household that has kept the records that `fill` writes into the device store. */
    openHousehold(device: Device, fill: () => void, options: BrowserContextOptions = {}): Promise<BrowserContext> {
      const store = installDeviceStore();
      fill();
      // The device says for itself what it is.
      store.removeItem(STORAGE_KEYS.deviceProfile);
      return newHousehold(device, { storageState: keep(markSetupOffered(store)), ...options });
    },
    /** A page of a new household, already on the app's address, with the script errors so far. */
    async open(device: Device = "phone", path = ""): Promise<Page & { scriptErrors: string[] }> {
      const context = await newHousehold(device);
      const page = Object.assign(await context.newPage(), { scriptErrors: [] as string[] });
      page.on("pageerror", (error) => page.scriptErrors.push(String(error)));
      await page.goto(url + path);
      return page;
    },
    async close() {
      await browser.close();
      await stopServer();
      if (looseWrites.length > 0) throw new Error(looseWrites.join("\n"));
    },
  };
}

export type RunningApp = Awaited<ReturnType<typeof startApp>>;
