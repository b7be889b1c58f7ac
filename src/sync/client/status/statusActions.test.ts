import { afterEach, expect, test } from "vitest";
import { createStore } from "zustand/vanilla";
import { createKeptValues } from "../../../shell/kept";
import type { Page } from "../../../shell/pagePart";
import { webVersionStatus } from "../../../shell/updates/webVersionCheck";
import { shownStatus } from "./shownStatus";
import watchDeviceStatus, { statusWork } from "./statusActions";

const alone = { linked: false, connectionState: "not-configured", pendingRecords: 0, conflictCount: 0 };
const linked = { ...alone, linked: true, connectionState: "up-to-date", lastSyncAt: "2027-01-01T08:00:00.000Z" };

let end: () => void;
afterEach(() => end());

function watch() {
  const data = createStore(() => ({
    arrived: new Set<string>(),
    settings: { householdSyncPreference: { mode: "automatic" } },
    syncStatus: alone,
  }));
  const kept = createKeptValues();
  end = watchDeviceStatus({ data, kept } as unknown as Page);
  kept.set(webVersionStatus, { ...webVersionStatus.initial, state: "current" });
  return data;
}

test("the mark isn't green before it is known whether something waits for the household", () => {
  const data = watch();
  const tones = [shownStatus.getState().tone];
  for (const pendingRecords of [3, 0]) {
    data.setState({ arrived: new Set(["syncStatus"]), syncStatus: { ...linked, pendingRecords } });
    tones.push(shownStatus.getState().tone);
  }
  expect(tones).toEqual(["red", "red", "green"]);
});

test("what a household had refused is over once the device has left it", () => {
  const data = watch();
  data.setState({ arrived: new Set(["syncStatus"]), syncStatus: linked });
  const error = { from: "sync", message: "This device has been removed from the household." } as const;
  statusWork.setState({ error, failedAt: "2027-01-01T09:00:00.000Z" }, true);
  data.setState({ syncStatus: alone });
  expect([statusWork.getState().error, shownStatus.getState().tone]).toEqual([undefined, "green"]);
});

test("after a failed try the mark turns green by itself with the next exchange that succeeds", () => {
  const data = watch();
  data.setState({ arrived: new Set(["syncStatus"]), syncStatus: linked });
  const error = { from: "sync", message: "The household can't be reached." } as const;
  statusWork.setState({ error, failedAt: "2027-01-01T09:00:00.000Z" }, true);
  const tones = [shownStatus.getState().tone];
  for (const change of [{ pendingRecords: 1 }, { lastSyncAt: "2027-01-01T09:05:00.000Z" }]) {
    data.setState({ syncStatus: { ...linked, ...change } });
    tones.push(shownStatus.getState().tone);
  }
  expect(tones).toEqual(["red", "red", "green"]);
});
