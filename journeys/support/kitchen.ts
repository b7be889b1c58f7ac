import { fileURLToPath } from "node:url";
import type { Page } from "playwright-core";
import { bundleScript } from "../../scripts/bundle";
import { lazy } from "../../src/base/lazy";

type Kitchen = typeof import("./kitchen.page");

const script = lazy(() => bundleScript(fileURLToPath(new URL("./kitchen.page.ts", import.meta.url))));

/** Gives the function that calls those of `kitchen.page.ts` in a page of the app's address. */
export async function openKitchen(page: Page) {
  await page.addScriptTag({ content: await script() });
  return <Name extends keyof Kitchen>(name: Name, ...given: Parameters<Kitchen[Name]>) =>
    page.evaluate<Awaited<ReturnType<Kitchen[Name]>>>(`provendi.${name}(...${JSON.stringify(given)})`);
}
