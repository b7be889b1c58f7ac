import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { isMasterPantryProfile } from "../../../pantry/pantryNames";
import type { PantryItem, PantryProfile } from "../../../pantry/pantryRecords";
import type { PageActions } from "../../../shell/pagePart";
import { ConfirmationDialog, ModalDialog, Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import type { BlockingIngredientGroups, BlockingIngredientRow } from "../../availability/blockingIngredients";
import type { SavedRecipe } from "../../recipeRecords";
import { formatRecipeTitleWithReference } from "../../vault/recipeReferences";
import { AddToPantryDialog } from "./AddToPantryDialog";
import type { MainAction } from "./MissingIngredientsBar";

type MissingIngredientsDialogProps = {
  recipe: SavedRecipe;
  groups: BlockingIngredientGroups;
  pantryItems: readonly PantryItem[];
  pantryProfiles: readonly PantryProfile[];
  /** The outcome of the last action. */
  message: string;
  onMessage: (message: string) => void;
  onClose: () => void;
  shopping?: MainAction | undefined;
  onAddMissingToPantry?: PageActions["addMissingToPantry"] | undefined;
  onDeleteMissingIngredient?: PageActions["deleteMissingIngredient"] | undefined;
  /** Opens the pantry item, where its amount is entered. */
  onOpenPantryItem?: ((id: string) => void) | undefined;
};

/** What a recipe lacks, and what can be done about each ingredient. It is mounted while it is open. */
export function MissingIngredientsDialog(props: MissingIngredientsDialogProps) {
  const { recipe, groups, message, onMessage, onClose, shopping, onAddMissingToPantry } = props;
  const { onDeleteMissingIngredient: deleteIngredient, onOpenPantryItem: openItem } = props;
  const [added, setAdded] = useState<BlockingIngredientRow>();
  // With the recipe as it is at the press: its rows are known by their places.
  const [deleted, setDeleted] = useState<{ recipe: SavedRecipe; row: BlockingIngredientRow }>();
  const listed = new Set(
    props.pantryProfiles
      .filter((pantry) => !isMasterPantryProfile(pantry))
      .flatMap(({ items }) => items.map(({ id }) => id)),
  );
  // Whoever put it into a pantry without an amount is told that the amount is missing, not the ingredient.
  const isListed = ({ itemId = "", pantryPresence }: BlockingIngredientRow) =>
    listed.has(itemId) && pantryPresence !== "unchecked";
  const missing = groups.missingFromPantry.filter((row) => !isListed(row));
  const unstocked = groups.missingFromPantry.filter(isListed);
  const unmatched = groups.needsReview.filter(({ question }) => question);
  const uncertain = groups.needsReview.filter(({ question }) => !question);
  /** Of one food in several units, the amount says which. */
  const nameOf = ({ name, needed }: BlockingIngredientRow) =>
    groups.missingFromPantry.filter((row) => row.name === name).length > 1 ? `${needed} ${name}`.trim() : name;
  const drawDelete = (row: BlockingIngredientRow) =>
    deleteIngredient && (
      <SecondaryButton
        className="pv-compact pv-danger"
        aria-label={`Delete ${nameOf(row)} from recipe`}
        onClick={() => setDeleted({ recipe, row })}
      >
        Delete
      </SecondaryButton>
    );
  return (
    <ModalDialog
      open
      title={describeGroups(groups)}
      closeDisabled={shopping?.isBusy}
      onClose={onClose}
      footer={
        shopping && (
          <PrimaryButton
            disabled={shopping.disabled}
            loading={shopping.isBusy}
            loadingLabel="Updating shopping list"
            onClick={shopping.run}
          >
            To Shopping List
          </PrimaryButton>
        )
      }
    >
      <p className="pv-body-muted">Needed for {formatRecipeTitleWithReference(recipe)}</p>
      {shopping?.disabledReason && <p>{shopping.disabledReason}</p>}
      {message && <Notice tone="info">{message}</Notice>}
      <Section title="Missing from pantry" rows={missing}>
        {(row) => (
          <>
            {row.needed && <small>Needed: {row.needed}</small>}
            {row.pantryPresence === "unchecked" && <small>Not in your pantry. Add it?</small>}
            <span className="pv-cluster">
              {onAddMissingToPantry && !listed.has(row.itemId ?? "") && (
                <SecondaryButton
                  className="pv-compact"
                  aria-label={`Add to pantry: ${nameOf(row)}`}
                  onClick={() => setAdded(row)}
                >
                  Add to pantry
                </SecondaryButton>
              )}
              {drawDelete(row)}
            </span>
          </>
        )}
      </Section>
      <Section title="In pantry but not enough stock" rows={[...unstocked, ...groups.insufficientStock]}>
        {(row) => (
          <>
            <small>In Stock: {row.inStock}</small>
            {row.needed && <small>Still needed: {row.needed}</small>}
            {isListed(row) && (
              <span className="pv-cluster">
                {openItem && (
                  <SecondaryButton
                    className="pv-compact"
                    aria-label={`Enter amount of ${nameOf(row)}`}
                    onClick={() => openItem(row.itemId!)}
                  >
                    Enter amount
                  </SecondaryButton>
                )}
                {unstocked.includes(row) && drawDelete(row)}
              </span>
            )}
          </>
        )}
      </Section>
      <Section title="In pantry but amount needs review" rows={uncertain}>
        {(row) => (
          <>
            <small>In Stock: {row.inStock}</small>
            <small>Required: {row.needed}</small>
          </>
        )}
      </Section>
      <Section title="Ingredient needs review" rows={unmatched}>
        {(row) => <small>{row.question}</small>}
      </Section>
      {added && onAddMissingToPantry && (
        <AddToPantryDialog
          name={added.name}
          pantryItems={props.pantryItems}
          pantryProfiles={props.pantryProfiles}
          onAdd={onAddMissingToPantry}
          onAdded={onMessage}
          onClose={() => setAdded(undefined)}
        />
      )}
      {deleted && deleteIngredient && (
        <DeleteIngredientDialog
          {...deleted}
          onDelete={async () => onMessage(await deleteIngredient(deleted.recipe, deleted.row))}
          onClose={() => setDeleted(undefined)}
        />
      )}
    </ModalDialog>
  );
}

function describeGroups({ missingFromPantry, insufficientStock, needsReview }: BlockingIngredientGroups): string {
  const missing = missingFromPantry.length + insufficientStock.length;
  const review = needsReview.length;
  if (missing === 0) return review === 1 ? "1 Ingredient Needs Review" : `${review} Ingredients Need Review`;
  const title = countOf(missing, "Missing Ingredient");
  return review > 0 ? `${title}, ${countOf(review, "Review")}` : title;
}

type SectionProps = {
  title: string;
  rows: readonly BlockingIngredientRow[];
  children: (row: BlockingIngredientRow) => React.ReactNode;
};

function Section({ title, rows, children }: SectionProps) {
  if (rows.length === 0) return null;
  return (
    <section>
      <h3 className="pv-group-title">{title}</h3>
      <ul className="pv-list">
        {rows.map((row) => (
          <li key={`${row.name} ${row.needed}`} className="pv-row">
            <div className="pv-row-text">
              <strong>{row.name}</strong>
              {children(row)}
            </div>
          </li>
        ))}
      </ul>
    </section>
  );
}

type DeleteIngredientDialogProps = {
  recipe: SavedRecipe;
  row: BlockingIngredientRow;
  onDelete: () => Promise<void>;
  onClose: () => void;
};

function DeleteIngredientDialog({ recipe, row, onDelete, onClose }: DeleteIngredientDialogProps) {
  const [isSaving, save] = useSaving();
  const [error, setError] = useState("");
  const confirm = () => {
    setError("");
    save(
      async () => {
        await onDelete();
        onClose();
      },
      (failure) => setError(messageOf(failure, "The ingredient could not be deleted. Nothing was changed.")),
    );
  };
  return (
    <ConfirmationDialog
      open
      title="Delete ingredient from recipe?"
      message={`Delete ${row.name} from "${recipe.title}"? This changes the saved recipe.`}
      errorMessage={error}
      confirmLabel="Delete ingredient"
      confirmingLabel="Deleting"
      confirming={isSaving}
      destructive
      onCancel={onClose}
      onConfirm={confirm}
    />
  );
}
