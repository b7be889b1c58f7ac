/** The members of each group in their order, by the key that each member gives. */
export function groupBy<Member, Key>(members: Iterable<Member>, keyOf: (member: Member) => Key): Map<Key, Member[]> {
  const groups = new Map<Key, Member[]>();
  for (const member of members) {
    const key = keyOf(member);
    const group = groups.get(key);
    if (group) group.push(member);
    else groups.set(key, [member]);
  }
  return groups;
}

/** The first member for each key. Members without a key are left out. */
export function indexFirst<Member>(
  members: Iterable<Member>,
  keyOf: (member: Member) => string | undefined,
): Map<string, Member> {
  const index = new Map<string, Member>();
  for (const member of members) {
    const key = keyOf(member);
    if (key && !index.has(key)) index.set(key, member);
  }
  return index;
}
