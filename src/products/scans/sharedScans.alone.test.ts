import { beforeEach, expect, test } from "vitest";
import { readSyncClientState } from "../../sync/client/clientState";
import { noteSharedChanges } from "../../sync/client/noteChanges";
import { createTestHousehold, syncDevice, type TestDevice, use } from "../../sync/client/testing";
import { revokeDevice } from "../../sync/service/households";
import type { HouseholdServerRecord } from "../../sync/service/records";
import { changeNativeScans, readNativeScans } from "./nativeScans";
import type { NativeScan, SharedCaptureTask } from "./scanRecords";
import { scanOf } from "./testing";

let household: ReturnType<typeof createTestHousehold>;
let home: TestDevice;
let phone: TestDevice;

beforeEach(() => {
  noteSharedChanges();
  household = createTestHousehold(["Home", "Phone"]);
  [home, phone] = household.devices as [TestDevice, TestDevice];
});

const sync = (device: TestDevice) => syncDevice(device, household.service);
const heldTasks = () =>
  (household.service.records.listAfter(home.member.householdId, 0, 10) as HouseholdServerRecord[]).map(
    ({ payload }) => (payload as NativeScan).captureTask,
  );

function changeTask({ store }: TestDevice, change: Partial<SharedCaptureTask>): void {
  use(store);
  changeNativeScans((scans) => scans.map((scan) => ({ ...scan, captureTask: { ...scan.captureTask!, ...change } })));
}

test("two devices that claim one scan never hold it together, and nobody edits what another has scanned", async () => {
  use(home.store);
  changeNativeScans(() => [scanOf("rice", {}, { sourceDeviceId: home.member.deviceId })]);
  for (const device of [home, phone]) await sync(device);
  use(phone.store);
  expect(readNativeScans().value).toHaveLength(1);

  changeTask(phone, { pantryId: "cellar" });
  await sync(phone);
  expect(heldTasks()).toEqual([expect.not.objectContaining({ pantryId: "cellar" })]);

  changeTask(home, { processingDeviceId: home.member.deviceId });
  changeTask(phone, { processingDeviceId: phone.member.deviceId });
  await sync(home);
  // Who comes second has the household's version then, and nothing that waits or troubles anybody.
  expect(await sync(phone)).toMatchObject({ pending: 0, conflicts: 0 });
  expect(readNativeScans().value).toMatchObject([{ captureTask: { processingDeviceId: home.member.deviceId } }]);
  expect(readSyncClientState()).toMatchObject({ connectionState: "up-to-date" });
  await sync(home);
  expect(heldTasks()).toMatchObject([{ processingDeviceId: home.member.deviceId }]);
});

test("what a lost phone had taken on, another device can take", async () => {
  use(home.store);
  changeNativeScans(() => [scanOf("rice", {}, { sourceDeviceId: home.member.deviceId })]);
  for (const device of [home, phone]) await sync(device);
  changeTask(phone, { processingDeviceId: phone.member.deviceId });
  for (const device of [phone, home]) await sync(device);
  const at = new Date().toISOString();
  revokeDevice({ store: household.service, at }, home.member, { targetDeviceId: phone.member.deviceId });
  await sync(home);
  expect(readNativeScans().value[0]?.captureTask).not.toHaveProperty("processingDeviceId");
  changeTask(home, { processingDeviceId: home.member.deviceId });
  expect(await sync(home)).toMatchObject({ pending: 0 });
  expect(heldTasks()).toMatchObject([{ processingDeviceId: home.member.deviceId }]);
});
