import { isRecord } from "./guards";

/**
 * The next value, with every part that says the same as before replaced by that very part, and the previous value
 * itself when nothing changed: so whoever compares by identity sees only real changes. Members without a value count
 * as absent, as they do in JSON.
 */
export function keepUnchanged<Value>(previous: unknown, next: Value): Value {
  if (Object.is(previous, next)) return next;
  if (Array.isArray(previous) && Array.isArray(next)) {
    const members = next.map((member, at) => keepUnchanged(previous[at], member));
    const isSame = previous.length === next.length && members.every((member, at) => member === previous[at]);
    return (isSame ? previous : members) as Value;
  }
  if (!isRecord(previous) || !isRecord(next)) return next;
  const members = Object.entries(next)
    .filter(([, member]) => member !== undefined)
    .map(([name, member]) => [name, keepUnchanged(previous[name], member)] as const);
  const known = Object.values(previous).filter((member) => member !== undefined).length;
  const isSame = known === members.length && members.every(([name, member]) => member === previous[name]);
  return (isSame ? previous : Object.fromEntries(members)) as Value;
}

/** Like `map`, but the very same list comes back when no member changed. */
export function mapChanged<Member>(list: readonly Member[], change: (member: Member) => Member): readonly Member[] {
  const next = list.map(change);
  return next.every((member, at) => member === list[at]) ? list : next;
}
