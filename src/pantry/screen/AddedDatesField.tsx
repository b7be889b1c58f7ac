import { CalendarDays } from "lucide-react";
import { useState } from "react";
import { SecondaryButton } from "../../shell/ui";
import { formatPackageDatesLabel } from "../../stock/packageDateGroups";
import { PackageDatesDialog } from "../../stock/screen/PackageDatesDialog";
import type { AddedDates } from "../ingredientForm";

type AddedDatesFieldProps = {
  /** What is being added. */
  amount: string;
  dates: AddedDates | undefined;
  onChange: (dates: AddedDates | undefined) => void;
};

/** The dates of what comes in. They are saved with it. */
export function AddedDatesField({ amount, dates, onChange }: AddedDatesFieldProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <div className="pv-cluster">
      <SecondaryButton className="pv-compact" onClick={() => setOpen(true)}>
        <CalendarDays />
        {dates ? formatPackageDatesLabel(dates) : "Use by"}
      </SecondaryButton>
      <PackageDatesDialog
        open={isOpen}
        contextKey="added"
        totalPackages={1}
        allowGrouping={false}
        description={`${amount} being added`}
        initialGroups={[{ packageCount: 1, ...dates }]}
        onSave={async ([group]) => {
          const { bestBeforeDate, expiryDate } = group ?? {};
          const isDated = bestBeforeDate !== undefined || expiryDate !== undefined;
          onChange(
            isDated ? { ...(bestBeforeDate && { bestBeforeDate }), ...(expiryDate && { expiryDate }) } : undefined,
          );
        }}
        onClose={() => setOpen(false)}
      />
    </div>
  );
}
