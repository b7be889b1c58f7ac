import { groupBy } from "../../base/groups";
import { memoizeByObject } from "../../base/memo";
import { compareCodeUnits } from "../../base/order";
import { UNKNOWN_TIME } from "../../base/unknownTime";
import type { PurchaseTargetRevision } from "./purchaseTargetRecords";

// Two people may read or type one slip without a network. Joined, both their lists of lines are there, and one counts.

/** The reading or typing that a line is from. Lines without one belong together. */
export function readingOf(itemId: string): string {
  return /^(.+):\d+$/.exec(itemId)?.[1] ?? "";
}

export const slipKeyOf = ({ source }: Pick<PurchaseTargetRevision, "source">): string =>
  `${source.tripId} ${source.captureId}`;

/** Of each slip the reading from which the household took its first purchase, and of each trip that of its first slip. */
export const findStockedReadings = memoizeByObject(
  (purchases: readonly PurchaseTargetRevision[]): ReadonlyMap<string, string> => {
    const firsts = new Map<string, PurchaseTargetRevision>();
    for (const purchase of purchases) {
      for (const key of [slipKeyOf(purchase), purchase.source.tripId]) {
        const first = firsts.get(key);
        if (!first || comparePurchases(purchase, first) < 0) firsts.set(key, purchase);
      }
    }
    return new Map(Array.from(firsts, ([key, { source }]) => [key, readingOf(source.itemId)]));
  },
);

/** In the order of the household, and then in that of this device. */
function comparePurchases(a: PurchaseTargetRevision, b: PurchaseTargetRevision): number {
  const [first, second] = [a.canonicalOrder, b.canonicalOrder];
  return (
    Number(first === undefined) - Number(second === undefined) ||
    (first ?? a.localOrder) - (second ?? b.localOrder) ||
    compareCodeUnits(a.originDeviceId, b.originDeviceId) ||
    compareCodeUnits(a.id, b.id)
  );
}

/** What has a say in it: a line's id, when it was read, and its place on the slip. */
interface ReadLine {
  readonly id: string;
  readonly readAt?: string | undefined;
  readonly place: number;
}

/**
 * The lines that a trip shows, in the order of its slip: those of the reading that was stocked from first, and before that
 * of the oldest. Every device chooses the same.
 */
export function chooseLines<Line>(
  tripId: string,
  lines: readonly Line[],
  describe: (line: Line) => ReadLine,
  purchases: readonly PurchaseTargetRevision[],
): readonly Line[] {
  const described = lines.map((line) => ({ line, ...describe(line) }));
  const readings = groupBy(described, ({ id }) => readingOf(id));
  const stocked = readings.get(findStockedReadings(purchases).get(tripId) ?? NOWHERE);
  const chosen = stocked ?? (readings.size > 1 ? findOldest(readings) : described);
  const isInOrder = chosen.every(({ place }, at) => at === 0 || chosen[at - 1]!.place <= place);
  if (isInOrder && chosen.length === lines.length) return lines;
  return chosen.toSorted((a, b) => a.place - b.place).map(({ line }) => line);
}

const NOWHERE = "no reading";

function findOldest<Line extends ReadLine>(readings: ReadonlyMap<string, readonly Line[]>): readonly Line[] {
  const ageOf = (lines: readonly Line[]) => lines.map(({ readAt = UNKNOWN_TIME }) => readAt).sort()[0]!;
  return [...readings].sort(
    ([a, old], [b, own]) => compareCodeUnits(ageOf(old), ageOf(own)) || compareCodeUnits(a, b),
  )[0]![1];
}
