import { fileURLToPath } from "node:url";
import { chromium, type Page } from "playwright-core";
import { bundleScript } from "../../scripts/bundle";
import { findChromium } from "../../scripts/chromium";
import { lazy } from "../../src/base/lazy";
import { DEVICES, LONGEST_STEP_MS } from "./app";

type Kitchen = typeof import("./kitchen.page");

const script = lazy(() => bundleScript(fileURLToPath(new URL("./kitchen.page.ts", import.meta.url))));

/** Gives the function that calls those of `kitchen.page.ts` in a page of the app's address. */
export async function openKitchen(page: Page) {
  await page.addScriptTag({ content: await script() });
  return <Name extends keyof Kitchen>(name: Name, ...given: Parameters<Kitchen[Name]>) =>
    page.evaluate<Awaited<ReturnType<Kitchen[Name]>>>(`provendi.${name}(...${JSON.stringify(given)})`);
}

/** A phone's browser with its profile in this folder, where the next one finds what this one has written to disk. */
export async function openBrowser(profile: string) {
  const executablePath = findChromium() ?? undefined;
  const context = await chromium.launchPersistentContext(profile, { ...DEVICES.phone, executablePath });
  context.setDefaultTimeout(LONGEST_STEP_MS);
  return {
    page: context.pages()[0]!,
    close: () => context.close(),
    /** Ends all its processes at once, as an empty battery does. */
    async kill(): Promise<void> {
      const closed = new Promise((resolve) => context.once("close", resolve));
      const session = await context.browser()!.newBrowserCDPSession();
      const { processInfo } = await session.send("SystemInfo.getProcessInfo");
      for (const { id } of processInfo) process.kill(id, "SIGKILL");
      await closed;
    },
  };
}
