import type { BrowserContext, Page } from "playwright-core";

/** What a page has as soon as it takes input. */
export const USABLE = '[data-provendi-hydrated="true"]';

/** Has every page note when it first has such an element. Asked from outside, it would answer only when it is idle. */
export async function markFirst(context: BrowserContext, selector: string): Promise<void> {
  await context.addInitScript((wanted) => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector(wanted)) return;
      performance.mark("first");
      observer.disconnect();
    }).observe(document, { attributes: true, childList: true, subtree: true });
  }, selector);
}

/** Opens the address and gives the milliseconds until the page had its element. */
export async function openUntilFirst(page: Page, url: string): Promise<number> {
  await page.goto(url);
  const mark = await page.waitForFunction(() => performance.getEntriesByName("first")[0]?.startTime);
  return (await mark.jsonValue()) ?? Number.NaN;
}

/** How many kilobytes a new page fetches of such files, compressed as they are, before it takes input. */
export async function measureFetched(context: BrowserContext, url: string, extension: string): Promise<number> {
  await markFirst(context, USABLE);
  const page = await context.newPage();
  const usableAt = await openUntilFirst(page, url);
  const bytes = await page.evaluate(
    ([usable, ending]) =>
      (performance.getEntriesByType("resource") as PerformanceResourceTiming[])
        .filter(({ name, startTime }) => name.endsWith(ending) && startTime < usable)
        .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
    [usableAt, extension] as const,
  );
  if (bytes === 0) throw new Error(`The page fetched no ${extension} file.`);
  return bytes / 1000;
}

/** Devices & Sync, with what a household needs. */
export async function openDevices(context: BrowserContext, url: string): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`${url}?screen=account-connections`);
  await page.getByRole("button", { name: "Manage Devices & Sync" }).click();
  await page.getByLabel("Provendi Setup").selectOption("Shared household");
  return page;
}

/** Makes this device the first of a new household. */
export async function startHousehold(context: BrowserContext, url: string): Promise<void> {
  const page = await openDevices(context, url);
  await page.getByRole("button", { name: "Create household" }).click();
  await page.getByText("(this device)").waitFor();
  await page.close();
}
