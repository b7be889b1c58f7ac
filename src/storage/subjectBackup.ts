import type { PlainRecord } from "../base/guards";
import type { PhotoName } from "./photoNames";
import type { StorageReadResult } from "./storedValues";

/** What a subject gives to the household's backups and takes from them. It loads when a backup is made or restored. */
export interface SubjectBackup {
  readonly stores?: readonly BackupStore[];
  readonly elsewhere?: readonly KeptElsewhere[];
  /** Held while a backup is restored, after the locks of the queues. */
  readonly lock?: string;
  /** Why no backup can be made, or restored, at the moment, as a sentence. */
  readonly refusal?: (work: "make" | "restore") => string | undefined;
  /** A file's data in today's records, and the names of what can't be read. The same data back changes nothing. */
  readonly bringUpToDate?: (
    data: PlainRecord,
  ) => Promise<{ readonly data: PlainRecord; readonly unread: readonly string[] }>;
  /** What else a restore would do to this device now, as a sentence for the question before it. */
  readonly consequence?: () => string | undefined;
  /** Called before a restore changes anything. */
  readonly beforeRestore?: () => RestorePlan;
}

export interface RestorePlan {
  /** Texts that the device's store gets together with the backup's, by their keys. */
  readonly besides?: Readonly<Record<string, string>>;
  /** Called once the restore has succeeded. It may answer with a sentence for the user. */
  readonly afterwards: () => Promise<unknown>;
}

/** A stored key that backups carry. */
export interface BackupStore {
  readonly key: string;
  /** Where the file has its value: names of members, joined by "/". */
  readonly place: string;
  /** What failures call it: "recipe data". */
  readonly label: string;
  readonly isValid: (value: unknown) => boolean;
  /** Tells the rows of a list that this release can't read. They travel as they are stored, and the user hears of them. */
  readonly list?: { sort(value: unknown): { readonly odd: readonly unknown[] } };
  /** What the file says of a device that has stored nothing. Without it, nothing. */
  readonly untouched?: unknown;
  /** The value for a file that lacks it; undefined leaves the key missing. Without this, such a file is incomplete. */
  readonly whenLeftOut?: (data: PlainRecord, createdAt: string) => unknown;
  /** For what isn't read and written as plain JSON. */
  readonly read?: () => StorageReadResult<unknown>;
  readonly write?: (value: unknown) => string;
}

/** What a subject keeps outside the device's store. */
export interface KeptElsewhere<Value = unknown> {
  readonly place: string;
  readonly isValid: (value: unknown) => boolean;
  /** The sentence that refuses a file with an invalid value, where it should say more than that. */
  readonly invalid?: string;
  /** What stops a backup belongs in an error; `leftOut` names what the backup has to do without. */
  readonly read: () => Promise<{ readonly value: Value; readonly leftOut?: readonly string[] }>;
  /**
   * Puts a backup's value in place of the present one, once the stores are written. A start that finds this undone calls
   * it again, with the time of the restore: what has come since stays. Undefined stands for a file that lacks the value.
   */
  readonly replace: (value: Value | undefined, since?: string) => Promise<unknown>;
  /** The photo sets that belong to the value. */
  readonly photosOf?: (value: Value) => readonly PhotoName[];
  /** The value without whatever has lost one of these photo sets, and the names of that. */
  readonly without?: (value: Value, lost: ReadonlySet<string>) => { value: Value; leftOut: readonly string[] };
}

/** Checks each against its own value; whoever walks them all knows none. */
export const keptElsewhere = <Value>(kept: KeptElsewhere<Value>) => kept as unknown as KeptElsewhere;
