import { SectionCard } from "../../shell/ui";
import { formatMoney } from "../currency";
import type { OccasionCostEstimate } from "../occasionCosts";
import { listNames, MissingCost, OptionalCost } from "./RecipeCosting";

/** What a meal plan or an occasion costs. */
export function OccasionCostSummary({ estimate }: { estimate: OccasionCostEstimate }) {
  const { status, currency, knownTotal, unpricedIngredients } = estimate;
  return (
    <>
      <SectionCard>
        <div className="pv-total pv-cost-line">
          <span>
            <strong>
              {status === "partial" ? "Known Required Occasion Subtotal" : "Approximate Required Occasion Cost"}
            </strong>
            <small>
              {estimate.completelyPricedRecipeCount} of {estimate.recipeCount} recipes completely priced
            </small>
          </span>
          <span className="pv-quantity">
            {status === "unavailable" ? "Not available" : formatMoney(knownTotal, currency)}
          </span>
        </div>
        {unpricedIngredients.length > 0 && (
          <p className="pv-body-muted">Still needed: {listNames(unpricedIngredients)}.</p>
        )}
      </SectionCard>
      <OptionalCost {...estimate} />
      <MissingCost {...estimate.costToBuyMissingIngredients} />
    </>
  );
}
