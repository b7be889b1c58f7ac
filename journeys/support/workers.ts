import type { Page } from "playwright-core";
import { expect } from "vitest";

/** The build that the document belongs to. */
export const buildOf = (page: Page) => page.locator('meta[name="provendi-build"]').getAttribute("content");

/** Waits until a build's offline worker serves the page. */
export async function isServedBy(page: Page, buildId: string | null): Promise<void> {
  await page.waitForFunction((id) => navigator.serviceWorker.controller?.scriptURL.endsWith(`?v=${id}`), buildId);
}

/** Waits until a build's worker stands ready to take its turn, or has had it. */
export async function isInstalled(page: Page, buildId: string): Promise<void> {
  const isReady = () =>
    page.evaluate(async (id) => {
      const { waiting, active } = await navigator.serviceWorker.ready;
      return [waiting, active].some((worker) => worker?.scriptURL.endsWith(`?v=${id}`));
    }, buildId);
  await expect.poll(isReady).toBe(true);
}

interface WorkerVersion {
  versionId: string;
  scriptURL: string;
  runningStatus: string;
}

/**
 * Ends a build's worker, as the browser does when it was idle for half a minute. Only then is it sure to make way: a
 * request under way at the wrong moment puts that off.
 */
export async function endWorker(page: Page, buildId: string | null): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  devtools.on("ServiceWorker.workerVersionUpdated", ({ versions }: { versions: WorkerVersion[] }) => {
    for (const { versionId, scriptURL, runningStatus } of versions) {
      if (!scriptURL.endsWith(`?v=${buildId}`) || runningStatus !== "running") continue;
      devtools.send("ServiceWorker.stopWorker", { versionId }).catch(() => {});
    }
  });
  await devtools.send("ServiceWorker.enable");
}
