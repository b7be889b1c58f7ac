import { expect, test } from "vitest";
import { normalizeConnectionWizardProgress, passStep } from "./connectionWizardProgress";

const NOW = "2027-01-01T20:00:00.000Z";
const BEGUN = { version: 1, step: "welcome", reviewed: [], deferred: [], updatedAt: NOW };

test.each<[string, unknown, object]>([
  ["nothing", null, {}],
  ["another version", { version: 2, step: "gemini" }, {}],
  ["an unknown step", { version: 1, step: "poe", reviewed: "gemini", updatedAt: "yesterday" }, {}],
  [
    "services in both lists and out of order",
    { version: 1, step: "household", reviewed: ["clipwell", "gemini", "poe"], deferred: ["gemini", "google-drive"] },
    { step: "household", reviewed: ["gemini", "clipwell"], deferred: ["google-drive"] },
  ],
])("a stored walk is made sound: %s", (_, stored, expected) => {
  expect(normalizeConnectionWizardProgress(stored, NOW)).toEqual({ ...BEGUN, ...expected });
});

test("each service is noted once, as it was last passed, and the last step stays", () => {
  const steps = ["welcome", "gemini", "openrouter", "review"] as const;
  const at = (step: string, lists: object = {}) => normalizeConnectionWizardProgress({ ...BEGUN, step, ...lists }, NOW);
  expect(passStep(at("welcome"), steps, false)).toMatchObject({ step: "gemini", reviewed: [], deferred: [] });
  const reviewed = passStep(at("gemini"), steps, false);
  expect(reviewed).toMatchObject({ step: "openrouter", reviewed: ["gemini"] });
  expect(passStep({ ...reviewed, step: "gemini" }, steps, true)).toMatchObject({ reviewed: [], deferred: ["gemini"] });
  expect(passStep(at("review"), steps, false).step).toBe("review");
});
