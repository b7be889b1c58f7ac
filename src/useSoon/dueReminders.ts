import { groupBy } from "../base/groups";
import { compareCodeUnits, compareNames } from "../base/order";
import { roundStockQuantity } from "../stock/lots";
import type { PackageDateReminder } from "../stock/packageDateReminders";

/** One reminder for each package, earliest first: a package that was divided among products is still one. */
export function groupReminders(reminders: readonly PackageDateReminder[]): PackageDateReminder[] {
  const held = reminders.filter(({ quantity }) => quantity > 0);
  return [
    ...groupBy(held, ({ transactionId, ingredientId, unit }) => JSON.stringify([transactionId, ingredientId, unit])),
  ]
    .map(([, parts]) => ({
      ...parts[0]!,
      quantity: roundStockQuantity(parts.reduce((sum, { quantity }) => sum + quantity, 0)),
    }))
    .sort(
      (a, b) =>
        compareCodeUnits(a.date, b.date) ||
        compareNames(a.ingredientName, b.ingredientName) ||
        compareCodeUnits(a.transactionId, b.transactionId),
    );
}
