/*
 * Saves, reads and removes pictures through the media functions, then looks beneath them at the
 * stored records and at the names of the vault's files. Each test starts on an emptied device with
 * the date held at START and a window that has a vault. openWindow fills the shared `media`;
 * calling it again within a test keeps what is stored, so a test can go on as if after a restart,
 * or on a device that has lost its vault. Age, damage and full devices are brought about by moving
 * the date, by putting records in directly and by the helpers.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { damage, emptyDevice, giveDeviceRoom, picture, prepareWindow, putRecords, readRecords, vault } from "./testing";

const START = Date.parse("2027-01-01T08:00:00.000Z");
const MINUTE = 60_000;

/**
 * Filled by openWindow, which must have finished before a test calls anything on it.
 */
let media: typeof import("./testedMedia");

async function openWindow(hasVault: boolean): Promise<void> {
  prepareWindow({ hasVault });
  media = await import("./testedMedia");
}

beforeEach(async () => {
  await emptyDevice();
  // Only Date stands still. Timers keep running, so storage work that waits for them can still
  // finish.
  vi.useFakeTimers({ toFake: ["Date"], now: START });
  await openWindow(true);
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

describe.each([
  ["in the vault", true],
  ["within their records, where there is no vault", false],
])("pictures %s", (_, hasVault) => {
  // Runs after the outer hook, so the window opened here takes the place of the one that was just
  // opened with a vault.
  beforeEach(() => openWindow(hasVault));

  test("come back as they were saved, and go with their record", async () => {
    const updatedAt = new Date(START).toISOString();
    const pages = [picture("page 1"), picture("page 2")];
    // The blanks around the id are dropped on saving: everything below finds the picture under
    // "soup".
    await media.saveRecipeDisplayMedia(" soup ", picture("soup"));
    // A page may come as a file, and is one again when it is shown.
    await media.saveRecipeSourceMedia("soup", [pages[0]!, new Blob(["page 2"], { type: "image/png" })]);
    const photos = await media.readRecipeSourcePhotos("soup");
    expect(await Promise.all(photos.map((photo) => photo.text()))).toEqual(["page 1", "page 2"]);
    expect(await media.readRecipeDisplayMedia("soup")).toEqual({
      mediaId: "soup",
      imageDataUrl: picture("soup"),
      updatedAt,
    });
    expect(await media.readRecipeSourceMedia("soup")).toEqual({ recipeId: "soup", imageDataUrls: pages, updatedAt });
    // Both thumbnails are expected to hold the whole picture here. The one for the source pages
    // comes from the first page.
    const small = (content: string) => ({ mediaId: "soup", thumbnailDataUrl: picture(content), updatedAt });
    expect(await media.readRecipeDisplayThumbnailMedia("soup")).toEqual(small("soup"));
    expect(await media.readRecipeSourceThumbnailMedia("soup")).toEqual(small("page 1"));
    // The base64 text of the picture may stand in the records only where there is no vault. With a
    // vault, a record that still held it would keep the picture twice.
    expect(JSON.stringify(await readRecords()).includes(btoa("soup"))).toBe(!hasVault);

    // A picture saved a moment ago is protected from the clean-up for ten minutes. Without this
    // step its file could still be in the vault when the names are checked below.
    vi.setSystemTime(START + 20 * MINUTE);
    await media.removeRecipeDisplayMedia("soup");
    await media.removeRecipeSourceMedia("soup");
    expect(await readRecords()).toEqual([]);
    expect(vault.names()).toEqual([]);
    expect(await media.readRecipeDisplayMedia("soup")).toBeNull();
    expect(await media.readRecipeSourceMedia("soup")).toBeNull();
  });
});

test("photo sets of all kinds come to another device as they are", async () => {
  const pages = [picture("page 1"), picture("page 2")];
  const updatedAt = new Date(START).toISOString();
  // The kinds differ in the name of their id field and in their lists. A native scan has two
  // lists, and its close-up must not come back among the pages.
  const sets = {
    "recipe-display-media": { mediaId: "set", imageDataUrl: picture("soup"), updatedAt },
    "recipe-source-media": { recipeId: "set", imageDataUrls: pages, updatedAt },
    "native-scan-media": {
      mediaId: "set",
      imageDataUrls: pages,
      recipeCloseUpImageDataUrls: [picture("a")],
      updatedAt,
    },
  };
  for (const [kind, set] of Object.entries(sets)) {
    // `list` turns a set into what `save` takes, so the pair must lose nothing: what `read`
    // returns has to equal the set that went in, its time included.
    const { list, save, read, remove } = media.PHOTO_SETS[kind as keyof typeof sets];
    await save("set", list(set));
    expect(await read("set")).toEqual(set);
    await remove("set");
  }
  expect(await readRecords()).toEqual([]);
});

test("a damaged picture is refused, and replaced when another is saved under its id", async () => {
  await media.saveRecipeDisplayMedia("soup", picture("soup"));
  damage();
  await expect(media.readRecipeDisplayMedia("soup")).rejects.toThrow("missing or failed its integrity check");
  // Saving must not depend on the old picture being readable, or a damaged one could never be
  // replaced.
  await media.saveRecipeDisplayMedia("soup", picture("stew"));
  expect(await media.readRecipeDisplayMedia("soup")).toMatchObject({ imageDataUrl: picture("stew") });

  // The same where the vault itself is gone, and the old picture's size with it.
  await openWindow(false);
  // None of 10,000,000 bytes are used, so there is ample room, and the save has no reason to fail
  // but the old picture that can't be found.
  giveDeviceRoom(0, 10_000_000);
  await media.saveRecipeDisplayMedia("soup", picture("broth"));
  expect(await media.readRecipeDisplayMedia("soup")).toMatchObject({ imageDataUrl: picture("broth") });
});

test("what can't be kept is refused before anything is written", async () => {
  const thirteen = Array.from({ length: 13 }, (_, page) => picture(`page ${page}`));
  // The calls start while this array is built, so all five are under way before the first is
  // checked. The two checks after the loop therefore speak for all of them.
  const refused: [Promise<unknown>, string][] = [
    [media.saveRecipeDisplayMedia(" ", picture("soup")), "The selected recipe image could not be stored safely."],
    [media.saveRecipeDisplayMedia("soup", "https://soup"), "The selected recipe image could not be stored safely."],
    [media.saveRecipeSourceMedia("soup", []), "The original recipe source images are incomplete or too large."],
    [media.saveRecipeSourceMedia("soup", thirteen), "The original recipe source images are incomplete or too large."],
    [media.savePendingRecipePhotoMedia([]), "The saved recipe-page photographs are incomplete."],
  ];
  for (const [saving, message] of refused) await expect(saving).rejects.toThrow(message);
  expect(await readRecords()).toEqual([]);
  // Leases are files in the vault as well, so an empty list means that not even a lease was left
  // behind.
  expect(vault.names()).toEqual([]);
});

test("a record that isn't sound reads as absent and stays as it is", async () => {
  const updatedAt = new Date(START).toISOString();
  const thirteen = Array.from({ length: 13 }, (_, page) => picture(`page ${page}`));
  // Each record breaks one rule: the first names another profile than its id does, the second
  // refers to a vault picture by a hash alone, the third has thirteen pages, which is too many.
  // They are put in directly because saving would refuse them.
  const records = [
    { id: "product-scan:rice", kind: "product-scan-media", profileId: "oats", updatedAt },
    { id: "recipe-display:soup", kind: "recipe-display-media", mediaId: "soup", mediaObject: { hash: "1" }, updatedAt },
    { id: "recipe-source:soup", kind: "recipe-source-media", recipeId: "soup", imageDataUrls: thirteen, updatedAt },
  ];
  await putRecords(...records);
  expect(await media.readRecipeDisplayMedia("soup")).toBeNull();
  expect(await media.readRecipeSourceMedia("soup")).toBeNull();
  expect(await media.readProductScanMediaForProfiles(["rice"])).toEqual(new Map());
  expect(await media.removeOrphanedRecipeDisplayMedia(new Set())).toBe(0);
  // Nothing was repaired or deleted on the way. The order matches because the records above are
  // already sorted by id, as they come back.
  expect(await readRecords()).toEqual(records);
});

test("pictures that no recipe shows go once they are ten minutes old", async () => {
  // A time that many minutes before the present, which stands still at START.
  const at = (minutes: number) => new Date(START - minutes * MINUTE).toISOString();
  const display = (mediaId: string, times: object) => ({
    id: `recipe-display:${mediaId}`,
    kind: "recipe-display-media",
    mediaId,
    imageDataUrl: picture(mediaId),
    ...times,
  });
  // "used" is old but still shown, and "unused" is exactly ten minutes old, which is enough to go.
  // "new" lacks a minute. "restored" counts from its restoredAt, five minutes ago, and not from
  // its far older updatedAt. "undated" has no readable time, so its age is unknown and it stays.
  // The alarm is old and bears an unused media id, but it isn't a display picture.
  await putRecords(
    display("used", { updatedAt: at(500) }),
    display("unused", { updatedAt: at(10) }),
    display("new", { updatedAt: at(9) }),
    display("restored", { updatedAt: at(500_000), restoredAt: at(5) }),
    display("undated", { updatedAt: "once" }),
    { id: "cook-timer-custom-alarm", mediaId: "unused", updatedAt: at(500) },
  );
  expect(await media.removeOrphanedRecipeDisplayMedia(new Set(["used"]))).toBe(1);
  expect((await readRecords()).map(({ id }) => id)).toEqual([
    "cook-timer-custom-alarm",
    "recipe-display:new",
    "recipe-display:restored",
    "recipe-display:undated",
    "recipe-display:used",
  ]);
});

test("cards that ask for the same photograph share one reading, until it is replaced", async () => {
  await media.saveRecipeSourceMedia("soup", [picture("page 1")]);
  const reads = vi.spyOn(vault.directory, "getFileHandle");
  // Both readings are started before either is awaited; one after the other, they wouldn't show
  // that a reading under way is shared.
  const both = [media.readRecipeSourceThumbnailMedia("soup"), media.readRecipeSourceThumbnailMedia("soup")];
  const [first, second] = await Promise.all(both);
  // The very same object, not just an equal one, and the file was opened once for both.
  expect(second).toBe(first);
  expect(reads).toHaveBeenCalledTimes(1);
  await media.saveRecipeSourceMedia("soup", [picture("page 2")]);
  expect(await media.readRecipeSourceThumbnailMedia("soup")).toMatchObject({ thumbnailDataUrl: picture("page 2") });

  // After the damage both pages are saved again, page 2 this time under another recipe. Soup must
  // show page 1: neither the damage nor its earlier thumbnail of page 2 may carry over. The extra
  // millisecond gives the new record a time of its own.
  damage();
  vi.setSystemTime(START + 1);
  await media.saveRecipeSourceMedia("soup", [picture("page 1")]);
  await media.saveRecipeSourceMedia("stew", [picture("page 2")]);
  expect(await media.readRecipeSourceThumbnailMedia("soup")).toMatchObject({ thumbnailDataUrl: picture("page 1") });
  reads.mockRestore();
});

// The warning starts at 80 percent. Characters to come weigh two bytes each: 790 + 2 × 10 = 810 of
// 1,000 makes 81 percent, where 790 alone stays silent. Usage beyond the quota is shown as 100.
test.each([
  [800, 0, 80],
  [790, 10, 81],
  [790, 0, null],
  [2000, 0, 100],
])(
  "with %i of 1,000 bytes used and %i characters to come, the warning says %j percent",
  async (usage, pending, say) => {
    giveDeviceRoom(usage, 1000);
    // Without a percentage this is null, which is also what the function returns when there is
    // nothing to warn of.
    const warning =
      say && `Device storage is almost full (${say}% used). Free some device space before adding more recipe images.`;
    expect(await media.recipeDisplayStorageWarning(pending)).toBe(warning);
  },
);

test("a device without a vault keeps room free, and the old picture with it", async () => {
  await openWindow(false);
  giveDeviceRoom(94_000_000, 100_000_000);
  await media.saveRecipeDisplayMedia("soup", picture("soup"));
  // At 95 percent a picture may still take the place of one that is just as long, as "stew" does
  // for "soup". The longer "vegetable soup" would need more room and is refused.
  giveDeviceRoom(95_000_000, 100_000_000);
  await media.saveRecipeDisplayMedia("soup", picture("stew"));
  await expect(media.saveRecipeDisplayMedia("soup", picture("vegetable soup"))).rejects.toThrow(
    "Device storage is almost full (95% used). The current recipe image was kept. Free some device space and try again.",
  );
  // The refused save left the last good picture in place, as its message promises.
  expect(await media.readRecipeDisplayMedia("soup")).toMatchObject({ imageDataUrl: picture("stew") });
});

test("a scan stores each page once, and a damaged one takes no other with it", async () => {
  const photograph = (content: string) =>
    ({ picture: new Blob([content], { type: "image/jpeg" }), source: "camera", capturedAt: content }) as const;
  const [first, second, third] = ["first", "second", "third"].map(photograph);
  // Reads in a newly opened window, so that the pages have to come from storage. No scan at all
  // reads as an empty list.
  const read = async () => {
    await openWindow(true);
    const pages = (await media.readPendingRecipePhotoMedia())?.pages ?? [];
    return Promise.all(pages.map(({ picture }) => picture.text()));
  };
  const put = vi.spyOn(IDBObjectStore.prototype, "put");
  await media.savePendingRecipePhotoMedia([first!, second!]);
  await media.savePendingRecipePhotoMedia([first!, second!, third!]);
  await media.savePendingRecipePhotoMedia([third!, first!]);
  // Records with bytes are the pictures; the scan's list of pages is written as well but has none.
  // The three saves write two pictures, then one, then none, since the last only reorders and
  // drops pages.
  const pictures = put.mock.calls.filter(([record]) => "bytes" in record);
  expect(pictures).toHaveLength(3);
  // Two pictures and the list that orders them: the picture of the dropped second page has gone.
  expect(await readRecords()).toHaveLength(3);
  expect(await read()).toEqual(["third", "first"]);

  // The first picture written belongs to the first page. Its bytes become a plain text, which
  // can't be read as a picture, so that page alone is missing afterwards.
  await putRecords({ ...pictures[0]![0], bytes: "damaged" });
  expect(await read()).toEqual(["third"]);
  await media.savePendingRecipePhotoMedia([first!]);
  await media.removePendingRecipePhotoMedia();
  expect(await readRecords()).toEqual([]);
  // Handed on, and then photographed further.
  await media.savePendingRecipePhotoMedia([first!, second!]);
  // The first page was saved and removed in this same window before. It must be written again now:
  // had the removal left it counted as stored, the list would lead to a picture that is gone.
  expect(await read()).toEqual(["first", "second"]);
  await media.removePendingRecipePhotoMedia();
  put.mockRestore();
});

test("a scan that an earlier release left unfinished comes back, and is kept as all others from then on", async () => {
  const page = (dataUrl: string) => ({ dataUrl, source: "upload", capturedAt: dataUrl });
  // The middle page holds no valid base64. It is left out, and the pages on either side of it
  // still come back.
  const pages = [page(picture("first")), page("data:image/png;base64,?"), page(picture("second"))];
  const updatedAt = new Date(START).toISOString();
  await putRecords({ id: "pending-recipe-photo:current", kind: "pending-recipe-photo-media", pages, updatedAt });
  // The first pass reads the old form and saves what it found; the second reads that save in a new
  // window and must find the same.
  for (const window of ["after the update", "after a change"]) {
    const found = (await media.readPendingRecipePhotoMedia())!;
    expect(await Promise.all(found.pages.map(({ picture }) => picture.text())), window).toEqual(["first", "second"]);
    expect(found.pages[0]).toMatchObject({ source: "upload", capturedAt: picture("first") });
    await media.savePendingRecipePhotoMedia(found.pages);
    await openWindow(true);
  }
  // One list and two pictures, where the old form kept all pages within a single record.
  expect(await readRecords()).toHaveLength(3);
  await media.removePendingRecipePhotoMedia();
});

test("a failed write says what failed, and one that was broken off says so", async () => {
  const put = vi.spyOn(IDBObjectStore.prototype, "put");
  // Here the write fails at once, before there is any request.
  put.mockImplementationOnce(() => {
    throw new DOMException("", "UnknownError");
  });
  await expect(media.saveRecipeSourceMedia("soup", [picture("soup")])).rejects.toThrow(
    "Original recipe images could not be saved.",
  );
  // Here the write is accepted and its transaction then aborted. `add` writes without passing
  // through the mocked `put`, and a plain function is needed for `this` to be the store.
  put.mockImplementationOnce(function (this: IDBObjectStore, value) {
    const request = this.add(value);
    this.transaction.abort();
    return request;
  });
  await expect(media.saveRecipeSourceMedia("soup", [picture("soup")])).rejects.toThrow(
    "Original recipe image storage was interrupted.",
  );
  put.mockRestore();
  // The abort also took back the record that `add` had written.
  expect(await readRecords()).toEqual([]);
});
