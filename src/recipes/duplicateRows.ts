import { isFiniteNumber } from "../base/guards";
import { roundTo } from "../base/numbers";
import { collapseSpaces } from "../base/text";
import { isSameUnit, normalizeUnitAlias, resolveMeasurementUnit } from "../catalogue/units/unitRegistry";
import type { IngredientAvailability, IngredientAvailabilityStatus } from "./availabilityRecords";
import { getIngredientIdentityKey } from "./pantryMatching";
import { addRecipeQuantities } from "./recipeQuantity";
import { rankStatus } from "./rowAvailability";

/** One entry for all rows that need the same pantry item, since they share its stock. */
export function mergeDuplicateAvailabilityRows(
  entries: readonly IngredientAvailability[],
): readonly IngredientAvailability[] {
  const merged = new Map<string, IngredientAvailability>();
  for (const entry of entries) {
    const key = toKey(entry);
    const kept = merged.get(key);
    merged.set(key, kept ? merge(kept, entry) : entry);
  }
  return [...merged.values()];
}

function toKey(entry: IngredientAvailability): string {
  const { matchedPantryItem: item, recipeIngredientName: name, optional } = entry;
  const unit = entry.pantryUnit || entry.shortageUnit || entry.requiredUnit;
  const ingredient = item ? `pantry:${item.id}` : `name:${getIngredientIdentityKey(name) || name}`;
  return `${ingredient}|${resolveMeasurementUnit(unit) ?? normalizeUnitAlias(unit)}|${optional}`;
}

function merge(kept: IngredientAvailability, later: IngredientAvailability): IngredientAvailability {
  const name = kept.matchedPantryItem?.name ?? kept.recipeIngredientName;
  const amounts = [kept, later].map((entry) => entry.convertedRequiredQuantity).filter(isFiniteNumber);
  const needed =
    amounts.length > 0
      ? roundTo(
          amounts.reduce((total, amount) => total + amount, 0),
          4,
        )
      : undefined;
  const pantryQuantity = Math.max(kept.pantryQuantity, later.pantryQuantity);
  const reviewReason = kept.reviewReason ?? later.reviewReason;
  const laterReason = `${later.matchReason} Combined duplicate recipe requirement for ${name}.`;
  return {
    ...kept,
    ...addRequirements(kept, later, needed),
    ...(needed !== undefined && {
      convertedRequiredQuantity: needed,
      shortageQuantity: Math.max(0, roundTo(needed - pantryQuantity, 4)),
    }),
    recipeIngredientName: name,
    pantryQuantity,
    notes: joinDistinct(kept.notes, later.notes),
    sourceIndexes: [...new Set([...kept.sourceIndexes, ...later.sourceIndexes])],
    sourceComponents: [...new Set([...kept.sourceComponents, ...later.sourceComponents])],
    status: judge(kept, later, needed, pantryQuantity),
    matchReason: joinDistinct(kept.matchReason, laterReason),
    ...(reviewReason && { reviewReason }),
  };
}

/** Both amounts together: in their own unit, else in the pantry's, else side by side. */
function addRequirements(
  kept: IngredientAvailability,
  later: IngredientAvailability,
  needed: number | undefined,
): Pick<IngredientAvailability, "requiredQuantity" | "requiredUnit"> {
  const [first = kept, second] = [kept, later].filter(({ requiredQuantity }) => requiredQuantity !== "");
  const { requiredQuantity, requiredUnit } = first;
  if (!second) return { requiredQuantity, requiredUnit };
  if (requiredUnit === second.requiredUnit || isSameUnit(requiredUnit, second.requiredUnit)) {
    return { requiredQuantity: addRecipeQuantities(requiredQuantity, second.requiredQuantity), requiredUnit };
  }
  if (needed && first.convertedRequiredQuantity && second.convertedRequiredQuantity) {
    return { requiredQuantity: needed, requiredUnit: kept.pantryUnit };
  }
  const written = `${requiredQuantity} ${requiredUnit} + ${second.requiredQuantity} ${second.requiredUnit}`;
  return { requiredQuantity: collapseSpaces(written), requiredUnit: "" };
}

function judge(
  kept: IngredientAvailability,
  later: IngredientAvailability,
  needed: number | undefined,
  held: number,
): IngredientAvailabilityStatus {
  const worse = rankStatus(later.status) > rankStatus(kept.status) ? later.status : kept.status;
  const isCompared = kept.matchedPantryItem && kept.pantryPresence === "available" && !kept.optional;
  if (worse === "incompatible-unit" || !isCompared || !needed) return worse;
  if (held >= needed) return "available";
  return held > 0 ? "partial" : "missing";
}

export function joinDistinct(...texts: readonly string[]): string {
  return [...new Set(texts.map((text) => text.trim()).filter(Boolean))].join("; ");
}
