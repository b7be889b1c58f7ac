/*
 * Makes each of the page parts' repair steps fail once on a test device store and follows the
 * starts after it. `start` wraps the steps to count the repairs and to break one, then lets
 * `createUpkeep` run them. The manifest in the store ties the starts together: while it is absent
 * every repair runs again, and once it is current none does.
 */
import { expect, test, vi } from "vitest";
import { LEGACY_STORAGE_KEYS, STORAGE_KEYS } from "../../storage/keys";
import { installDeviceStore } from "../../testing/deviceStore";
import type { UpkeepStep } from "../pagePart";
import { pageParts } from "../pageParts";
import * as storageManifest from "./storageManifest";
import { createUpkeep } from "./upkeep";

vi.stubGlobal("requestAnimationFrame", (run: () => void) => setTimeout(run));

/** What the page does with the stores, without pictures, which need a browser, and without the network. */
const steps = pageParts
  .flatMap(({ upkeep = [] }) => upkeep)
  .filter(({ stage, run }) => stage === "repair" || /keepFirstSettings|storeTakenOverPrices/.test(String(run)));
const repairs = steps.filter(({ stage }) => stage === "repair");

/**
 * Gives the number of repairs that were begun. The broken one counts too, since `ran` is called
 * before the throw.
 */
async function start(broken?: UpkeepStep): Promise<number> {
  const ran = vi.fn();
  const watched = steps.map((step) => {
    const run = async () => {
      if (step.stage === "repair") ran();
      if (step === broken) throw new Error("Broken on purpose.");
      return step.run();
    };
    return { ...step, run } as UpkeepStep;
  });
  const errors = vi.spyOn(console, "error");
  // Ends with the added last step or with the first logged error, so a start that breaks off
  // doesn't leave the test waiting.
  await new Promise<void>((end) => {
    watched.push({ stage: "complete", run: async () => end() });
    errors.mockImplementation(() => end());
    createUpkeep(watched, async () => storageManifest)();
  });
  errors.mockRestore();
  return ran.mock.calls.length;
}

const readManifest = (store: Storage) => JSON.parse(store.getItem(STORAGE_KEYS.storageManifest) ?? "null");

test.each([...repairs.keys()])(
  "after repair %i has failed the next start finishes, and the one after it has nothing to do",
  async (at) => {
    const store = installDeviceStore();
    store.setItem(LEGACY_STORAGE_KEYS.unitSystem[1], "imperial");
    expect(await start(repairs[at])).toBe(repairs.length);
    expect(readManifest(store)).toBeNull();

    expect(await start()).toBe(repairs.length);
    const { notes, createdAt } = readManifest(store);
    expect(notes).toContain("pantry-built-ins:current");
    expect(JSON.parse(store.getItem(STORAGE_KEYS.householdSettings)!).unitSystem).toBe("imperial");
    expect(store.getItem(LEGACY_STORAGE_KEYS.unitSystem[1])).toBeNull();

    expect(await start()).toBe(0);
    // With another hygiene text the manifest is outdated but still readable, so every repair runs
    // and `createdAt` is carried over.
    store.setItem(STORAGE_KEYS.storageManifest, JSON.stringify({ ...readManifest(store), hygieneVersion: "older" }));
    expect(await start()).toBe(repairs.length);
    expect(readManifest(store).createdAt).toBe(createdAt);
  },
);
