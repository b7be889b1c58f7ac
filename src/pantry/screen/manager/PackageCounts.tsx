import { Minus, Plus } from "lucide-react";
import { messageOf } from "../../../base/errors";
import type { PackageSize } from "../../../catalogue/catalogueRecords";
import { IconButton, NumberInput, PrimaryButton, SecondaryButton, useSaving } from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { formatPantryQuantity } from "../../itemDisplay";
import type { PackageAim } from "../../packageAim";
import { savePackageCounts } from "../../packageCounts";
import type { PantryItem } from "../../pantryRecords";

/** What was typed beside the packages of all ingredients, by `keyOf`. */
export type TypedCounts = ReadonlyMap<string, TypedCount>;

interface TypedCount {
  readonly text: string;
  readonly isTaken: boolean;
}

const NOTHING: TypedCount = { text: "", isTaken: false };

type PackageCountsProps = {
  ingredient: PantryItem;
  counts: TypedCounts;
  onCount: (key: string, count: TypedCount) => void;
  onEditPackage: (aim: PackageAim) => void;
  /** With what was changed. */
  onSaved: (message: string, keys: readonly string[]) => void;
  onRefused: (message: string) => void;
};

/** Whole packages of one ingredient, counted into its stock or out of it. */
export function PackageCounts({ ingredient, counts, onCount, onEditPackage, onSaved, onRefused }: PackageCountsProps) {
  const [isSaving, save] = useSaving();
  const sizes = ingredient.packageSizes ?? [];
  const packages = sizes.map((size, index) => {
    // Not by its place: somebody may remove the one above. Equal ones are told apart by their count.
    const nth = sizes.slice(0, index).filter((other) => isSameSize(other, size)).length;
    const key = JSON.stringify([ingredient.id, size.id, size.size, size.unit, nth]);
    return { size, index, key, label: describePackage(size), typed: counts.get(key) ?? NOTHING };
  });
  const active = packages.filter(({ size }) => size.active);

  const saveCounts = async () => {
    const entered = active
      .filter(({ typed }) => typed.text !== "")
      .map(({ size, typed }) => ({ size, count: Number(typed.text), isTaken: typed.isTaken }));
    const { message, isChanged } = await withStoredData(() => savePackageCounts(ingredient.id, entered));
    if (isChanged) {
      onSaved(
        message,
        packages.map(({ key }) => key),
      );
    } else {
      onRefused(message);
    }
  };

  return (
    <form
      className="pv-work-panel"
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        save(saveCounts, (error) =>
          onRefused(
            messageOf(
              error instanceof DOMException ? error : undefined,
              `Could not save ${ingredient.name}. Your package counts are still here. Please try Save again.`,
            ),
          ),
        );
      }}
    >
      {packages.length === 0 && <p className="pv-body-muted">No package sizes saved for this ingredient yet.</p>}
      {packages.map(({ size, index, key, label, typed }) => (
        <div key={key} className="pv-package-line">
          <button
            type="button"
            className="pv-link-button"
            aria-label={`Edit ${label}`}
            onClick={() => onEditPackage({ size, index })}
          >
            {label}
            {!size.active && " (inactive)"}
          </button>
          {size.active && (
            <>
              <fieldset className="pv-segmented" aria-label={`Adjustment direction for ${label}`}>
                <IconButton
                  aria-label="Add"
                  title="Add"
                  aria-pressed={!typed.isTaken}
                  onClick={() => onCount(key, { ...typed, isTaken: false })}
                >
                  <Plus />
                </IconButton>
                <IconButton
                  aria-label="Subtract"
                  title="Subtract"
                  aria-pressed={typed.isTaken}
                  onClick={() => onCount(key, { ...typed, isTaken: true })}
                >
                  <Minus />
                </IconButton>
              </fieldset>
              <NumberInput
                className="pv-input pv-number-input"
                min={0}
                step="any"
                inputMode="decimal"
                aria-label={`Number of ${label} for ${ingredient.name}`}
                defaultValue={typed.text}
                onChange={(text) => onCount(key, { ...typed, text })}
              />
            </>
          )}
        </div>
      ))}
      <div className="pv-toolbar">
        <SecondaryButton className="pv-quiet pv-compact" onClick={() => onEditPackage({})}>
          <Plus />
          Add package size
        </SecondaryButton>
        <PrimaryButton type="submit" className="pv-grow" disabled={active.length === 0} loading={isSaving}>
          Save
        </PrimaryButton>
      </div>
    </form>
  );
}

const isSameSize = (a: PackageSize, b: PackageSize) => a.id === b.id && a.size === b.size && a.unit === b.unit;

function describePackage({ size, unit, label }: PackageSize): string {
  return `${formatPantryQuantity(size, unit).text} ${label || "package"}`;
}
