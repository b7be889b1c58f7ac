import { isRecord, isText } from "../../base/guards";
import { assertDataEpochCurrent, readDataEpoch, registerDataResetAbortController } from "../../storage/dataEpoch";
import { type StoredImportDraft, withImportDraftStore } from "../../storage/importDrafts";
import { buildRecipeImportDraft } from "./buildDraft";
import { findDraftsInTheWay, MOST_DRAFT_BYTES, measureDraft } from "./draftRoom";
import { DRAFT_GONE, IMPORT_ROUTE, type RecipeImportDraft, readRecipeSourceRequest } from "./importDraft";
import type { WebReaders } from "./recipePage";

/** Answers requests for imports as the app's server does, where the page runs in the phone's shell and has none. */
export async function answerOnPhone(address: string, options: RequestInit): Promise<Response> {
  const epoch = readDataEpoch();
  const controller = new AbortController();
  const unregister = registerDataResetAbortController(controller);
  const cancel = () => controller.abort();
  options.signal?.addEventListener("abort", cancel);
  try {
    assertDataEpochCurrent(epoch);
    if (options.signal?.aborted || controller.signal.aborted) throw new DOMException("Import cancelled.", "AbortError");
    return await answer(address, options, epoch, controller.signal);
  } catch (error) {
    if ((error as Error).name === "AbortError") throw error;
    const message = (error as Error).message || "The recipe original could not be saved on this phone.";
    return reply(400, { ok: false, error: message });
  } finally {
    unregister();
    options.signal?.removeEventListener("abort", cancel);
  }
}

async function answer(address: string, options: RequestInit, epoch: string, signal: AbortSignal): Promise<Response> {
  const { method = "GET", body } = options;
  const url = new URL(address, location.origin);
  if (url.origin !== location.origin || url.pathname !== IMPORT_ROUTE) {
    throw new Error("Invalid local recipe import route.");
  }
  const id = url.searchParams.get("id") ?? "";
  switch (method.toUpperCase()) {
    case "POST": {
      if (!isText(body) || new TextEncoder().encode(body).length > MOST_DRAFT_BYTES) {
        throw new Error("Recipe imports can be up to 12 MB.");
      }
      const request = readRecipeSourceRequest(JSON.parse(body));
      const draft = await buildRecipeImportDraft(request, { ...webReaders, signal, onPhone: true });
      await storeImportDraft(draft, epoch);
      const frameworkEditUrl = `/framework/?importRecipeId=${encodeURIComponent(draft.id)}`;
      return reply(200, { ok: true, recipeId: draft.id, frameworkEditUrl });
    }
    case "GET": {
      const stored = await withImportDraftStore(epoch, (store) => store.get(id));
      const isCurrent = stored?.epoch === epoch;
      return isCurrent ? reply(200, { ok: true, draft: stored.draft }) : reply(404, { ok: false, error: DRAFT_GONE });
    }
    case "DELETE": {
      const deleted = await withImportDraftStore(epoch, async (store) => {
        const stored = await store.get(id);
        await store.delete(id);
        return stored?.epoch === epoch;
      });
      return reply(200, { ok: true, deleted });
    }
    default:
      return reply(405, { ok: false, error: "Unsupported recipe import action." });
  }
}

function reply(status: number, body: object): Response {
  return Response.json(body, { status, headers: { "Cache-Control": "no-store" } });
}

async function storeImportDraft(draft: RecipeImportDraft, epoch: string): Promise<void> {
  const bytes = measureDraft(JSON.stringify(draft));
  await withImportDraftStore(epoch, async (store) => {
    const stored = await store.getAll();
    assertDataEpochCurrent(epoch);
    const kept = stored.filter((record) => record.epoch === epoch);
    const leaving = new Set(findDraftsInTheWay(kept.map(toKeptDraft), bytes));
    for (const { id, epoch: storedIn } of stored) if (storedIn !== epoch || leaving.has(id)) await store.delete(id);
    await store.put({ id: draft.id, epoch, bytes, draft });
  });
}

function toKeptDraft({ id, bytes, draft }: StoredImportDraft) {
  const createdAt = isRecord(draft) && isText(draft.createdAt) ? Date.parse(draft.createdAt) : 0;
  return { id, bytes, storedAt: createdAt || 0 };
}

/** Pages and videos are read by the app's server all the same. */
const webReaders: WebReaders = {
  readRecipePage: (sourceUrl, signal) =>
    ask("/api/import/recipe-page", {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ sourceUrl }),
      signal: signal ?? null,
    }),
  readVideo: (address, signal) =>
    ask(`/api/youtube-metadata?url=${encodeURIComponent(address)}`, { signal: signal ?? null }),
};

/** An answer without a recipe, or none at all, is the reader's failure. Only a cancelled request fails. */
async function ask<Answer extends { readonly ok: boolean }>(address: string, options: RequestInit): Promise<Answer> {
  try {
    const response = await fetch(address, options);
    const body: unknown = await response.json();
    return { ...(isRecord(body) ? body : {}), ok: response.ok && isRecord(body) && body.ok === true } as Answer;
  } catch (error) {
    if (options.signal?.aborted) throw error;
    return { ok: false } as Answer;
  }
}
