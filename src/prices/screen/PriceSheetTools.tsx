import { Download, FileSpreadsheet } from "lucide-react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import type { PantryItem } from "../../pantry/pantryRecords";
import { type Say, SecondaryButton } from "../../shell/ui";
import { downloadIngredientPrices } from "./priceDownload";

type PriceSheetToolsProps = {
  /** The ticked ingredients. */
  ingredients: readonly PantryItem[];
  pantry: { readonly id: string; readonly name: string };
  currency: string;
  /** Absent where the import can't be opened. */
  onImport: (() => void) | undefined;
  say: Say;
};

/** Prices of many ingredients are filled in with a spreadsheet program. */
export function PriceSheetTools({ ingredients, pantry, currency, onImport, say }: PriceSheetToolsProps) {
  const exportPrices = () => {
    try {
      const scope = { scopeId: pantry.id, scopeLabel: pantry.name, scopeIngredients: ingredients };
      say(downloadIngredientPrices(scope, currency));
    } catch (error) {
      say(messageOf(error, "The pricing spreadsheet could not be made."), "danger");
    }
  };
  return (
    <>
      <p>{countOf(ingredients.length, "selected ingredient")}</p>
      <div className="pv-cluster">
        <SecondaryButton className="pv-compact" disabled={ingredients.length === 0} onClick={exportPrices}>
          <Download />
          Export Selected Ingredients
        </SecondaryButton>
        {onImport && (
          <SecondaryButton className="pv-compact" onClick={onImport}>
            <FileSpreadsheet />
            Import Pricing CSV
          </SecondaryButton>
        )}
      </div>
    </>
  );
}
