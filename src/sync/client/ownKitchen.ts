import { isRecord } from "../../base/guards";
import type { JoiningRules } from "../service/sharedStore";

/**
 * A device that joins through its app keeps its kitchen: the household gets what it lacks, and its own version of all
 * else stands. Here is the device's record as if it had only those entries of joined lists that the household has, too.
 * What is compared with it then says that the others were added, and nothing else.
 */
export function withoutOwnEntries(own: unknown, held: unknown, { lists = {} }: JoiningRules = {}): unknown {
  return Object.entries(lists).reduce((payload, [name, keyOf]) => {
    const path = name === "" ? [] : name.split("/");
    // Part of a member that the household hasn't makes no sense there.
    if (path.length > 1 && !isRecord(memberAt(held, path.slice(0, -1)))) return payload;
    const known = memberAt(held, path);
    const keys = new Set(Array.isArray(known) ? known.map(keyOf) : []);
    return changeList(payload, path, (list) => list.filter((entry) => keys.has(keyOf(entry))));
  }, own);
}

function memberAt(value: unknown, path: readonly string[]): unknown {
  return path.reduce((member, name) => (isRecord(member) ? member[name] : undefined), value);
}

function changeList(
  value: unknown,
  [name, ...rest]: readonly string[],
  change: (list: readonly unknown[]) => readonly unknown[],
): unknown {
  if (name === undefined) return Array.isArray(value) ? change(value) : value;
  return isRecord(value) && name in value ? { ...value, [name]: changeList(value[name], rest, change) } : value;
}
