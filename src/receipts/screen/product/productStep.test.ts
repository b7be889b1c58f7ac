import { expect, test } from "vitest";
import { createProductEntry } from "../../products/productEntry";
import type { ProductFacts } from "../../products/productFacts";
import { findProductStep } from "./productStep";

const KNOWN: ProductFacts = {
  details: {},
  name: "Green Valley Butter",
  ingredient: { id: "ING-000001", name: "Butter", isOwn: false },
  size: { quantity: 500, unit: "g" },
  isFound: true,
  isGuess: false,
  doubts: [],
  isSupply: false,
  photos: "read",
};
const UNSIZED = { ...KNOWN, size: undefined };
const typed = { ...createProductEntry(UNSIZED), size: "340" };

test.each([
  ["all is known", KNOWN, undefined, false, "stock"],
  ["its photos are read once more", KNOWN, undefined, true, "stock"],
  ["only its photos may tell how much it holds", UNSIZED, undefined, true, "reading"],
  ["nobody could tell how much it holds", UNSIZED, undefined, false, "form with ''"],
  ["what is typed stays while somebody reads", UNSIZED, typed, true, "form with '340'"],
  ["what is typed stays when all is known meanwhile", KNOWN, typed, false, "form with '340'"],
])("%s", (_case, facts, entry, isReading, expected) => {
  const step = findProductStep(facts, { entry, isReading });
  expect(step.kind + (step.kind === "form" ? ` with '${step.entry.size}'` : "")).toBe(expected);
});
