import { beforeEach, describe, expect, test, vi } from "vitest";
import { damage, emptyDevice, giveDeviceRoom, picture, prepareWindow, readRecords } from "./testing";

const updatedAt = "2027-01-01T08:00:00.000Z";
const photos = ["1", "2", "3"].map((page) => picture(`page ${page}`));
const DAMAGED = "A saved recipe image is missing or failed its integrity check.";

let sets: typeof import("./scanPhotoSets");

async function openWindow(hasVault: boolean): Promise<void> {
  prepareWindow({ hasVault });
  sets = await import("./scanPhotoSets");
}

beforeEach(async () => {
  await emptyDevice();
  await openWindow(true);
  return () => vi.unstubAllGlobals();
});

describe.each([
  ["in the vault", true],
  ["within its record", false],
])("a photo set %s", (_, hasVault) => {
  beforeEach(() => openWindow(hasVault));

  test("comes back as it was saved, without lists that hold nothing", async () => {
    const closeUps = { imageDataUrls: [], recipeCloseUpImageDataUrls: [picture("a"), picture("b")], updatedAt };
    const saved = { mediaId: "scan", recipeCloseUpImageDataUrls: closeUps.recipeCloseUpImageDataUrls, updatedAt };
    expect(await sets.saveNativeScanMedia("scan", closeUps)).toEqual(saved);
    expect(await sets.readNativeScanMedia("scan")).toEqual(saved);
    await sets.saveNativeScanMedia("scan", { ...closeUps, imageDataUrls: photos });
    expect(await sets.readNativeScanMedia("scan")).toEqual({ ...saved, imageDataUrls: photos });
    await sets.removeNativeScanMedia("scan");
    expect(await sets.readNativeScanMedia("scan")).toBeNull();
  });

  test("is copied with one photo replaced, and stays as it was", async () => {
    const closeUps = [picture("a")];
    const before = { imageDataUrls: photos, recipeCloseUpImageDataUrls: closeUps, updatedAt };
    await sets.saveNativeScanMedia("scan", before);
    await sets.copyNativeScanMediaWithPhotoReplacement("scan", "retake", 1, picture("retake"));
    expect(await sets.readNativeScanMedia("scan")).toEqual({ mediaId: "scan", ...before });
    expect(await sets.readNativeScanMedia("retake")).toMatchObject({
      imageDataUrls: [photos[0], picture("retake"), photos[2]],
      recipeCloseUpImageDataUrls: closeUps,
    });
    const refused: [string, number, string, string][] = [
      ["scan", 1, photos[0]!, "Choose a valid replacement photo."],
      ["new", 0.5, photos[0]!, "Choose a valid replacement photo."],
      ["new", 1, "data:image/png;base64, ", "Choose a valid replacement photo."],
      ["new", 3, photos[0]!, "This saved photo group is unavailable. Its original evidence was kept."],
      ["retake", 1, photos[0]!, "The replacement photo identity is already in use."],
    ];
    for (const [mediaId, index, photo, message] of refused) {
      const copy = sets.copyNativeScanMediaWithPhotoReplacement("scan", mediaId, index, photo);
      await expect(copy).rejects.toThrow(message);
    }
    expect(await readRecords()).toHaveLength(2);
  });
});

test("a damaged photo is reported by itself, and can be retaken or saved again", async () => {
  await sets.saveNativeScanMedia("scan", { imageDataUrls: photos, updatedAt });
  damage("page 2");
  const review = [
    { index: 0, imageDataUrl: photos[0] },
    { index: 1, error: DAMAGED },
    { index: 2, imageDataUrl: photos[2] },
  ];
  expect(await sets.readNativeScanPhotoEvidence("scan")).toEqual(review);
  expect(await sets.readNativeScanPhotoEvidence("scan", 1)).toEqual([review[1]]);
  expect(await sets.readNativeScanPhotoEvidence("scan", 3)).toEqual([]);
  expect(await sets.readNativeScanPhotoEvidence("none")).toBeNull();

  await sets.copyNativeScanMediaWithPhotoReplacement("scan", "retake", 1, picture("retake"));
  expect(await sets.readNativeScanMedia("retake")).toMatchObject({
    imageDataUrls: [photos[0], picture("retake"), photos[2]],
  });
  await sets.saveNativeScanMedia("scan", { imageDataUrls: photos, updatedAt });
  expect(await sets.readNativeScanMedia("scan")).toMatchObject({ imageDataUrls: photos });
});

test("a photo whose type is written in capitals is stored intact, and counts as verified", async () => {
  const capitals = photos[0]!.replace("png", "PNG");
  await sets.saveNativeScanMedia("scan", { imageDataUrls: [capitals], updatedAt });
  expect(await sets.readNativeScanMedia("scan")).toMatchObject({ imageDataUrls: [photos[0]] });
  await sets.copyNativeScanMediaWithPhotoReplacement("scan", "retake", 0, capitals);
});

test.each([
  ["no photos", { updatedAt }],
  ["thirteen photos", { imageDataUrls: Array(13).fill(photos[0]), updatedAt }],
  ["no time", { imageDataUrls: photos, updatedAt: " " }],
  ["a web address", { imageDataUrls: ["https://example.com/1.png"], updatedAt }],
])("a set with %s is refused", async (_, set) => {
  await expect(sets.saveNativeScanMedia("scan", set)).rejects.toThrow(
    "The received Android scan photos are incomplete or too large.",
  );
  expect(await readRecords()).toEqual([]);
});

test("without a vault the device keeps room free, but the same photos always fit again", async () => {
  await openWindow(false);
  giveDeviceRoom(0, 10_000_000);
  await sets.saveNativeScanMedia("scan", { imageDataUrls: photos, updatedAt });
  giveDeviceRoom(9_000_000, 10_000_000);
  await sets.saveNativeScanMedia("scan", { imageDataUrls: photos, updatedAt });
  await expect(sets.saveNativeScanMedia("more", { imageDataUrls: photos, updatedAt })).rejects.toThrow(
    /^Device storage is almost full \(90% used\)\. .* The unimported scan remains safely queued for synchronization\.$/,
  );
  // Nobody else has what was photographed just now.
  const taken = new Blob(["photo"], { type: "image/jpeg" });
  await expect(sets.saveScanPhotos("new", [taken])).rejects.toThrow(
    /before adding more\. Provendi will clear this warning/,
  );
  expect(await sets.readNativeScanMedia("new")).toBeNull();
  expect(await sets.nativeScanStorageWarning()).toMatch(/^Device storage is almost full \(90% used\)/);
});

test("a product takes the first photo of its scan, unless that is blank", () => {
  expect(sets.acceptedProductFrontImageDataUrl({ imageDataUrls: [" front ", "back"] })).toBe("front");
  expect(sets.acceptedProductFrontImageDataUrl({ imageDataUrls: [" "] })).toBeNull();
});
