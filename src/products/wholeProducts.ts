import { groupBy } from "../base/groups";
import { memoizeByObject } from "../base/memo";
import { compareAge } from "../base/order";
import { isProductDefinition, isSameIngredient } from "./productGuard";
import type { ProductRecord } from "./productRecords";

type Records = readonly ProductRecord[];

/**
 * One person gives a package to a product while another finds that it holds a different ingredient. Then it stands alone
 * again, or nobody could tell what the product is.
 */
export function withWholeProducts(records: Records): Records {
  return readWholeProducts(records).whole;
}

/** The same, and how to store it while half of the records may still be on their way: as they came. */
export const readWholeProducts = memoizeByObject((records: Records) => {
  const odd = findMisfits(records);
  if (odd.size === 0) return { whole: records, toStored: (written: Records) => written };
  const stored = new Map<ProductRecord, ProductRecord>();
  const whole = records.flatMap((record): Records => {
    if (!odd.has(record)) return [record];
    if (isProductDefinition(record)) return [];
    const { recordKind: _kind, productGroupId: _group, ...alone } = record;
    stored.set(alone, record);
    return [alone];
  });
  const hidden = records.filter((record) => odd.has(record) && isProductDefinition(record));
  const toStored = (written: Records) => [...written.map((record) => stored.get(record) ?? record), ...hidden];
  return { whole, toStored };
});

function findMisfits(records: Records): ReadonlySet<ProductRecord> {
  const odd = new Set<ProductRecord>();
  for (const [groupId, members] of groupBy(records, ({ productGroupId }) => productGroupId)) {
    if (groupId === undefined) continue;
    const byAge = members.toSorted(compareAge);
    const speaker = byAge.find(isProductDefinition) ?? byAge[0]!;
    for (const member of members) {
      if (member !== speaker && (isProductDefinition(member) || !isSameIngredient(member, speaker))) odd.add(member);
    }
  }
  return odd;
}
