import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { openHouseholdDatabase } from "../server/household/database";
import { createHousehold, renameDevice } from "../src/sync/service/households";
import { createPairingInvite } from "../src/sync/service/invites";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "a new pairing code and a renamed device, beside 22,000 records",
    unit: "× the same beside none",
    atMost: 2,
    run() {
      const [none, many] = [openHousehold(0), openHousehold(22_000)];
      none();
      many();
      return processorTime(many, 15) / processorTime(none, 15);
    },
  },
];

/** A household with so many records. Gives the work that is measured in it. */
function openHousehold(count: number): () => void {
  const { store, transact } = openHouseholdDatabase(mkdtempSync(join(tmpdir(), "provendi-bench-")));
  const work = { store, at: new Date().toISOString() };
  const device = { deviceId: "home", displayName: "Home PC", deviceKind: "desktop", role: "home-base" } as const;
  const { householdId } = transact(() => createHousehold(work, { householdName: "Home", device }));
  transact(() => {
    for (let revision = 1; revision <= count; revision += 1) {
      const record = { recordKey: `recipes:recipe:${revision}`, householdRevision: revision, payload: "x".repeat(500) };
      store.records.put(householdId, record);
    }
  });
  const member = { householdId, deviceId: device.deviceId };
  return () => {
    for (let round = 0; round < 50; round += 1) {
      transact(() => createPairingInvite(work, member));
      transact(() => renameDevice(work, member, `Home PC ${round}`));
    }
  };
}
