/*
 * Runs one service that needs only the data, erases the data from a second window, and compares
 * the runs the service was given. Each run carries an abort signal and the data epoch it began in,
 * and these two tell a run that has ended from one still at work.
 */
import { expect, test } from "vitest";
import { readDataEpoch } from "../../storage/dataEpoch";
import { openWindow } from "../../testing/openWindow";
import type { Page, ServicePart, ServiceRun } from "../pagePart";
import { createServices } from "./services";
import { createStartup } from "./startup";

test("a service is told when another window erases its data, and begins anew on what there is then", async () => {
  const runs: ServiceRun[] = [];
  // Returns no stop function, so the signal is all that tells this service of its end.
  const begin = (_page: Page, run: ServiceRun) => void runs.push(run);
  const service: ServicePart = { from: "data", load: async () => ({ default: begin }) };
  const startup = createStartup();
  const stop = createServices([service], startup, {} as Page).start();
  startup.setState({ dataReady: true });
  await expect.poll(() => runs.length).toBe(1);

  const other = openWindow();
  const there = await other.import<typeof import("../../storage/deviceReset")>("/src/storage/deviceReset.ts");
  await there.runDeviceDataReset(async () => there.clearStorageExceptDataEpoch());
  // A window that hears of the whole reset at its end begins anew twice.
  const isAtWork = ({ signal, epoch }: ServiceRun) => !signal.aborted && epoch === readDataEpoch();
  await expect.poll(() => runs.length > 1 && isAtWork(runs.at(-1)!)).toBe(true);
  expect(runs[0]!.signal.aborted).toBe(true);
  expect(runs[0]!.epoch).not.toBe(readDataEpoch());
  stop();
  // Stopping must also end the run that began after the reset.
  expect(runs.every(({ signal }) => signal.aborted)).toBe(true);
  other.close();
});
