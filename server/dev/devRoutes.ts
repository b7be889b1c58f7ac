import { join } from "node:path";
import type { Readable } from "node:stream";
import type { FastifyInstance } from "fastify";
import { isListOf, isOneOf, isText, membersOf } from "../../src/base/guards";
import { openPublicPage } from "../publicPage";
import { createAsideReader, type ReadText } from "../reading/readAside";
import { createDevFolder } from "./devFolder";

export interface DevRoutesOptions {
  readonly dataFolder: string;
  readonly openPage?: typeof openPublicPage;
  readonly readAside?: ReadText;
}

const MOST_RECIPE_BYTES = 200_000_000;
const BACKUP_TYPES = { streamed: "application/x-provendi-backup", whole: "application/json" };

/** What the developer's pages ask for. Only the development server has it. */
export async function devRoutes(app: FastifyInstance, options: DevRoutesOptions): Promise<void> {
  const { dataFolder, openPage = openPublicPage } = options;
  const folder = createDevFolder(join(dataFolder, "dev"));
  const reader = createAsideReader();
  app.addHook("onClose", async () => reader.end());

  // JSON and backups only: a foreign page may send this machine plain text without asking.
  app.removeContentTypeParser("text/plain");
  app.addHook("onRequest", async (_request, reply) => {
    reply.header("Cache-Control", "no-store");
  });
  app.setErrorHandler<Error>((error, _request, reply) => reply.code(400).send({ ok: false, error: error.message }));

  app.post("/api/dev/link-tester", async ({ body }) => {
    const { urls, notes } = membersOf(body);
    if (!isListOf(urls, isText)) throw new Error("Send the links as a list.");
    // The catalogue takes a moment to read: only whoever tests links waits for it.
    const { testLinks } = await import("./testLinks");
    const readAside = options.readAside ?? reader.readTextFor("");
    return { ok: true, report: await testLinks(urls, isText(notes) ? notes : "", { openPage, readAside }) };
  });

  app.get("/api/dev/recipe-timing-maintenance", async () => ({
    ok: true,
    updates: await folder.readTimingUpdates(),
    baselineRecipes: await folder.readCapturedRecipes(),
  }));
  app.post("/api/dev/recipe-timing-maintenance", { bodyLimit: MOST_RECIPE_BYTES }, async ({ body }) => {
    const { stage, recipes } = membersOf(body);
    if (!isOneOf(stage, ["before", "after"]) || !Array.isArray(recipes)) throw new Error("This is no recipe snapshot.");
    return { ok: true, outputPath: await folder.writeRecipes(stage, recipes) };
  });

  await app.register(async (kitchens) => {
    // A kitchen with its photos goes to the disk as it arrives.
    kitchens.removeAllContentTypeParsers();
    kitchens.addContentTypeParser(Object.values(BACKUP_TYPES), (_request, payload, done) => done(null, payload));
    kitchens.post("/api/dev/help-capture-state", async ({ headers, body }) => {
      if (!body) throw new Error("No kitchen was sent.");
      const isStreamed = headers["content-type"]?.startsWith(BACKUP_TYPES.streamed) ?? false;
      return { ok: true, path: await folder.writeKitchen(isStreamed, body as Readable) };
    });
  });
}
