import { useState } from "react";
import { messageOf } from "../../base/errors";
import { parseTypedAmount } from "../../base/numbers";
import { listPantryChoices, readPantryProfiles } from "../../pantry/pantryReaders";
import { resolveDefaultStockPantryId } from "../../pantry/writeTarget";
import { readPaidCurrency } from "../../prices/ownCurrency";
import { describeMisplacedStock } from "../../receipts/products/correctedFood";
import { stockInboxRecord } from "../../receipts/products/stockFromInbox";
import { PrimaryButton, SecondaryButton, SelectField, useSaving, useStateOf } from "../../shell/ui";
import { coverUnseen } from "../../shell/ui/coverUnseen";
import { selectedOnEntry } from "../../shell/ui/selectedOnEntry";
import { withStoredData } from "../../storage/withStoredData";
import { INBOX_STATUS_LABELS, type ScannedInboxRecord } from "../inbox/inboxRecords";
import { findInboxStatus, listMissingLabelFacts } from "../inbox/labelReview";
import { describeSize, formatInboxPrice } from "../packageViews";
import type { ProductProfile } from "../productRecords";
import { PackagePicture } from "./PackagePicture";
import { type EntryProps, ScanEntry } from "./ScanEntry";

type WaitingProductProps = EntryProps & {
  record: ScannedInboxRecord;
  profile: ProductProfile | undefined;
  pantries: ReturnType<typeof listPantries>;
  onReview: () => void;
};

/** A package that was looked at: it is matched to its food, then stocked. */
export function WaitingProduct({ record, profile, pantries, onReview, onSay, ...entry }: WaitingProductProps) {
  const status = findInboxStatus(record);
  const [packages, setPackages] = useStateOf(String(record.packageCount), String(record.packageCount));
  const [chosen, setChosen] = useState(record.destinationPantryProfileId ?? "");
  const pantryId = pantries.options.some(([id]) => id === chosen) ? chosen : pantries.defaultId;
  const [isSaving, save] = useSaving();
  const stock = () => {
    const pressedAt = performance.now();
    const work = async () => {
      const packageCount = parseTypedAmount(packages);
      onSay(await withStoredData(() => stockInboxRecord(record.id, { pantryId, packageCount })));
      // The next package moves up to where this one was.
      coverUnseen(pressedAt);
    };
    return save(work, (error) => onSay(messageOf(error, "The scanned product could not be stocked.")));
  };
  const { totalPrice, shopName, barcode } = record;
  const paidIn = readPaidCurrency(record.currency);
  const whenStocked = paidIn ? "records to Price History when stocked" : "needs its currency for Price History";
  const missing = status === "needs-product-details" ? listMissingLabelFacts(record) : [];
  const isReady = status === "ready-to-stock";
  /** What is left of a package whose food was corrected: there is nothing to count. */
  const misplaced = isReady ? describeMisplacedStock(record) : "";
  const needsReview = status === "needs-product-details" || status === "needs-mil-match";
  return (
    <ScanEntry
      {...entry}
      name={record.productName}
      kind="product"
      state={INBOX_STATUS_LABELS[status]}
      tone={isReady ? "success" : needsReview ? "warning" : "info"}
      facts={[
        record.ingredientName ? `All ingredients: ${record.ingredientName}` : "No ingredient identity confirmed",
        misplaced || `${record.packageCount} x ${describeSize(record)}`,
        missing.length > 0 && `Missing: ${missing.join(", ")}`,
        !misplaced &&
          totalPrice !== undefined &&
          `Reviewed total: ${formatInboxPrice(String(totalPrice), paidIn)} — ${whenStocked}`,
        shopName && `Reviewed shop: ${shopName}`,
        barcode && `Barcode: ${barcode}`,
      ]}
      picture={<PackagePicture profile={profile} />}
      onOpen={onReview}
    >
      {isReady && (
        <div className="pv-entry-stock">
          {!misplaced && (
            <label className="pv-field">
              <span>Packages</span>
              <input
                {...selectedOnEntry}
                className="pv-input pv-number-input"
                inputMode="decimal"
                value={packages}
                onChange={(event) => setPackages(event.target.value)}
              />
            </label>
          )}
          <SelectField label="Pantry" options={pantries.options} value={pantryId} onChange={setChosen} />
        </div>
      )}
      <div className="pv-entry-actions">
        {isReady && (
          <PrimaryButton loading={isSaving} loadingLabel="Adding…" onClick={stock}>
            Add to Pantry
          </PrimaryButton>
        )}
        {(isReady || needsReview) && (
          <SecondaryButton className="pv-compact" disabled={isSaving} onClick={onReview}>
            {isReady ? "Back to Product Review" : "Process Product"}
          </SecondaryButton>
        )}
        {!isReady && !needsReview && <small>This item continues through its Shopping trip.</small>}
      </div>
    </ScanEntry>
  );
}

export function listPantries() {
  return { options: listPantryChoices(), defaultId: resolveDefaultStockPantryId(readPantryProfiles().value) };
}
