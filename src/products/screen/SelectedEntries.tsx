import { useId, useState } from "react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import { ConfirmationDialog, SecondaryButton, type Ticks, useSaving } from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import type { ScanListTarget } from "../inbox/inboxRecords";
import { removeScanListEntries } from "../inbox/inboxStore";

/** What is said of the list that entries are taken off. */
const WORDS = {
  inbox: {
    group: "Manage Inbox scans",
    question:
      "Remove these entries from the Scanned Product Inbox on this and other connected devices when they sync? Saved recipes, ingredients already stocked, recorded costs and original photos stay unchanged. Work already in progress may continue.",
    confirm: "Delete from shared list",
    none: "These entries were already removed from the shared list.",
  },
  products: {
    group: "Manage saved products",
    question:
      "Remove these entries from the Saved Products list on this and other connected devices when they sync? Saved stock, prices and original photos are kept.",
    confirm: "Remove from Saved Products",
    none: "These entries were already removed from Saved Products.",
  },
} as const;

type SelectedEntriesProps = {
  list: keyof typeof WORDS;
  /** All entries of the list, by the key that they are ticked by. */
  targets: ReadonlyMap<string, ScanListTarget>;
  ticks: Ticks;
  onDone: (message: string) => void;
};

/** Ticks all entries of a list, and takes the ticked ones off it. */
export function SelectedEntries({ list, targets, ticks, onDone }: SelectedEntriesProps) {
  const id = useId();
  const [isAsking, setAsking] = useState(false);
  const [isSaving, save] = useSaving();
  const words = WORDS[list];
  const count = ticks.ids.length;
  const remove = () =>
    save(
      async () => {
        const chosen = ticks.ids.flatMap((key) => targets.get(key) ?? []);
        const removed = await withStoredData(() => removeScanListEntries(chosen));
        setAsking(false);
        ticks.replace([]);
        const done = `${countOf(removed, "entry", "entries")} removed. Connected devices receive this change when they are online and sync. Saved kitchen records and original photos are kept.`;
        onDone(removed > 0 ? done : words.none);
      },
      (error) => {
        setAsking(false);
        onDone(messageOf(error, "The entries could not be removed. Please try again."));
      },
    );
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form
    <div className="pv-manage" role="group" aria-label={words.group}>
      <input
        id={id}
        type="checkbox"
        className="pv-check"
        checked={count > 0 && count === targets.size}
        onChange={(event) => ticks.replace(event.target.checked ? [...targets.keys()] : [])}
      />
      <span>
        <label htmlFor={id}>Select all</label>
        <small role="status">{count} selected</small>
      </span>
      <SecondaryButton className="pv-compact pv-quiet pv-danger" disabled={count === 0} onClick={() => setAsking(true)}>
        Delete selected
      </SecondaryButton>
      <ConfirmationDialog
        open={isAsking}
        title={`Delete ${countOf(count, "entry", "entries")}?`}
        message={words.question}
        confirmLabel={words.confirm}
        destructive
        confirming={isSaving}
        confirmingLabel="Removing selected entries…"
        onCancel={() => setAsking(false)}
        onConfirm={remove}
      />
    </div>
  );
}
