/*
 * Shows how many records of a stored list could not be read, with the names of some, and renders
 * nothing when there are none. It subscribes to the list's key and takes the odd rows as its
 * snapshot, so a change to that key can bring the line up or remove it.
 */
import { useCallback, useSyncExternalStore } from "react";
import { nameOfRecord } from "../../base/recordName";
import { countOf } from "../../base/text";
import { followStoredKeys } from "../followStoredKeys";

interface OddRecordsProps {
  /**
   * `read` has to return the same `odd` array while nothing has changed, because React compares
   * snapshots by identity.
   */
  readonly of: { readonly key: string; readonly read: () => { readonly odd: readonly unknown[] } };
  readonly one: string;
  readonly several?: string;
}

const NONE: readonly unknown[] = [];
const MOST_NAMES = 3;

/** One quiet line for the records of a list that this release can't read. It goes when they are whole again. */
export function OddRecords({ of, one, several }: OddRecordsProps) {
  const follow = useCallback((notify: () => void) => followStoredKeys([of.key], notify), [of]);
  const odd = useSyncExternalStore(
    follow,
    () => of.read().odd,
    () => NONE,
  );
  if (odd.length === 0) return null;
  // Rows without a name drop out here but still count in the sentence.
  const names = odd.flatMap((row) => nameOfRecord(row) ?? []).slice(0, MOST_NAMES);
  const named = names.length > 0 ? `: ${names.map((name) => `“${name}”`).join(", ")}` : "";
  const kept = odd.length === 1 ? "It is kept as it is." : "They are kept as they are.";
  return <p className="pv-body-muted">{`${countOf(odd.length, one, several)} could not be read${named}. ${kept}`}</p>;
}
