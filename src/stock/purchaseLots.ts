import { isPositiveNumber } from "../base/guards";
import { stableHashId } from "../base/hash";
import { readNumber, roundTo, sumOf } from "../base/numbers";
import { withoutAbsent } from "../base/recordFields";
import { convertUnitQuantity } from "../catalogue/units/convert";
import type { BoughtItem } from "./purchaseRecords";
import type { PackageDetails } from "./transactionBuilder";

/** One package of a purchase, or what nobody has told apart. */
export interface PurchaseLot extends PackageDetails {
  /** Tells it from the other lots of its purchase. */
  readonly sourceId: string;
  /** In the stock's own unit. */
  readonly quantity: number;
  readonly productId?: string;
  readonly profileId?: string;
  readonly purchaseLineId?: string;
  readonly purchaseCohortId?: string;
}

/** What comes into the pantry, in the stock's own unit. */
interface StockedAmount {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly quantity: number;
  readonly unit: string;
}

interface LotIdentity {
  readonly purchaseLineId: string;
  readonly productId?: string | undefined;
  readonly profileId?: string | undefined;
  /** The household's own ingredient that is made for this purchase. */
  readonly newIngredientId?: string | undefined;
}

type LotFacts = Omit<PurchaseLot, "sourceId" | "purchaseLineId" | "purchaseCohortId">;

const MOST_LOTS = 1000;

/** The id of one line of a purchase. */
export function purchaseLineIdOf(purchaseId: string, lineIndex: number): string {
  return stableHashId("purchase-line", [purchaseId, lineIndex]);
}

/** One lot for each package, where the packages make up what was bought, or else one for each date. */
export function buildPurchaseLots(
  item: BoughtItem,
  stocked: StockedAmount,
  { purchaseLineId, productId, profileId, newIngredientId = "" }: LotIdentity,
): PurchaseLot[] {
  const { quantity: total, unit } = stocked;
  if (!(total > 0)) return [];
  const { capture = {}, purchasedPackages = [] } = item;
  const convert = (quantity: number, from = "") => {
    const converted = from === unit ? quantity : convertTo(stocked, quantity, from);
    return isPositiveNumber(converted) ? converted : undefined;
  };
  const count = readNumber(capture.packageCount);
  const [bought] = purchasedPackages.length === 1 ? purchasedPackages : [];
  const size =
    convert(readNumber(capture.packageQuantity), capture.packageUnit) ??
    (bought?.quantity === count ? convert(bought.size, bought.unit) : undefined);
  const isWhole = size !== undefined && isLotCount(count) && isSameAmount(count * size, total);
  const divide = (amount: number, packages: number): number[] =>
    isWhole && packages > 1 && isLotCount(packages) && isSameAmount(packages * size, amount)
      ? fillUp(Array(packages).fill(size), amount)
      : [amount];

  const lots = splitByDate();
  // Their text is part of their id, and with it the order of their members.
  const purchaseCohortId = stableHashId("purchase-cohort", [
    purchaseLineId,
    newIngredientId,
    unit,
    JSON.stringify(lots),
  ]);
  return lots.map((lot, at) => ({
    ...lot,
    sourceId: `${purchaseLineId}:package:${at + 1}`,
    purchaseLineId,
    purchaseCohortId,
  }));

  function splitByDate(): LotFacts[] {
    const productName = capture.originalProductName || item.itemName;
    const dated = (capture.packageDates ?? []).flatMap((group) => {
      const share = convert(group.quantity, group.unit);
      return share ? [{ group, share }] : [];
    });
    if (dated.length === 0) {
      return listSizes().map((quantity) => withoutAbsent<LotFacts>({ quantity, productName, productId, profileId }));
    }
    const shares = sumOf(dated.map(({ share }) => share));
    return dated.flatMap(({ group, share }) => {
      const { bestBeforeDate, sellByDate, expiryDate, packagedDate, confidence, ocrText } = group;
      const dates = { bestBeforeDate, sellByDate, expiryDate, packagedDate };
      const reading = { dateConfidence: confidence, dateOcrText: ocrText };
      return divide(roundTo((total * share) / shares, 6), readNumber(group.packageCount)).map((quantity) =>
        withoutAbsent<LotFacts>({ productId, profileId, quantity, ...dates, ...reading, productName }),
      );
    });
  }

  /** The packages of different sizes, or equal ones, or all as one. */
  function listSizes(): number[] {
    if (isWhole) return divide(total, count);
    const sizes = purchasedPackages.map(({ size, quantity, unit: from }) => ({
      count: quantity,
      each: convert(size, from),
    }));
    const isListed =
      sizes.length > 0 &&
      sizes.every((one) => isLotCount(one.count) && one.each) &&
      isLotCount(sumOf(sizes.map((one) => one.count))) &&
      isSameAmount(sumOf(sizes.map((one) => one.count * one.each!)), total);
    return isListed
      ? fillUp(
          sizes.flatMap((one) => Array(one.count).fill(one.each)),
          total,
        )
      : [total];
  }
}

/** The last package takes what rounding has left. */
function fillUp(sizes: readonly number[], total: number): number[] {
  const others = sizes.slice(0, -1);
  return [...others, roundTo(total - sumOf(others), 6)];
}

function convertTo({ ingredientId, ingredientName, unit }: StockedAmount, quantity: number, fromUnit: string) {
  const converted = convertUnitQuantity({ quantity, fromUnit, toUnit: unit, ingredientId, ingredientName });
  return converted.ok ? converted.quantity : undefined;
}

function isLotCount(count: number): boolean {
  return Number.isSafeInteger(count) && count >= 1 && count <= MOST_LOTS;
}

function isSameAmount(one: number, other: number): boolean {
  return Math.abs(one - other) <= Math.max(0.000001, 0.000000001 * other);
}
