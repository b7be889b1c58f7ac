import { isFilledText, isRecord, type PlainRecord } from "../../base/guards";
import { readNumber, roundTo, sumOf } from "../../base/numbers";
import { convertUnitQuantity } from "../../catalogue/units/convert";

// What one line of a confirmed slip says, wherever it was confirmed.

export interface BoughtAmount {
  readonly quantity: number;
  readonly unit: string;
}

/** Whether a line counts as bought. */
export const isBoughtLine = ({ kind, included, matchTarget }: PlainRecord) =>
  kind === "product" && Boolean(included) && matchTarget !== "ignore";

export const itemTargetOf = (at: number) => `item:${at}`;

/** The place of the item that a line was bought for. */
export function findItemPlace({ matchTarget }: PlainRecord): number | undefined {
  const [, at] = /^item:(\d+)$/.exec(String(matchTarget).trim()) ?? [];
  return at === undefined ? undefined : Number(at);
}

const isAbsent = (value: unknown) => value === undefined || value === null || String(value).trim() === "";

/** What was paid for a line, or nothing where its numbers make no sense. */
export function readLinePrice({ lineTotal, discount }: PlainRecord): number | undefined {
  const total = isAbsent(lineTotal) ? Number.NaN : readNumber(lineTotal);
  if (!Number.isFinite(total) || total < 0) return undefined;
  if (discount === undefined || discount === null) return total;
  const off = readNumber(discount);
  return off >= 0 && off <= total ? roundTo(total - off, 3) : undefined;
}

/** What a line says of its amount: in packages, or as a whole. */
export function readLineAmount(line: PlainRecord): BoughtAmount | "incomplete" | undefined {
  const { quantity, unit, packageCount, packageQuantity, packageUnit } = line;
  const whole = [isAbsent(quantity), isAbsent(unit)];
  const packages = [isAbsent(packageCount), isAbsent(packageQuantity), isAbsent(packageUnit)];
  const isHalf = (parts: readonly boolean[]) => parts.includes(true) && parts.includes(false);
  if (isHalf(whole) || isHalf(packages)) return "incomplete";
  if (!packages[0] && readNumber(packageCount) && readNumber(packageQuantity)) {
    return { quantity: readNumber(packageCount) * readNumber(packageQuantity), unit: String(packageUnit).trim() };
  }
  return !whole[0] && readNumber(quantity) ? { quantity: readNumber(quantity), unit: String(unit).trim() } : undefined;
}

/** What several lines of one item come to in its own unit, or the sentence that says why they can't be added up. */
export function addUpLines(
  lines: readonly PlainRecord[],
  item: BoughtAmount,
  food: { readonly id?: string | undefined; readonly name?: string | undefined },
): BoughtAmount | string {
  const amounts = lines.map(readLineAmount);
  if (amounts.every((amount) => amount === undefined)) return item;
  const added: number[] = [];
  for (const [at, amount] of amounts.entries()) {
    if (typeof amount !== "object") {
      return "Enter a quantity and unit for every receipt line matched to the same shopping item.";
    }
    const converted =
      amount.unit === item.unit
        ? { ok: true as const, quantity: amount.quantity }
        : convertUnitQuantity({
            quantity: amount.quantity,
            fromUnit: amount.unit,
            toUnit: item.unit,
            ingredientId: food.id,
            ingredientName: food.name,
          });
    if (!converted.ok) {
      const name = String(lines[at]!.description || "Receipt line");
      return `${name} uses ${amount.unit}, which cannot be combined with ${item.unit}.`;
    }
    added.push(converted.quantity);
  }
  return { quantity: roundTo(sumOf(added), 4), unit: item.unit };
}

/** What the saved label of a food lacks, to be read behind the line's name. */
export function findMissingLabel(line: PlainRecord): string | undefined {
  const label = isRecord(line.productLabelEvidence) ? line.productLabelEvidence : {};
  const isWeighed = Boolean(label.variableWeight || line.variableWeight);
  const size = String(label.packageQuantity ?? "").replace(",", ".");
  if (!label.productProfileId || !label.scanInboxItemId) {
    return ": scan and save its product label before confirming the receipt.";
  }
  if (!label.imageCount) return ": the saved product needs a label photo or saved label image.";
  if (!isFilledText(label.name)) return ": the saved label scan needs a confirmed product name.";
  if (!isWeighed && !isFilledText(label.barcode)) return ": scan and confirm the product barcode.";
  if (isWeighed && !(readNumber(size) > 0 && isFilledText(label.packageUnit))) {
    return ": confirm the weight and unit shown on its variable-weight label.";
  }
  return undefined;
}
