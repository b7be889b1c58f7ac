import { firstChoice, postChat, readContent } from "../../ai/connections/completion";
import { readOpenRouterConnection } from "../../ai/connections/connection";
import type { OpenRouterModel } from "../../ai/connections/openRouterModel";
import { isPaidOpenRouterUseAllowed } from "../../ai/connections/usagePolicy";
import { hideSecrets } from "../../ai/hideSecrets";
import { isRecord, isText, type PlainRecord, parseJson, uniqueTrimmedStrings } from "../../base/guards";
import { collapseSpaces } from "../../base/text";

/** A recipe page on the web. */
export interface RecipeSearchResult {
  readonly title: string;
  readonly url: string;
  /** The website's name, as in its address. */
  readonly source: string;
  /** Empty where nothing is known of the page. */
  readonly summary: string;
}

interface RecipeSearch {
  readonly model: OpenRouterModel;
  readonly ingredientNames: readonly string[];
  readonly signal: AbortSignal;
}

export const MOST_INGREDIENTS = 20;
const MOST_RESULTS = 10;
const LONGEST_TITLE = 180;
const LONGEST_SUMMARY = 320;
const LONGEST_ERROR = 360;

const QUESTION = `Use web search now to find useful recipes for the selected pantry ingredients below.
Return individual recipe pages, not search-result pages, category indexes, social posts, or invented links.
Prefer recipes whose published ingredient list contains every selected ingredient. If none do, return the closest matches and clearly say which selected ingredients each recipe uses.
Give up to eight distinct recipe choices. Cite the actual recipe page for every choice.
Selected ingredients:`;

/** Lets a model search the web for recipe pages. It costs the user's credit, so it is asked once and never by itself. */
export async function searchRecipePagesByIngredients({
  model,
  ingredientNames,
  signal,
}: RecipeSearch): Promise<readonly RecipeSearchResult[]> {
  const names = uniqueTrimmedStrings(ingredientNames);
  if (names.length === 0) throw new Error("Select at least one ingredient first.");
  if (names.length > MOST_INGREDIENTS) {
    throw new Error("Select no more than 20 ingredients for one recipe search.");
  }
  if (!model.supportsTools) throw new Error("Choose an AI model that supports web search.");
  if (!isPaidOpenRouterUseAllowed()) {
    throw new Error(
      "Online recipe discovery is blocked while OpenRouter is set to Free models only. Web search uses OpenRouter credits even with a free AI model. Explicitly allow paid AI use under Account & Connections first.",
    );
  }
  const connection = await readOpenRouterConnection();
  if (!connection) throw new Error("Connect OpenRouter on this device before searching for recipes.");

  const question = {
    model: model.id,
    messages: [{ role: "user", content: [QUESTION, ...names.map((name) => `- ${name}`)].join("\n") }],
    tools: [
      {
        type: "openrouter:web_search",
        parameters: { engine: "auto", max_results: 8, max_total_results: 12, search_context_size: "low" },
      },
    ],
    temperature: 0,
    max_tokens: 2048,
    stream: false,
  };
  const response = await postChat(connection.key, JSON.stringify(question), signal);
  const body = parseJson(await response.text());
  const error = isRecord(body) ? body.error : undefined;
  if (!response.ok || !body || error) throw new Error(describeSearchError(error));
  if (!isRecord(body)) throw new Error("OpenRouter returned an unreadable recipe-search response.");
  const results = readResults(body);
  if (results.length === 0) {
    throw new Error(
      "The AI search finished but did not return a verified recipe-page link. Try another model or fewer ingredients.",
    );
  }
  return results;
}

function describeSearchError(error: unknown): string {
  const told = isText(error) ? error : isRecord(error) && isText(error.message) ? collapseSpaces(error.message) : "";
  return hideSecrets(told).slice(0, LONGEST_ERROR) || "OpenRouter could not search for recipes.";
}

interface Candidate {
  readonly url: unknown;
  readonly title?: unknown;
  readonly summary?: unknown;
}

/** The pages that the model cites, then those that it only links to. */
function readResults(body: PlainRecord): readonly RecipeSearchResult[] {
  const { message } = firstChoice(body);
  const { annotations, content } = isRecord(message) ? message : {};
  const cited = (Array.isArray(annotations) ? annotations : []).flatMap((annotation): Candidate[] => {
    if (!isRecord(annotation) || annotation.type !== "url_citation" || !isRecord(annotation.url_citation)) return [];
    const { url, title, content: summary } = annotation.url_citation;
    return [{ url, title, summary }];
  });
  const linked = [...readContent(content).matchAll(/\[([^\]]{1,180})\]\((https?:\/\/[^\s)]+)\)/gi)].map(
    ([, title, url]): Candidate => ({ url, title }),
  );
  const found = new Map<string, RecipeSearchResult>();
  for (const candidate of [...cited, ...linked]) {
    const result = readResult(candidate);
    if (result && !found.has(result.url)) found.set(result.url, result);
  }
  return [...found.values()].slice(0, MOST_RESULTS);
}

function readResult({ url, title, summary }: Candidate): RecipeSearchResult | undefined {
  if (!isText(url) || !URL.canParse(url.trim())) return undefined;
  const page = new URL(url.trim());
  const isWebPage = /^https?:$/.test(page.protocol) && page.hostname && !page.username && !page.password;
  if (!isWebPage) return undefined;
  page.hash = "";
  const source = page.hostname.replace(/^www\./i, "");
  const clean = (text: unknown, longest: number) => (isText(text) ? collapseSpaces(text).slice(0, longest) : "");
  return {
    title: clean(title, LONGEST_TITLE) || source,
    url: page.href,
    source,
    summary: clean(summary, LONGEST_SUMMARY),
  };
}
