/*
 * Runs the vault's functions on a directory held in memory, whose files the tests can list, damage
 * and date as they like. The vault finds that directory, and the free space it may count on, in
 * global properties. Each test begins with an empty directory, no figure for free space and the
 * date held at START. Protection ends by time alone, so tests move the date on and then call the
 * clean-up with the pictures that records still want.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { createDeferred } from "../../testing/deferred";
import { createMemoryDirectory } from "../../testing/memoryDirectory";
import { withMediaVaultMutationLock } from "../locks";
import {
  readRecipeMediaVaultObjects,
  releaseRecipeMediaVaultLeases,
  restoreRecipeMediaVaultObjects,
  type StreamedVaultObject,
  setVaultRelief,
  storeRecipeMediaVaultObjects,
  streamRecipeMediaVaultObjects,
} from "./mediaVault";
import type { MediaVaultObject } from "./vault/vaultObject";
import { eraseRecipeMediaVault, readRecipeMediaVaultStatus, sweepRecipeMediaVault } from "./vault/vaultUpkeep";

const MINUTE = 60_000;
const START = Date.parse("2027-01-01T08:00:00.000Z");
/**
 * One message for a missing file, altered content and a wrong length: a reader can't tell them
 * apart.
 */
const DAMAGED = "A saved recipe image is missing or failed its integrity check.";

const vault = createMemoryDirectory();
const shell = globalThis as unknown as Record<string, unknown>;
shell.__provendiMediaVaultDirectoryHandle = vault.directory;

beforeEach(() => {
  vault.clear();
  // Tests that set a figure for free space would otherwise pass it on to the next one.
  delete shell.__provendiMediaVaultCapacity;
  vi.useFakeTimers({ toFake: ["Date"], now: START });
  return () => vi.useRealTimers();
});

const picture = (content: string) => `data:image/png;base64,${btoa(content)}`;
const pictureFiles = () => vault.names().filter((name) => name.endsWith(".media"));
/**
 * Flips one bit and keeps the length, so only a check of the content can notice.
 */
const damage = ({ fileName }: MediaVaultObject) => {
  vault.files.get(fileName)!.bytes[0]! ^= 1;
};

/**
 * Stores as a finished save does. The released leases still protect the files for ten minutes, so
 * a test that wants them cleaned up has to move the date first.
 */
async function storeForGood(...contents: string[]): Promise<readonly MediaVaultObject[]> {
  const { objects, leaseFileNames } = await storeRecipeMediaVaultObjects(contents.map(picture));
  await releaseRecipeMediaVaultLeases(leaseFileNames);
  return objects;
}

test("one content is one file, however its data URL is written", async () => {
  // The same four bytes as picture("soup"), with capitals in the header and white space within the
  // base64.
  const spread = "DATA:Image/PNG;Base64,c29\n 1cA==\n";
  const { objects, leaseFileNames, storedInVault } = await storeRecipeMediaVaultObjects([picture("soup"), spread]);
  expect(storedInVault).toBe(true);
  expect(objects[1]).toEqual(objects[0]);
  // Leases are counted by content: two pictures went in and two references came out, but one lease
  // covers both.
  expect(leaseFileNames).toHaveLength(1);
  expect(pictureFiles()).toEqual([objects[0]!.fileName]);
  expect(await readRecipeMediaVaultObjects(objects)).toEqual([picture("soup"), picture("soup")]);
});

test.each([
  ["data:image/png,soup", "The recipe image is not a supported base64 image."],
  ["data:image/png;base64,so*p", "The recipe image is not a supported base64 image."],
  ["https://example.com/soup.png", "The recipe image is not a supported base64 image."],
  ["data:text/html;base64,c291cA==", "The recipe media vault accepts image files only."],
])("%s is refused, and its batch with it", async (dataUrl, message) => {
  await expect(storeRecipeMediaVaultObjects([picture("soup"), dataUrl])).rejects.toThrow(message);
  // What was written before it is protected for ten minutes like any released picture, then goes.
  vi.setSystemTime(START + 11 * MINUTE);
  // The failed batch has already taken its picture file back itself. What the clean-up still finds
  // is the settled lease.
  await sweepRecipeMediaVault(async () => []);
  expect(vault.names()).toEqual([]);
});

test("a stored picture isn't written again, a damaged one is refused until it is saved again", async () => {
  const [soup] = await storeForGood("soup");
  vault.written.length = 0;
  await storeForGood("soup");
  // The intact file was found and left alone, so the release of the lease is the only thing
  // written.
  expect(vault.written).toEqual([`.settled-lease-${soup!.hash}`]);

  damage(soup!);
  await expect(readRecipeMediaVaultObjects([soup!])).rejects.toThrow(DAMAGED);
  await storeForGood("soup");
  expect(await readRecipeMediaVaultObjects([soup!])).toEqual([picture("soup")]);

  damage(soup!);
  // Spoils only writes to the final name. The temporary copy passes its check, the final one
  // fails, and the file must then be removed instead of staying there broken.
  vault.faults.write = (name, bytes) => (name === soup!.fileName ? bytes.slice(1) : bytes);
  await expect(storeForGood("soup")).rejects.toThrow("The recipe image write could not be verified.");
  expect(pictureFiles()).toEqual([]);
});

// A write needs room for the temporary and the final copy at once, so 8,000,000 bytes. That leaves
// 62,000,000 of the first figure, which is enough, and 52,000,000 of the second, which cuts into
// the reserve.
test.each([
  [70_000_000, true],
  [60_000_000, false],
])("with %i bytes free, whether a picture of 4,000,000 bytes is stored: %s", async (availableBytes, fits) => {
  const capacity = { availableBytes };
  shell.__provendiMediaVaultCapacity = capacity;
  const stored = storeForGood("x".repeat(4_000_000));
  if (fits) await stored;
  else await expect(stored).rejects.toThrow("Device storage is almost full. The current recipe image was kept.");
  expect(pictureFiles()).toHaveLength(fits ? 1 : 0);
  // Once stored, the picture counts a single time, as its temporary copy is gone: 70,000,000 −
  // 4,000,000. A refused one changes nothing.
  expect(capacity.availableBytes).toBe(fits ? 66_000_000 : 60_000_000);
});

test("on a full device, a picture is stored once others have made way", async () => {
  shell.__provendiMediaVaultCapacity = { availableBytes: 50_000_000 };
  await expect(storeForGood("soup")).rejects.toThrow("Device storage is almost full.");
  // Answering true makes the vault try once more, and it then reads the new figure. With false,
  // the first error is passed on.
  setVaultRelief(async () => {
    shell.__provendiMediaVaultCapacity = { availableBytes: 60_000_000 };
    return true;
  });
  await storeForGood("soup");
  expect(pictureFiles()).toHaveLength(1);
  // The relief is kept by the vault's module, and the hook above doesn't reset it.
  setVaultRelief(async () => false);
});

test("references that lead anywhere else are refused", async () => {
  const [soup] = await storeForGood("soup");
  // A path out of the directory, a hash in capitals and a type that is no image. Each is refused
  // for its form, both on reading and on restoring.
  const wrong = [
    { ...soup!, fileName: `../${soup!.fileName}` },
    { ...soup!, hash: soup!.hash.toUpperCase(), fileName: `${soup!.hash.toUpperCase()}.media` },
    { ...soup!, mimeType: "text/html" },
  ];
  for (const object of wrong) {
    await expect(readRecipeMediaVaultObjects([object])).rejects.toThrow("A recipe media reference is invalid.");
    await expect(restoreRecipeMediaVaultObjects(stream([object, "soup"]))).rejects.toThrow(
      "A streamed recipe media reference is invalid.",
    );
  }
  // This reference is well formed, so it gets as far as the file, where five bytes are expected
  // and four are found.
  await expect(readRecipeMediaVaultObjects([{ ...soup!, byteLength: 5 }])).rejects.toThrow(DAMAGED);
});

test("the clean-up takes what nothing wants and nothing protects", async () => {
  const old = START - 30 * MINUTE;
  const hash = (digit: string) => digit.repeat(64);
  const uuid = "0b0f0a7e-3a53-4c8e-9d0f-6f2a8f3f5a10";
  const put = (name: string, content = "", lastModified = old) =>
    vault.files.set(name, { bytes: new TextEncoder().encode(content), lastModified });
  // Kept in turn: a picture that is wanted, one under an open lease not yet 24 hours old with that
  // lease, one whose lease was settled nine minutes ago with that lease, one written nine minutes
  // ago, and a file that isn't the vault's own.
  const kept = [
    `${hash("a")}.media`,
    `${hash("b")}.media`,
    `.lease-${START - 23 * 60 * MINUTE}-${uuid}-${hash("b")}`,
    `${hash("c")}.media`,
    `.settled-lease-${hash("c")}`,
    `${hash("d")}.media`,
    "notes.txt",
  ];
  for (const name of kept) put(name, "1234");
  // A settled lease carries its time as its content. The file itself is dated 30 minutes back,
  // which would be too old to protect anything.
  put(`.settled-lease-${hash("c")}`, String(START - 9 * MINUTE));
  put(`${hash("d")}.media`, "1234", START - 9 * MINUTE);
  vault.folders.add("backups");

  // Both leases of this picture have just run out, at exactly 24 hours and ten minutes. The
  // settled lease without a time and the old temporary file protect nothing either.
  put(`${hash("e")}.media`, "1234");
  put(`.lease-${START - 24 * 60 * MINUTE}-${uuid}-${hash("e")}`);
  put(`.settled-lease-${hash("e")}`, String(START - 10 * MINUTE));
  put(`.settled-lease-${hash("f")}`, "");
  put(`${hash("f")}.tmp-${uuid}`, "12");

  const wanted = { hash: hash("a"), fileName: `${hash("a")}.media`, mimeType: "image/png", byteLength: 4 };
  // The four temporary files are three leases and the unfinished write. The six bytes are the
  // picture's four and that write's two; leases don't count.
  const result = {
    completedAt: new Date(START).toISOString(),
    removedTemporaryFiles: 4,
    removedUnreferencedFiles: 1,
    reclaimedBytes: 6,
  };
  expect(await sweepRecipeMediaVault(async () => [wanted])).toEqual(result);
  expect(vault.names()).toEqual(kept.sort());
  // The count of images is passed on as given. The same reference twice is one object of four
  // bytes, and other pictures in the directory aren't counted.
  expect(await readRecipeMediaVaultStatus([wanted, wanted], 3)).toMatchObject({
    backend: "windows-native",
    imageCount: 3,
    uniqueObjectCount: 1,
    usedBytes: 4,
    lastHousekeeping: result,
  });

  // Unlike the clean-up, this takes everything, foreign files and folders included.
  await eraseRecipeMediaVault();
  expect([...vault.names(), ...vault.folders]).toEqual([]);
});

test("a record saved while a clean-up waits for its turn keeps its picture", async () => {
  const [soup] = await storeForGood("soup");
  vi.setSystemTime(START + 60 * MINUTE);
  const records: MediaVaultObject[] = [];
  const otherWork = createDeferred();
  void withMediaVaultMutationLock(() => otherWork.promise);
  // The clean-up gets a function, not a list, and must call it only once it holds the lock. Called
  // sooner, it would miss the record added below and delete an hour-old picture that is wanted.
  const cleanUp = sweepRecipeMediaVault(async () => [...records]);
  records.push(soup!);
  otherWork.resolve();
  expect((await cleanUp).removedUnreferencedFiles).toBe(0);
  expect(await readRecipeMediaVaultObjects(records)).toEqual([picture("soup")]);
});

test("pictures stream out and back in, and belong to nobody after a rollback", async () => {
  const objects = await storeForGood("soup", "stew");
  const backup: StreamedVaultObject[] = [];
  for await (const streamed of streamRecipeMediaVaultObjects(objects)) backup.push(streamed);
  vault.clear();

  // "dust" is as long as "stew", so its length passes and only its content gives it away.
  const failing = stream([objects[0]!, "soup"], [objects[1]!, "dust"]);
  await expect(restoreRecipeMediaVaultObjects(failing)).rejects.toThrow(
    "A streamed recipe image failed its integrity check.",
  );
  // The picture that arrived before the failure stays, under a settled lease, until the clean-up
  // may take it.
  expect(vault.names()).toEqual([`.settled-lease-${objects[0]!.hash}`, objects[0]!.fileName].sort());

  const session = await restoreRecipeMediaVaultObjects(stream(...backup));
  expect(session).toMatchObject({ restoredObjects: 2, restoredBytes: 8 });
  expect(session.verifiedObjectHashes).toEqual(objects.map(({ hash }) => hash));
  vi.setSystemTime(START + 60 * MINUTE);
  // No record wants the pictures yet, but the session's open leases keep them even after an hour.
  await sweepRecipeMediaVault(async () => []);
  expect(await readRecipeMediaVaultObjects(objects)).toEqual(["soup", "stew"].map(picture));

  await session.rollback();
  // Eleven minutes after the rollback, which is one more than its settled leases protect.
  vi.setSystemTime(START + 71 * MINUTE);
  await sweepRecipeMediaVault(async () => []);
  expect(vault.names()).toEqual([]);
});

/**
 * Takes a streamed picture as it is, or a reference with a text of its own, so that the two can be
 * made to disagree.
 */
async function* stream(
  ...pictures: (StreamedVaultObject | [MediaVaultObject, string])[]
): AsyncGenerator<StreamedVaultObject> {
  for (const streamed of pictures) {
    yield Array.isArray(streamed) ? { object: streamed[0], blob: new Blob([streamed[1]]) } : streamed;
  }
}
