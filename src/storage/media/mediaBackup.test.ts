import { beforeEach, describe, expect, test, vi } from "vitest";
import type { RecipeMediaBackupSnapshot } from "./backup/backupSnapshot";
import type { StreamedVaultObject } from "./mediaVault";
import {
  damage,
  emptyDevice,
  giveDeviceRoom,
  picture,
  prepareWindow,
  putProductPhotos,
  putRecords,
  readRecords,
  vault,
} from "./testing";

const START = Date.parse("2027-01-01T08:00:00.000Z");
const MINUTE = 60_000;
const updatedAt = new Date(START).toISOString();

let media: typeof import("./testedMedia");
let sets: typeof import("./scanPhotoSets");
let files: typeof import("./mediaVault");

async function openWindow(hasVault: boolean): Promise<void> {
  prepareWindow({ hasVault });

  media = await import("./testedMedia");
  sets = await import("./scanPhotoSets");
  files = await import("./mediaVault");
}

/** One record of each kind, all showing "soup" first. */
async function saveKitchen(): Promise<void> {
  await media.saveRecipeDisplayMedia("soup", picture("soup"));
  await media.saveRecipeSourceMedia("soup", [picture("soup"), picture("page 2")]);
  await sets.saveNativeScanMedia("scan", { imageDataUrls: [picture("soup")], updatedAt });
  await putProductPhotos("rice", { frontImageDataUrl: picture("rice") });
  await putRecords({ id: "cook-timer-custom-alarm", audio: "bell" });
}

const readDisplay = async (mediaId: string) => (await media.readRecipeDisplayMedia(mediaId))?.imageDataUrl;

beforeEach(async () => {
  await emptyDevice();
  vi.useFakeTimers({ toFake: ["Date"], now: START });
  await openWindow(true);
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

describe("a streaming backup", () => {
  let snapshot: RecipeMediaBackupSnapshot;
  let pictures: StreamedVaultObject[];
  beforeEach(async () => {
    await saveKitchen();
    snapshot = await media.readRecipeMediaVaultBackupSnapshot({ includeNativeScans: true });
    pictures = [];
    for await (const streamed of files.streamRecipeMediaVaultObjects(snapshot.objects)) pictures.push(streamed);
  });

  async function* stream() {
    yield* pictures;
  }

  const begin = async (changed: object = {}) => {
    const session = await files.restoreRecipeMediaVaultObjects(stream());
    return media.beginRecipeMediaVaultMetadataRestore({ ...snapshot, ...changed }, session);
  };

  test("lists every record in scope by its key, and every picture once", async () => {
    expect(snapshot.records.map(({ kind }) => kind)).toEqual([
      "native-scan-media",
      "recipe-display-media",
      "recipe-source-media",
    ]);
    expect(snapshot.objects.map(({ byteLength }) => byteLength)).toEqual(["soup".length, "page 2".length]);
    const recipes = await media.readRecipeMediaVaultBackupSnapshot({ includeNativeScans: false });
    expect(recipes).toMatchObject({ scope: "saved-recipes", records: snapshot.records.slice(1) });
  });

  test("takes the place of the device's pictures, which come back with a rollback", async () => {
    await media.saveRecipeDisplayMedia("soup", picture("new soup"));
    await media.saveRecipeDisplayMedia("stew", picture("stew"));
    vi.setSystemTime(START + 60 * MINUTE);
    const restore = await begin();
    await expect(restore.finalize()).rejects.toThrow("must commit before it can be finalized");
    await restore.commit();
    expect([await readDisplay("soup"), await readDisplay("stew")]).toEqual([picture("soup"), undefined]);

    // Hours pass, and any window cleans up meanwhile.
    vi.setSystemTime(START + 180 * MINUTE);
    await media.runRecipeMediaHousekeeping();
    await restore.rollback();
    expect([await readDisplay("soup"), await readDisplay("stew")]).toEqual([picture("new soup"), picture("stew")]);
    await expect(restore.commit()).rejects.toThrow("The recipe media restore transaction is already complete.");

    const again = await begin();
    await again.commit();
    await again.finalize();
    await again.rollback();
    expect(await readDisplay("soup")).toBe(picture("soup"));
    // The recipes that show these pictures may still be on their way.
    expect(await media.removeOrphanedRecipeDisplayMedia(new Set())).toBe(0);
    vi.setSystemTime(START + 200 * MINUTE);
    await media.runRecipeMediaHousekeeping();
    expect(vault.names()).toHaveLength(2);
    expect(await readRecords()).toHaveLength(5);
  });

  test("that doesn't hold together changes nothing", async () => {
    const [scan, display, source] = snapshot.records as unknown as Record<string, unknown>[];
    const before = await readRecords();
    const unknown = { ...snapshot.objects[0]!, byteLength: 3 };
    const cases: [object, string][] = [
      [{ schemaVersion: 2 }, "The streamed recipe media backup metadata is invalid."],
      [{ objects: [unknown, unknown] }, "contains an invalid or duplicate object descriptor."],
      [{ scope: "saved-recipes" }, "contains a record outside its declared scope."],
      [{ records: [{ ...display, thumbnailMediaObject: unknown }] }, "contains an invalid logical media reference."],
      [{ records: [{ ...source, mediaObjects: [] }] }, "The streamed recipe source metadata is incomplete."],
      [{ records: [{ ...display, mediaId: " " }] }, "The streamed recipe display metadata is incomplete."],
      [{ records: [{ ...scan, imageMediaObjects: [] }] }, "The streamed native scan metadata is incomplete."],
      [{ records: [display, display] }, "repeats a logical record."],
      [{ records: [], objects: snapshot.objects.slice(1) }, "until every streamed vault object is verified."],
    ];
    for (const [changed, message] of cases) await expect(begin(changed)).rejects.toThrow(message);
    expect(await readRecords()).toEqual(before);
  });

  test("whose records can't be written leaves the device's own, and says when those are lost too", async () => {
    const before = await readRecords();
    const restore = await begin();
    const put = vi.spyOn(IDBObjectStore.prototype, "put").mockImplementation(() => {
      throw new DOMException("The disk is full.", "QuotaExceededError");
    });
    await expect(restore.commit()).rejects.toThrow("The disk is full.");
    expect(await readRecords()).toEqual(before);

    put.mockRestore();
    const second = await begin();
    await second.commit();
    vi.spyOn(IDBObjectStore.prototype, "put").mockImplementationOnce(() => {
      throw new DOMException("The disk is full.", "QuotaExceededError");
    });
    await expect(second.rollback()).rejects.toThrow("Recipe media restore metadata could not be rolled back.");
  });

  test("waits until no picture lies within its record", async () => {
    await openWindow(false);
    await media.saveRecipeDisplayMedia("stew", picture("stew"));
    await openWindow(true);
    await expect(media.readRecipeMediaVaultBackupSnapshot({ includeNativeScans: true })).rejects.toThrow(
      "Recipe media must finish its one-time vault migration before a streaming backup can begin.",
    );
    expect(await media.migrateLegacyRecipeMediaToVault()).toBe(1);
    await media.readRecipeMediaVaultBackupSnapshot({ includeNativeScans: true });
  });
});

test("pictures move out of their records once there is a vault, except where a record changed meanwhile", async () => {
  await openWindow(false);
  await saveKitchen();
  await media.saveRecipeDisplayMedia("soup", picture("old"));
  const closeUps = { recipeCloseUpImageDataUrls: [picture("close-up")], updatedAt };
  await sets.saveNativeScanMedia("close-ups", closeUps);
  expect(await media.migrateLegacyRecipeMediaToVault()).toBe(0);
  const all = [await media.readAllRecipeSourceMedia(), await media.readAllNativeScanMedia()];

  await openWindow(true);
  vault.faults.write = async (_name, bytes) => {
    const replacement = { id: "recipe-display:soup", kind: "recipe-display-media", mediaId: "soup", updatedAt };
    // Another window replaces the recipe's picture just as the old one is being moved.
    if (bytes.length === "old".length) await putRecords({ ...replacement, imageDataUrl: picture("new") });
    return bytes;
  };
  expect(await media.migrateLegacyRecipeMediaToVault()).toBe(3);
  expect(await readDisplay("soup")).toBe(picture("new"));
  expect(await media.migrateLegacyRecipeMediaToVault()).toBe(1);
  expect(await media.migrateLegacyRecipeMediaToVault()).toBe(0);
  expect(await readDisplay("soup")).toBe(picture("new"));
  expect([await media.readAllRecipeSourceMedia(), await media.readAllNativeScanMedia()]).toEqual(all);
  expect(JSON.stringify(await readRecords()).match(/data:image/g)).toHaveLength(1);
});

describe.each([
  ["with a vault", true],
  ["without one", false],
])("the older backup %s", (_, hasVault) => {
  beforeEach(() => openWindow(hasVault));

  test("gives each kind back as it read it, and nothing besides", async () => {
    await saveKitchen();
    const kinds = [
      [media.readAllProductScanMedia, media.replaceAllProductScanMedia],
      [media.readAllRecipeSourceMedia, media.replaceAllRecipeSourceMedia],
      [media.readAllRecipeDisplayMedia, media.replaceAllRecipeDisplayMedia],
      [media.readAllNativeScanMedia, media.replaceAllNativeScanMedia],
    ] as [() => Promise<Map<string, object>>, (all: Map<string, object>) => Promise<void>][];
    for (const [readAll, replaceAll] of kinds) {
      const all = await readAll();
      expect(all.size).toBe(1);
      const [[key, value]] = [...all] as [[string, object]];
      await expect(replaceAll(new Map([["other", value]]))).rejects.toThrow("backup contains an invalid record.");
      expect(await readAll()).toEqual(all);
      await replaceAll(new Map());
      expect(await readAll()).toEqual(new Map());
      await replaceAll(new Map([[key, value]]));
      expect(await readAll()).toEqual(all);
    }
    expect(await readRecords()).toHaveLength(5);
    expect(await readRecords()).toContainEqual(expect.objectContaining({ mediaId: "soup", restoredAt: updatedAt }));
  });

  test("counts what the pictures take", async () => {
    await saveKitchen();
    expect(await media.readRecipeMediaStorageSummary()).toMatchObject({
      backend: hasVault ? "windows-native" : "indexeddb-fallback",
      imageCount: 4,
      uniqueObjectCount: 2,
      usedBytes: "soup".length + "page 2".length,
    });
  });
});

test("an older backup does without a recipe picture that can't be read, but not without an original", async () => {
  await saveKitchen();
  await media.saveRecipeDisplayMedia("stew", picture("stew"));
  damage("soup");
  expect([...(await media.readAllRecipeDisplayMedia()).keys()]).toEqual(["stew"]);
  await expect(media.readAllRecipeSourceMedia()).rejects.toThrow("missing or failed its integrity check");
});

test("photos of scans are restored into records only while the device has room for all of them", async () => {
  await openWindow(false);
  giveDeviceRoom(7_999_000, 10_000_000);
  const scan = (mediaId: string) => ({ mediaId, imageDataUrls: [picture(mediaId)], updatedAt });
  await expect(media.replaceAllNativeScanMedia(new Map([["a", scan("a")]]))).resolves.toBeUndefined();
  giveDeviceRoom(8_000_000, 10_000_000);
  await expect(media.replaceAllNativeScanMedia(new Map([["b", scan("b")]]))).rejects.toThrow("(80% used)");
  expect([...(await media.readAllNativeScanMedia()).keys()]).toEqual(["a"]);
});

test("records of retired kinds go, and nothing else", async () => {
  await saveKitchen();
  await putRecords({ id: "offline-shopping-capture:1" }, { id: "pending-shopping-receipt:1" });
  expect(await media.purgeRetiredShoppingCaptureMedia()).toBe(2);
  expect(await readRecords()).toHaveLength(5);
});
