import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { runDeviceDataReset } from "../../storage/deviceReset";
import { installDeviceStore } from "../../testing/deviceStore";
import { deleteFrameworkImportDraft, fetchRecipeImportRoute, loadFrameworkImportDraft } from "./importRoute";
import "./phoneRoute";
import { IMPORT_ROUTE } from "./importDraft";

beforeEach(() => {
  installDeviceStore();
  vi.stubGlobal("ProvendiAIConnectionMode", "android");
  vi.stubGlobal("location", new URL("http://provendi.localhost/framework/"));
});
afterEach(() => vi.unstubAllGlobals());

const send = async (body: unknown, options: RequestInit = {}, address = IMPORT_ROUTE) => {
  const response = await fetchRecipeImportRoute(address, { method: "POST", body: JSON.stringify(body), ...options });
  return { status: response.status, ...(await response.json()) };
};
const DOCUMENT = { sourceType: "document", recipeText: "Banana Bread\n3 bananas\n250 g flour\nMash the bananas." };

test("in the phone's shell a draft waits on the phone until it is deleted or the device's data is", async () => {
  const { status, recipeId } = await send(DOCUMENT);
  expect(status).toBe(200);
  const loaded = await loadFrameworkImportDraft(recipeId);
  expect(loaded).toMatchObject({
    ok: true,
    draft: { id: recipeId, title: "Banana Bread", importDebug: { localAndroidImport: true } },
  });
  expect(await deleteFrameworkImportDraft(recipeId)).toEqual({ ok: true, deleted: true });
  expect(await deleteFrameworkImportDraft(recipeId)).toEqual({ ok: true, deleted: false });

  const second = await send(DOCUMENT);
  await runDeviceDataReset(async () => undefined);
  expect(await loadFrameworkImportDraft(second.recipeId)).toEqual({
    ok: false,
    error: "This temporary recipe import was removed or belongs to earlier device data.",
  });
});

test("of more than 30 drafts, the oldest make room", async () => {
  await runDeviceDataReset(async () => undefined);
  const ids: string[] = [];
  for (let count = 0; count < 40; count += 1) ids.push((await send(DOCUMENT)).recipeId);
  const kept = await Promise.all(ids.map(loadFrameworkImportDraft));
  expect(kept.filter(({ ok }) => ok)).toHaveLength(30);
  expect(kept.at(-1)).toMatchObject({ ok: true });
});

test("a page that can't be read, a foreign address and other methods are refused; a cancelled import fails", async () => {
  vi.stubGlobal("fetch", async () => Response.json({ ok: false, error: "The page is gone." }, { status: 502 }));
  expect(await send({ sourceType: "website", sourceUrl: "https://a.example" })).toMatchObject({
    status: 400,
    error: "The page is gone.",
  });
  expect(await send(DOCUMENT, {}, "/api/other")).toMatchObject({ error: "Invalid local recipe import route." });
  expect((await send(DOCUMENT, { method: "PUT" })).status).toBe(405);
  await expect(send(DOCUMENT, { signal: AbortSignal.abort() })).rejects.toThrow("Import cancelled.");
});
