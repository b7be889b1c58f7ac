import { isFilledText, isRecord } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { compareCodeUnits } from "../base/order";
import { withoutAbsent } from "../base/recordFields";
import { purchaseList } from "../stock/purchases/purchaseStore";
import { STORAGE_KEYS } from "../storage/keys";
import { writePlanned } from "../storage/plannedWrite";
import { type StoredList, storedList } from "../storage/storedList";
import type { StorageReadResult } from "../storage/storedValues";
import { addGoods, normalizeGoodsName } from "./goods";
import { changeShoppingList } from "./shoppingList";
import type { ShoppingListItem } from "./shoppingRecords";
import { showSupplyAmounts } from "./supplyAmounts";
import { type HouseholdSupplyCard, isHouseholdSupplyCard } from "./supplyCards";

/** Something that the household buys regularly, to be ticked when it is needed. */
export interface ShopChecklistItem {
  readonly id: string;
  readonly name: string;
}

/**
 * A device without a household keeps its checklist under a key of its own. In a household it lies among the supply
 * cards, each entry as a card that is archived from the start: so a restored backup may hold it there.
 */
export const SHOP_CHECKLIST_KEYS: readonly string[] = [STORAGE_KEYS.shopChecklist, STORAGE_KEYS.kitchenConsumables];

const cardList = storedList<HouseholdSupplyCard>({
  key: STORAGE_KEYS.kitchenConsumables,
  isRow: isHouseholdSupplyCard,
});

type Cards = readonly HouseholdSupplyCard[];

/** The cards with what was bought since their amounts were recorded. Those are stored as they were. */
export const supplyList: StoredList<HouseholdSupplyCard> = {
  ...cardList,
  read() {
    const read = cardList.read();
    return { ...read, value: showCards(read.value) };
  },
  planWrite(cards) {
    const stored = cardList.read().value;
    const shown = showCards(stored);
    if (shown === stored) return cardList.planWrite(cards);
    const recorded = new Map(shown.map((card, at) => [card.id, [card, stored[at]!] as const]));
    return cardList.planWrite(
      cards.map((card) => {
        const [before, own] = recorded.get(card.id) ?? [];
        if (!before || !own || before === own) return card;
        if (card.lastRecordedAmount !== before.lastRecordedAmount) return card;
        const { lastRecordedAmount, lastRecordedUnit } = own;
        return card === before ? own : withoutAbsent({ ...card, lastRecordedAmount, lastRecordedUnit });
      }),
    );
  },
};

/** The same cards for the same stored texts. */
let lastShown: { readonly stored: unknown; readonly purchases: unknown; readonly value: Cards } | undefined;

function showCards(stored: Cards): Cards {
  const purchases = purchaseList.read().value;
  if (lastShown?.stored !== stored || lastShown.purchases !== purchases) {
    lastShown = { stored, purchases, value: showSupplyAmounts(stored, purchases) };
  }
  return lastShown.value;
}

const ownList = storedList<ShopChecklistItem>({ key: STORAGE_KEYS.shopChecklist, isRow: isChecklistItem });

interface Checklist {
  readonly own: readonly ShopChecklistItem[];
  readonly cards: readonly HouseholdSupplyCard[];
}

// Everything here throws the sentence for the user, and has then changed nothing.

export function readShopChecklist(): readonly ShopChecklistItem[] {
  return listItems(readChecklist());
}

function readChecklist(): Checklist {
  const [own, cards] = [ownList.read(), supplyList.read()];
  if (own.status === "malformed" || cards.status === "malformed") {
    throw new Error("The saved Supplies list could not be read. Your entries were kept.");
  }
  return { own: own.value, cards: cards.value };
}

function listItems({ own, cards }: Checklist): readonly ShopChecklistItem[] {
  const shared = cards.flatMap((card) => shopChecklistItemFromSupply(card) ?? []);
  const ids = new Set(shared.map(({ id }) => id));
  return [...shared, ...own.filter(({ id }) => !ids.has(id))];
}

const LONGEST_NAME = 10_000;

/** Adds an item, or renames the one with this id where it lies. Answers with the whole checklist. */
export function saveShopChecklistItem(
  text: string,
  id?: string,
  time = new Date().toISOString(),
): readonly ShopChecklistItem[] {
  const name = text.trim();
  if (name === "") throw new Error("Enter a name for the supply.");
  if (name.length > LONGEST_NAME) throw new Error("The supply name is too long.");
  return changeChecklist((checklist) => {
    const items = listItems(checklist);
    const key = normalizeGoodsName(name);
    if (items.some((item) => item.id !== id && normalizeGoodsName(item.name) === key)) {
      throw new Error("That supply is already saved.");
    }
    if (id === undefined) return { ...checklist, own: [...checklist.own, { id: createPrefixedId("supply"), name }] };
    if (!items.some((item) => item.id === id)) throw new Error("That supply is no longer in this list.");
    const renameCard = (card: HouseholdSupplyCard) =>
      shopChecklistItemFromSupply(card)?.id === id
        ? { ...card, notes: name, updatedAt: [card.updatedAt, time].sort(compareCodeUnits)[1]! }
        : card;
    return {
      own: checklist.own.map((item) => (item.id === id ? { ...item, name } : item)),
      cards: checklist.cards.map(renameCard),
    };
  });
}

export function removeShopChecklistItem(id: string): readonly ShopChecklistItem[] {
  return changeChecklist(({ own, cards }) => ({
    own: own.filter((item) => item.id !== id),
    cards: cards.filter((card) => shopChecklistItemFromSupply(card)?.id !== id),
  }));
}

/** In a household everybody sees the same checklist. Gives whether there was anything to move there. */
export function shareShopChecklist(time = new Date().toISOString()): boolean {
  const { length } = readChecklist().own;
  if (length === 0) return false;
  changeChecklist((before) => ({ own: [], cards: withOwnEntries(before, time) }));
  return true;
}

/** The supply cards as a backup carries them: what lies under the device's own key is among them. */
export function readSuppliesWithChecklist(): StorageReadResult<unknown> {
  const key = STORAGE_KEYS.kitchenConsumables;
  try {
    const cards = withOwnEntries(readChecklist(), new Date().toISOString());
    return { value: supplyList.planWrite(cards).value, status: "available", key };
  } catch (error) {
    return { value: [], status: "malformed", key, error: (error as Error).message };
  }
}

function withOwnEntries({ own, cards }: Checklist, time: string): readonly HouseholdSupplyCard[] {
  const names = new Set(cards.map((card) => normalizeGoodsName(shopChecklistItemFromSupply(card)?.name ?? "")));
  const added = own.filter(({ name }) => !names.has(normalizeGoodsName(name)));
  return [...cards, ...added.map((item) => shopChecklistItemToSupply(item, time))];
}

function changeChecklist(change: (before: Checklist) => Checklist): readonly ShopChecklistItem[] {
  return writePlanned(SHOP_CHECKLIST_KEYS, () => {
    const before = readChecklist();
    const after = change(before);
    const isSame = (from: readonly object[], to: readonly object[]) => JSON.stringify(to) === JSON.stringify(from);
    return {
      items: listItems(after),
      writes: [
        ...(isSame(before.own, after.own) ? [] : [ownList.planWrite(after.own)]),
        ...(isSame(before.cards, after.cards) ? [] : [supplyList.planWrite(after.cards)]),
      ],
    };
  }).items;
}

/** Puts the items on the shopping list, without an amount. What stands there to be bought isn't added again. */
export function addShopChecklistItemsToShoppingList(ids: ReadonlySet<string>): {
  readonly added: number;
  readonly alreadyListed: number;
} {
  const selected = readShopChecklist().filter(({ id }) => ids.has(id));
  const rows = selected.map(
    ({ name }): ShoppingListItem => ({
      id: createPrefixedId("shop-supply"),
      name,
      quantity: 0,
      unit: "each",
      checked: false,
      notes: "",
      inventoryClass: "ignore",
      classificationSource: "shopping-list",
    }),
  );
  const { added } = changeShoppingList((items) => addGoods(items, rows));
  return { added, alreadyListed: selected.length - added };
}

const CARD_PREFIX = "shop-checklist:";
const CARD_ARCHIVED_AT = "1970-01-01T00:00:00.000Z";

function shopChecklistItemToSupply({ id, name }: ShopChecklistItem, time: string): HouseholdSupplyCard {
  return {
    schemaVersion: 1,
    inventoryDomain: "other",
    id: CARD_PREFIX + id,
    name: CARD_PREFIX + id,
    category: "Shopping checklist",
    subCategory: "",
    preferredBuyQuantity: 1,
    storageLocation: "Shopping checklist",
    archivedAt: CARD_ARCHIVED_AT,
    notes: name,
    createdAt: time,
    updatedAt: time,
  };
}

function shopChecklistItemFromSupply(card: HouseholdSupplyCard): ShopChecklistItem | undefined {
  const { id, name, notes, inventoryDomain, archivedAt } = card;
  const isItem = inventoryDomain === "other" && archivedAt === CARD_ARCHIVED_AT && id.startsWith(CARD_PREFIX);
  if (!isItem || name !== id || notes.trim() === "") return undefined;
  return { id: id.slice(CARD_PREFIX.length), name: notes };
}

function isChecklistItem(value: unknown): value is ShopChecklistItem {
  return isRecord(value) && isFilledText(value.id) && isFilledText(value.name);
}
