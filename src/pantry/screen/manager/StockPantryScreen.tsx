import { useEffect, useEffectEvent, useMemo, useState } from "react";
import { listAllIngredientRows } from "../../managedIngredients";
import type { PackageAim } from "../../packageAim";
import { buildPantryLoadOptions } from "../../selection";
import { type OpenIngredient, PantryIngredientDialog } from "../PantryIngredientDialog";
import { ManagerWorkspace } from "./ManagerWorkspace";
import { RecipePrices } from "./RecipePrices";
import type { StockPantryScreenProps } from "./stockPantryScreenProps";
import "./manager.css";

/** Where a household works through many ingredients at once. */
export default function StockPantryScreen(props: StockPantryScreenProps) {
  const { aim, pantryProfiles, pantryItems, stockedIngredients } = props;
  // Whoever moves on to another screen doesn't find it open on the way back.
  const leave = useEffectEvent(props.onClose);
  useEffect(() => () => leave(), []);
  const rows = useMemo(() => listAllIngredientRows(stockedIngredients), [stockedIngredients]);
  const pantries = useMemo(
    () => buildPantryLoadOptions(pantryProfiles, pantryItems, stockedIngredients),
    [pantryProfiles, pantryItems, stockedIngredients],
  );
  /** An ingredient over the Kitchen Manager, which is found below as it was. */
  const [edited, setEdited] = useState<OpenIngredient>();

  if (aim.recipe) {
    // Somebody else may delete it meanwhile.
    return props.recipe && <RecipePrices {...props} rows={rows} recipe={props.recipe} priced={aim.recipe} />;
  }
  return (
    <>
      <ManagerWorkspace
        {...props}
        rows={rows}
        pantries={pantries}
        onEditPackage={(id: string, pantryId: string, packageAim: PackageAim) =>
          setEdited({ id, pantryId, packageAim })
        }
      />
      {edited && (
        <PantryIngredientDialog
          open={edited}
          pantries={pantries}
          dateLots={props.dateLots}
          onOpen={setEdited}
          onClose={() => setEdited(undefined)}
          onDeleted={() => setEdited(undefined)}
        />
      )}
    </>
  );
}
