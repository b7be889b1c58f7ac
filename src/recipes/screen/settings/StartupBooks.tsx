/*
 * Draws a settings row whose button shows how many books load at startup and opens a dialog to
 * tick others. The dialog works on its own draft of ids, so ticking changes no setting until the
 * draft is submitted. Submitting hands the ticked ids back to the row together with those selected
 * on opening, and the row stores them and announces the result.
 */
import { Check, RotateCcw } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { SettingRow } from "../../../settings/screen/SettingRow";
import type { SettingProps } from "../../../settings/screen/settingsGroups";
import { type SettingOption, TickedOptions } from "../../../settings/screen/TickedOptions";
import { ModalDialog, Notice, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { DEFAULT_LOADED_RECIPE_BOOK_IDS } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import { chooseStartupBooks } from "../../books/startupBooks";
import { useRecipeBookStructure } from "../useRecipeBookStructure";

/** The recipe books that are loaded whenever the app is opened. */
export function StartupBooks({ item, settings, say }: SettingProps) {
  const { books } = useRecipeBookStructure();
  // The dialog is mounted only while this is true. Each opening therefore starts from the settings
  // as they then stand, and cancelling drops the draft.
  const [isOpen, setOpen] = useState(false);
  return (
    <SettingRow {...item}>
      <SecondaryButton className="pv-compact" onClick={() => setOpen(true)}>
        Choose ({settings.defaultLoadedRecipeBookIds.length})
      </SecondaryButton>
      {isOpen && (
        <StartupItemsDialog
          title="Recipe Books Loaded at Startup"
          description="Provendi will load these recipe books whenever the app starts. You can still load a different book temporarily from the Recipes page."
          options={books.map(({ id, name, description }) => ({ id, label: name, ...(description && { description }) }))}
          selectedIds={settings.defaultLoadedRecipeBookIds}
          recommendedIds={DEFAULT_LOADED_RECIPE_BOOK_IDS}
          onClose={() => setOpen(false)}
          onSave={async (ids, opened) => {
            // A rejection here skips the two lines below, so the dialog stays open with its draft
            // and shows the error.
            await withStoredData(() => chooseStartupBooks(ids, opened));
            setOpen(false);
            say("Default recipe books saved and loaded. They will load whenever Provendi starts.");
          }}
        />
      )}
    </SettingRow>
  );
}

type StartupItemsDialogProps = {
  title: string;
  description: string;
  options: readonly SettingOption[];
  selectedIds: readonly string[];
  recommendedIds: readonly string[];
  onClose: () => void;
  onSave: (ids: readonly string[], opened: readonly string[]) => Promise<void>;
};

function StartupItemsDialog({
  title,
  description,
  options,
  selectedIds,
  recommendedIds,
  onClose,
  onSave,
}: StartupItemsDialogProps) {
  // Drops repeated ids and those without an option, in order of first appearance: with options a
  // and b, the ids b, x, b, a become b, a.
  const offer = (ids: readonly string[]) =>
    [...new Set(ids)].filter((id) => options.some((option) => option.id === id));
  // Runs once, on mounting. If none of the selected ids has an option, the recommended ones are
  // ticked instead, so the draft can differ from the settings before anybody touches it.
  const [chosen, setChosen] = useState(() => {
    const offered = offer(selectedIds);
    return offered.length > 0 ? offered : offer(recommendedIds);
  });
  // Without a setter this keeps the ids from the moment of opening, even if selectedIds changes
  // while the dialog is open. They are passed on unfiltered, including ids that have no option.
  const [opened] = useState(selectedIds);
  const [message, setMessage] = useState("");
  const [isSaving, save] = useSaving();
  const choose = (ids: readonly string[]) => {
    // A message about the earlier choice no longer fits the new one.
    setMessage("");
    setChosen([...ids]);
  };
  const submit = () => {
    // The options may have changed since the draft was made, so it is filtered again. If nothing
    // is left, the message appears and onSave isn't called.
    const ids = offer(chosen);
    if (ids.length === 0) return setMessage("Choose at least one item to load when Provendi starts.");
    return save(
      () => onSave(ids, opened),
      (error) => setMessage(messageOf(error, "This choice could not be saved.")),
    );
  };
  return (
    <ModalDialog
      open
      title={title}
      closeDisabled={isSaving}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={() => choose(offer(recommendedIds))}>
            <RotateCcw />
            Shipped Default
          </SecondaryButton>
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton loading={isSaving} loadingLabel="Saving" onClick={submit}>
            <Check />
            Save Defaults
          </PrimaryButton>
        </>
      }
    >
      <p>{description}</p>
      <TickedOptions
        label={title}
        options={options}
        tickedIds={offer(chosen)}
        onTick={(id, isTicked) => choose(isTicked ? [...chosen, id] : chosen.filter((other) => other !== id))}
      />
      {message && <Notice tone="danger">{message}</Notice>}
    </ModalDialog>
  );
}
