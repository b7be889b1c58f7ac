import type { PriceLedgerEntry } from "./priceRecords";

/**
 * The entries without one of them. The corrections before and after it are joined, so that deleting the newest makes the
 * one before it count again. Refuses a chain that isn't one: nobody could tell which price counts then.
 */
export function removeFromChain(entries: readonly PriceLedgerEntry[], removed: PriceLedgerEntry): PriceLedgerEntry[] {
  const chain = listChain(entries, removed);
  const at = chain.indexOf(removed.id);
  const [previousId, nextId] = [chain[at - 1], chain[at + 1]];
  return entries.flatMap((entry) => {
    if (entry === removed) return [];
    if (entry.id === previousId) return link(entry, "supersededByEntryId", nextId);
    if (entry.id === nextId) return link(entry, "supersedesEntryId", previousId);
    return entry;
  });
}

type Link = "supersedesEntryId" | "supersededByEntryId";

function link(entry: PriceLedgerEntry, name: Link, id: string | undefined): PriceLedgerEntry {
  const { [name]: _before, ...rest } = entry;
  return id === undefined ? rest : { ...rest, [name]: id };
}

/** The ids of a price and all its corrections, the oldest first. */
function listChain(entries: readonly PriceLedgerEntry[], start: PriceLedgerEntry): string[] {
  const next = new Map<string, Set<string>>();
  const previous = new Map<string, Set<string>>();
  const connect = (from: string, to: string) => {
    next.set(from, (next.get(from) ?? new Set()).add(to));
    previous.set(to, (previous.get(to) ?? new Set()).add(from));
  };
  const counts = new Map<string, number>();
  for (const { id, supersedesEntryId, supersededByEntryId } of entries) {
    counts.set(id, (counts.get(id) ?? 0) + 1);
    if (supersedesEntryId) connect(supersedesEntryId, id);
    if (supersededByEntryId) connect(id, supersededByEntryId);
  }
  const walk = (links: ReadonlyMap<string, ReadonlySet<string>>) => {
    const ids = [start.id];
    for (let found = links.get(start.id); found; found = links.get(ids.at(-1)!)) {
      const [id = "", ...others] = found;
      if (others.length > 0 || counts.get(id) !== 1 || ids.includes(id)) throw new Error(BROKEN);
      ids.push(id);
    }
    return ids;
  };
  const after = walk(next);
  const before = walk(previous).slice(1).reverse();
  // Seen from its neighbours, too, each entry has one before and one after it.
  const chain = [...before, ...after];
  if (chain.some((id) => (next.get(id)?.size ?? 0) > 1 || (previous.get(id)?.size ?? 0) > 1)) throw new Error(BROKEN);
  return chain;
}

const BROKEN = "Price History contains a malformed or branching correction chain.";
