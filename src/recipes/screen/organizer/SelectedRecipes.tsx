/*
 * Offers moving, copying and deleting for all ticked recipes: a bar while something is ticked, and
 * two dialogs of which one at a time can be open. The work of either dialog passes through run.
 * When the work succeeds it closes the dialog, updates the ticks and reports by itself; when it
 * throws, run closes the dialog and reports the error, and the ticks are left as they are.
 */
import { FolderInput, Trash2 } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import {
  ConfirmationDialog,
  ModalDialog,
  PrimaryButton,
  type Say,
  SecondaryButton,
  SelectField,
  SelectionActionBar,
  type Ticks,
  useSaving,
} from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import type { RecipeBookDestination } from "../../books/destinations";
import { fileRecipes } from "../../recipeFiling";
import { deleteSavedRecipes } from "../../vault/deleteRecipe";

type SelectedRecipesProps = {
  ticks: Ticks;
  destinations: readonly RecipeBookDestination[];
  /** Where recipes go while they are organised: the first choice here too. */
  destinationKey: string | undefined;
  onWork: () => void;
  say: Say;
};

/** What can be done with all ticked recipes together. */
export function SelectedRecipes({ ticks, destinations, destinationKey, onWork, say }: SelectedRecipesProps) {
  const [dialog, setDialog] = useState<"move" | "delete">();
  // Undefined until the user picks a place. It is not reset when the dialog closes, so the next
  // opening starts from the same pick as long as this component stays mounted.
  const [chosenKey, chooseKey] = useState<string>();
  const [isSaving, save] = useSaving();
  const selected = countOf(ticks.ids.length, "selected recipe");
  // The user's own pick comes first, then the organizer's destination, then the first in the list.
  // A key that is not among the destinations gives no destination, which disables Move and Copy
  // and does not fall back to some other book. Picking the empty option has the same effect, since
  // ?? passes over only null and undefined.
  const wantedKey = chosenKey ?? destinationKey ?? destinations[0]?.key;
  const destination = destinations.find(({ key }) => key === wantedKey);

  /** The choice stays in the dialog, and the ticks where they are, until something has changed. */
  const run = (work: () => Promise<void>, failure: string) => {
    onWork();
    save(work, (error) => {
      setDialog(undefined);
      say(messageOf(error, failure), "danger");
    });
  };

  const file = (mode: "move" | "copy", place: RecipeBookDestination) =>
    run(
      async () => {
        // Gives nothing when the place no longer exists, otherwise the recipes that were filed.
        // Ticked recipes missing from that list count as failed: with 5 ticked and 4 filed, the
        // message says 4 were moved or copied and 1 could not be changed.
        const filed = await withStoredData(() => fileRecipes(ticks.ids, place, mode));
        setDialog(undefined);
        // The ticks stay, so another book can be chosen for the same recipes.
        if (!filed) return say(`${place.label} is no longer there. Choose another recipe book.`, "danger");
        const failed = ticks.ids.length - filed.length;
        const outcome = `${countOf(filed.length, "recipe")} ${mode === "move" ? "moved" : "copied"} to ${place.label}.`;
        // With none filed the ticks stay for another try.
        if (filed.length > 0) ticks.replace([]);
        if (failed === 0) say(outcome);
        else say(`${outcome} ${failed} could not be changed.`, "danger");
      },
      `The recipes could not be ${mode === "move" ? "moved" : "copied"}. Nothing was changed.`,
    );

  // Unlike the delete shortcut on a card, this passes no mayDelete check, so ticked recipes are
  // deleted whichever books they stand in.
  const remove = () =>
    run(async () => {
      const results = await deleteSavedRecipes(ticks.ids);
      // Picks the ticked ids whose result has one of the statuses. The lookup relies on a result
      // for each id that was handed in.
      const idsOf = (...statuses: string[]) => ticks.ids.filter((id) => statuses.includes(results.get(id)!.status));
      const planned = idsOf("used-by-occasion", "used-by-unreadable-plan");
      const failed = idsOf("missing");
      // Parts that do not apply become false and are filtered out before joining. With three
      // ticked and one of them planned, the first two parts remain: 2 deleted, 1 kept.
      const outcome = [
        `${countOf(idsOf("deleted").length, "recipe")} deleted.`,
        planned.length > 0 && `${planned.length} still belong to an Occasion or Meal Plan and were kept.`,
        failed.length > 0 && `${failed.length} could not be deleted and were kept.`,
      ];
      setDialog(undefined);
      // Comes after the lists above, which are drawn from the old ticks. Recipes that were kept
      // stay ticked to show which ones are meant, while deleted ids have to go or the bar would go
      // on counting them.
      ticks.replace([...planned, ...failed]);
      say(outcome.filter(Boolean).join(" "), planned.length + failed.length > 0 ? "danger" : "success");
    }, "The recipes could not be deleted. Nothing was changed.");

  return (
    <>
      {ticks.ids.length > 0 && (
        <SelectionActionBar label="Selected recipe actions">
          <p className="pv-bar-word" role="status">
            {ticks.ids.length} selected
          </p>
          <SecondaryButton onClick={() => setDialog("move")}>
            <FolderInput />
            Move / Copy
          </SecondaryButton>
          <SecondaryButton className="pv-danger" onClick={() => setDialog("delete")}>
            <Trash2 />
            Delete
          </SecondaryButton>
        </SelectionActionBar>
      )}
      {dialog === "move" && (
        <ModalDialog
          open
          title={`Move / Copy ${selected}`}
          closeDisabled={isSaving}
          onClose={() => setDialog(undefined)}
          footer={
            <>
              <SecondaryButton disabled={isSaving} onClick={() => setDialog(undefined)}>
                Cancel
              </SecondaryButton>
              <SecondaryButton
                disabled={isSaving || !destination}
                onClick={() => destination && file("copy", destination)}
              >
                Copy
              </SecondaryButton>
              <PrimaryButton
                disabled={!destination}
                loading={isSaving}
                onClick={() => destination && file("move", destination)}
              >
                Move
              </PrimaryButton>
            </>
          }
        >
          <p>The selected recipes will all use the same destination.</p>
          <SelectField
            label="Recipe book or chapter"
            aria-label="Bulk recipe destination"
            value={destination?.key ?? ""}
            options={[["", "Choose a destination"], ...destinations.map(({ key, label }) => [key, label] as const)]}
            onChange={chooseKey}
          />
          <p className="pv-body-muted">
            Move replaces the current recipe-book placements. Copy keeps the current placements and adds this
            destination.
          </p>
        </ModalDialog>
      )}
      <ConfirmationDialog
        open={dialog === "delete"}
        title="Delete selected recipes?"
        message={`Are you sure you want to permanently delete ${selected}? Recipes used in an Occasion or Meal Plan will be kept. This cannot be undone.`}
        confirmLabel="Delete selected recipes"
        confirmingLabel="Deleting recipes"
        confirming={isSaving}
        destructive
        onCancel={() => setDialog(undefined)}
        onConfirm={remove}
      />
    </>
  );
}
