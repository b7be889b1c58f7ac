import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import type { PriceLedgerEntry } from "../src/prices/priceRecords";
import { PriceHistoryList } from "../src/prices/screen/PriceHistoryList";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import { drawn, nextPaint } from "./spans";

/** Each key in the filter of 10,000 prices, with the list that it leaves. */
export async function typeInFilter(): Promise<void> {
  document.head.append(Object.assign(document.createElement("style"), { textContent: styles }));
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  const entries = createPrices(10_000);
  flushSync(() =>
    root.render(
      <MobileAppShell>
        <PriceHistoryList others="" entries={entries} currency="NAD" onMessage={() => {}} />
      </MobileAppShell>,
    ),
  );
  await nextPaint();
  for (let run = 0; run < 9; run += 1) {
    for (const text of ["s", "su", "sug", "su", "s", ""]) await type(text);
  }
}

function createPrices(count: number): PriceLedgerEntry[] {
  const items = [...getCatalogueItems().values()];
  return Array.from({ length: count }, (_, at) => {
    const { id, name } = items[at % items.length]!;
    const time = new Date(1_700_000_000_000 + at * 3_600_000).toISOString();
    return {
      id: `price-${at}`,
      ingredientId: id,
      ingredientName: name,
      shopName: `Shop ${at % 7}`,
      purchasedAt: time,
      purchasedQuantity: 500,
      purchasedUnit: "g",
      canonicalQuantity: 500,
      canonicalUnit: "g",
      lineTotalMinor: 1000 + (at % 500),
      currency: "NAD",
      minorUnitDigits: 2,
      recordedAt: time,
    };
  });
}

/** The letters show at once, and the list follows them: what counts is the list. */
function type(text: string): Promise<void> {
  const field = document.querySelector<HTMLInputElement>("input[type=search]")!;
  const list = document.querySelector(".pv-status-badge")!;
  const before = list.textContent;
  return drawn(`typing ${text}`, async () => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(field, text);
    field.dispatchEvent(new Event("input", { bubbles: true }));
    while (document.querySelector(".pv-status-badge")!.textContent === before) await nextPaint();
  });
}
