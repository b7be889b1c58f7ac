import { fileURLToPath } from "node:url";
import { chromium } from "playwright-core";
import { bundleScript } from "../scripts/bundle";
import { findChromium } from "../scripts/chromium";

/** Calls functions of a module of this folder in a real browser, each in a page of its own, and gives their answers. */
export async function runInBrowser(file: string, functions: readonly string[]): Promise<unknown[]> {
  const content = await bundleScript(fileURLToPath(new URL(file, import.meta.url)), "measured");
  // Measurements of memory call the garbage collection themselves.
  const args = ["--js-flags=--expose-gc"];
  const browser = await chromium.launch({ executablePath: findChromium() ?? undefined, args });
  try {
    const context = await browser.newContext();
    // Any origin will do, as long as it has a store.
    await context.route("**/*", (route) => route.fulfill({ contentType: "text/html", body: "<!doctype html>" }));
    const answers: unknown[] = [];
    for (const name of functions) {
      const page = await context.newPage();
      await page.goto("http://bench.localhost/");
      await page.addScriptTag({ content });
      answers.push(await page.evaluate(`measured.${name}()`));
    }
    return answers;
  } finally {
    await browser.close();
  }
}
