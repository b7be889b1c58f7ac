import { expect, test, vi } from "vitest";
import { inspectBackup } from "../../backup/inspectBackup";
import { makeFullBackup } from "../../backup/makeBackup";
import { restoreFullBackup } from "../../backup/restoreBackup";
import { pageParts } from "../../shell/pageParts";
import { readScanPhotos } from "../../storage/media/scanPhotoSets";
import { emptyDevice } from "../../storage/media/testing";
import { installDeviceStore } from "../../testing/deviceStore";
import { readScannedItemsInbox, removeScanListEntries } from "../inbox/inboxStore";
import { createSharedCaptureTask, readNativeScans } from "./nativeScans";

test("a saved scan comes back with its photo and waits for whoever takes it on, and so does the inbox", async () => {
  vi.stubGlobal("window", new EventTarget());
  await emptyDevice();
  installDeviceStore();
  const photos = [new Blob(["rice"], { type: "image/jpeg" })];
  await createSharedCaptureTask({ groupId: "rice", kind: "product", photos, photoRoles: ["barcode"], isClaimed: true });
  removeScanListEntries([{ type: "inbox-record", id: "old" }]);
  const inbox = readScannedItemsInbox().value;
  const subjects = await Promise.all(pageParts.flatMap(({ backup }) => backup?.() ?? []));
  const all = subjects.map((subject) => subject.default);
  const { file, fileName } = await makeFullBackup(all);

  await emptyDevice();
  installDeviceStore();
  expect(await readScanPhotos("rice")).toEqual([]);
  await restoreFullBackup(await inspectBackup(new File([file], fileName), all), all);
  expect(readScannedItemsInbox().value).toEqual(inbox);
  const [scan] = readNativeScans().value;
  expect(scan?.captureTask).toMatchObject({ groupId: "rice", status: "pending" });
  expect(scan?.captureTask?.processingDeviceId).toBeUndefined();
  const [photo] = await readScanPhotos(scan!.nativeScanMediaId!);
  expect(await photo!.text()).toBe("rice");
});
