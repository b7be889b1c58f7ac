import { ChevronLeft, ChevronRight, Pencil } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { SecondaryButton, ViewerDialog } from "../../shell/ui";
import type { UnfinishedForm } from "../../storage/unfinishedForms";
import type { TypedElsewhere } from "../ingredientForm";
import { formatPantryItemQuantity } from "../itemDisplay";
import type { PackageAim } from "../packageAim";
import type { PantryItem } from "../pantryRecords";
import type { UnfinishedIngredient } from "../unfinishedIngredient";
import { IngredientDetails } from "./IngredientDetails";
import { IngredientEditor } from "./IngredientEditor";
import type { IngredientDates, IngredientPlacing } from "./ingredientActions";
import { useStockReading } from "./useStockReading";
import "./pantry.css";

interface EditPantryIngredientDialogProps extends IngredientPlacing, IngredientDates {
  readonly ingredient: PantryItem;
  readonly canGoPrevious: boolean;
  readonly canGoNext: boolean;
  readonly onBack: () => void;
  readonly onPrevious: () => void;
  readonly onNext: () => void;
  /** Opens the editor at once, with what the user has typed elsewhere. */
  readonly typed?: TypedElsewhere | undefined;
  /** Opens the editor at once, at this package. */
  readonly packageAim?: PackageAim | undefined;
  /** Opens the editor at once, with what was typed there before the browser ended. */
  readonly unfinished?: UnfinishedForm<UnfinishedIngredient> | undefined;
  /** Opens the editor alone, and leads back once it is saved or given up: one amount after the other is typed in. */
  readonly editsOnly?: boolean | undefined;
  /** The ingredient was reached through the catalogue's own pantry. */
  readonly showHouseholdStockTotal?: boolean;
  /** Shows the packages that are saved of it. */
  readonly onOpenProducts?: ((ingredientId: string) => void) | undefined;
}

/** One ingredient in full, with its editor. */
export function EditPantryIngredientDialog(props: EditPantryIngredientDialogProps) {
  const Shown = props.editsOnly ? LoneEditor : IngredientViewer;
  // Another ingredient begins afresh.
  return <Shown key={props.ingredient.id} {...props} />;
}

function LoneEditor(props: EditPantryIngredientDialogProps) {
  const { onBack, onSaved } = props;
  const reading = useStockReading(props.ingredient);
  return (
    <IngredientEditor
      {...props}
      reading={reading}
      onSaved={(stock) => {
        onSaved?.(stock.ingredient);
        onBack();
      }}
      onClose={onBack}
    />
  );
}

function IngredientViewer(props: EditPantryIngredientDialogProps) {
  const { canGoPrevious, canGoNext, onBack, onPrevious, onNext, typed, packageAim, unfinished, onSaved } = props;
  const editButton = useRef<HTMLButtonElement>(null);
  const reading = useStockReading(props.ingredient);
  const [editor, setEditor] = useState<Pick<typeof props, "typed" | "packageAim" | "unfinished"> | undefined>(
    (typed || packageAim || unfinished) && { typed, packageAim, unfinished },
  );
  const [newAmount, setNewAmount] = useState("");
  const ingredient = reading.stock?.ingredient ?? props.ingredient;
  const amount = formatPantryItemQuantity(ingredient).text;
  const edit = () => {
    reading.readAgain();
    setEditor({});
  };
  return (
    <>
      <ViewerDialog
        open
        title={ingredient.name}
        onClose={onBack}
        initialFocus={() => editButton.current}
        footer={
          <>
            <SecondaryButton aria-label="Previous ingredient" disabled={!canGoPrevious} onClick={onPrevious}>
              <ChevronLeft />
              Previous
            </SecondaryButton>
            <SecondaryButton ref={editButton} onClick={edit}>
              <Pencil />
              Edit
            </SecondaryButton>
            <SecondaryButton aria-label="Next ingredient" disabled={!canGoNext} onClick={onNext}>
              <ChevronRight />
              Next
            </SecondaryButton>
          </>
        }
      >
        <IngredientDetails
          ingredient={ingredient}
          reading={reading}
          isHouseholdTotal={props.showHouseholdStockTotal ?? false}
          pantryLocations={props.pantryLocations ?? []}
          pantryDateLots={props.pantryDateLots ?? []}
          onEdit={edit}
          onOpenProducts={props.onOpenProducts && (() => props.onOpenProducts?.(ingredient.id))}
        />
        <SpokenNews text={newAmount === amount ? `In stock: ${amount}` : ""} />
      </ViewerDialog>
      {editor && (
        <IngredientEditor
          {...props}
          typed={editor.typed}
          packageAim={editor.packageAim}
          unfinished={editor.unfinished}
          reading={reading}
          onSaved={(stock) => {
            reading.keep(stock);
            setEditor(undefined);
            const saved = formatPantryItemQuantity(stock.ingredient).text;
            setNewAmount(saved === amount ? "" : saved);
            onSaved?.(stock.ingredient);
          }}
          onClose={() => setEditor(undefined)}
        />
      )}
    </>
  );
}

/** For those who don't see what has changed. Nothing is heard of a screen behind a dialog: it comes once that is gone. */
function SpokenNews({ text }: { text: string }) {
  const [spoken, speak] = useState("");
  useEffect(() => speak(text), [text]);
  return (
    <p role="status" className="pv-visually-hidden">
      {spoken}
    </p>
  );
}
