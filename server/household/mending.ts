import { existsSync, renameSync, rmSync } from "node:fs";
import { DatabaseSync } from "@photostructure/sqlite";
import { type Database, isDamage, openDatabaseFile } from "./databaseFile";

/**
 * Begins the next file with what can be read of a damaged one, mostly all: an index is made anew. The damaged one stays
 * as it is and where it is, since another server may have it open, whose changes would be lost with a file that moves.
 */
export function beginNextFile(damaged: string, next: string): void {
  const letOthersWrite = holdWriters(damaged);
  try {
    // The other server was first.
    if (existsSync(next)) return;
    const draft = `${next}.part`;
    const isWhole = copyReadable(damaged, draft);
    renameSync(draft, next);
    const content = isWhole ? "holds all of it" : "begins anew";
    console.error(`[Provendi] The households' database is damaged. It is kept as ${damaged}, and ${next} ${content}.`);
  } finally {
    letOthersWrite();
  }
}

/** Whoever waits for them looks for a newer file before it writes. */
function holdWriters(file: string): () => void {
  const database = new DatabaseSync(file, { timeout: 5000 });
  const release = () => {
    if (database.isTransaction) database.exec("ROLLBACK");
    database.close();
  };
  try {
    database.exec("BEGIN IMMEDIATE");
  } catch (error) {
    if (isDamage(error)) return release;
    release();
    throw error;
  }
  return release;
}

function copyReadable(damaged: string, draft: string): boolean {
  const begin = () => {
    // An earlier attempt may have been cut off.
    for (const file of [draft, `${draft}-journal`]) rmSync(file, { force: true });
    return openDatabaseFile(draft);
  };
  const copy = begin();
  try {
    copy.exec(`ATTACH ${quote(damaged)} AS damaged; PRAGMA main.synchronous = OFF;`);
    copyPhotos(copy, damaged);
    // The last transaction brings the whole file to the disk.
    copy.exec("PRAGMA main.synchronous = FULL");
    copyRows(copy, ["entries", "records"], PAST_INDEXES);
    return true;
  } catch (error) {
    // Without room for the copy, what there is has to wait for it.
    if (!isDamage(error)) throw error;
    copy.close();
    begin().close();
    return false;
  } finally {
    if (copy.isOpen) copy.close();
  }
}

/** Each that can be read. The devices that show one have it, too. */
function copyPhotos(copy: Database, damaged: string): void {
  const tables = ["photos", "photo_pieces"];
  const copyReadableRows = (which: string) => {
    try {
      copyRows(copy, tables, which);
      return true;
    } catch (error) {
      if (!isDamage(error)) throw error;
      return false;
    }
  };
  if (copyReadableRows(PAST_INDEXES)) return;
  for (const { household, id } of listPhotos(damaged)) {
    copyReadableRows(`WHERE household = ${quote(household)} AND id = ${quote(id)}`);
  }
}

/** Asked of the damaged file itself: a copy that has answered stays open for a while, and couldn't be put in its place. */
function listPhotos(damaged: string): { household: string; id: string }[] {
  const database = new DatabaseSync(damaged);
  try {
    return database.prepare("SELECT household, id FROM photos").all() as { household: string; id: string }[];
  } catch (error) {
    if (!isDamage(error)) throw error;
    return [];
  } finally {
    database.close();
  }
}

/** Without a condition, equal tables are copied together with their indexes. */
const PAST_INDEXES = "NOT INDEXED WHERE true";

/** All of them or none. */
function copyRows(copy: Database, tables: readonly string[], which: string): void {
  copy.exec("BEGIN");
  try {
    for (const table of tables) copy.exec(`INSERT INTO main.${table} SELECT * FROM damaged.${table} ${which}`);
    copy.exec("COMMIT");
  } finally {
    if (copy.isTransaction) copy.exec("ROLLBACK");
  }
}

const quote = (text: string) => `'${text.replaceAll("'", "''")}'`;
