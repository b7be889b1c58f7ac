import { beforeEach, expect, test } from "vitest";
import { installDeviceStore } from "../../testing/deviceStore";
import { pickDistinctFamilyModels, rankEligibleOpenRouterModels, recordModelFamilyUse } from "./modelChoice";
import type { OpenRouterModel } from "./openRouterModel";

beforeEach(() => void installDeviceStore());

const model = (id: string, supportsReasoning = false): OpenRouterModel => ({
  id,
  name: id,
  family: id.split("/")[0]!,
  access: id.endsWith(":free") ? "free" : "user-account",
  supportsImages: true,
  supportsReasoning,
  supportsTools: false,
  supportsJsonOutput: false,
});
const MODELS = [model("b/paid"), model("c/two:free"), model("a/paid", true), model("c/one:free"), model("d/x:free")];
const idsOf = (models: readonly OpenRouterModel[]) => models.map(({ id }) => id);

test("free models come first, then those whose family has rested longest", () => {
  recordModelFamilyUse([model("c/one:free"), model("a/paid")]);
  const rank = (...how: ["free-only" | "paid-only" | "free-then-paid", "none" | "low"]) =>
    idsOf(rankEligibleOpenRouterModels(MODELS, ...how));
  expect(rank("free-then-paid", "none")).toEqual(["d/x:free", "c/one:free", "c/two:free", "b/paid", "a/paid"]);
  expect(rank("free-only", "none")).toEqual(["d/x:free", "c/one:free", "c/two:free"]);
  expect(rank("paid-only", "low")).toEqual(["a/paid"]);
});

test("each family is asked once, the preferred model first", () => {
  expect(idsOf(pickDistinctFamilyModels(MODELS, 3, new Set(["b"]), "c/one:free"))).toEqual([
    "c/one:free",
    "a/paid",
    "d/x:free",
  ]);
});
