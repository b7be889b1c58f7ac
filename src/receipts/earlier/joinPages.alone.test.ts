import { expect, test } from "vitest";
import { STORAGE_KEYS } from "../../storage/keys";
import { emptyDevice, prepareWindow } from "../../storage/media/testing";
import { installDeviceStore } from "../../testing/deviceStore";
import { earlierTrip } from "./testing";

const TIME = "2026-11-02T10:00:00.000Z";
const PAGES = ["one", "two", "three"];
const mediaIdOf = (page: string) => `shopping-workflow-photo-media:${page}`;

test("the pages of a slip that the household had shared one by one become its photos once all are here", async () => {
  prepareWindow({ hasVault: true });
  await emptyDevice();
  const store = installDeviceStore();
  const { saveScanPhotos, readScanPhotos } = await import("../../storage/media/scanPhotoSets");
  const { readAutomaticShopping } = await import("../tripStore");
  const { readNativeScans } = await import("../../products/scans/nativeScans");
  const { takeOverEarlierPurchases } = await import("./takeOver");
  const { joinPages } = await import("./joinPages");

  const capture = {
    id: "guided-receipt:trip",
    purpose: "receipt",
    mediaId: "on the phone that took them",
    capturedAt: TIME,
    state: "done",
    sharedMediaParts: PAGES.map((page, index) => ({ index, mediaId: mediaIdOf(page) })),
  };
  const task = { id: "trip", pantryId: "my-pantry", currency: "NAD", createdAt: TIME, items: [], captures: [capture] };
  const trip = { ...earlierTrip("trip", []), sharedWorkflow: { version: 1, ownershipGeneration: 1, trip: task } };
  const scans = PAGES.map((page, index) => ({
    schemaVersion: 1,
    id: `shopping-workflow-photo:trip:guided-receipt%3Atrip:${index}:${page}`,
    kind: "receipt",
    pageCount: 1,
    sourceDeviceId: "phone",
    capturedAt: TIME,
    updatedAt: TIME,
    nativeScanMediaId: mediaIdOf(page),
  }));
  store.setItem(STORAGE_KEYS.shoppingHistory, JSON.stringify([trip]));
  store.setItem(STORAGE_KEYS.nativeScans, JSON.stringify(scans));
  const receive = (page: string) => saveScanPhotos(mediaIdOf(page), [new Blob([page], { type: "image/jpeg" })]);
  const readShown = async () => {
    const { mediaId = "" } = readAutomaticShopping().value.trips[0]!.captures[0]!;
    return Promise.all((await readScanPhotos(mediaId)).map((photo) => photo.text()));
  };

  await Promise.all(["three", "one"].map(receive));
  await takeOverEarlierPurchases();
  // Nobody takes them for slips that wait to be read.
  expect(readNativeScans().value).toEqual([]);
  await joinPages();
  expect(await readShown()).toEqual(["one"]);
  await receive("two");
  await joinPages();
  expect(await readShown()).toEqual(PAGES);
  expect(store.getItem(STORAGE_KEYS.automaticShopping)).not.toContain("sharedMediaParts");
});
