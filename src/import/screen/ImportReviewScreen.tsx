import { useCallback, useEffect, useMemo, useState } from "react";
import { startOpenRouterSignIn } from "../../ai/connections/signIn";
import { messageOf } from "../../base/errors";
import { keepUnchanged } from "../../base/reuse";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import type { ExperienceMode } from "../../settings/experienceMode";
import { MessagePanel, PrimaryButton, ScreenSection, SecondaryButton, SelectionActionBar } from "../../shell/ui";
import { deleteFrameworkImportDraft, loadFrameworkImportDraft } from "../drafts/importRoute";
import { readChosenRecipeReader } from "../queue/captureReader";
import { readAutomaticRecipeJob } from "../queue/queueStore";
import { readImportedPhotos, readImportWithAi } from "../queue/readWithAi";
import { findReviewEdits, keepReview, markReview, type ReviewEdits, readKeptReview } from "../review/keptReview";
import { describeImport, normalizeImportDraftForReview } from "../review/reviewedRecipe";
import { saveReviewedImport } from "../review/saveReview";
import { BookChoiceDialog } from "./BookChoiceDialog";
import { PhotosReadyView } from "./PhotosReadyView";
import { ReadingView } from "./ReadingView";
import { ReviewForm } from "./ReviewForm";

export interface ImportReviewScreenProps {
  readonly importRecipeId: string | null;
  /** An import is still being prepared elsewhere. */
  readonly importPending: boolean;
  /** What stopped the import before there was a draft. */
  readonly importHandoffError: string;
  readonly importSourceTitle: string;
  readonly experienceMode: ExperienceMode;
  /** The household has no recipe yet. */
  readonly firstRecipeJourney: boolean;
  readonly onDirtyChange: (isDirty: boolean) => void;
  readonly onBusyChange: (isBusy: boolean) => void;
  /** Leaves without saving; asks before changes are lost. */
  readonly onLeave: () => void;
  /** The review is over without a recipe. */
  readonly onCancel: () => void;
  readonly onSaved: (recipeId: string) => void;
}

/** Where an imported recipe is checked before it enters the recipe books. */
export default function ImportReviewScreen(props: ImportReviewScreenProps) {
  const { importRecipeId, importPending, importHandoffError, importSourceTitle } = props;
  const [tries, setTries] = useState(0);
  const [startedId, setStartedId] = useState<string>();
  const load = useDraft(importHandoffError || importPending ? null : importRecipeId, tries);
  const captureId = load.captureId ?? (load.recipe?.id === startedId ? startedId : undefined);
  if (captureId) {
    return <ReadingView captureId={captureId} onLeave={props.onCancel} onSaved={props.onSaved} />;
  }
  if (load.recipe && load.photos) {
    return (
      <PhotosReadyView
        key={load.recipe.id}
        recipe={load.recipe}
        photos={load.photos}
        onBusyChange={props.onBusyChange}
        onLeave={props.onCancel}
        onReading={setStartedId}
      />
    );
  }
  if (load.recipe) {
    const { recipe, edits, note } = load;
    return <Review key={`${recipe.id} ${tries}`} {...props} draft={recipe} edits={edits} note={note} />;
  }

  const noDraft = importRecipeId ? "" : "No import draft was selected.";
  const error = importHandoffError || (importPending ? "" : load.error || noDraft);
  const question = describeTask(props.experienceMode);
  if (!error) {
    return (
      <ScreenSection title="Import Review" question={question}>
        <MessagePanel
          title={importPending ? "Importing recipe" : "Loading import draft"}
          message={
            importPending
              ? `${importSourceTitle || "The recipe"} is being prepared for review. Provendi will open it here automatically.`
              : "Provendi is opening the imported recipe draft."
          }
        />
      </ScreenSection>
    );
  }
  return (
    <ScreenSection title="Import Review" question={question}>
      <MessagePanel
        title={importHandoffError ? "Recipe import could not start" : "Import draft unavailable"}
        message={error}
        action={
          <div className="pv-cluster">
            {importRecipeId && !importHandoffError && (
              <PrimaryButton onClick={() => setTries(tries + 1)}>Retry opening recipe</PrimaryButton>
            )}
            <SecondaryButton onClick={props.onCancel}>Back to Recipes</SecondaryButton>
          </div>
        }
      />
    </ScreenSection>
  );
}

interface DraftLoad {
  readonly recipe?: SavedRecipe;
  /** What this window has kept of an earlier review. */
  readonly edits?: ReviewEdits;
  /** The capture under which AI reads the draft. */
  readonly captureId?: string;
  /** Photos that the chosen reader gets once the user sends them. */
  readonly photos?: readonly string[];
  /** Why AI doesn't, although it should. */
  readonly note?: string;
  readonly error?: string;
}

/** The draft of this id, in the form in which it is reviewed, or in the hands of AI. */
function useDraft(id: string | null, tries: number): DraftLoad {
  const key = `${id} ${tries}`;
  const [load, setLoad] = useState<DraftLoad & { readonly key: string }>({ key: "" });
  useEffect(() => {
    if (!id) return;
    let isWanted = true;
    openDraft(id).then((opened) => {
      if (isWanted) setLoad({ key, ...opened });
    });
    return () => {
      isWanted = false;
    };
  }, [id, key]);
  return load.key === key ? load : {};
}

async function openDraft(id: string): Promise<DraftLoad> {
  // What the queue has can be shown without the app's server.
  const capture = await readAutomaticRecipeJob(id).catch(() => undefined);
  if (capture && !capture.discarded) return { captureId: id };
  const answer = await loadFrameworkImportDraft(id);
  if (!answer.ok) return { error: answer.error };
  const recipe = normalizeImportDraftForReview(answer.draft);
  const edits = readKeptReview(id);
  if (edits) return { recipe, edits };
  const photos = readImportedPhotos(recipe);
  if (photos.length > 0 && readChosenRecipeReader()?.reader === "minimax") return { recipe, photos };
  let note: string | undefined;
  try {
    if (await readImportWithAi(recipe)) return { captureId: recipe.id };
  } catch (error) {
    note = `${messageOf(error, "The original recipe could not be queued.")} You can check the recipe here instead.`;
  }
  markReview(id);
  return { recipe, ...(note && { note }) };
}

const describeTask = (mode: ExperienceMode) =>
  mode === "basic" ? "Check your recipe, then save it." : "Review the imported recipe before it enters your vault.";

type ReviewProps = ImportReviewScreenProps & {
  readonly draft: SavedRecipe;
  readonly edits: ReviewEdits | undefined;
  readonly note: string | undefined;
};

function Review({
  draft,
  edits,
  note,
  onDirtyChange,
  onBusyChange,
  onSaved,
  onCancel,
  onLeave,
  ...props
}: ReviewProps) {
  const [recipe, setRecipe] = useState<SavedRecipe>({ ...draft, ...edits });
  const [status, setStatus] = useState(() => note ?? describeImport(draft));
  const [choosingBooks, setChoosingBooks] = useState(false);
  const [work, setWork] = useState<"saving" | "cancelling">();
  const [saveError, setSaveError] = useState("");
  /** The recipe is saved, and only its draft is still there. */
  const [savedId, setSavedId] = useState<string>();

  const isDirty = useMemo(() => keepUnchanged(draft, recipe) !== draft, [draft, recipe]);
  useEffect(() => onDirtyChange(isDirty), [isDirty, onDirtyChange]);
  useEffect(() => onBusyChange(work !== undefined), [work, onBusyChange]);
  useEffect(
    () => () => {
      onDirtyChange(false);
      onBusyChange(false);
    },
    [onDirtyChange, onBusyChange],
  );

  const edit = useCallback((change: (recipe: SavedRecipe) => SavedRecipe) => setRecipe(change), []);

  const signIn = useCallback(
    async (current: SavedRecipe) => {
      keepReview(draft.id, findReviewEdits(draft, current));
      // The page goes on purpose, so the browser needn't ask.
      onDirtyChange(false);
      try {
        await startOpenRouterSignIn();
      } catch (error) {
        onDirtyChange(keepUnchanged(draft, current) !== draft);
        throw error;
      }
    },
    [draft, onDirtyChange],
  );

  const save = async (placed: SavedRecipe) => {
    setWork("saving");
    setSaveError("");
    setRecipe(placed);
    try {
      const saved = await saveReviewedImport(placed, savedId);
      if (saved.status === "refused") {
        setChoosingBooks(false);
        setStatus(saved.message);
        window.scrollTo(0, 0);
        return;
      }
      setSavedId(saved.recipe.id);
      const deletion = await deleteFrameworkImportDraft(draft.id);
      if (!deletion.ok) {
        setSaveError(
          "The recipe was saved, but Provendi could not finish cleaning up the temporary import. Select Save Recipe to retry.",
        );
        return;
      }
      onSaved(saved.recipe.id);
    } catch (error) {
      setSaveError(messageOf(error, "Recipe could not be saved."));
    } finally {
      setWork(undefined);
    }
  };

  const cancel = async () => {
    if (isDirty) return onLeave();
    setWork("cancelling");
    const deletion = await deleteFrameworkImportDraft(draft.id);
    setWork(undefined);
    if (deletion.ok) return onCancel();
    setStatus(`Temporary draft cleanup failed: ${deletion.error} Select Cancel to retry.`);
    window.scrollTo(0, 0);
  };

  return (
    <ScreenSection title="Import Review" question={describeTask(props.experienceMode)}>
      <ReviewForm
        original={draft}
        recipe={recipe}
        status={status}
        isBasic={props.experienceMode === "basic"}
        isFirstRecipe={props.firstRecipeJourney}
        edit={edit}
        say={setStatus}
        onSignIn={signIn}
      />
      <SelectionActionBar>
        <SecondaryButton
          disabled={work !== undefined}
          loading={work === "cancelling"}
          loadingLabel="Cancelling..."
          onClick={cancel}
        >
          Cancel
        </SecondaryButton>
        <PrimaryButton disabled={work !== undefined} onClick={() => setChoosingBooks(true)}>
          Save Recipe
        </PrimaryButton>
      </SelectionActionBar>
      {choosingBooks && (
        <BookChoiceDialog
          recipe={recipe}
          isSaving={work === "saving"}
          error={saveError}
          onSave={save}
          onClose={() => {
            setChoosingBooks(false);
            setSaveError("");
          }}
        />
      )}
    </ScreenSection>
  );
}
