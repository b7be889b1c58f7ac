import { join } from "node:path";
import type { FastifyInstance, FastifyRequest } from "fastify";
import { isRecord, isText } from "../../src/base/guards";
import { ERASE_CONFIRMATION, ERASE_GUARD_HEADER } from "../../src/device/eraseRequest";
import { readRecipeSource } from "../../src/import/drafts/buildDraft";
import { MOST_DRAFT_BYTES } from "../../src/import/drafts/draftRoom";
import { DRAFT_GONE, IMPORT_ROUTE, readRecipeSourceRequest } from "../../src/import/drafts/importDraft";
import { isOutOfRoom, NO_ROOM } from "../dataFolder";
import { openPublicPage } from "../publicPage";
import type { ReadTextFor } from "../reading/readAside";
import { ServerBusyError } from "../uploadTurns";
import { createDraftFolder } from "./draftFolder";
import { nameDraftOwner, readDraftOwner } from "./draftOwner";
import { createWebReaders } from "./webReaders";

export interface ImportOptions {
  /** Where drafts wait for their review. */
  readonly dataFolder: string;
  readonly openPage?: typeof openPublicPage;
  readonly readTextFor: ReadTextFor;
  readonly isDiskFull: () => boolean;
}

const ONE_DAY_MS = 24 * 60 * 60_000;

/** Reads recipes from the web and from documents, and keeps them until they are reviewed. */
export async function importRoutes(
  app: FastifyInstance,
  { dataFolder, openPage = openPublicPage, readTextFor, isDiskFull }: ImportOptions,
): Promise<void> {
  const openWeb = ({ ip }: FastifyRequest) => createWebReaders(openPage, readTextFor(ip));
  const drafts = createDraftFolder(join(dataFolder, "import-drafts"));
  const cleaning = setInterval(drafts.removeForgotten, ONE_DAY_MS).unref();
  app.addHook("onReady", drafts.removeForgotten);
  app.addHook("onClose", async () => clearInterval(cleaning));

  // JSON only: a foreign page may send this machine plain text without asking.
  app.removeContentTypeParser("text/plain");
  app.addHook("onRequest", async (_request, reply) => {
    reply.header("Cache-Control", "no-store");
  });
  app.setErrorHandler<Error & { code?: string }>((error, _request, reply) => {
    const isTooLarge = error.code === "FST_ERR_CTP_BODY_TOO_LARGE";
    const message = isTooLarge ? "Recipe imports can be up to 12 MB." : isOutOfRoom(error) ? NO_ROOM : error.message;
    return reply.code(error instanceof ServerBusyError ? 503 : 400).send({ ok: false, error: message });
  });

  app.post("/api/import/recipe-page", (request) =>
    openWeb(request).readRecipePage(readText(request.body, "sourceUrl")),
  );
  app.get("/api/youtube-metadata", (request) => openWeb(request).readVideo(readText(request.query, "url")));

  app.post(IMPORT_ROUTE, { bodyLimit: MOST_DRAFT_BYTES }, async (request, reply) => {
    if (isDiskFull()) throw new Error(NO_ROOM);
    const asked = readRecipeSourceRequest(request.body);
    const source = await readRecipeSource(asked, openWeb(request));
    const draft = await readTextFor(request.ip)("makeRecipeImportDraft", asked, source);
    if (!draft) throw new Error("This text could not be read. Choose one recipe at a time.");
    await drafts.store(nameDraftOwner(request, reply), request.ip, draft);
    return { ok: true, recipeId: draft.id, frameworkEditUrl: `/framework/?importRecipeId=${draft.id}` };
  });
  app.get(IMPORT_ROUTE, async (request, reply) => {
    const draft = await drafts.read(readDraftOwner(request), readText(request.query, "id"));
    if (draft !== undefined) return reply.type("application/json").send(`{"ok":true,"draft":${draft}}`);
    return reply.code(404).send({ ok: false, error: DRAFT_GONE });
  });
  app.delete(IMPORT_ROUTE, async (request) => ({
    ok: true,
    deleted: await drafts.remove(readDraftOwner(request), readText(request.query, "id")),
  }));
  app.route({
    method: ["PUT", "PATCH", "OPTIONS"],
    url: IMPORT_ROUTE,
    handler: (_request, reply) => reply.code(405).send({ ok: false, error: "Unsupported recipe import action." }),
  });

  /** The device is being erased: what waits here for its review goes, too. */
  app.post("/api/runtime-cache-reset", async (request, reply) => {
    if (request.headers[ERASE_GUARD_HEADER.toLowerCase()] !== ERASE_CONFIRMATION) return reply.code(403).send();
    await drafts.removeAll(readDraftOwner(request));
    return reply.code(204).send();
  });
}

function readText(members: unknown, name: string): string {
  const value = isRecord(members) ? members[name] : undefined;
  return isText(value) ? value : "";
}
