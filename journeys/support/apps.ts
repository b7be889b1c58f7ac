import { join } from "node:path";
import type { Page } from "playwright-core";
import { BUILT, DEVICES, type RunningApp } from "./app";

// No installed app exists here. These play the part that a page sees of one, for journeys and by hand.

/** The Android app serves the page itself, always at this address. Only one test file may use the port at a time. */
export const ANDROID_ADDRESS = { host: "127.0.0.1", port: 3093 };
export const ANDROID_LAUNCH =
  "?provendiAndroidVersion=0.2.13&provendiAndroidVersionCode=95&provendiAndroidUpdateFlow=1";
export const WINDOWS_LAUNCH = "?provendiWindowsVersion=0.1.20&provendiWindowsBuild=0.1.0-20260101000000-0a1b2c3d";

const AGENTS = {
  android: DEVICES.phone.userAgent,
  windows:
    "Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Safari/537.36 ProvendiWindows/0.1.20",
};

export type AppPlatform = keyof typeof AGENTS;

/** What an app offers its page. The oldest ones only open it, and name themselves in its address. */
export interface AppAbilities {
  readonly updates?: boolean;
  readonly homeWifi?: boolean;
  readonly usb?: boolean;
}

export interface Heard {
  readonly to: "content" | "updates" | "connection" | "host";
  readonly message: unknown;
}

/** A new household's device whose pages run inside an app. `heard` has what they have told it, over all reloads. */
export async function openInApp(
  app: Pick<RunningApp, "newHousehold">,
  platform: AppPlatform,
  { updates = true, homeWifi = false, usb = false }: AppAbilities = {},
) {
  const context = await app.newHousehold(platform === "android" ? "phone" : "desktop", { userAgent: AGENTS[platform] });
  // Run by hand, tsx marks functions with this name.
  await context.addInitScript("globalThis.__name ??= (named) => named");
  const heard: Heard[] = [];
  const listeners: ((entry: Heard) => void)[] = [];
  await context.exposeFunction("provendiAppHears", (to: Heard["to"], message: unknown) => {
    const entry = { to, message };
    heard.push(entry);
    for (const listen of listeners) listen(entry);
  });
  if (platform === "android") {
    const scripts = ["native-download-pin", ...(updates || homeWifi ? ["native-installed"] : [])];
    for (const name of scripts) await context.addInitScript({ path: join(BUILT, `${name}.js`) });
  }
  await context.addInitScript(offerApp, { platform, updates, homeWifi, usb });
  return {
    context,
    heard,
    onHeard: (listen: (entry: Heard) => void) => void listeners.push(listen),
  };
}

/** Runs in the page, before its own scripts. */
function offerApp({ platform, updates, homeWifi, usb }: Required<AppAbilities> & { platform: AppPlatform }): void {
  const scope = window as unknown as Record<string, unknown>;
  const hear = (to: string) => ({
    postMessage: (message: unknown) => void (scope.provendiAppHears as (...given: unknown[]) => void)(to, message),
  });
  if (platform === "android") scope.ProvendiAIContentReady = hear("content");
  else {
    const webview = Object.assign(new EventTarget(), hear("host"));
    scope.chrome = Object.assign((scope.chrome as object | undefined) ?? {}, { webview });
    if (updates || homeWifi) scope.ProvendiAIConnectionMode = "windows";
    if (homeWifi) scope.ProvendiAIConnectVersion = 2;
    if (usb) scope.__provendiUsbHouseholdSetupVersion = 1;
  }
  if (updates) scope.ProvendiAIUpdates = hear("updates");
  if (homeWifi) scope.ProvendiAIConnection = hear("connection");
}

/** What the app says of its updates, or of another device on the home Wi-Fi. */
export function tellPage(page: Page, about: "update-status" | "connect", detail: object): Promise<void> {
  return page.evaluate(([name, said]) => void window.dispatchEvent(new CustomEvent(name, { detail: said })), [
    `provendi-ai-${about}`,
    detail,
  ] as const);
}

/** Messages of the Windows app, all in one task of the page. */
export function sendFromWindows(page: Page, ...messages: unknown[]): Promise<void> {
  return page.evaluate((all) => {
    const { webview } = (window as unknown as { chrome: { webview: EventTarget } }).chrome;
    for (const data of all) webview.dispatchEvent(new MessageEvent("message", { data }));
  }, messages);
}
