import { isRecord } from "../../../base/guards";
import { createPrefixedId } from "../../../base/ids";
import { type PhotoName, recordIdOf } from "../../photoNames";
import { type MediaStore, withMediaStore } from "../records/mediaDatabase";
import { isVaultRecord, type VaultRecord } from "../records/mediaForms";
import { visitRecords } from "../records/mediaHousekeeping";

export interface RecordsBeside {
  add(records: readonly VaultRecord[]): Promise<void>;
  /** The new name of a photo set whose own one has other pictures on this device. */
  readonly nameOf: (photo: PhotoName) => string;
  /** All that were added, as their records are called now. */
  readonly recordIds: ReadonlySet<string>;
  /** Takes them away again, and brings back what they have replaced. */
  undo(): Promise<void>;
}

function photoNameOf(record: VaultRecord): PhotoName {
  return { kind: record.kind, id: record.kind === "recipe-source-media" ? record.recipeId : record.mediaId };
}

/** Every photo set that this device has. */
export function listPhotoSets(): Promise<PhotoName[]> {
  return withMediaStore("readonly", { failed: "Recipe media records could not be read." }, async (store) => {
    const names: PhotoName[] = [];
    await visitRecords(store, (record) => {
      if (isVaultRecord(record)) names.push(photoNameOf(record));
    });
    return names;
  });
}

/** Notes what a restore has added, and what that has replaced: a sudden end must leave nothing behind. */
const NOTE = "records-beside";

const MESSAGES = {
  failed: "The pictures of the file could not be saved.",
  interrupted: "Saving the pictures of the file was interrupted.",
};

/**
 * Adds the photo sets of a backup to the device's own. Until the records that show them are written, the old kitchen
 * keeps all of its pictures. A set in `fixed` can't change its name, and takes the place of another one.
 */
export function openRecordsBeside(fixed: ReadonlySet<string> = new Set(), isRestore = false): RecordsBeside {
  const restoredAt = new Date().toISOString();
  const names = new Map<string, string>();
  const recordIds = new Set<string>();
  const before = new Map<string, unknown>();

  const add = (records: readonly VaultRecord[]) =>
    withMediaStore("readwrite", MESSAGES, async (store) => {
      for (const record of records) {
        const present = await store.get(record.id);
        if (present !== undefined && picturesOf(present) === picturesOf(record)) {
          recordIds.add(record.id);
          continue;
        }
        const added = present === undefined || fixed.has(record.id) ? record : rename(record);
        if (added !== record) names.set(record.id, photoNameOf(added).id);
        recordIds.add(added.id);
        before.set(added.id, added === record ? present : undefined);
        // The recipe that shows a picture follows a little later.
        await store.put(added.kind === "recipe-display-media" ? { ...added, restoredAt } : added);
      }
      if (isRestore) await store.put({ id: NOTE, before: [...before] });
    });
  const undo = () => withMediaStore("readwrite", MESSAGES, (store) => bringBack(store, [...before]));
  return { add, nameOf: (photo) => names.get(recordIdOf(photo)) ?? photo.id, recordIds, undo };
}

/** Takes away what a restore has added that was cut off. For whoever knows that none is at work. */
export function undoRecordsBeside(): Promise<void> {
  return withMediaStore("readwrite", MESSAGES, async (store) => {
    const note = await store.get(NOTE);
    if (isRecord(note) && Array.isArray(note.before)) await bringBack(store, note.before);
  });
}

async function bringBack(store: MediaStore<"readwrite">, before: readonly (readonly [string, unknown])[]) {
  for (const [id, record] of before) await (record === undefined ? store.delete(id) : store.put(record));
  await store.delete(NOTE);
}

/** The records that show them are stored: they belong to the kitchen from now on. */
export function keepRecordsBeside(): Promise<void> {
  return withMediaStore("readwrite", MESSAGES, (store) => store.delete(NOTE));
}

function rename(record: VaultRecord): VaultRecord {
  const name = createPrefixedId("restored");
  const id = recordIdOf({ kind: record.kind, id: name });
  return record.kind === "recipe-source-media"
    ? { ...record, id, recipeId: name }
    : ({ ...record, id, mediaId: name } as VaultRecord);
}

/** The same for records that show the same pictures, whenever they were saved. */
function picturesOf(record: unknown): string {
  const { id: _id, updatedAt: _updatedAt, restoredAt: _restoredAt, ...pictures } = record as Record<string, unknown>;
  return JSON.stringify(
    Object.entries(pictures).sort(([a], [b]) => (a < b ? -1 : 1)),
    sortMembers,
  );
}

function sortMembers(_name: string, value: unknown): unknown {
  if (typeof value !== "object" || value === null || Array.isArray(value)) return value;
  return Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1)));
}
