import { chmodSync, closeSync, openSync } from "node:fs";
import { dirname } from "node:path";
import { DatabaseSync } from "@photostructure/sqlite";
import { countFreeBytes, PRIVATE_FILE } from "../dataFolder";

export type Database = InstanceType<typeof DatabaseSync>;

const LAYOUT = `
  CREATE TABLE IF NOT EXISTS entries (
    kind TEXT NOT NULL, key TEXT NOT NULL, owner TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (kind, key)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS entries_by_owner ON entries (kind, owner);
  CREATE TABLE IF NOT EXISTS records (
    household TEXT NOT NULL, key TEXT NOT NULL, revision INTEGER NOT NULL, value TEXT NOT NULL
  );
  CREATE UNIQUE INDEX IF NOT EXISTS records_by_key ON records (household, key);
  CREATE UNIQUE INDEX IF NOT EXISTS records_by_revision ON records (household, revision);
  CREATE TABLE IF NOT EXISTS photos (
    household TEXT NOT NULL, id TEXT NOT NULL, type TEXT NOT NULL, length INTEGER NOT NULL, received INTEGER NOT NULL,
    PRIMARY KEY (household, id)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS photo_pieces (household TEXT NOT NULL, id TEXT NOT NULL, start INTEGER NOT NULL, bytes BLOB NOT NULL);
  CREATE UNIQUE INDEX IF NOT EXISTS photo_pieces_by_start ON photo_pieces (household, id, start);
`;

/** Opens a file that only its owner can read, and begins it where there is none. */
export function openDatabaseFile(file: string): Database {
  // Made before the database opens it: its log files take over who may read them.
  closeSync(openSync(file, "a", PRIVATE_FILE));
  chmodSync(file, PRIVATE_FILE);
  const database = new DatabaseSync(file, { timeout: 5000 });
  try {
    // A file has to know before its first table that it may shrink.
    database.exec("PRAGMA auto_vacuum = INCREMENTAL; PRAGMA secure_delete = FAST; PRAGMA synchronous = FULL;");
    database.exec(LAYOUT);
    return database;
  } catch (error) {
    database.close();
    throw error;
  }
}

class DamagedFileError extends Error {}

/** Whether the file itself is damaged. Not every error of the database has a number. */
export function isDamage(error: unknown): boolean {
  if (error instanceof DamagedFileError) return true;
  const { code, message } = error as NodeJS.ErrnoException;
  return code === "ERR_SQLITE_ERROR" && /malformed|not a database/.test(message);
}

/** Looks for damage that would fail every change. Photos are too many to look at: theirs shows when one is asked for. */
export function requireSound(database: Database): void {
  for (const table of ["entries", "records", "photos"]) {
    const { quick_check: found } = database.prepare(`PRAGMA quick_check('${table}')`).get() as { quick_check: string };
    if (found !== "ok") throw new DamagedFileError(found);
  }
}

/** Everybody waits while they are given back. */
const PAGES_AT_ONCE = 4000;
/** So much is written anew in a second or two. */
const QUICKLY_WRITTEN = 256 * 1024 * 1024;

/** Gives the room of what was removed back to the disk, little by little. What can't be done now is done another time. */
export function giveRoomBack(database: Database, file: string): void {
  const read = (name: string) => Number(Object.values(database.prepare(`PRAGMA ${name}`).get() as object)[0]);
  const shrink = () => {
    if (!database.isOpen) return;
    try {
      const free = read("freelist_count");
      if (free === 0) return;
      if (read("auto_vacuum") === 0) {
        // Files of earlier releases have to be written anew once. That takes twice the room of what is in them.
        const bytes = (read("page_count") - free) * read("page_size");
        if (bytes > QUICKLY_WRITTEN || bytes * 2 > countFreeBytes(dirname(file))) return;
        database.exec("VACUUM");
      }
      database.exec(`PRAGMA incremental_vacuum(${PAGES_AT_ONCE}); PRAGMA wal_checkpoint(TRUNCATE);`);
      if (read("freelist_count") < free) setImmediate(shrink).unref();
    } catch (error) {
      console.warn("[Provendi] The households' database keeps its size for now.", (error as Error).message);
    }
  };
  setImmediate(shrink).unref();
}
