/*
 * Decides whether an earlier trip is proven well enough to be stocked, and gives the first thing
 * missing as a sentence for the user. A trip with basicCompletion is checked item by item for a
 * match and whole packages. Any other trip needs a till slip: its lines are checked first, then
 * its items against those lines. Nothing is changed, and undefined means that the trip can go
 * ahead.
 */
import { isFilledText, membersOf, type PlainRecord } from "../../base/guards";
import { readNumber } from "../../base/numbers";
import type { ShoppingTrip, ShoppingTripItem } from "../../shopping/tripRecords";
import { listOf } from "./earlierRecords";
import { findItemPlace, findMissingLabel, isBoughtLine, itemTargetOf, readLineAmount, readLinePrice } from "./slipLine";

// A trip that was typed or photographed on the installed app goes into the pantry as a whole, once all of it is proven.

/** What is missing first, or nothing. `mayClassify` leaves out what the user is asked while the trip is stocked. */
export function findMissingEvidence(trip: ShoppingTrip, mayClassify = false): string | undefined {
  // Handed to both checks, so that they agree on which items may still lack a class.
  const isOpen = (item: ShoppingTripItem) => mayClassify && !item.inventoryClass;
  return membersOf(trip).basicCompletion ? checkBasicPurchase(trip, isOpen) : checkSlip(trip, isOpen);
}

type Exemption = (item: ShoppingTripItem) => boolean;

const isPositive = (value: unknown) => readNumber(value) > 0;
const NO_ITEMS = "The shopping trip does not contain any purchased items.";
const NO_CLASS = " still needs a purchase classification.";
const NO_AMOUNT = " needs a positive purchased amount and unit.";

function checkBasicPurchase({ items }: ShoppingTrip, isOpen: Exemption): string | undefined {
  if (items.length === 0) return NO_ITEMS;
  for (const item of items) {
    const { itemName, inventoryClass, ingredientId, capture } = item;
    const isMatched = Boolean(ingredientId || capture?.matchedIngredientId);
    // An ignored item that still has an ingredient match isn't passed over, and gets the class
    // message below.
    if (isOpen(item) || (inventoryClass === "ignore" && !isMatched)) continue;
    if (inventoryClass !== "food") return itemName + NO_CLASS;
    if (!isMatched) return `${itemName} still needs a Master Ingredient match.`;
    if (!hasAmount(item) || !hasWholePackages(item)) return itemName + NO_AMOUNT;
  }
  return undefined;
}

const hasAmount = ({ buyQuantity, unit }: ShoppingTripItem) => isPositive(buyQuantity) && isFilledText(unit);

function hasWholePackages({ purchasedPackages = [], buyQuantity = 0, unit = "" }: ShoppingTripItem): boolean {
  const isWhole = purchasedPackages.every(
    (one) => one.size > 0 && Number.isSafeInteger(one.quantity) && one.quantity > 0 && one.unit.trim() === unit.trim(),
  );
  const sum = purchasedPackages.reduce((total, one) => total + one.size * one.quantity, 0);
  // An empty list passes the test for whole packages, so the length is tested as well. The
  // tolerance takes up the rounding of fractions: three packages of 0.1 sum to
  // 0.30000000000000004, which still counts as 0.3.
  return purchasedPackages.length > 0 && isWhole && Math.abs(sum - buyQuantity) <= 0.000001;
}

function checkSlip(trip: ShoppingTrip, isOpen: Exemption): string | undefined {
  const { items, tillSlips = [] } = trip;
  if (tillSlips.length === 0) return "Confirm the till slip on the installed Android app first.";
  if (items.length === 0) return NO_ITEMS;
  const lines = tillSlips.flatMap((slip) => listOf(slip.lines)).filter(isBoughtLine);
  if (lines.length === 0) return "The confirmed till slip does not contain an included purchase.";
  for (const line of lines) {
    const missing = checkLine(line, items, isOpen);
    if (missing) return missing;
  }
  const slips = new Map(tillSlips.map((slip) => [slip.id, slip]));
  for (const [at, item] of items.entries()) {
    const { itemName, inventoryClass, receiptEvidence } = item;
    if (isOpen(item)) continue;
    if (!inventoryClass) return itemName + NO_CLASS;
    // What isn't food needs neither an amount nor evidence on a slip.
    if (inventoryClass !== "food") continue;
    if (!hasAmount(item)) return itemName + NO_AMOUNT;
    const slip = slips.get(receiptEvidence?.tillSlipId);
    if (!slip || !receiptEvidence?.lineIds?.length) return `${itemName} is not linked to confirmed till-slip evidence.`;
    // Line ids are looked up within the item's own slip, so a line of another slip can't prove it.
    const own = new Map(listOf(slip.lines).map((line) => [line.id, line]));
    // The link must hold from both sides: the first item, with evidence of kind matched, needs
    // lines whose target is the one itemTargetOf gives for place 0. Other kinds need lines marked
    // extra.
    const target = receiptEvidence.kind === "matched" ? itemTargetOf(at) : "extra";
    const isProven = receiptEvidence.lineIds.every((id) => {
      const line = own.get(id);
      return line && isBoughtLine(line) && classOf(line, items) !== "ignore" && line.matchTarget === target;
    });
    if (!isProven) return `${itemName} has incomplete till-slip evidence.`;
  }
  return undefined;
}

function findItem(line: PlainRecord, items: ShoppingTrip["items"]): ShoppingTripItem | undefined {
  const at = findItemPlace(line);
  return at === undefined ? undefined : items[at];
}

/**
 * A class given on the line wins, so changing the item's class doesn't alter a line that has its
 * own.
 */
const classOf = (line: PlainRecord, items: ShoppingTrip["items"]) =>
  line.purchaseClass ?? (line.matchTarget === "ignore" ? "ignore" : findItem(line, items)?.inventoryClass);

function checkLine(line: PlainRecord, items: ShoppingTrip["items"], isOpen: Exemption): string | undefined {
  const { description, matchTarget } = line;
  if (!isFilledText(description)) return "Every included receipt product needs a confirmed description.";
  if (readLinePrice(line) === undefined) return `${description} needs a valid receipt line total.`;
  const item = findItem(line, items);
  const inventoryClass = classOf(line, items);
  // A line whose item is still open gets through here without a class, and then returns at the
  // food test below, before its amount and label are looked at.
  if (!inventoryClass && !(item && isOpen(item))) return description + NO_CLASS;
  if (matchTarget !== "extra" && !item) return `${description} is not linked to a purchased item.`;
  if (inventoryClass !== "food") return undefined;
  const amount = readLineAmount(line);
  if (amount === "incomplete") return `${description} has an incomplete receipt amount or unit.`;
  // A linked line may lack an amount, because checkSlip asks its item for one. An extra line must
  // bring its own.
  if (!amount && matchTarget === "extra") return `${description} needs a purchased amount and unit.`;
  if (amount && !(amount.quantity > 0 && amount.unit)) return description + NO_AMOUNT;
  const missing = findMissingLabel(line);
  // The missing text brings its own punctuation, as in ": scan and save its product label".
  return missing && description + missing;
}
