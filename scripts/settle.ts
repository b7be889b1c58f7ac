import type { Page } from "playwright-core";

/** Pictures, fonts and what is worked out in the background have arrived. */
export async function settle(page: Page): Promise<void> {
  for (const loading of [".pv-skeleton:visible", ".pv-recipes-loading:visible"]) {
    await page.locator(loading).first().waitFor({ state: "detached" });
    await page.waitForLoadState("networkidle");
    await page.waitForTimeout(350);
  }
}
