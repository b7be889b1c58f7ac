import { afterEach, beforeEach, expect } from "vitest";
import { page } from "vitest/browser";
import { settingsPart } from "../settings/pagePart";
import { createPage, type PageFrame } from "../shell/createPage";
import { ProvendiFrameworkApp } from "../shell/frame/ProvendiFrameworkApp";
import type { PagePart } from "../shell/pagePart";
import { clearStorageExceptDataEpoch } from "../storage/deviceReset";
import { withStoredData } from "../storage/withStoredData";
import { render } from "./render";

let stop: (() => void) | undefined;

beforeEach(async () => {
  // What the page of the test before saves as it goes would end up in this one's store.
  await withStoredData(() => undefined);
  clearStorageExceptDataEpoch();
  history.replaceState(null, "", "/framework/");
});
afterEach(() => {
  stop?.();
  stop = undefined;
});

/** The whole app with these subjects alone, on a device that holds only what the test stored before. */
export async function openApp(...parts: readonly PagePart[]): Promise<PageFrame> {
  const frame = createPage([settingsPart, ...parts]);
  render(<ProvendiFrameworkApp frame={frame} />);
  stop = frame.start();
  await expect.element(page.getByRole("main")).toHaveAttribute("data-provendi-hydrated", "true");
  return frame;
}

/** Presses a screen in the bottom navigation. */
export function choose(label: string): Promise<void> {
  return page.getByRole("navigation", { name: "Primary navigation" }).getByRole("button", { name: label }).click();
}
