import { Plus } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import { ModalDialog, Notice, PrimaryButton, Refusal, SecondaryButton, useSaving } from "../../shell/ui";
import { selectedOnEntry } from "../../shell/ui/selectedOnEntry";
import {
  addDateGroup,
  createDateGroupEntries,
  type DateGroupEntry,
  haveMatchingCounts,
  haveReadableDates,
  MOST_DATE_GROUPS,
  NO_DATE,
  type PackageDateGroup,
  removeDateGroup,
  toPackageDateGroups,
} from "../packageDateGroups";
import { DateField } from "./DateField";

type PackageDatesDialogProps = {
  open: boolean;
  /** What is being dated: with another one, the dialog begins afresh. */
  contextKey: string;
  totalPackages: number;
  initialGroups?: readonly PackageDateGroup[];
  /** Packages may carry different dates. */
  allowGrouping?: boolean;
  description?: string;
  /** The dialog closes once it is done, and stays with the reason where it fails. */
  onSave: (groups: readonly PackageDateGroup[]) => Promise<unknown>;
  onClose: () => void;
};

/** The dates printed on packages. */
export function PackageDatesDialog({ open, contextKey, ...props }: PackageDatesDialogProps) {
  return open ? <OpenDates key={contextKey} {...props} /> : null;
}

function OpenDates({
  totalPackages,
  initialGroups,
  allowGrouping = true,
  description,
  onSave,
  onClose,
}: Omit<PackageDatesDialogProps, "open" | "contextKey">) {
  const [entries, setEntries] = useState(() => createDateGroupEntries(initialGroups, totalPackages));
  const [message, setMessage] = useState("");
  const [isSaving, runSave] = useSaving();
  /** Half a year is no mistake while the rest of it is on its way. */
  const [isTyping, setTyping] = useState(false);
  const isOpen = useIsMounted();
  const isCounted = haveMatchingCounts(entries, totalPackages);
  const isReadable = haveReadableDates(entries);

  const change = (next: readonly DateGroupEntry[]) => {
    setMessage("");
    setEntries([...next]);
  };

  const save = () => {
    if (!isCounted || !isReadable) return;
    setMessage("");
    runSave(
      async () => {
        await onSave(toPackageDateGroups(entries));
        // What was opened since isn't this save's to close.
        if (isOpen.current) onClose();
      },
      (error) => setMessage(messageOf(error, "Dates could not be saved. Your entries are still here.")),
    );
  };

  return (
    <ModalDialog
      open
      title="Package dates"
      closeDisabled={isSaving}
      fitVisualViewport
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton
            disabled={!isCounted || !isReadable}
            loading={isSaving}
            loadingLabel="Saving dates…"
            onClick={save}
          >
            Save dates
          </PrimaryButton>
        </>
      }
    >
      {description && <p>{description}</p>}
      {allowGrouping && (
        <p className="pv-body-muted">
          {countOf(totalPackages, "package")}. Choose the dates printed on the package. Leave a field blank if you
          cannot read it.
        </p>
      )}
      {entries.map((entry, index) => (
        <GroupFields
          key={entry.id}
          entry={entry}
          number={entries.length > 1 ? index + 1 : undefined}
          disabled={isSaving}
          onChange={(next) => change(entries.map((other) => (other === entry ? next : other)))}
          onTyping={setTyping}
          onEnter={save}
          onRemove={() => change(removeDateGroup(entries, entry.id, totalPackages))}
        />
      ))}
      {allowGrouping && totalPackages > entries.length && entries.length < MOST_DATE_GROUPS && (
        <SecondaryButton disabled={isSaving} onClick={() => change(addDateGroup(entries))}>
          <Plus />
          Different dates
        </SecondaryButton>
      )}
      <Refusal>{!isCounted && `Group counts must total ${countOf(totalPackages, "package")}.`}</Refusal>
      {!isReadable && !isTyping && (
        <Notice tone="danger">Enter a complete valid date, including the year, or leave it Not recorded.</Notice>
      )}
      <Refusal>{message}</Refusal>
    </ModalDialog>
  );
}

type GroupFieldsProps = {
  entry: DateGroupEntry;
  /** Only one of several groups has one. */
  number: number | undefined;
  disabled: boolean;
  onChange: (entry: DateGroupEntry) => void;
  onTyping: (isTyping: boolean) => void;
  onEnter: () => void;
  onRemove: () => void;
};

function GroupFields({ entry, number, disabled, onChange, onTyping, onEnter, onRemove }: GroupFieldsProps) {
  const { count, bestBeforeDate, expiryDate } = entry;
  const ofGroup = number === undefined ? "" : ` group ${number}`;
  const isDated = [bestBeforeDate, expiryDate].some(({ text, isUnreadable }) => text !== "" || isUnreadable);
  return (
    <fieldset
      className="pv-editor-block"
      disabled={disabled}
      onInput={() => onTyping(true)}
      onBlur={() => onTyping(false)}
      onKeyDown={(event) => {
        if (event.key !== "Enter" || !(event.target instanceof HTMLInputElement)) return;
        // The dialog may stand in a form that has nothing to do with it.
        event.preventDefault();
        if (event.target.validity.badInput) event.target.blur();
        else onEnter();
      }}
    >
      {number !== undefined && (
        <div className="pv-section-header">
          <label className="pv-inline-field">
            Group {number}
            <input
              {...selectedOnEntry}
              type="number"
              className="pv-input pv-number-input"
              min={1}
              step={1}
              aria-label={`Packages in group ${number}`}
              value={count}
              onChange={(event) => onChange({ ...entry, count: event.target.value })}
            />
          </label>
          <SecondaryButton className="pv-compact pv-quiet" onClick={onRemove}>
            Remove group
          </SecondaryButton>
        </div>
      )}
      <DateField
        label="Best before"
        accessibleName={`Best before${ofGroup}`}
        clearLabel="Clear best before"
        date={bestBeforeDate}
        onChange={(date) => onChange({ ...entry, bestBeforeDate: date })}
      />
      <DateField
        label="Use by / Expiry"
        accessibleName={`Use by / Expiry${ofGroup}`}
        clearLabel="Clear expiry"
        date={expiryDate}
        onChange={(date) => onChange({ ...entry, expiryDate: date })}
      />
      <div className="pv-toolbar">
        <p className="pv-body-muted pv-small pv-grow">{isDated ? "Use the full printed date." : "Not recorded"}</p>
        {isDated && (
          <SecondaryButton
            className="pv-compact pv-quiet"
            onClick={() => onChange({ ...entry, bestBeforeDate: NO_DATE, expiryDate: NO_DATE })}
          >
            Not recorded
          </SecondaryButton>
        )}
      </div>
    </fieldset>
  );
}

function useIsMounted() {
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
