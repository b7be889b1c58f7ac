import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { isConnectionLost } from "./processor";

beforeEach(() => void vi.stubGlobal("navigator", { onLine: true }));
afterEach(() => void vi.unstubAllGlobals());

test.each([
  ["Failed to fetch", true],
  ["Not enough independent AI answers are available. Failed to fetch", true],
  ["Rate limit reached on the network. Failed to fetch", false],
  ["The AI account needs available credit.", false],
])("«%s» is a lost connection: %s", (message, isLost) => {
  expect(isConnectionLost(new Error("The reading failed.", { cause: new Error(message) }))).toBe(isLost);
});
