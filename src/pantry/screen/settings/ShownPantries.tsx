import { Check } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { countOf } from "../../../base/text";
import { SettingRow } from "../../../settings/screen/SettingRow";
import type { SettingProps } from "../../../settings/screen/settingsGroups";
import { type SettingOption, TickedOptions } from "../../../settings/screen/TickedOptions";
import type { FrameworkSettings } from "../../../settings/settings";
import { ModalDialog, Notice, PrimaryButton, SecondaryButton, SelectField } from "../../../shell/ui";
import { getPantryProfileDisplayName, isMasterPantryProfile } from "../../pantryNames";
import { resolvePantryVisibility } from "../../writeTarget";

type PantryChoice = Pick<FrameworkSettings, "hiddenPantryIds" | "defaultStockPantryId">;

/** Which pantries this device shows, and which of them takes new stock. */
export function ShownPantries({ item, page, settings, save, say, outcome }: SettingProps) {
  const profiles = useStore(page.data, (data) => data.pantryProfiles);
  const [isOpen, setOpen] = useState(false);
  const { visiblePantryIds } = resolvePantryVisibility(profiles, settings);
  const open = (next: boolean) => {
    say("");
    setOpen(next);
  };
  const options = profiles
    .filter((profile) => !isMasterPantryProfile(profile))
    .map((profile) => ({
      id: profile.id,
      label: getPantryProfileDisplayName(profile),
      description: countOf(profile.items.length, "ingredient"),
    }));
  return (
    <SettingRow {...item}>
      <SecondaryButton className="pv-compact" onClick={() => open(true)}>
        Choose ({visiblePantryIds.length})
      </SecondaryButton>
      {isOpen && (
        <PantriesShownDialog
          options={options}
          settings={settings}
          error={outcome?.tone === "danger" ? outcome.text : ""}
          onClose={() => open(false)}
          onSave={async (choice) => {
            if (await save(choice, "Pantry list saved for this device.")) setOpen(false);
          }}
        />
      )}
    </SettingRow>
  );
}

type PantriesShownDialogProps = {
  options: readonly SettingOption[];
  settings: PantryChoice;
  /** Why the last save failed. */
  error: string;
  onClose: () => void;
  onSave: (choice: PantryChoice) => void;
};

function PantriesShownDialog({ options, settings, error, onClose, onSave }: PantriesShownDialogProps) {
  const [choice, setChoice] = useState<PantryChoice>(settings);
  const [refusal, setRefusal] = useState("");
  const { visiblePantryIds: shownIds, defaultPantryId } = resolvePantryVisibility(options, choice);

  const tick = (id: string, isShown: boolean) => {
    const next = options
      .map((option) => option.id)
      .filter((other) => (other === id ? isShown : shownIds.includes(other)));
    if (next.length === 0) return setRefusal("At least 1 pantry must be selected.");
    setRefusal("");
    setChoice({ hiddenPantryIds: listHidden(options, next), defaultStockPantryId: defaultPantryId });
  };

  return (
    <ModalDialog
      open
      title="Pantries shown on pantry list"
      onClose={onClose}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton
            disabled={shownIds.length === 0}
            onClick={() =>
              onSave({ hiddenPantryIds: listHidden(options, shownIds), defaultStockPantryId: defaultPantryId })
            }
          >
            <Check />
            Save
          </PrimaryButton>
        </>
      }
    >
      <p>Choose which pantries appear under Load pantries on the Pantry page.</p>
      <TickedOptions label="Pantries shown on pantry list" options={options} tickedIds={shownIds} onTick={tick} />
      {(refusal || error) && <Notice tone="danger">{refusal || error}</Notice>}
      <SelectField
        label="Default pantry"
        value={defaultPantryId}
        disabled={shownIds.length === 0}
        options={options.filter(({ id }) => shownIds.includes(id)).map(({ id, label }) => [id, label] as const)}
        onChange={(defaultStockPantryId) => setChoice({ ...choice, defaultStockPantryId })}
      />
      <p className="pv-body-muted">
        Provendi preselects this pantry when you scan or add an item. You can choose a different pantry before saving.
      </p>
    </ModalDialog>
  );
}

/** Made anew from the pantries that exist: those that are gone drop out. */
function listHidden(options: readonly SettingOption[], shownIds: readonly string[]): string[] {
  return options.map(({ id }) => id).filter((id) => !shownIds.includes(id));
}
