import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { createDeferred } from "../testing/deferred";
import { installDeviceStore } from "../testing/deviceStore";
import type { SavedRecipe } from "./recipeRecords";
import { savedRecipe } from "./testing";
import { refreshMissingRecipeTimingsFromSources } from "./timingRefresh";
import { applyVerifiedRecipeTimingCorrections } from "./vault/timingCorrections";
import { readRecipeVault } from "./vault/vaultStore";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
  vi.useFakeTimers({ now: new Date("2027-01-01T08:00:00.000Z"), toFake: ["Date"] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const keep = (...recipes: SavedRecipe[]) => store.setItem(STORAGE_KEYS.recipes, JSON.stringify(recipes));
const web = (id: string, fields: Partial<SavedRecipe> = {}) =>
  savedRecipe({
    id,
    recipeRef: `#00${id}`,
    sourceType: "website",
    sourceUrl: `https://soups.example/${id}`,
    ...fields,
  });

/** A server that answers one request after the other, when the test says so. */
function serve(answerFor: (recipeId: string) => object | undefined) {
  const waiting: (() => void)[] = [];
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (_url: string, { body }: RequestInit) => {
    const { recipeId } = JSON.parse(String(body)) as { recipeId: string };
    asked.push(recipeId);
    const { promise, resolve } = createDeferred();
    waiting.push(resolve);
    await promise;
    const answer = answerFor(recipeId);
    return answer ? Response.json({ ok: true, ...answer }) : new Response("", { status: 502 });
  });
  const answerNext = async () => {
    while (waiting.length === 0) await new Promise(setImmediate);
    waiting.shift()?.();
    await new Promise(setImmediate);
  };
  return { asked, waiting, answerNext };
}

const timingOf = (id: string) => readRecipeVault().value.find((recipe) => recipe.id === id)?.timing;

test("sources are asked three at a time, and one that fails again after six hours", async () => {
  keep(
    ...["1", "2", "3", "4", "5"].map((id) => web(id)),
    web("6", { timing: { cookMinutes: 5 } }),
    web("7", { sourceType: "manual" }),
    web("8", { sourceUrl: " " }),
  );
  const answers = new Map<string, object>([
    ["1", { timing: { cookMinutes: 10 }, timingSource: "structured-data" }],
    ["2", { timing: { cookMinutes: 20 } }],
    ["3", { sourceStatus: "unresolved" }],
    ["5", { timing: { totalMinutes: 0 } }],
  ]);
  const { asked, waiting, answerNext } = serve((id) => answers.get(id));
  const run = refreshMissingRecipeTimingsFromSources();
  expect(refreshMissingRecipeTimingsFromSources()).toBe(run);
  for (const open of [3, 3, 2, 1]) {
    await answerNext();
    expect(waiting).toHaveLength(open);
    // Meanwhile the user types in a time of their own.
    if (open === 2) keep(...readRecipeVault().value.map((recipe) => (recipe.id === "2" ? typed(recipe) : recipe)));
  }
  await answerNext();
  const counts = { targetCount: 5, recoveredCount: 1, unresolvedCount: 1, failedCount: 1 };
  expect(await run).toEqual({ attempted: true, ...counts });
  expect(asked).toEqual(["1", "2", "3", "4", "5"]);
  expect([timingOf("1"), timingOf("2")]).toEqual([{ cookMinutes: 10 }, { cookMinutes: 99 }]);
  expect(JSON.parse(store.getItem("provendi.recipe-source-timing-refresh.v1")!)).toEqual({
    version: 4,
    status: "partial",
    attemptedAt: "2027-01-01T08:00:00.000Z",
    nextRetryAt: "2027-01-01T14:00:00.000Z",
    ...counts,
  });

  vi.setSystemTime("2027-01-01T13:59:00.000Z");
  expect(await refreshMissingRecipeTimingsFromSources()).toMatchObject({ attempted: false });
  vi.setSystemTime("2027-01-01T14:00:00.000Z");
  const again = serve(() => ({ sourceStatus: "unresolved" }));
  const second = refreshMissingRecipeTimingsFromSources();
  for (let left = 3; left > 0; left -= 1) await again.answerNext();
  expect(await second).toMatchObject({ attempted: true, targetCount: 3, failedCount: 0 });
  expect(await refreshMissingRecipeTimingsFromSources()).toMatchObject({ attempted: false });
});

const typed = (recipe: SavedRecipe): SavedRecipe => ({ ...recipe, timing: { cookMinutes: 99 }, timingSource: "user" });

test("an unreadable library is left alone and asked about again", async () => {
  store.setItem(STORAGE_KEYS.recipes, "{");
  expect(await refreshMissingRecipeTimingsFromSources()).toMatchObject({ attempted: false, targetCount: 0 });
  expect(store.length).toBe(1);
});

test("a checked time corrects its recipe once, however that was saved", () => {
  const timing = { prepMinutes: 10, cookMinutes: 75, totalMinutes: 85 };
  const corrections = [
    { recipeId: "a", sourceUrl: "https://soups.example/2/#print", timing, replaceFields: ["cookMinutes"] as const },
    {
      recipeId: "b",
      sourceUrl: "https://soups.example/b",
      timing: { totalMinutes: 45 },
      clearFields: ["cookMinutes"] as const,
    },
    { recipeId: "3", sourceUrl: "https://elsewhere.example", timing: { cookMinutes: 5 } },
  ];
  const before = { prepMinutes: 15, cookMinutes: 7 };
  keep(
    web("2", { timing: before, timingSource: "ocr" }),
    web("3", { timing: { cookMinutes: 5 }, timingSource: "ocr" }),
  );
  expect(applyVerifiedRecipeTimingCorrections(corrections)).toBe(1);
  expect(timingOf("2")).toEqual({ prepMinutes: 15, cookMinutes: 75, totalMinutes: 85 });
  expect(readRecipeVault().value.map(({ timingSource }) => timingSource)).toEqual([
    "structured-data",
    "structured-data",
  ]);

  keep(typed(readRecipeVault().value[0]!), web("b", { timing: before }));
  expect(applyVerifiedRecipeTimingCorrections(corrections)).toBe(1);
  expect([timingOf("2"), timingOf("b")]).toEqual([{ cookMinutes: 99 }, { prepMinutes: 15, totalMinutes: 45 }]);
  const backup = JSON.parse(store.getItem("provendi.verified-recipe-timing-backfill.backup.v2")!);
  expect(backup.entries).toMatchObject([
    { updateId: "a", recipeId: "2", timing: before, timingSource: "ocr" },
    { updateId: "b", recipeId: "b", timing: before },
  ]);
});
