import { expect, test } from "vitest";
import { readDataEpoch } from "../../storage/dataEpoch";
import { openWindow } from "../../testing/openWindow";
import type { Page, ServicePart, ServiceRun } from "../pagePart";
import { createServices } from "./services";
import { createStartup } from "./startup";

test("a service is told when another window erases its data, and begins anew on what there is then", async () => {
  const runs: ServiceRun[] = [];
  const begin = (_page: Page, run: ServiceRun) => void runs.push(run);
  const service: ServicePart = { from: "data", load: async () => ({ default: begin }) };
  const startup = createStartup();
  const stop = createServices([service], startup, {} as Page).start();
  startup.setState({ dataReady: true });
  await expect.poll(() => runs.length).toBe(1);

  const other = openWindow();
  const there = await other.import<typeof import("../../storage/deviceReset")>("/src/storage/deviceReset.ts");
  await there.runDeviceDataReset(async () => there.clearStorageExceptDataEpoch());
  await expect.poll(() => runs.length).toBe(2);
  const [before, after] = runs as [ServiceRun, ServiceRun];
  expect([before.signal.aborted, after.signal.aborted]).toEqual([true, false]);
  expect(before.epoch).not.toBe(after.epoch);
  expect(after.epoch).toBe(readDataEpoch());
  stop();
  expect(after.signal.aborted).toBe(true);
  other.close();
});
