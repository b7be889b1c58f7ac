import { createHash, randomUUID } from "node:crypto";
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { findDraftsInTheWay, HOME_ROOM, type KeptDraft, measureDraft } from "../../src/import/drafts/draftRoom";
import type { RecipeImportDraft } from "../../src/import/drafts/importDraft";
import { PRIVATE_FILE, PRIVATE_FOLDER } from "../dataFolder";
import { nameNeighbourhood } from "../neighbourhood";

/** Ids come from outside, and become names of files. */
const ID = /^[\w-]{1,100}$/;
const LONGEST_WAIT_MS = 30 * 24 * 60 * 60_000;

/** Its id is the path of its file. */
interface StoredDraft extends KeptDraft {
  readonly home: string;
}

/** The drafts of all browsers, each in a folder of its own. A file is named after its draft and where that came from. */
export function createDraftFolder(folder: string) {
  let turn: Promise<unknown> = Promise.resolve();
  /** One change after the other, so that no two count the same drafts. */
  const inTurn = <T>(work: () => Promise<T>): Promise<T> => {
    const done = turn.then(work);
    turn = done.catch(() => undefined);
    return done;
  };
  const listOwners = async () => (await readdir(folder).catch(ignoreMissing)) ?? [];

  async function listDrafts(owner: string): Promise<StoredDraft[]> {
    const names = (await readdir(join(folder, owner)).catch(ignoreMissing)) ?? [];
    return Promise.all(
      names
        .filter((name) => name.endsWith(".json"))
        .map(async (name) => {
          const path = join(folder, owner, name);
          const { size, mtimeMs } = await stat(path);
          return { id: path, home: name.split(".")[1]!, bytes: size, storedAt: mtimeMs };
        }),
    );
  }

  async function findDraft(owner: string, id: string): Promise<string | undefined> {
    if (!ID.test(owner) || !ID.test(id)) return undefined;
    const names = await readdir(join(folder, owner)).catch(ignoreMissing);
    const name = names?.find((candidate) => candidate.startsWith(`${id}.`) && candidate.endsWith(".json"));
    return name && join(folder, owner, name);
  }

  /** Whoever they belong to: a browser that never comes back has forgotten them. */
  const removeForgotten = () =>
    inTurn(async () => {
      for (const owner of await listOwners()) {
        const drafts = await listDrafts(owner);
        const isForgotten = ({ storedAt }: KeptDraft) => Date.now() - storedAt > LONGEST_WAIT_MS;
        for (const { id } of drafts.filter(isForgotten)) await rm(id, { force: true });
        if (drafts.every(isForgotten)) await rm(join(folder, owner), { recursive: true, force: true });
      }
    });

  return {
    removeForgotten,
    store: (owner: string, address: string, draft: RecipeImportDraft) =>
      inTurn(async () => {
        if (!ID.test(owner) || !ID.test(draft.id)) throw new Error("The recipe original could not be saved.");
        const text = JSON.stringify(draft);
        const bytes = measureDraft(text);
        const home = nameHome(address);
        const all = (await Promise.all((await listOwners()).map(listDrafts))).flat();
        // Whoever sends no cookie is a new browser each time, and must not push out what waits for others.
        const fromThere = all.filter((kept) => kept.home === home);
        const inTheWay = [
          ...findDraftsInTheWay(await listDrafts(owner), bytes),
          ...findDraftsInTheWay(fromThere, bytes, HOME_ROOM),
        ];
        for (const path of inTheWay) await rm(path, { force: true });
        await mkdir(join(folder, owner), { recursive: true, mode: PRIVATE_FOLDER });
        // Whole or not at all, also when the server ends while it writes.
        const unfinished = join(folder, owner, `${randomUUID()}.part`);
        await writeFile(unfinished, text, { mode: PRIVATE_FILE });
        await rename(unfinished, join(folder, owner, `${draft.id}.${home}.json`));
      }),
    async read(owner: string, id: string): Promise<string | undefined> {
      const file = await findDraft(owner, id);
      return file && readFile(file, "utf8").catch(ignoreMissing);
    },
    remove: (owner: string, id: string) =>
      inTurn(async () => {
        const file = await findDraft(owner, id);
        if (file) await rm(file);
        return file !== undefined;
      }),
    removeAll: (owner: string) =>
      inTurn(async () => {
        if (ID.test(owner)) await rm(join(folder, owner), { recursive: true, force: true });
      }),
  };
}

/** The same for the same home, without its address. */
function nameHome(address: string): string {
  return createHash("sha256").update(nameNeighbourhood(address)).digest("hex").slice(0, 16);
}

function ignoreMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== "ENOENT") throw error;
}
