import { findOtherGoods, holdsName, type OtherGoods } from "../../catalogue/identity/otherGoods";
import { supplyList } from "../../shopping/shopChecklist";

/** What a line of a slip is, where it names something that nobody eats. The household's own supplies count first. */
export function findSupplyKind(description: string): OtherGoods | undefined {
  const cards = supplyList.read().value.filter(({ archivedAt }) => !archivedAt);
  const own = cards.find(({ name }) => holdsName(description, name));
  return own?.inventoryDomain ?? findOtherGoods(description);
}
