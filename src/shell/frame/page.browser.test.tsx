/*
 * Runs the whole page in a real browser and checks what a user meets: leaving and returning to
 * screens, dialogs, scrolling, focus, kept values and failed loading. Each test opens the app
 * through openApp, at times with small page parts whose load functions succeed or fail on demand.
 * It then acts through the visible controls, the browser's history or the returned shell. Where
 * the page answers later, the checks poll or wait for an element, so the order of the steps
 * matters.
 */
import "../ui/styles/kit.css";
import { useState } from "react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DATA_EPOCH_STORAGE_KEY } from "../../storage/dataEpoch";
import { getDeviceStore } from "../../storage/deviceStore";
import { keepWindowValue } from "../../storage/windowStore";
import { choose, openApp } from "../../testing/openApp";
import type { CookCheck } from "../cookOpening";
import type { KeptValue } from "../kept";
import { PENDING_IMPORT_RECIPE_ID_KEY } from "../navigation/router";
import { type PagePart, screenPart } from "../pagePart";
import { ModalDialog } from "../ui";

/** Stand-ins for subjects, as small as the page's behaviour allows. */
const importReview: PagePart = {
  screens: [
    screenPart({
      id: "import-review",
      load: async () => ({ default: ReviewStandIn }),
      // Any edit reports the review as dirty, which is what makes the page ask before it leaves
      // the screen.
      useProps: ({ reportReview }) => ({ onEdit: () => reportReview({ dirty: true }) }),
    }),
  ],
  actions: () => ({ discardImportDraft: async () => ({ ok: true }) }),
};

/**
 * The input is uncontrolled, so its text lives in the element alone. Finding Soup again proves
 * that the screen was not mounted anew.
 */
function ReviewStandIn({ onEdit }: { onEdit: () => void }) {
  return <input aria-label="Recipe title" onChange={onEdit} />;
}

const recipes: PagePart = {
  screens: [
    screenPart({
      id: "recipes",
      load: async () => ({ default: RecipesStandIn }),
      useProps: () => ({}),
      // Having this function is what makes the screen a lasting one. Its result doesn't change, so
      // the content is never mounted anew.
      useLastingKey: () => "",
    }),
  ],
};

/**
 * Keeps its open state locally, so the dialog can only still be open later if the screen stayed
 * mounted. The block of 3000 pixels gives the window room to scroll to 900.
 */
function RecipesStandIn() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Organise books
      </button>
      <ModalDialog open={open} title="Recipe books" onClose={() => setOpen(false)}>
        <button type="button">Rename</button>
      </ModalDialog>
      <div style={{ height: 3000 }} />
    </>
  );
}

const heading = (name: string) => page.getByRole("heading", { level: 1, name });
const dialog = (name: string) => page.getByRole("dialog", { name });

beforeEach(() => keepWindowValue(PENDING_IMPORT_RECIPE_ID_KEY, null));
afterEach(() => void vi.useRealTimers());

test("the page takes input before it fetches the code of its screen", async () => {
  const tookInput: unknown[] = [];
  const load = async () => {
    // Read at the moment the code is asked for. A page that fetched first would leave something
    // other than "true" in the list, and a second fetch would add a second entry.
    tookInput.push(page.getByRole("main").element().getAttribute("data-provendi-hydrated"));
    return { default: () => null };
  };
  await openApp({ screens: [screenPart({ id: "dashboard", load, useProps: () => ({}) })] });
  await expect.poll(() => tookInput).toEqual(["true"]);
});

test("unsaved changes outlive the browser's Back until they are discarded, and never come back", async () => {
  const { page: shell } = await openApp(importReview);
  await choose("Recipes");
  await choose("Pantry");
  // The history now holds Home at 0, Recipes at 1, Pantry at 2 and the review at 3.
  shell.navigateToScreen("import-review");
  const title = page.getByRole("textbox", { name: "Recipe title" });
  await userEvent.type(title, "Soup");

  history.back();
  await dialog("Leave Import Review?").getByRole("button", { name: "Keep reviewing" }).click();
  await expect.element(title).toHaveValue("Soup");

  history.back();
  await dialog("Leave Import Review?").getByRole("button", { name: "Discard and leave" }).click();
  await expect.element(heading("Pantry")).toBeVisible();
  history.forward();
  // The heading is Pantry before and after this step, so only the index tells that the move
  // forward has happened. Entry 3 now shows Pantry instead of the review, and two steps back from
  // it lead to Recipes at 1.
  await expect.poll(() => history.state.provendiHistoryIndex).toBe(3);
  await expect.element(heading("Pantry")).toBeVisible();
  history.go(-2);
  await expect.element(heading("Recipes")).toBeVisible();
});

test("a dialog on the kept Recipes screen waits unseen and out of reach", async () => {
  await openApp(recipes);
  await choose("Recipes");
  await page.getByRole("button", { name: "Organise books" }).click();
  await expect.element(dialog("Recipe books")).toBeVisible();
  history.back();
  await expect.element(heading("Home")).toBeVisible();
  await choose("Pantry");
  // Taken straight from the document, because a query by role passes over hidden elements. If the
  // button were gone, the visibility check below would get undefined and fail.
  const rename = document.querySelector<HTMLElement>(".pv-dialog-body button");
  const reached = new Set<Element | null>();
  for (let presses = 0; presses < 12; presses += 1) {
    await userEvent.tab();
    reached.add(document.activeElement);
  }
  // Shows that the focus really travelled. Had Tab stayed on one element, the next check would
  // pass without proving anything.
  expect(reached.size).toBeGreaterThan(4);
  expect(reached).not.toContain(rename);
  expect(rename?.checkVisibility()).toBe(false);

  await choose("Recipes");
  await expect.element(dialog("Recipe books")).toBeVisible();
  await expect.element(dialog("Recipe books").getByRole("button", { name: "Rename" })).toBeVisible();
});

test("screens open at their top; the kept one where the reader left it", async () => {
  await openApp(recipes);
  await choose("Recipes");
  window.scrollTo(0, 900);
  await expect.poll(() => window.scrollY).toBe(900);
  await choose("Pantry");
  await expect.element(heading("Pantry")).toBeVisible();
  // Needs no polling: a fresh screen scrolls in a layout effect, before the browser paints its
  // heading.
  expect(window.scrollY).toBe(0);
  await choose("Recipes");
  await expect.poll(() => window.scrollY).toBe(900);
  // Recipes is already active, so this choice counts as choosing it again and goes to the top
  // instead of the remembered 900.
  await choose("Recipes");
  await expect.poll(() => window.scrollY).toBe(0);
});

test("the menu closes on a press beside it, which reaches nothing below, and gives the focus back", async () => {
  await openApp();
  const menuButton = page.getByRole("button", { name: "Open menu" });
  await menuButton.click();
  await expect.element(dialog("Provendi Menu")).toBeVisible();
  const scrim = document.querySelector(".pv-drawer-scrim");
  // Presses 20 pixels in from the bottom right corner, since a click aims at the middle of an
  // element by default and could meet the menu there.
  await userEvent.click(scrim!, { position: { x: window.innerWidth - 20, y: window.innerHeight - 20 } });
  await expect.element(dialog("Provendi Menu")).not.toBeInTheDocument();
  await expect.element(heading("Home")).toBeVisible();
  expect(document.activeElement).toBe(menuButton.element());
});

test("what a screen keeps goes back when its screen is chosen anew or its setting changes", async () => {
  const { page: shell } = await openApp();
  const filter: KeptValue<string> = { initial: "all", resetBy: "pantry" };
  const layout: KeptValue<string | null> = { initial: null, resetBySetting: "pantryViewMode" };
  // Kept values are looked up by the identity of their describing object, so the same two objects
  // have to serve for setting and reading.
  const now = () => [shell.kept.get(filter), shell.kept.get(layout)];
  shell.kept.set(filter, "low");
  shell.kept.set(layout, "list");
  // Going there from code is no choice of a destination, so the filter stays low. Choosing Pantry
  // in the navigation puts it back to all, and the layout waits for its setting to take another
  // value.
  shell.navigateToScreen("pantry");
  await choose("Shop");
  expect(now()).toEqual(["low", "list"]);
  await choose("Pantry");
  expect(now()).toEqual(["all", "list"]);
  await shell.updateSettings({ pantryViewMode: "default" });
  expect(now()).toEqual(["all", "list"]);
  await shell.updateSettings({ pantryViewMode: "list" });
  expect(now()).toEqual(["all", null]);
});

test("Cook opens only for a user who is still waiting for it", async () => {
  const { page: shell } = await openApp();
  // Holds the resolver of the latest check. openCooking has to call the check before it returns,
  // or the answers given right after it would go to an earlier promise.
  let answer: (check: CookCheck) => void = () => {};
  const slowCheck = () =>
    new Promise<CookCheck>((resolve) => {
      answer = resolve;
    });

  const leaving = shell.openCooking(slowCheck);
  shell.navigateToScreen("shop", { mode: "destination" });
  answer({ outcome: "open" });
  // Waits until the late answer has been dealt with. Otherwise Shop would be seen simply because
  // nothing had happened yet.
  await leaving;
  await expect.element(heading("Shop")).toBeVisible();

  const cancelled = shell.openCooking(slowCheck);
  await dialog("Opening cooking").getByRole("button", { name: "Cancel" }).click();
  answer({ outcome: "open" });
  await cancelled;
  await expect.element(heading("Shop")).toBeVisible();

  void shell.openCooking(slowCheck);
  answer({ outcome: "excluded", notice: "This recipe contains walnuts." });
  await expect.element(dialog("Recipe excluded from cooking")).toHaveTextContent("This recipe contains walnuts.");
  await dialog("Recipe excluded from cooking").getByRole("button", { name: "Close", exact: true }).click();

  void shell.openCooking(slowCheck);
  answer({ outcome: "open" });
  await expect.element(heading("Cook")).toBeVisible();
});

test("a service that can't be fetched is spoken of, until the device's data is erased", async () => {
  const load = vi.fn(() => Promise.reject(new Error("blocked")));
  const trouble = { title: "Shopping trip cleanup will retry", message: "You can keep using Provendi." };
  await openApp({ services: [{ from: "data", load, trouble }] });
  const notice = page.getByText(trouble.title);
  await expect.element(notice).toBeVisible();
  getDeviceStore()?.setItem(DATA_EPOCH_STORAGE_KEY, "reset-1");
  await expect.element(notice).not.toBeInTheDocument();
  // Neither the failure nor the erasing has led to another fetch.
  expect(load).toHaveBeenCalledTimes(1);
});

test("records that can't be read leave the user a way to try again", async () => {
  const load = vi.fn<() => Promise<{ default: () => object }>>(() => Promise.reject(new Error("blocked")));
  const broken: PagePart = { records: [{ empty: {}, keys: [], when: "start", load }] };
  // For the page's recovery. Here it would fail the test.
  const report = vi.spyOn(window, "reportError").mockReturnValue();
  await openApp(broken);
  await expect.element(page.getByRole("alert")).toHaveTextContent("your saved information is kept");
  // Restored before the retry, so that an error reported from here on is no longer swallowed.
  report.mockRestore();
  load.mockResolvedValue({ default: () => ({}) });
  await page.getByRole("button", { name: "Retry loading kitchen" }).click();
  await expect.element(heading("Home")).toBeVisible();
});

test("records whose code can't be had without a network come with it, and are no error of the page", async () => {
  const load = vi.fn<() => Promise<{ default: () => object }>>(() => Promise.reject(new Error("offline")));
  const online = vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  const report = vi.spyOn(window, "reportError").mockReturnValue();
  await openApp({ records: [{ empty: { priceHistory: [] }, keys: [], when: "idle", load }] });
  await expect.element(page.getByRole("alert")).toBeVisible();
  // The code has to be available and the browser online again before the event is sent, since the
  // page may try again as soon as it hears it.
  load.mockResolvedValue({ default: () => ({ priceHistory: [] }) });
  online.mockRestore();
  window.dispatchEvent(new Event("online"));
  await expect.element(heading("Home")).toBeVisible();
  expect(report).not.toHaveBeenCalled();
  report.mockRestore();
});

test("the page opens on a device without any room left", async () => {
  const write = vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("The store is full.", "QuotaExceededError");
  });
  await openApp();
  await expect.element(heading("Home")).toBeVisible();
  // Proves that the page did try to write. The spy sits on the prototype, so it catches local and
  // session storage alike.
  await expect.poll(() => write.mock.calls.length).toBeGreaterThan(0);
  write.mockRestore();
});
