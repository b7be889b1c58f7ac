import { useDeferredValue, useEffect, useEffectEvent, useMemo, useState } from "react";
import { messageOf } from "../../../base/errors";
import { memoizeByText } from "../../../base/memo";
import { keepUnchanged } from "../../../base/reuse";
import { useUnfinishedForm } from "../../../shell/useUnfinishedForm";
import type { UnfinishedForm } from "../../../storage/unfinishedForms";
import { getRecipeReviewIssues } from "../../ingredients/reviewIssues";
import type { SavedRecipe } from "../../recipeRecords";
import { findRecipeClashes } from "../../vault/recipeEdits";
import type { RecipeEditorDialogProps } from "./editorProps";
import { addPastedText, type CopiedText, type PastePlace } from "./pastedText";
import { finishRecipeDraft, openRecipeDraft, type RecipeDraft } from "./recipeDraft";
import { UNFINISHED_RECIPE, type UnfinishedRecipe } from "./unfinishedRecipe";

export type RecipeEditor = ReturnType<typeof useRecipeEditor>;

type EditorOptions = Required<Pick<RecipeEditorDialogProps, "mode" | "closeAfterSave" | "onSave" | "onClose">> & {
  readonly recipe: SavedRecipe;
  readonly startsAtReview?: boolean;
  readonly unfinished?: UnfinishedForm<UnfinishedRecipe> | undefined;
  readonly isKept: boolean;
};

/** What the user has to look at next: the field that keeps the recipe from being saved, or a row without a match. */
export interface Attention {
  readonly place: "title" | "source" | "ingredients" | "steps" | "review";
}

/** How long the editor shows that the recipe is saved before it closes. */
const SAVED_MS = 450;

/** Two frames. */
const DRAWN_MS = 34;

/** The text alone counts where its markup can't be read, such as after a new release. */
const readMarkup = (markup: string) =>
  import("../../../import/pages/copiedPage")
    .then(({ readCopiedPage }) => readCopiedPage(markup))
    .catch(() => undefined);

const CAME_BACK = "This recipe was not saved when Provendi was closed. Here it is as you left it.";

/** The recipe being edited, and its way into the store. */
export function useRecipeEditor({ recipe, mode, closeAfterSave, startsAtReview, ...options }: EditorOptions) {
  const { unfinished, isKept, onSave, onClose } = options;
  // What was opened or saved last: the changes are what differs from it.
  const [opened, setOpened] = useState(unfinished?.content.opened ?? recipe);
  const [hasSaved, setHasSaved] = useState(false);
  const [draft, setDraft] = useState(() => unfinished?.content.draft ?? openRecipeDraft(recipe));
  const [status, setStatus] = useState<"idle" | "preparing" | "saving" | "saved">("idle");
  const [message, setMessage] = useState(unfinished ? CAME_BACK : "");
  const [attention, setAttention] = useState<Attention | undefined>(startsAtReview ? { place: "review" } : undefined);

  const { ingredients } = draft.recipe;
  const openedDraft = useMemo(() => openRecipeDraft(opened), [opened]);
  const review = useMemo(() => getRecipeReviewIssues({ ingredients }), [ingredients]);
  const isUnsaved = keepUnchanged(openedDraft, draft) !== openedDraft;
  const content = useMemo(
    () => (isKept && isUnsaved ? { opened, draft, mode: hasSaved ? "edit" : mode } : undefined),
    [isKept, isUnsaved, opened, draft, hasSaved, mode],
  );
  useUnfinishedForm(UNFINISHED_RECIPE, content, unfinished?.id);
  const isJudged = mode === "edit" || ingredients.some(({ name }) => name.trim() !== "");

  // By the time the recipe is typed, the server may have another build, without the code that saves it.
  useEffect(() => void import("../../vault/saveEditedRecipe").catch(() => {}), []);
  useEffect(() => void import("../../../import/drafts/buildDraft").catch(() => {}), []);

  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (status !== "saved") return;
    const timer = setTimeout(() => close(), SAVED_MS);
    return () => clearTimeout(timer);
  }, [status]);

  /** Changes the recipe but for its steps, and says what to do next, if anything. */
  const edit = (changed: SavedRecipe, note = "") => {
    setDraft({ ...draft, recipe: changed });
    setMessage(note);
  };

  const editSteps = (steps: RecipeDraft["steps"]) => {
    setDraft({ ...draft, steps });
    setMessage("");
  };

  /** Takes up what a copied text holds. False where it is an ordinary text for its field. */
  const paste = async ({ text, markup }: CopiedText, place: PastePlace) => {
    setMessage("Reading the copied text…");
    const { LONGEST_TEXT, readCopiedRecipe } = await import("../../../import/drafts/buildDraft");
    if (text.length > LONGEST_TEXT) {
      setMessage("This text is too long. Copy one recipe at a time.");
      return true;
    }
    // A long page holds the window for a moment: what it is doing is drawn before.
    await new Promise((resolve) => setTimeout(resolve, DRAWN_MS));
    const page = markup ? await readMarkup(markup) : undefined;
    const read = memoizeByText((part: string) => readCopiedRecipe(part, part === text ? page : undefined), 3);
    const isNew = mode === "create" && !hasSaved;
    const added = addPastedText(draft, text, place, isNew, read);
    setMessage(added?.note ?? "");
    if (added) setDraft((latest) => addPastedText(latest, text, place, isNew, read)?.draft ?? latest);
    return added !== undefined;
  };

  const save = async () => {
    const finished = finishRecipeDraft(draft, mode);
    if ("refusal" in finished) {
      setMessage(finished.refusal);
      setAttention({ place: finished.field });
      return;
    }
    setStatus("saving");
    setMessage("Saving your recipe. Please wait.");
    try {
      const { message: answer, result } = await onSave(finished.recipe, opened);
      setMessage(answer);
      if (!result || result.status === "duplicate") {
        setStatus("idle");
        if (result) setAttention({ place: result.duplicateReason === "title" ? "title" : "source" });
        return;
      }
      setHasSaved(true);
      setOpened(result.recipe);
      setDraft(openRecipeDraft(result.recipe));
      const { issueCount } = getRecipeReviewIssues(result.recipe);
      setStatus(closeAfterSave && issueCount === 0 ? "saved" : "idle");
      if (closeAfterSave && issueCount > 0) {
        setMessage(describeRemaining(issueCount));
        setAttention({ place: "review" });
      }
    } catch (error) {
      setStatus("idle");
      const reason = messageOf(error, "The recipe could not be saved.").replace(/[^.!?]$/, "$&.");
      setMessage(`${reason} Your edits are still here. Please try Save again.`);
    }
  };

  return {
    ...draft,
    edit,
    editSteps,
    paste,
    save,
    status,
    setStatus,
    message,
    setMessage,
    attention,
    issues: isJudged ? review.issues : [],
    isUnsaved,
    // A new recipe that was saved goes on in here, while its caller still holds the blank one.
    newsFromElsewhere: useNewsFromElsewhere(status === "idle" && recipe.id === opened.id, recipe, opened, draft),
    hasSaved,
    isBusy: status !== "idle",
  };
}

/** What others have changed since the recipe was opened, as far as saving it concerns them; empty for nothing. */
function useNewsFromElsewhere(isOpen: boolean, newest: SavedRecipe, opened: SavedRecipe, draft: RecipeDraft): string {
  const typed = useDeferredValue(draft);
  const isChanged = isOpen && newest.updatedAt !== opened.updatedAt;
  return useMemo(() => {
    if (!isChanged) return "";
    const finished = finishRecipeDraft(typed, "edit");
    const clashes = "recipe" in finished ? findRecipeClashes(newest, finished.recipe, opened) : [];
    const names = [...new Set(clashes.flatMap((name) => CLASHING.get(name) ?? []))];
    if (names.length === 0) return CHANGED_ELSEWHERE;
    const list = names.join(", ").replace(/, ([^,]+)$/, " and $1");
    return `${list[0]!.toUpperCase()}${list.slice(1)} were changed elsewhere, too. Saving keeps yours.`;
  }, [isChanged, newest, opened, typed]);
}

const CHANGED_ELSEWHERE =
  "This recipe was changed on another device or in another window. Saving adds your changes to those.";

/** What can be in the way of somebody else's change, as people call it. */
const CLASHING = new Map([
  ["ingredients", "ingredients"],
  ["instructions", "steps"],
  ["servings", "servings"],
  ["timing", "times"],
  ["notes", "chef notes"],
]);

function describeRemaining(count: number): string {
  return count === 1
    ? "Changes saved. 1 required review item still needs a match from All ingredients."
    : `Changes saved. ${count} required review items still need a match from All ingredients.`;
}
