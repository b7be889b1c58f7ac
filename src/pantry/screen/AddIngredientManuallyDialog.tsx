import { type ReactNode, useId, useState } from "react";
import { messageOf } from "../../base/errors";
import { normalizePackageSizes } from "../../catalogue/purchase/stockUnits";
import { ModalDialog, PrimaryButton, SecondaryButton } from "../../shell/ui";
import { createPackageLine, keepFilledLines, type PackageLine } from "../ingredientForm";
import type { CustomPantryItemInput } from "../pantryOperations";
import type { StorageLocation } from "../pantryRecords";
import { AmountField, SelectField, TickField } from "./fields";
import type { PantryPlace } from "./ingredientActions";
import { PackageSizeFields } from "./PackageSizeFields";
import { PictureField } from "./PictureField";

type AddIngredientManuallyDialogProps = {
  initialName: string;
  pantryOptions: readonly PantryPlace[];
  /** The pantry that takes new stock: ticked at first, and the one that counts when none is ticked. */
  defaultPantryId: string;
  categoryOptions: readonly string[];
  subCategoryOptions: readonly string[];
  onClose: () => void;
  /** Throws the sentence that refuses it. */
  onSave: (input: CustomPantryItemInput) => void;
};

const UNITS = [
  { unit: "g", label: "Weight (g)", packageUnits: ["g", "kg"] },
  { unit: "ml", label: "Liquid (ml)", packageUnits: ["ml", "litre"] },
];

const LOCATIONS: readonly (readonly [StorageLocation, string])[] = [
  ["pantry", "Pantry"],
  ["fridge", "Fridge"],
  ["freezer", "Freezer"],
  ["other", "Other"],
];

const PACKAGE_SIZE_NAMES = { size: "Size", label: "Package label", none: "No package sizes saved." };

/** The form for an ingredient that the catalogue doesn't know. It is mounted while it is open. */
export function AddIngredientManuallyDialog(props: AddIngredientManuallyDialogProps) {
  const { pantryOptions, defaultPantryId, onClose, onSave } = props;
  const id = useId();
  const [name, setName] = useState(props.initialName);
  const [category, setCategory] = useState("Custom Ingredients");
  const [subCategory, setSubCategory] = useState("User Added");
  const [targetIds, setTargetIds] = useState<readonly string[]>([defaultPantryId]);
  const [alwaysInStock, setAlwaysInStock] = useState(false);
  const [kind, setKind] = useState(UNITS[0]!);
  const [quantity, setQuantity] = useState(0);
  const [minimumStock, setMinimumStock] = useState(0);
  const [storageLocation, setStorageLocation] = useState<StorageLocation>("pantry");
  const [lines, setLines] = useState<readonly PackageLine[]>(() => [createPackageLine("g", "pack")]);
  const [roundShoppingToPackageSize, setRounding] = useState(true);
  const [notes, setNotes] = useState("");
  const [imageUrl, setImageUrl] = useState("");
  const [preparing, setPreparing] = useState(false);
  const [error, setError] = useState("");

  const chooseKind = (chosen: (typeof UNITS)[number]) => {
    setKind(chosen);
    setLines(lines.map((line) => (chosen.packageUnits.includes(line.unit) ? line : { ...line, unit: chosen.unit })));
  };

  const save = () => {
    setError("");
    try {
      onSave({
        name: name.trim(),
        category: category.trim() || "Custom Ingredients",
        subCategory: subCategory.trim() || "User Added",
        quantity,
        minimumStock,
        alwaysInStock,
        unit: kind.unit,
        storageLocation,
        targetPantryProfileIds: targetIds,
        packageSizes: normalizePackageSizes(keepFilledLines(lines)),
        roundShoppingToPackageSize,
        notes: notes.trim(),
        imageUrl: imageUrl || undefined,
        availableInPantry: true,
      });
    } catch (failure) {
      setError(messageOf(failure, "Ingredient could not be saved."));
    }
  };

  return (
    <ModalDialog
      open
      title="Add Ingredient manually"
      fitVisualViewport
      onClose={onClose}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton type="submit" form={id} disabled={name.trim() === "" || preparing}>
            Save Ingredient
          </PrimaryButton>
        </>
      }
    >
      <form
        id={id}
        className="pv-stack"
        noValidate
        onSubmit={(event) => {
          event.preventDefault();
          save();
        }}
      >
        <Block title="Image">
          <PictureField
            imageUrl={imageUrl}
            preparing={preparing}
            onPreparing={setPreparing}
            onChange={setImageUrl}
            onRemove={() => setImageUrl("")}
            onError={setError}
          />
        </Block>
        <Block title="Ingredient Details">
          <label className="pv-field">
            <span>Ingredient name</span>
            <input
              className="pv-input"
              // biome-ignore lint/a11y/noAutofocus: the field that the dialog is about
              autoFocus
              autoComplete="off"
              value={name}
              onChange={(event) => setName(event.target.value)}
            />
          </label>
          <div className="pv-form">
            <SuggestingField
              label="Category"
              value={category}
              suggestions={props.categoryOptions}
              onChange={setCategory}
            />
            <SuggestingField
              label="Subcategory"
              value={subCategory}
              suggestions={props.subCategoryOptions}
              onChange={setSubCategory}
            />
          </div>
        </Block>
        <Block title="Add to Pantries">
          {pantryOptions.map((pantry) => (
            <TickField
              key={pantry.id}
              label={pantry.name}
              checked={targetIds.includes(pantry.id)}
              onChange={(checked) =>
                setTargetIds(checked ? [...targetIds, pantry.id] : targetIds.filter((target) => target !== pantry.id))
              }
            />
          ))}
          {targetIds.length === 0 && (
            <p className="pv-body-muted">
              Destination: {pantryOptions.find((pantry) => pantry.id === defaultPantryId)?.name}
            </p>
          )}
        </Block>
        <Block
          title="Stock"
          action={<TickField label="Always in stock" checked={alwaysInStock} onChange={setAlwaysInStock} />}
        >
          <fieldset className="pv-segmented pv-choice" aria-label="Pantry unit">
            {UNITS.map((one) => (
              <button key={one.unit} type="button" aria-pressed={one === kind} onClick={() => chooseKind(one)}>
                {one.label}
              </button>
            ))}
          </fieldset>
          <div className="pv-field-pairs">
            <AmountField label="Current stock" unit={kind.unit} defaultValue={0} onChange={setQuantity} />
            <AmountField label="Minimum stock" unit={kind.unit} defaultValue={0} onChange={setMinimumStock} />
          </div>
          <SelectField
            label="Storage location"
            value={storageLocation}
            options={LOCATIONS}
            onChange={setStorageLocation}
          />
        </Block>
        <Block
          title="Shopping Package"
          action={
            <SecondaryButton
              className="pv-compact"
              onClick={() => setLines([...lines, createPackageLine(kind.unit, "pack")])}
            >
              Add size
            </SecondaryButton>
          }
        >
          <PackageSizeFields lines={lines} units={kind.packageUnits} names={PACKAGE_SIZE_NAMES} onChange={setLines} />
          <TickField
            label="Round shopping list to package size"
            checked={roundShoppingToPackageSize}
            onChange={setRounding}
          />
        </Block>
        <label className="pv-field">
          <span>Notes</span>
          <textarea className="pv-input" rows={3} value={notes} onChange={(event) => setNotes(event.target.value)} />
        </label>
        {error && (
          <p className="pv-notice pv-tone-danger" role="alert">
            {error}
          </p>
        )}
      </form>
    </ModalDialog>
  );
}

type BlockProps = { title: string; action?: ReactNode; children: ReactNode };

function Block({ title, action, children }: BlockProps) {
  return (
    <section className="pv-editor-block">
      <div className="pv-section-header">
        <h3>{title}</h3>
        {action}
      </div>
      {children}
    </section>
  );
}

type SuggestingFieldProps = {
  label: string;
  value: string;
  suggestions: readonly string[];
  onChange: (text: string) => void;
};

function SuggestingField({ label, value, suggestions, onChange }: SuggestingFieldProps) {
  const id = useId();
  return (
    <label className="pv-field">
      <span>{label}</span>
      <input className="pv-input" list={id} value={value} onChange={(event) => onChange(event.target.value)} />
      <datalist id={id}>
        {suggestions.map((suggestion) => (
          <option key={suggestion} value={suggestion} />
        ))}
      </datalist>
    </label>
  );
}
