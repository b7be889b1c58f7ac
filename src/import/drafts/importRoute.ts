import { messageOf } from "../../base/errors";
import { isFilledText, isRecord } from "../../base/guards";
import { getNativeShellMode } from "../../shell/native/shellMode";
import { IMPORT_ROUTE, type RecipeImportDraft } from "./importDraft";

/** A request to the route of imports: the app's server answers it, or on a phone the page itself. */
export async function fetchRecipeImportRoute(address: string, options: RequestInit = {}): Promise<Response> {
  if (getNativeShellMode() !== "android") return fetch(address, options);
  return (await import("./phoneRoute")).answerOnPhone(address, options);
}

type Failure = { readonly ok: false; readonly error: string };

export function loadFrameworkImportDraft(
  id: string,
): Promise<{ readonly ok: true; readonly draft: RecipeImportDraft } | Failure> {
  return askForDraft(id, "GET", "Import draft could not be loaded.", ({ draft }) =>
    isRecord(draft) ? { ok: true, draft: draft as unknown as RecipeImportDraft } : undefined,
  );
}

export function deleteFrameworkImportDraft(
  id: string,
): Promise<{ readonly ok: true; readonly deleted: boolean } | Failure> {
  return askForDraft(id, "DELETE", "Temporary import draft could not be deleted.", ({ deleted }) => ({
    ok: true,
    deleted: deleted === true,
  }));
}

async function askForDraft<Success>(
  id: string,
  method: string,
  fallback: string,
  read: (body: Record<string, unknown>) => Success | undefined,
): Promise<Success | Failure> {
  try {
    const response = await fetchRecipeImportRoute(`${IMPORT_ROUTE}?id=${encodeURIComponent(id)}`, { method });
    const body: unknown = await response.json();
    const success = response.ok && isRecord(body) && body.ok === true ? read(body) : undefined;
    return success ?? { ok: false, error: isRecord(body) && isFilledText(body.error) ? body.error : fallback };
  } catch (error) {
    return { ok: false, error: messageOf(error, fallback) };
  }
}

/** Imports a recipe and gives the id of its draft. What it throws has a sentence for the user. */
export async function requestRecipeImport(body: object, fallback: string): Promise<string> {
  let response: Response;
  try {
    response = await fetchRecipeImportRoute(IMPORT_ROUTE, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify(body),
    });
  } catch (error) {
    if (!(error instanceof TypeError)) throw error;
    throw new Error("There is no connection. What you entered is still here: try again when you are online.");
  }
  const answer: unknown = await response.json().catch(() => undefined);
  const { ok, recipeId, error } = isRecord(answer) ? answer : {};
  if (response.ok && ok === true && isFilledText(recipeId)) return recipeId;
  throw new Error(isFilledText(error) ? error : fallback);
}
