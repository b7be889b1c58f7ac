import { type BrowserContextOptions, chromium } from "playwright-core";
import { findChromium } from "../../scripts/chromium";
import { STORAGE_KEYS } from "../../src/storage/keys";
import { installDeviceStore } from "../../src/testing/deviceStore";
import { DEVICES, LONGEST_STEP_MS, markSetupOffered } from "./app";

/** A browser with its profile in this folder, where the next one finds what this one has written to disk. */
export async function openBrowser(
  profile: string,
  { args = [], ...device }: BrowserContextOptions & { args?: string[] } = DEVICES.phone,
) {
  const executablePath = findChromium() ?? undefined;
  const context = await chromium.launchPersistentContext(profile, { ...device, executablePath, args });
  context.setDefaultTimeout(LONGEST_STEP_MS);
  await context.addInitScript(keepWhereEmpty, readOffered());
  return {
    context,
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

function readOffered() {
  const key = STORAGE_KEYS.deviceSettings;
  return { key, value: markSetupOffered(installDeviceStore()).getItem(key) ?? "" };
}

/** Runs in each page, before its own scripts. */
function keepWhereEmpty({ key, value }: { key: string; value: string }): void {
  if (location.protocol.startsWith("http") && localStorage.length === 0) localStorage.setItem(key, value);
}
