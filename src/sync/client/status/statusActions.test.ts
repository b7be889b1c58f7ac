import { expect, test } from "vitest";
import { createStore } from "zustand/vanilla";
import { createKeptValues } from "../../../shell/kept";
import type { Page } from "../../../shell/pagePart";
import { webVersionStatus } from "../../../shell/updates/webVersionCheck";
import { shownStatus } from "./shownStatus";
import watchDeviceStatus from "./statusActions";

test("the mark isn't green before it is known whether something waits for the household", () => {
  const alone = { linked: false, connectionState: "not-configured", pendingRecords: 0, conflictCount: 0 };
  const linked = { ...alone, linked: true, connectionState: "up-to-date" };
  const data = createStore(() => ({
    arrived: new Set<string>(),
    settings: { householdSyncPreference: { mode: "automatic" } },
    syncStatus: alone,
  }));
  const kept = createKeptValues();
  const end = watchDeviceStatus({ data, kept } as unknown as Page);
  kept.set(webVersionStatus, { ...webVersionStatus.initial, state: "current" });
  const tones = [shownStatus.getState().tone];
  for (const pendingRecords of [3, 0]) {
    data.setState({ arrived: new Set(["syncStatus"]), syncStatus: { ...linked, pendingRecords } });
    tones.push(shownStatus.getState().tone);
  }
  end();
  expect(tones).toEqual(["red", "red", "green"]);
});
