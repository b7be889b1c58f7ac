import { beforeEach, expect, test, vi } from "vitest";
import { parseOpenRouterModel } from "../../ai/connections/openRouterModel";
import { openTestWindow, prepareDevice, readReturnedState, testKey } from "../../ai/connections/testing";

const answer = vi.fn<typeof fetch>();
beforeEach(() => {
  prepareDevice();
  answer.mockReset();
  vi.stubGlobal("fetch", answer);
});

const model = parseOpenRouterModel({
  id: "google/gemma-3:free",
  architecture: { input_modalities: ["text"], output_modalities: ["text"] },
  pricing: { prompt: "0", completion: "0" },
  supported_parameters: ["tools"],
})!;

async function openSearch() {
  const window = await openTestWindow();
  answer.mockResolvedValueOnce(Response.json({ key: testKey("mine") }));
  await window.completeOpenRouterSignIn("code", readReturnedState(await window.begin()));
  answer.mockReset();
  const { searchRecipePagesByIngredients } = await import("./searchRecipePages");
  const { writeOpenRouterUsagePolicy } = await import("../../ai/connections/usagePolicy");
  writeOpenRouterUsagePolicy("allow-paid");
  const search = (ingredientNames: readonly string[] = ["Peas"], change: object = {}) =>
    searchRecipePagesByIngredients({
      model: { ...model, ...change },
      ingredientNames,
      signal: new AbortController().signal,
    });
  return { search, writeOpenRouterUsagePolicy };
}

const reply = (content: unknown, pages: readonly object[] = []) =>
  answer.mockResolvedValueOnce(
    Response.json({
      choices: [
        {
          message: {
            content,
            annotations: pages.map((page) => ({ type: "url_citation", url_citation: page })),
          },
        },
      ],
    }),
  );

test("nothing is sent without ingredients, a model that searches, or a consent to its cost", async () => {
  const { search, writeOpenRouterUsagePolicy } = await openSearch();
  await expect(search([" "])).rejects.toThrow("Select at least one");
  await expect(search(Array.from({ length: 21 }, (_, at) => `food ${at}`))).rejects.toThrow("no more than 20");
  await expect(search(["Peas"], { supportsTools: false })).rejects.toThrow("supports web search");
  writeOpenRouterUsagePolicy("free-only");
  await expect(search()).rejects.toThrow("Online recipe discovery is blocked");
  expect(answer).not.toHaveBeenCalled();
});

test("each page is found once, as it is cited, and only pages of the web are", async () => {
  const { search } = await openSearch();
  reply("[Green soup](https://soups.example/green) and [Stew](https://www.stews.example/pea#method)", [
    { url: "https://soups.example/green#top", title: " Green  pea soup ", content: "With mint." },
    { url: "https://me:secret@soups.example/", title: "Mine" },
    { url: "javascript:alert(1)", title: "Script" },
    { url: "nowhere" },
  ]);
  expect(await search(["Peas", " Peas", "Mint"])).toEqual([
    { title: "Green pea soup", url: "https://soups.example/green", source: "soups.example", summary: "With mint." },
    { title: "Stew", url: "https://www.stews.example/pea", source: "stews.example", summary: "" },
  ]);
  const request = JSON.parse(String(answer.mock.lastCall![1]!.body));
  expect(request.messages[0].content).toMatch(/Selected ingredients:\n- Peas\n- Mint$/);

  reply(
    "",
    Array.from({ length: 11 }, (_, at) => ({ url: `https://soups.example/${at}` })),
  );
  expect(await search()).toHaveLength(10);
  reply([{ type: "text", text: "I know a soup." }]);
  await expect(search()).rejects.toThrow("did not return a verified recipe-page link");
});

test("a refusal is told in the provider's words, without the account's key", async () => {
  const { search } = await openSearch();
  answer.mockResolvedValueOnce(
    Response.json({ error: { message: `No credit for ${testKey("mine")}.` } }, { status: 402 }),
  );
  await expect(search()).rejects.toThrow(/^No credit for \[account key hidden\]\.$/);
  answer.mockResolvedValueOnce(new Response("<html>", { status: 502 }));
  await expect(search()).rejects.toThrow(/^OpenRouter could not search for recipes\.$/);
});
