import { useCallback, useEffect, useState } from "react";
import { messageOf } from "../../base/errors";
import { followRecipeQueue } from "../../import/queue/queueSignals";
import { readAutomaticRecipeQueue } from "../../import/queue/queueStore";
import { Notice, SecondaryButton } from "../../shell/ui";
import { buildScanHistoryEntries, type ScanHistoryEntry } from "../history/historyEntries";

/** Every scan of this device, to be opened again. */
export function ScanHistoryManager({ onOpen }: { onOpen: (captureId: string) => void }) {
  const { entries, error, retry } = useScanHistory();
  if (error) {
    return (
      <>
        <Notice tone="danger">{error}</Notice>
        <SecondaryButton onClick={retry}>Retry history</SecondaryButton>
      </>
    );
  }
  if (!entries) return <p role="status">Please wait — loading scan history…</p>;
  if (entries.length === 0) return <p className="pv-body-muted">No scans in this list.</p>;
  return (
    <ul className="pv-list" aria-label="Saved scans">
      {entries.map((entry) => (
        <li key={entry.key} className="pv-row">
          <span className="pv-row-text">
            <strong>{entry.name}</strong>
            <small>
              {new Date(entry.createdAt).toLocaleString(undefined, { dateStyle: "medium", timeStyle: "short" })} ·{" "}
              {entry.status}
            </small>
          </span>
          <SecondaryButton
            className="pv-compact"
            aria-label={`Open ${entry.name}`}
            onClick={() => onOpen(entry.captureId)}
          >
            {entry.isWorking ? "View progress" : "Open"}
          </SecondaryButton>
        </li>
      ))}
    </ul>
  );
}

interface History {
  readonly entries?: readonly ScanHistoryEntry[];
  readonly error?: string;
}

/** Read when it opens and after each change, so that an open history costs nothing while nothing happens. */
function useScanHistory() {
  const [history, setHistory] = useState<History>({});
  const [tries, setTries] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another try reads anew
  useEffect(() => {
    let latest = 0;
    const load = async () => {
      const own = ++latest;
      const next = await readAutomaticRecipeQueue().then(
        (jobs) => ({ entries: buildScanHistoryEntries(jobs) }),
        (error) => ({ error: messageOf(error, "Scan history could not be opened. Try again.") }),
      );
      if (own === latest) setHistory(next);
    };
    void load();
    const unfollow = followRecipeQueue(load);
    return () => {
      latest = -1;
      unfollow();
    };
  }, [tries]);
  return { ...history, retry: useCallback(() => setTries((count) => count + 1), []) };
}
