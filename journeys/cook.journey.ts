/*
 * Follows one recipe through cooking while the build files can no longer be fetched, then checks
 * that the pantry is reduced a single time. The stock of rice is read before and after through the
 * page's own ingredient list, so the test sees what a cook would see. Order matters: the page must
 * have finished loading before its files are taken away, and they are given back before the final
 * reload.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { fillKitchen } from "../src/testing/kitchen/fillKitchen";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  // On localhost there is no offline worker: every file comes from the server.
  app = await startApp({ host: "localhost" });
});
afterAll(() => app.close());

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

/**
 * Opens the ingredient list over the current view and closes it again, so the caller carries on
 * where it was. The list must not be open already.
 */
async function readStock(page: Page, ingredient: string): Promise<string> {
  await button(page, "Ingredients").tap();
  const line = page
    .getByRole("dialog", { name: "Ingredients" })
    .getByTitle(`Open matched pantry ingredient: ${ingredient}`);
  const stock = await line.locator(".pv-stock-badge").innerText();
  await button(page, "Close").tap();
  // The badge may hold several lines and the amount is the last: "Rice", a line break and "2 kg"
  // would give "2 kg".
  return stock.split("\n").at(-1)!;
}

test("a recipe is followed from Home to its last step and taken off the pantry once, also after a release", async () => {
  const page = await (await app.openHousehold("phone", fillKitchen)).newPage();
  await page.goto(app.url);
  await page.locator(".pv-recipe-card:visible", { hasText: "Lentil and tomato curry" }).first().tap();
  await page.getByRole("dialog").getByRole("button", { name: "Cook", exact: true }).tap();
  const step = page.locator(".pv-step-text");
  await step.getByText("Fry the chopped onion").waitFor();
  // Files still on their way would be caught by the 404 below, and the test would then fail for a
  // page that had never finished loading.
  await page.waitForLoadState("networkidle");
  // The server has a newer build, and this one's files are gone.
  await page.route("**/build/**", (route) => route.fulfill({ status: 404 }));

  await button(page, "Next Step").tap();
  await step.getByText("Add lentils").waitFor();
  await page.getByText("300 gram Lentils").waitFor();
  await button(page, "All ingredients").tap();
  await page.getByTitle("Open matched pantry ingredient: Rice").tap();
  await page.getByRole("dialog", { name: "Rice" }).waitFor();
  await button(page, "Close viewer").tap();
  await button(page, "Close").tap();
  await step.getByText("Add lentils").waitFor();
  await button(page, "Steps / Method").tap();
  await page.getByRole("button", { name: "Serve with the rice." }).tap();
  await step.getByText("Serve with the rice.").waitFor();

  await page.getByRole("spinbutton", { name: "Seconds" }).fill("2");
  await page.getByRole("spinbutton", { name: "Minutes" }).fill("0");
  await button(page, "Start timer").tap();
  // The timer was started on another step, so the clock has to be followed from here.
  await button(page, "Previous Step").tap();
  // The time is in sight wherever one reads.
  const clock = page.locator(".pv-cook-clock");
  await clock.getByText("Time is up.").waitFor();
  await clock.getByText("Silence").tap();
  await clock.getByText("Time is up.").tap();
  await page.getByText("Time is up. Alarm silenced.").waitFor();
  // Once the finished timer itself is in view, the separate clock must be gone.
  await clock.waitFor({ state: "detached" });
  await button(page, "Next Step").tap();

  expect(await readStock(page, "Rice")).toBe("2 kg");
  await page.getByRole("spinbutton", { name: "Servings" }).fill("2");
  await button(page, "Made This").tap();
  await page.getByRole("dialog", { name: "Cooking Complete" }).getByText("7 Pantry items deducted.").waitFor();
  await button(page, "Close").tap();
  // Two servings take 150 g of rice: 2 kg less 0.15 kg leaves 1.85 kg.
  expect(await readStock(page, "Rice")).toBe("1.85 kg");
  await button(page, "Cook").tap();
  // Coming back to the recipe must not offer the deduction a second time.
  expect(await button(page, "Cooking saved").isDisabled()).toBe(true);
  await step.getByText("Serve with the rice.").waitFor();
  await button(page, "Home").tap();
  await button(page, "Cook").tap();
  await page.getByText("No recipe selected").waitFor();
  await button(page, "Home").tap();

  await page.unroute("**/build/**");
  // With the files back, a fresh start must not bring the finished recipe back either.
  await page.reload();
  await button(page, "Cook").tap();
  await page.getByText("No recipe selected").waitFor();
});
