import { listTextLines } from "./pairProductLines";
import { parseTillSlipText } from "./parseSlipText";
import { findTillSlipAmounts } from "./slipAmounts";
import { isKnownFood, isTillSlipNoiseLine } from "./slipWords";

/** What slips greet with, or say of themselves, above the shop's name or in its place. */
const NO_NAME = /\b(?:welcome|hello|copy|invoice|receipt|slip|bon|kassenbon|kvitto|ticket)\b|[:@]|www\.|\d{3}/i;

/** The first line of a slip, where it is no product but names the shop, as most slips do: "DUNNES STORES". */
export function findSlipHeading(text: string): string {
  const [first = ""] = listTextLines(text);
  const name = first.replace(/^[^\p{L}\d]+|[^\p{L}\d.)!]+$/gu, "");
  const { lines } = parseTillSlipText(text);
  const isName =
    /\p{L}{2}/u.test(name) && name.length <= 60 && !NO_NAME.test(name) && findTillSlipAmounts(first).length === 0;
  const isRead = lines.length === 0 || lines.some(({ rawText }) => rawText.split("\n").includes(first));
  return isName && !isRead && !isKnownFood(name) && !isTillSlipNoiseLine(first, true) ? name : "";
}

const toWords = (name: string) =>
  ` ${name
    .toLowerCase()
    .replace(/[^\p{L}\d]+/gu, " ")
    .trim()} `;

/** Whether one name is within the other, as whole words. */
export function namesShop(printed: string, shop: string): boolean {
  const [first, second] = [toWords(printed), toWords(shop)];
  return first.trim() !== "" && second.trim() !== "" && (first.includes(second) || second.includes(first));
}
