import { useState } from "react";
import { messageOf } from "../../../base/errors";
import type { PageActions } from "../../../shell/pagePart";
import {
  ConfirmationDialog,
  ModalDialog,
  Notice,
  PrimaryButton,
  SecondaryButton,
  SelectField,
  useSaving,
} from "../../../shell/ui";
import { MASTER_RECIPE_BOOK_ID } from "../../../storage/keys";
import { describeRecipeBookPlace } from "../../books/destinations";
import {
  findRecipeBook,
  getRecipeBookChapters,
  getRecipeBookPlacements,
  placeRecipeInRecipeBook,
} from "../../recipeBooks";
import { takeRecipeFromPlace } from "../../recipeFiling";
import type { RecipeBookPlacement, RecipeBookStructure, SavedRecipe } from "../../recipeRecords";
import { useRecipeBookStructure } from "../useRecipeBookStructure";

type MoveRecipeDialogProps = {
  recipe: SavedRecipe;
  onSave: PageActions["saveRecipe"];
  onSaved: (message: string) => void;
  onClose: () => void;
};

/** Where the recipe stands, and where else it could. It is mounted while it is open. */
export function MoveRecipeDialog({ recipe, onSave, onSaved, onClose }: MoveRecipeDialogProps) {
  const structure = useRecipeBookStructure();
  const placements = getRecipeBookPlacements(recipe);
  const [chosen, choose] = useState(() => chooseFirstPlace(recipe, structure));
  const [removed, setRemoved] = useState<RecipeBookPlacement>();
  const [isSaving, save] = useSaving();
  const [message, setMessage] = useState("");

  // Another window may have deleted what was chosen.
  const book = findRecipeBook(chosen.bookId, structure);
  const chapters = book ? getRecipeBookChapters(book.id, structure) : [];
  const chapter = chapters.find(({ id }) => id === chosen.chapterId);
  const isPlace = book !== null && (chapters.length === 0 || chapter !== undefined);
  const lost = chosen.bookId !== "" && !isPlace && describeLoss(book !== null, chosen.chapterId);

  const change = (changed: SavedRecipe, outcome: string, fallback: string, next?: () => void) => {
    setMessage("");
    save(
      async () => {
        const { message: answer, result } = await onSave(changed, recipe);
        if (!result || result.status === "duplicate") throw new Error(answer);
        setMessage(`${answer} ${outcome}`);
        onSaved(`${answer} ${outcome}`);
        next?.();
      },
      (error) => setMessage(messageOf(error, fallback)),
    );
  };

  const place = (mode: "move" | "copy") => {
    const target = { bookId: chosen.bookId, ...(chapter && { chapterId: chapter.id }) };
    const words = mode === "move" ? ["Moved", "moved"] : ["Copied", "copied"];
    change(
      placeRecipeInRecipeBook(recipe, target, mode, structure),
      `${words[0]} to ${describeRecipeBookPlace(target, structure)}.`,
      `The recipe could not be ${words[1]}. Try again.`,
      onClose,
    );
  };

  const remove = (placement: RecipeBookPlacement) => {
    const failed = "The recipe could not be removed from this book or chapter. Try again.";
    const outcome = `Removed from ${describeRecipeBookPlace(placement, structure)}.`;
    const taken = takeRecipeFromPlace(recipe, placement, structure);
    const [place] = getRecipeBookPlacements(taken.recipe);
    switch (taken.status) {
      case "removed":
        return change(taken.recipe, outcome, failed);
      case "imported": {
        const rest = `The recipe remains saved in ${describeRecipeBookPlace(place!, structure)}.`;
        return change(taken.recipe, `${outcome} ${rest}`, failed);
      }
      case "placement-not-found":
        return setMessage("That recipe placement no longer exists.");
      case "last-placement-retained":
        return setMessage(
          "A saved recipe must remain in at least one recipe book. Move or copy it to another book before removing it from Imported Recipes, or use Delete to remove it permanently from Provendi.",
        );
    }
  };

  return (
    <ModalDialog
      open
      title="Move / Copy Recipe"
      closeDisabled={isSaving}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <SecondaryButton disabled={isSaving || !isPlace} onClick={() => place("copy")}>
            Copy
          </SecondaryButton>
          <PrimaryButton disabled={!isPlace} loading={isSaving} onClick={() => place("move")}>
            Move
          </PrimaryButton>
        </>
      }
    >
      <strong>{recipe.title}</strong>
      {(message || lost) && <Notice tone="info">{message || lost}</Notice>}
      <section>
        <h3 className="pv-group-title">Current placements</h3>
        <ul className="pv-list">
          {placements.map((placement) => (
            <li key={`${placement.bookId} ${placement.chapterId}`} className="pv-row">
              <span className="pv-row-text">{describeRecipeBookPlace(placement, structure)}</span>
              <SecondaryButton className="pv-compact pv-danger" onClick={() => setRemoved(placement)}>
                Remove from this book/chapter
              </SecondaryButton>
            </li>
          ))}
        </ul>
      </section>
      <SelectField
        label="Recipe book"
        value={book?.id ?? ""}
        options={[["", "Choose a recipe book"], ...structure.books.map(({ id, name }) => [id, name] as const)]}
        onChange={(bookId) => {
          setMessage("");
          choose({ bookId, chapterId: getRecipeBookChapters(bookId, structure)[0]?.id });
        }}
      />
      {chapters.length > 0 && (
        <SelectField
          label="Chapter"
          value={chapter?.id ?? ""}
          options={[["", "Choose a chapter"], ...chapters.map(({ id, name }) => [id, name] as const)]}
          onChange={(chapterId) => {
            setMessage("");
            choose({ ...chosen, chapterId });
          }}
        />
      )}
      <p className="pv-body-muted">
        Move removes the recipe from its current book placements and puts it here. Copy keeps the current placements and
        also adds this one.
      </p>
      <ConfirmationDialog
        open={removed !== undefined}
        title="Remove recipe placement?"
        message="Remove this recipe from just the selected recipe book or chapter? The recipe itself will remain saved in Provendi and in its other recipe-book locations."
        confirmLabel="Remove from this book"
        destructive
        onCancel={() => setRemoved(undefined)}
        onConfirm={() => {
          setRemoved(undefined);
          if (removed) remove(removed);
        }}
      />
    </ModalDialog>
  );
}

type Place = { readonly bookId: string; readonly chapterId: string | undefined };

/** Where the recipe stands already, else the main book. */
function chooseFirstPlace(recipe: SavedRecipe, structure: RecipeBookStructure): Place {
  const placement = getRecipeBookPlacements(recipe).find(({ bookId }) => findRecipeBook(bookId, structure));
  const book = findRecipeBook(placement?.bookId ?? MASTER_RECIPE_BOOK_ID, structure) ?? structure.books[0] ?? undefined;
  const chapters = getRecipeBookChapters(book?.id ?? "", structure);
  const wanted = placement?.chapterId ?? recipe.recipeBookChapterId;
  const chapter = chapters.find(({ id }) => id === wanted) ?? chapters[0];
  return { bookId: book?.id ?? "", chapterId: chapter?.id };
}

function describeLoss(hasBook: boolean, chapterId: string | undefined): string {
  if (!hasBook) return "That recipe-book destination is no longer available. Choose another recipe book.";
  return chapterId ? "That chapter is no longer available. Choose the recipe book or chapter again." : "";
}
