import { groupBy } from "../base/groups";
import { roundTo, sumOf } from "../base/numbers";
import { mapChanged } from "../base/reuse";
import { normalizePackageQuantity } from "../catalogue/units/packageQuantity";
import { settlePurchases } from "../stock/purchases/purchaseLines";
import type { PurchaseTargetRevision } from "../stock/purchases/purchaseTargetRecords";
import type { HouseholdSupplyCard } from "./supplyCards";

/** The cards with what the household has: the amount recorded on each, and what was bought or undone beyond that. */
export function showSupplyAmounts(
  cards: readonly HouseholdSupplyCard[],
  purchases: readonly PurchaseTargetRevision[],
): readonly HouseholdSupplyCard[] {
  const lines = settlePurchases(purchases).lines.filter(
    ({ inForce }) => inForce && inForce.facts.inventoryClass !== "food",
  );
  if (lines.length === 0) return cards;
  const bySupply = groupBy(lines, ({ inForce }) => inForce!.facts.supplyId!);
  return mapChanged(cards, (card) => {
    const own = bySupply.get(card.id) ?? [];
    const changes = own
      .map(({ inForce, purchases }) => ({
        unit: inForce!.facts.unit,
        quantity:
          (inForce!.action === "stock-target" ? inForce!.facts.quantity : 0) -
          sumOf(purchases.map(({ heldByCard = 0 }) => heldByCard)),
      }))
      .filter(({ quantity }) => roundTo(quantity, 6) !== 0);
    if (changes.length === 0) return card;
    const { lastRecordedAmount = 0, lastRecordedUnit = changes[0]!.unit } = card;
    const one = normalizePackageQuantity(1, lastRecordedUnit);
    if (!one) return card;
    const recorded = lastRecordedAmount * one.quantity;
    // What was bought in another unit can't be added up with it.
    const alike = changes.filter(({ unit }) => unit === one.unit);
    const amount = roundTo(recorded + sumOf(alike.map(({ quantity }) => quantity)), 6);
    return { ...card, lastRecordedAmount: Math.max(0, amount), lastRecordedUnit: one.unit };
  });
}
