import { ChefHat, ChevronRight } from "lucide-react";
import { useMemo } from "react";
import { isCalendarDateBefore } from "../../base/calendarDate";
import { getIngredientImageUrls } from "../../catalogue/display/pictures";
import { isCustomPantryIngredient } from "../../catalogue/display/templates";
import { formatPantryQuantity } from "../../pantry/itemDisplay";
import type { PantryItem } from "../../pantry/pantryRecords";
import { FirstLoadingImage, joinClasses } from "../../shell/ui";
import { formatPackageDatesLabel } from "../../stock/packageDateGroups";
import { describePackageDateReminder, type PackageDateReminder } from "../../stock/packageDateReminders";
import "./useSoon.css";

type DateRemindersProps = {
  reminders: readonly PackageDateReminder[];
  today: string;
  pantryItems: readonly PantryItem[];
  onOpenIngredient: (id: string, name: string) => void;
};

/** The packages whose date has passed, then those that are due. */
export function DateReminders({ reminders, today, pantryItems, onOpenIngredient }: DateRemindersProps) {
  const items = useMemo(() => new Map(pantryItems.map((item) => [item.id, item])), [pantryItems]);
  const sections = [
    ["Dates passed — review", reminders.filter(({ daysUntil }) => daysUntil < 0)],
    ["Due soon", reminders.filter(({ daysUntil }) => daysUntil >= 0)],
  ] as const;
  return (
    <>
      <p className="pv-body-muted">
        Package-date reminders, earliest first. Tap an ingredient to review its packages. Dates do not remove stock
        automatically.
      </p>
      {reminders.length === 0 && <p>No packages are due within your reminder period.</p>}
      {sections.map(
        ([title, entries]) =>
          entries.length > 0 && (
            <section key={title}>
              <h3 className="pv-group-title">{title}</h3>
              <ul className="pv-list">
                {entries.map((reminder) => (
                  <Reminder
                    key={`${reminder.transactionId} ${reminder.ingredientId} ${reminder.unit}`}
                    reminder={reminder}
                    item={items.get(reminder.ingredientId)}
                    today={today}
                    onOpen={() => onOpenIngredient(reminder.ingredientId, reminder.ingredientName)}
                  />
                ))}
              </ul>
            </section>
          ),
      )}
    </>
  );
}

type ReminderProps = {
  reminder: PackageDateReminder;
  item: PantryItem | undefined;
  today: string;
  onOpen: () => void;
};

function Reminder({ reminder, item, today, onOpen }: ReminderProps) {
  const { ingredientId: id, ingredientName: name, productName, quantity, unit, daysUntil } = reminder;
  const isExpired = isCalendarDateBefore(reminder.expiryDate, today);
  const tone = isExpired ? "danger" : daysUntil < 0 ? "warning" : "warm";
  const picture = { id, name, imageUrl: item?.imageUrl, isCustomIngredient: isCustomPantryIngredient(item ?? { id }) };
  return (
    <li className="pv-dated">
      <button type="button" onClick={onOpen}>
        <span className="pv-dated-picture">
          <FirstLoadingImage lazy candidates={getIngredientImageUrls(picture)} placeholder={<ChefHat />} />
        </span>
        <span className="pv-row-text">
          <strong>{name}</strong>
          {productName && productName !== name && <small>{productName}</small>}
          <span className={joinClasses("pv-dated-when", `pv-tone-${tone}`)}>
            {describePackageDateReminder(reminder)} ·{" "}
            <span className="pv-quantity">{formatPantryQuantity(quantity, unit).text}</span>
          </span>
          <small>{formatPackageDatesLabel(reminder)}</small>
        </span>
        <ChevronRight />
      </button>
      {daysUntil < 0 && (
        <p>
          {isExpired
            ? "Expiry date passed. This package is excluded from recipe ideas."
            : "Best-before date passed. Review the package before deciding to use it."}
        </p>
      )}
    </li>
  );
}
