import { useState } from "react";
import { countOf } from "../../base/text";
import { formatPantryQuantity } from "../../pantry/itemDisplay";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { formatRecipeServingsLabel, getServingsMultiplier, scaleRecipeQuantity } from "../../recipes/servings";
import { ModalDialog, PrimaryButton, Refusal, SecondaryButton, SelectField } from "../../shell/ui";
import type { CookDeductionPreview, CookDeductionResult } from "../deduction/deductionRecords";
import { type CookIngredientAlternatives, LEAVE_STOCK } from "../deduction/ingredientAlternatives";
import { type PastaChoice, type PastaForm, toGrams } from "../deduction/pastaChoice";
import type { Finishing } from "./useFinishing";

type FinishingDialogsProps = { recipe: SavedRecipe; servings: number; finishing: Finishing };

/** The questions on the way from "Made This" to the stock that is left. */
export function FinishingDialogs({ recipe, servings, finishing }: FinishingDialogsProps) {
  const { dialog, close } = finishing;
  switch (dialog?.kind) {
    case "pasta":
      return (
        <PastaDialog
          choice={dialog.choice}
          multiplier={getServingsMultiplier(recipe, servings)}
          onChoose={(form) => finishing.answer({ form })}
          onClose={close}
        />
      );
    case "ingredients":
      return (
        <IngredientsDialog
          alternatives={dialog.alternatives}
          onContinue={(selections) => finishing.answer({ alternatives: dialog.alternatives, selections })}
          onClose={close}
        />
      );
    case "review":
      return (
        <ReviewDialog
          preview={dialog.preview}
          amounts={servings > 0 ? formatRecipeServingsLabel(recipe, servings) : "the original recipe quantities"}
          finishing={finishing}
        />
      );
    case "complete":
      return <CompleteDialog result={dialog.result} onClose={close} />;
    case "manual":
      return (
        <ModalDialog open title="Cooking Complete" onClose={close} footer={<CloseButton onClose={close} />}>
          <p>
            No Pantry stock was changed automatically. Subtract the ingredients you used from Pantry manually so the
            household stock levels remain current.
          </p>
          <CookedFor planName={dialog.planName} />
        </ModalDialog>
      );
    default:
      return null;
  }
}

type PastaDialogProps = {
  choice: PastaChoice;
  multiplier: number;
  onChoose: (form: PastaForm) => void;
  onClose: () => void;
};

function PastaDialog({ choice, multiplier, onChoose, onClose }: PastaDialogProps) {
  const describe = (form: PastaForm) => {
    const row = choice[form];
    const grams = row && toGrams(row, scaleRecipeQuantity(row.quantity, multiplier));
    return grams ? `${grams} g` : "amount needs review";
  };
  return (
    <ModalDialog
      open
      title="Which pasta did you use?"
      onClose={onClose}
      footer={<SecondaryButton onClick={onClose}>Cancel</SecondaryButton>}
    >
      <p>Fresh and dried pasta use different amounts. Choose the one you used.</p>
      <PrimaryButton fullWidth onClick={() => onChoose("fresh")}>
        Fresh pasta — {describe("fresh")}
      </PrimaryButton>
      <PrimaryButton fullWidth disabled={!choice.dried} onClick={() => onChoose("dried")}>
        Dried pasta — {describe("dried")}
      </PrimaryButton>
      {!choice.dried && (
        <p className="pv-body-muted">
          Enter the dried pasta weight in the recipe before finishing cooking. The fresh amount will not be used for
          dried pasta.
        </p>
      )}
    </ModalDialog>
  );
}

type IngredientsDialogProps = {
  alternatives: readonly CookIngredientAlternatives[];
  onContinue: (selections: readonly string[]) => void;
  onClose: () => void;
};

function IngredientsDialog({ alternatives, onContinue, onClose }: IngredientsDialogProps) {
  const [selections, setSelections] = useState<readonly string[]>(() => alternatives.map(() => ""));
  return (
    <ModalDialog
      open
      title="Which ingredients did you use?"
      onClose={onClose}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton disabled={selections.includes("")} onClick={() => onContinue(selections)}>
            Continue
          </PrimaryButton>
        </>
      }
    >
      <p>Choose what you used so Provendi can update the right Pantry stock.</p>
      {alternatives.map(({ ingredientIndex, label, options }, place) => (
        <SelectField
          key={ingredientIndex}
          label={label}
          value={selections[place] ?? ""}
          options={[
            ["", "Choose an ingredient"],
            ...options.map((option, index) => [String(index), option.label] as const),
            [LEAVE_STOCK, "Leave this stock unchanged"],
          ]}
          onChange={(chosen) => setSelections(selections.with(place, chosen))}
        />
      ))}
    </ModalDialog>
  );
}

const amount = (quantity: number, unit: string) => formatPantryQuantity(quantity, unit).text;

type ReviewDialogProps = { preview: CookDeductionPreview; amounts: string; finishing: Finishing };

function ReviewDialog({ preview, amounts, finishing }: ReviewDialogProps) {
  const { deductions, shortages, unsafeItems } = preview;
  const { isSaving, error, close } = finishing;
  const warnings = unsafeItems.filter(({ isNoted }) => !isNoted);
  const withStock = deductions.length > 0 ? "Confirm Deduction" : "Finish without stock deduction";
  return (
    <ModalDialog
      open
      title="Finish Cooking"
      closeDisabled={isSaving}
      onClose={close}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={close}>
            Cancel
          </SecondaryButton>
          <PrimaryButton loading={isSaving} loadingLabel="Saving cooking…" onClick={() => finishing.confirm(preview)}>
            {shortages.length > 0 ? "Finish with available stock" : withStock}
          </PrimaryButton>
        </>
      }
    >
      <p>Review what will be deducted for {amounts}. Pantry stock will not go below zero.</p>
      <Refusal>{error}</Refusal>
      {shortages.length > 0 && (
        <section>
          <h3 className="pv-group-title">Insufficient Pantry stock</h3>
          <p className="pv-body-muted">
            Finish only if you made this recipe using the available stock. Missing amounts will not be deducted.
          </p>
          <ul className="pv-list">
            {shortages.map(({ pantryItemId, ingredientName, unit, ...row }) => (
              <li key={pantryItemId} className="pv-row">
                <span>
                  <strong>{ingredientName}</strong>: needs {amount(row.requiredQuantity, unit)}; in Pantry{" "}
                  {amount(row.availableQuantity, unit)}; short {amount(row.shortageQuantity, unit)}.
                </span>
              </li>
            ))}
          </ul>
        </section>
      )}
      <Rows
        title="Stock to deduct"
        empty="No ingredients can be safely deducted."
        rows={deductions.map(({ quantityToUse, unit, pantryItemName, ingredientName }) => ({
          text: `${amount(quantityToUse, unit)} ${pantryItemName}`,
          detail: `Matched from recipe ingredient: ${ingredientName}`,
        }))}
      />
      {warnings.length > 0 && (
        <Rows
          title="Warnings"
          rows={warnings.map(({ ingredientName, reason }) => ({ text: ingredientName, detail: reason }))}
        />
      )}
    </ModalDialog>
  );
}

type RowsProps = { title: string; empty?: string; rows: readonly { readonly text: string; readonly detail: string }[] };

function Rows({ title, empty, rows }: RowsProps) {
  return (
    <section>
      <h3 className="pv-group-title">{title}</h3>
      {empty && rows.length === 0 && <p className="pv-body-muted">{empty}</p>}
      <ul className="pv-list">
        {rows.map(({ text, detail }, index) => (
          <li key={index} className="pv-row">
            <span className="pv-row-text">
              <strong>{text}</strong>
              <small>{detail}</small>
            </span>
          </li>
        ))}
      </ul>
    </section>
  );
}

type CompleteDialogProps = { result: CookDeductionResult; onClose: () => void };

function CompleteDialog({ result, onClose }: CompleteDialogProps) {
  const { deductions, shortages, unsafeItems, alreadyCompleted, planName } = result;
  const warnings = unsafeItems.filter(({ isNoted }) => !isNoted).length;
  const happened = [
    deductions.length > 0 ? `${countOf(deductions.length, "Pantry item")} deducted.` : "No Pantry stock was changed.",
    ...(shortages.length > 0 ? [`${countOf(shortages.length, "ingredient")} had insufficient stock.`] : []),
    ...(warnings > 0 ? [`${countOf(warnings, "other warning")}.`] : []),
  ];
  return (
    <ModalDialog open title="Cooking Complete" onClose={onClose} footer={<CloseButton onClose={onClose} />}>
      {alreadyCompleted ? <p>This cooking session was already saved.</p> : <p>{happened.join(" ")}</p>}
      <CookedFor planName={planName} />
      {shortages.map(({ pantryItemId, ingredientName, unit, ...row }) => (
        <p key={pantryItemId}>
          {ingredientName}: short {amount(row.shortageQuantity, unit)}. Deducted {amount(row.availableQuantity, unit)}{" "}
          of {amount(row.requiredQuantity, unit)} required.
        </p>
      ))}
      {unsafeItems.map(({ ingredientName, reason }, index) => (
        <p key={index}>
          {ingredientName}: {reason}.
        </p>
      ))}
    </ModalDialog>
  );
}

/** People may not remember that they had planned it. */
function CookedFor({ planName }: { planName: string | undefined }) {
  return planName ? <p>Noted as cooked in “{planName}”.</p> : null;
}

function CloseButton({ onClose }: { onClose: () => void }) {
  return <PrimaryButton onClick={onClose}>Close</PrimaryButton>;
}
