import type { FastifyInstance } from "fastify";
import { isListOf, isRecord, isText } from "../../src/base/guards";
import { readPublicPage } from "../publicPage";
import type { ReadTextFor } from "../reading/readAside";

interface RecipeTimingOptions {
  readonly readPage?: (address: string) => Promise<string | undefined>;
  readonly readTextFor: ReadTextFor;
}

/** Tells the preparation and cooking times that a saved recipe's own page states. */
export async function recipeTimings(
  app: FastifyInstance,
  { readPage = readPublicPage, readTextFor }: RecipeTimingOptions,
): Promise<void> {
  app.post("/api/import/recipe-timing-refresh", async (request, reply) => {
    reply.header("Cache-Control", "no-store");
    const address = findPageAddress(request.body);
    if (address === undefined) return reply.code(400).send({ ok: false });
    try {
      const timing = await readTextFor(request.ip)("findRecipeTiming", (await readPage(address)) ?? "");
      return timing
        ? { ok: true, timing, timingSource: "structured-data", sourceStatus: "resolved" }
        : { ok: true, sourceStatus: "unresolved" };
    } catch {
      return reply.code(502).send({ ok: false });
    }
  });
}

/** A video states no times, but the recipe that it links to may. */
function findPageAddress(body: unknown): string | undefined {
  if (!isRecord(body)) return undefined;
  const { sourceType, sourceUrl, linkedRecipeUrls } = body;
  if (sourceType === "youtube") return isListOf(linkedRecipeUrls, isText) ? (linkedRecipeUrls[0] ?? "") : "";
  return isText(sourceUrl) ? sourceUrl : undefined;
}
