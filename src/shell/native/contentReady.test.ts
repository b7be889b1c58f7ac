/*
 * Runs announceContent against a real startup store, with animation frames drawn by hand and a
 * stubbed bridge that collects what is said.
 */
import { afterEach, expect, test, vi } from "vitest";
import { APP_RELEASE } from "../release";
import { createStartup } from "../start/startup";
import { announceContent } from "./contentReady";

afterEach(() => vi.unstubAllGlobals());

test("the app hears of a page that can be used once it has been drawn, also of one that can only try again", () => {
  const frames = new Map<number, () => void>();
  let count = 0;
  const draw = () => {
    // Copied and cleared before running, so a frame requested during a draw waits for the next
    // one. The announcement therefore takes two draws.
    const due = [...frames.values()];
    frames.clear();
    for (const run of due) run();
  };
  const said: unknown[] = [];
  vi.stubGlobal("window", {});
  vi.stubGlobal("requestAnimationFrame", (run: () => void) => {
    count += 1;
    frames.set(count, run);
    return count;
  });
  vi.stubGlobal("cancelAnimationFrame", (id: number) => frames.delete(id));
  vi.stubGlobal("ProvendiAIContentReady", { postMessage: (text: unknown) => said.push(text) });

  const startup = createStartup();
  announceContent(startup);
  startup.setState({ mounted: true, deviceReady: true, dataFailed: true });
  draw();
  // Only the first of the two frames has run, and the retry below cancels the second.
  expect(said).toEqual([]);
  // The user tries again: nothing can be pressed meanwhile.
  startup.setState({ dataFailed: false });
  draw();
  draw();
  expect(said).toEqual([]);
  startup.setState({ dataFailed: true });
  draw();
  draw();
  expect(said).toEqual([`ready:${APP_RELEASE.buildId}`]);
  startup.setState({ dataFailed: false });
  startup.setState({ dataReady: true });
  draw();
  draw();
  // Readiness ended and came back, so it is announced a second time.
  expect(said).toHaveLength(2);
});
