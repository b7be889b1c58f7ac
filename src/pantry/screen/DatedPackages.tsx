import { X } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../base/errors";
import { countAlike } from "../../base/text";
import { ConfirmationDialog, IconButton, Notice, useSaving } from "../../shell/ui";
import { formatPackageDate } from "../../stock/packageDateGroups";
import { describePackageDateReminder, type PackageDateReminder } from "../../stock/packageDateReminders";
import { formatPantryQuantity } from "../itemDisplay";
import type { ActionResult } from "./ingredientActions";

type DatedPackagesProps = {
  ingredientName: string;
  reminders: readonly PackageDateReminder[];
  /** Without it the dates are only shown. */
  onRemove?: ((transactionId: string) => Promise<ActionResult>) | undefined;
};

/** The dated packages of one ingredient. */
export function DatedPackages({ ingredientName, reminders, onRemove }: DatedPackagesProps) {
  const [removedId, setRemovedId] = useState<string>();
  const [result, setResult] = useState<ActionResult>();
  const [isSaving, save] = useSaving();

  const remove = (transactionId: string) => {
    setRemovedId(undefined);
    save(
      async () => setResult(await onRemove?.(transactionId)),
      (error) => {
        const message = messageOf(error, "The date could not be removed. Reopen the package and try again.");
        setResult({ ok: false, message });
      },
    );
  };

  const nameOf = ({ productName }: PackageDateReminder) => productName || ingredientName;
  const labels = countAlike(
    reminders.map((reminder) => {
      const { text } = formatPantryQuantity(reminder.quantity, reminder.unit);
      return `${nameOf(reminder)}, ${text}, ${formatPackageDate(reminder.date)}`;
    }),
  );

  // Another window may take the date away while this one asks. Its answer says so.
  if (reminders.length === 0 && !result && removedId === undefined) return null;
  return (
    <section className={onRemove && "pv-editor-block"}>
      <h3 className={onRemove ? undefined : "pv-group-title"}>Best-Before & Expiry</h3>
      <ul className="pv-list">
        {reminders.map((reminder, index) => {
          const { transactionId, quantity, unit, status, date } = reminder;
          return (
            <li key={`${transactionId} ${index}`} className="pv-row">
              <span className="pv-row-text">
                <strong>{nameOf(reminder)}</strong>
                <small>{formatPantryQuantity(quantity, unit).text}</small>
              </span>
              <span className="pv-row-end pv-package-date" data-status={status}>
                <strong>{describePackageDateReminder(reminder)}</strong>
                <small>{formatPackageDate(date)}</small>
              </span>
              {onRemove && (
                <IconButton
                  aria-label={`Remove saved date for ${labels[index]}`}
                  title="Remove saved date"
                  disabled={isSaving}
                  onClick={() => setRemovedId(transactionId)}
                >
                  <X />
                </IconButton>
              )}
            </li>
          );
        })}
      </ul>
      {reminders.length > 0 && (
        <p className="pv-body-muted pv-small">
          Provendi suggests the earliest dated package first and applies stock deductions in that order.
        </p>
      )}
      {result && (
        <Notice tone={result.ok ? "success" : "danger"}>
          <div>
            {result.message}
            {result.ok && <p>Date removal saved. Cancel edits only discards unsaved changes.</p>}
          </div>
        </Notice>
      )}
      <ConfirmationDialog
        open={removedId !== undefined}
        title="Remove Saved Date?"
        message="Remove this best-before or expiry date? The stock quantity and purchase history will stay unchanged."
        confirmLabel="Remove Date"
        destructive
        onCancel={() => setRemovedId(undefined)}
        onConfirm={() => removedId !== undefined && remove(removedId)}
      />
    </section>
  );
}
