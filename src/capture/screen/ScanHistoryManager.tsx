import { Archive, ArchiveRestore, Trash2 } from "lucide-react";
import { useCallback, useMemo, useState } from "react";
import { messageOf } from "../../base/errors";
import { isMoment } from "../../base/guards";
import { countAlike, countOf } from "../../base/text";
import { startProductChecks } from "../../receipts/products/checkProducts";
import {
  ConfirmationDialog,
  IconButton,
  Notice,
  PrimaryButton,
  SearchBox,
  SecondaryButton,
  TickField,
  useSaving,
  useTicks,
} from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import type { CaptureView } from "../captureView";
import { SCAN_KIND_LABELS, type ScanHistoryEntry } from "../history/historyEntries";
import { changeScanHistoryVisibility, type VisibilityAction } from "../history/visibility";
import { useScanHistory } from "./useScanHistory";

const DONE: Readonly<Record<VisibilityAction, string>> = {
  archive: "archived",
  restore: "restored",
  delete: "removed from this device's list",
};

/** Every scan of this device, to be opened again or put away. */
export function ScanHistoryManager({ onOpen }: { onOpen: (view: CaptureView) => void }) {
  const { lists, error, reload } = useScanHistory();
  const [view, setView] = useState<"history" | "archived">("history");
  const [search, setSearch] = useState("");
  const [notice, setNotice] = useState("");
  const [failure, setFailure] = useState("");
  const [deleted, setDeleted] = useState<readonly ScanHistoryEntry[]>([]);
  const [isSaving, save] = useSaving();

  const entries = lists?.[view];
  const shown = useMemo(() => {
    const wanted = search.trim().toLowerCase();
    return (entries ?? []).filter(({ name, kind, status }) =>
      `${name} ${SCAN_KIND_LABELS[kind]} ${status}`.toLowerCase().includes(wanted),
    );
  }, [entries, search]);
  const keys = useMemo(() => new Set(shown.map(({ key }) => key)), [shown]);
  const ticks = useTicks(
    `${view} ${search}`,
    useCallback((key) => keys.has(key), [keys]),
  );
  const ticked = shown.filter(({ key }) => ticks.has(key));
  const names = countAlike(shown.map(({ name }) => name));

  const change = (action: VisibilityAction, changed: readonly ScanHistoryEntry[]) => {
    setFailure("");
    return save(
      async () => {
        await withStoredData(() =>
          changeScanHistoryVisibility(
            changed.map(({ key }) => key),
            action,
          ),
        );
        await reload();
        ticks.replace([]);
        setDeleted([]);
        setNotice(`${countOf(changed.length, "scan")} ${DONE[action]}.`);
      },
      (cause) => {
        setDeleted([]);
        setFailure(messageOf(cause, "The scan-list choices could not be saved. Try again."));
      },
    );
  };

  const stockable = ticked.flatMap(({ groupId, isWorking }) => (groupId && !isWorking ? groupId : []));
  const checkProducts = () => {
    setFailure("");
    return save(
      async () => {
        const failures = await startProductChecks(stockable);
        const started = stockable.length - failures.length;
        ticks.replace([]);
        setFailure(failures.join(" "));
        if (started > 0) {
          const sent = `${countOf(started, "selected product")} sent for analysis.`;
          setNotice(`${sent} Open each result to choose the Pantry and number of packages, then Stock Product.`);
        }
      },
      (cause) => setFailure(messageOf(cause, "The selected products could not be started. Their photos are kept.")),
    );
  };

  if (error) {
    return (
      <>
        <Notice tone="danger">{error}</Notice>
        <SecondaryButton onClick={reload}>Retry history</SecondaryButton>
      </>
    );
  }
  if (!lists) return <p role="status">Please wait — loading scan history…</p>;
  const putAway: VisibilityAction = view === "history" ? "archive" : "restore";
  const [PutAwayIcon, putAwayLabel] = view === "history" ? [Archive, "Archive"] : [ArchiveRestore, "Restore"];
  return (
    <>
      <fieldset className="pv-segmented pv-choice pv-choice-wide" aria-label="Scan lists">
        {(["history", "archived"] as const).map((list) => (
          <button key={list} type="button" aria-pressed={view === list} onClick={() => setView(list)}>
            {list === "history" ? "History" : "Archived"} ({lists[list].length})
          </button>
        ))}
      </fieldset>
      {(entries?.length ?? 0) > 0 && (
        <SearchBox
          value={search}
          placeholder="Search name or scan type"
          found={countOf(shown.length, "scan")}
          onChange={setSearch}
        />
      )}
      {notice && <Notice tone="success">{notice}</Notice>}
      {failure && <Notice tone="danger">{failure}</Notice>}
      {shown.length === 0 ? (
        <p className="pv-body-muted">
          {search.trim()
            ? "No scans match your search."
            : view === "archived"
              ? "No archived scans."
              : "No scans in this list."}
        </p>
      ) : (
        <>
          <div className="pv-scan-selection">
            <TickField
              label={search.trim() ? "Select all results" : "Select all"}
              checked={ticked.length === shown.length}
              onChange={(isTicked) => ticks.replace(isTicked ? [...keys] : [])}
            />
            {ticked.length > 0 && (
              <div className="pv-cluster">
                {view === "history" && stockable.length > 0 && (
                  <PrimaryButton className="pv-compact" disabled={isSaving} onClick={checkProducts}>
                    Stock Products ({stockable.length})
                  </PrimaryButton>
                )}
                <SecondaryButton className="pv-compact" disabled={isSaving} onClick={() => change(putAway, ticked)}>
                  {putAwayLabel} selected
                </SecondaryButton>
                <SecondaryButton className="pv-compact" disabled={isSaving} onClick={() => setDeleted(ticked)}>
                  Delete selected
                </SecondaryButton>
              </div>
            )}
          </div>
          <ul className="pv-list pv-scans" aria-label={view === "history" ? "Saved scans" : "Archived scans"}>
            {shown.map((entry, at) => (
              <li key={entry.key} className="pv-row pv-row-tight">
                <input
                  type="checkbox"
                  className="pv-check"
                  aria-label={`Select ${SCAN_KIND_LABELS[entry.kind].toLowerCase()}: ${names[at]}`}
                  checked={ticks.has(entry.key)}
                  onChange={(event) => ticks.tick(entry.key, event.target.checked)}
                />
                <span className="pv-row-text">
                  <strong>{entry.name}</strong>
                  <small>
                    {SCAN_KIND_LABELS[entry.kind]} · {entry.status}
                    {isMoment(entry.createdAt) && ` · ${timeFormat.format(new Date(entry.createdAt))}`}
                  </small>
                </span>
                <span className="pv-icon-group">
                  {view === "history" && (
                    <SecondaryButton
                      className="pv-compact"
                      aria-label={`Open ${names[at]}`}
                      disabled={entry.isElsewhere}
                      onClick={() => onOpen(entry.view)}
                    >
                      Open
                    </SecondaryButton>
                  )}
                  <IconButton
                    aria-label={`${putAwayLabel} ${names[at]}`}
                    title={putAwayLabel}
                    disabled={isSaving}
                    onClick={() => change(putAway, [entry])}
                  >
                    <PutAwayIcon />
                  </IconButton>
                  <IconButton
                    aria-label={`Delete ${names[at]}`}
                    title="Delete"
                    disabled={isSaving}
                    onClick={() => setDeleted([entry])}
                  >
                    <Trash2 />
                  </IconButton>
                </span>
              </li>
            ))}
          </ul>
        </>
      )}
      <p className="pv-card-subtitle">
        Manage this device’s scan list. Saved recipes and original photos stay safe. Archive keeps entries available to
        restore.
      </p>
      <ConfirmationDialog
        open={deleted.length > 0}
        title={`Delete ${countOf(deleted.length, "scan-list entry", "scan-list entries")}?`}
        message={`Remove these entries from this device’s list? Deleted entries cannot be restored to this list. Saved recipes and original photos remain unchanged.${
          deleted.some(({ isWorking }) => isWorking)
            ? " Work already in progress will continue; this does not cancel it."
            : ""
        }`}
        confirmLabel="Delete from list"
        destructive
        confirming={isSaving}
        confirmingLabel="Deleting scan-list entries…"
        onCancel={() => setDeleted([])}
        onConfirm={() => change("delete", deleted)}
      />
    </>
  );
}

const timeFormat = new Intl.DateTimeFormat(undefined, { dateStyle: "medium", timeStyle: "short" });
