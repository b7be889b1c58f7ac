import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { cancelSpeech, speakText, speakTextSequence } from "./speaker";

/** Plays the browser's speaker. It says nothing of its own accord when it is cancelled. */
let said: { text: string; onend: () => void; onerror: (event: { error: string }) => void }[];
beforeEach(() => {
  said = [];
  vi.stubGlobal(
    "SpeechSynthesisUtterance",
    class {
      constructor(readonly text: string) {}
    },
  );
  vi.stubGlobal("speechSynthesis", {
    getVoices: () => [],
    cancel: () => {},
    speak: (utterance: (typeof said)[number]) => said.push(utterance),
  });
});
afterEach(() => {
  cancelSpeech();
  vi.unstubAllGlobals();
});

const texts = () => said.map(({ text }) => text);

test("a new reading ends the one before, whose caller goes on and whose next text is never read", async () => {
  const recipe = speakTextSequence(["One.", "Two."]);
  const step = speakText("Step 1.");
  expect(await recipe).toBe("cancelled");
  // Some browsers still report the end of what was cancelled.
  said[0]?.onend();
  await Promise.resolve();
  expect(texts()).toEqual(["One.", "Step 1."]);
  said[1]?.onend();
  expect(await step).toBe("spoken");
});

test("texts follow each other, and a speaker without voices ends the reading", async () => {
  const reading = speakTextSequence(["One.", "  ", "Two.", "Three."]);
  said[0]?.onend();
  await expect.poll(texts).toEqual(["One.", "Two."]);
  said[1]?.onerror({ error: "synthesis-failed" });
  expect(await reading).toBe("failed");
});
