import { randomUUID } from "node:crypto";
import { createWriteStream, openAsBlob } from "node:fs";
import { mkdir, readdir, readFile, rename, rm } from "node:fs/promises";
import { join } from "node:path";
import type { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { PHOTO_PATHS } from "../../src/backup/inspectBackup";
import { readLines } from "../../src/backup/streamingFile";
import { membersOf, parseJson } from "../../src/base/guards";
import { parseJsonFile } from "../../src/base/jsonStream";
import { PRIVATE_FILE, PRIVATE_FOLDER } from "../dataFolder";

const KITCHEN = "kitchen-";
/** The developer puts it beside the captured kitchens. */
const TIMING_UPDATES = "recipe-timing-updates.json";

/** What the developer's pages have sent, in files whose names sort by time. Nothing that a request says becomes a name. */
export function createDevFolder(folder: string) {
  /** Whole or not at all, also when the page closes halfway. Gives the file's place. */
  async function write(name: string, extension: string, content: Readable | string): Promise<string> {
    const time = new Date().toISOString().replaceAll(":", "-");
    const file = join(folder, `${name}${time}${extension}`);
    const unfinished = join(folder, `${randomUUID()}.part`);
    await mkdir(folder, { recursive: true, mode: PRIVATE_FOLDER });
    try {
      await pipeline(
        typeof content === "string" ? [content] : content,
        createWriteStream(unfinished, { mode: PRIVATE_FILE }),
      );
      await rename(unfinished, file);
    } catch (error) {
      await rm(unfinished, { force: true });
      throw error;
    }
    return file;
  }

  return {
    writeKitchen: (isStreamed: boolean, content: Readable) =>
      write(KITCHEN, isStreamed ? ".pvbackup" : ".json", content),
    writeRecipes: (stage: "before" | "after", recipes: readonly unknown[]) =>
      write(`recipes-${stage}-`, ".json", JSON.stringify(recipes)),
    /** The recipes of the kitchen that was captured last; none without one. */
    async readCapturedRecipes(): Promise<unknown> {
      const names = await readdir(folder).catch(ignoreMissing);
      const newest = names
        ?.filter((name) => name.startsWith(KITCHEN))
        .sort()
        .at(-1);
      if (newest === undefined) return [];
      const file = await openAsBlob(join(folder, newest));
      return membersOf(membersOf(await readBackup(file, newest.endsWith(".pvbackup"))).data).recipes;
    },
    async readTimingUpdates(): Promise<unknown> {
      const text = await readFile(join(folder, TIMING_UPDATES), "utf8").catch(ignoreMissing);
      return text === undefined ? [] : parseJson(text);
    },
  };
}

async function readBackup(file: Blob, isStreamed: boolean): Promise<unknown> {
  // Its photos may be more than the memory holds.
  if (!isStreamed) return parseJsonFile(file, PHOTO_PATHS, () => null);
  for await (const header of readLines(file)) return membersOf(parseJson(header)).backup;
}

function ignoreMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== "ENOENT") throw error;
}
