import { RefreshCw } from "lucide-react";
import { useCallback, useMemo, useState } from "react";
import { useStore } from "zustand";
import { messageOf } from "../../base/errors";
import { parseTypedAmount } from "../../base/numbers";
import { countOf } from "../../base/text";
import { type OpenCapture, openCapture } from "../../capture/captureView";
import { readDeviceProfile } from "../../device/deviceProfile";
import { getPantryProfileDisplayName, isMasterPantryProfile } from "../../pantry/pantryNames";
import { readPantryProfiles } from "../../pantry/pantryReaders";
import { resolveDefaultStockPantryId } from "../../pantry/writeTarget";
import { stockInboxRecord } from "../../receipts/products/stockFromInbox";
import type { Page } from "../../shell/pagePart";
import {
  EmptyCard,
  ModalDialog,
  Notice,
  PrimaryButton,
  SecondaryButton,
  SelectField,
  useSaving,
  useTicks,
} from "../../shell/ui";
import { useStored } from "../../shell/useStored";
import { STORAGE_KEYS } from "../../storage/keys";
import { withStoredData } from "../../storage/withStoredData";
import { isScannedInboxRecord, scanListRemovalKey } from "../inbox/inboxGuard";
import { INBOX_STATUS_LABELS, type ScanListTarget, type ScannedInboxRecord } from "../inbox/inboxRecords";
import { INBOX_KEY, isOpenInboxRecord, listRemovedScanKeys, readScannedItemsInbox } from "../inbox/inboxStore";
import { findInboxStatus, listMissingLabelFacts } from "../inbox/labelReview";
import { PRODUCT_KEY, readProductCatalogue } from "../productCatalogue";
import { isSavedPackage } from "../productGroups";
import type { ProductProfile } from "../productRecords";
import { releaseScan } from "../scans/claimedScans";
import { readNativeScans } from "../scans/nativeScans";
import { nameScan } from "../scans/scanNames";
import type { NativeScan } from "../scans/scanRecords";
import { PackagePicture } from "./PackagePicture";
import { ProductReviewDialog } from "./ProductReviewDialog";
import "../../receipts/trips/screen/trips.css";
import "./products.css";
import { describeSize } from "./SavedProductsDialog";
import { ScanEntry } from "./ScanEntry";
import { ScanPicture } from "./ScanPicture";
import { SelectedEntries } from "./SelectedEntries";

type InboxDialogProps = { page: Page; onClose: () => void };

const readScans = () => readNativeScans().value;
const readInbox = () => readScannedItemsInbox().value;
const readProducts = () => readProductCatalogue().value;

/** What was scanned in the household and isn't finished, for anybody at home to finish. */
export default function InboxDialog({ page, onClose }: InboxDialogProps) {
  const scans = useStored(STORAGE_KEYS.nativeScans, readScans);
  const rows = useStored(INBOX_KEY, readInbox);
  const products = useStored(PRODUCT_KEY, readProducts);
  const { waiting, records, targets } = useMemo(() => listEntries(scans, rows), [scans, rows]);
  const ticks = useTicks(
    "inbox",
    useCallback((key) => targets.has(key), [targets]),
  );
  const [message, setMessage] = useState("");
  const [pantries] = useState(listPantries);
  const [reviewed, setReviewed] = useState<{ profile: ProductProfile; record: ScannedInboxRecord }>();
  const isInHousehold = useStore(page.data, (data) => data.syncStatus.linked);
  const isUnreadable = readScannedItemsInbox().status === "malformed" || readNativeScans().status === "malformed";
  const count = waiting.length + records.length;
  const open = (view: OpenCapture) => page.kept.set(openCapture, view);
  const findProduct = ({ productProfileId }: ScannedInboxRecord) =>
    products.filter(isSavedPackage).find(({ id }) => id === productProfileId);

  return (
    <ModalDialog open title="Scanned Product Inbox" onClose={onClose}>
      {isUnreadable && (
        <Notice tone="danger">
          Some of what was scanned could not be read. It is kept as it is, and the rest goes on.
        </Notice>
      )}
      <div>
        <div className={isInHousehold ? "pv-total pv-entry-head" : undefined}>
          <h3 className="pv-section-title" role="status">
            Needs Attention ({count})
          </h3>
          {isInHousehold && <UpdateButton onDone={setMessage} />}
        </div>
        <p className="pv-card-subtitle">
          Finish products, till slips and recipes here. Scans leave this list when you finish them.
          {isInHousehold && " Connected devices update automatically."}
        </p>
      </div>
      {message && <p role="status">{message}</p>}
      {count === 0 ? (
        <EmptyCard title="Inbox clear" message="There are no unfinished product, till slip or recipe scans." />
      ) : (
        <SelectedEntries list="inbox" targets={targets} ticks={ticks} onDone={setMessage} />
      )}
      {waiting.length > 0 && (
        <section>
          <h3 className="pv-group-title">{isInHousehold ? "Household Inbox" : "Saved scans"}</h3>
          <ul className="pv-list" aria-label="Household Inbox">
            {waiting.map((scan) => {
              const key = scanListRemovalKey(scanTarget(scan));
              return (
                <WaitingScan
                  key={scan.id}
                  scan={scan}
                  isSelected={ticks.has(key)}
                  onSelect={(isSelected) => ticks.tick(key, isSelected)}
                  onOpen={open}
                  onSay={setMessage}
                />
              );
            })}
          </ul>
        </section>
      )}
      {records.length > 0 && (
        <ul className="pv-list" aria-label="Scanned products">
          {records.map((record) => {
            const key = scanListRemovalKey(recordTarget(record));
            const profile = findProduct(record);
            return (
              <WaitingProduct
                key={record.id}
                record={record}
                pantries={pantries}
                profile={profile}
                isSelected={ticks.has(key)}
                onSelect={(isSelected) => ticks.tick(key, isSelected)}
                onReview={profile && (() => setReviewed({ profile, record }))}
                onSay={setMessage}
              />
            );
          })}
        </ul>
      )}
      {reviewed && (
        <ProductReviewDialog
          {...reviewed}
          onClose={() => setReviewed(undefined)}
          onSaved={(saved) => {
            setReviewed(undefined);
            setMessage(saved);
          }}
        />
      )}
    </ModalDialog>
  );
}

const scanTarget = ({ id }: NativeScan): ScanListTarget => ({ type: "native-scan", id });
const recordTarget = ({ id }: ScannedInboxRecord): ScanListTarget => ({ type: "inbox-record", id });

function listEntries(scans: readonly NativeScan[], rows: ReturnType<typeof readInbox>) {
  const removed = listRemovedScanKeys(rows);
  const isListed = (target: ScanListTarget) => !removed.has(scanListRemovalKey(target));
  const byAge = (a: { readonly updatedAt: string }, b: { readonly updatedAt: string }) =>
    Date.parse(b.updatedAt) - Date.parse(a.updatedAt);
  const waiting = scans
    .filter((scan) => scan.captureTask?.status === "pending" && isListed(scanTarget(scan)))
    .sort(byAge);
  const records = rows
    .filter(isScannedInboxRecord)
    .filter((record) => isOpenInboxRecord(record) && isListed(recordTarget(record)))
    .sort(byAge);
  const all = [...waiting.map(scanTarget), ...records.map(recordTarget)];
  return { waiting, records, targets: new Map(all.map((target) => [scanListRemovalKey(target), target])) };
}

type EntryProps = {
  isSelected: boolean;
  onSelect: (isSelected: boolean) => void;
  onSay: (message: string) => void;
};

const KINDS = { product: "product", recipe: "recipe", receipt: "till slip" } as const;
const timeFormat = new Intl.DateTimeFormat(undefined, { dateStyle: "medium", timeStyle: "short" });

function WaitingScan({
  scan,
  onOpen,
  onSay,
  ...entry
}: EntryProps & { scan: NativeScan; onOpen: (view: OpenCapture) => void }) {
  const { groupId, processingDeviceId: holder } = scan.captureTask!;
  const kind = KINDS[scan.kind];
  const isHere = holder === readDeviceProfile().deviceId;
  const isElsewhere = holder !== undefined && !isHere;
  const [isSaving, save] = useSaving();
  const release = () =>
    save(
      async () => {
        if (scan.kind === "recipe") await (await import("../../capture/sharedRecipes")).returnSharedRecipe(groupId);
        else await withStoredData(() => releaseScan(groupId));
        onSay("Ready in household Inbox.");
      },
      (error) => onSay(messageOf(error, "The scan could not be opened. Try again.")),
    );
  const openRecipe = () =>
    save(
      async () => {
        await (await import("../../capture/sharedRecipes")).takeUpSharedRecipe(groupId);
        onOpen({ kind: "recipe", captureId: groupId });
      },
      (error) => onSay(messageOf(error, "The scan could not be opened. Try again.")),
    );
  const state = isElsewhere
    ? "Processing on another device"
    : isHere
      ? "In progress on this device"
      : "Ready to process";
  return (
    <ScanEntry
      {...entry}
      name={nameScan(scan)}
      kind={kind}
      state={state}
      tone={isElsewhere ? "info" : "success"}
      facts={[`${timeFormat.format(new Date(scan.capturedAt))} · ${countOf(scan.pageCount, "photo")}`]}
      picture={<ScanPicture scan={scan} />}
    >
      <div className="pv-entry-actions">
        <SecondaryButton
          className="pv-compact"
          disabled={isElsewhere || isSaving}
          onClick={() => {
            if (scan.kind === "recipe") void openRecipe();
            else if (scan.kind === "product") onOpen({ kind: "product", groupId, origin: "inbox" });
            else onOpen({ kind: "shared", scanId: scan.id, origin: "inbox" });
          }}
        >
          Process {kind}
        </SecondaryButton>
        {isHere && (
          <SecondaryButton className="pv-compact pv-quiet" disabled={isSaving} onClick={release}>
            Return to Inbox
          </SecondaryButton>
        )}
      </div>
    </ScanEntry>
  );
}

type WaitingProductProps = EntryProps & {
  record: ScannedInboxRecord;
  profile: ProductProfile | undefined;
  pantries: ReturnType<typeof listPantries>;
  onReview: (() => void) | undefined;
};

function WaitingProduct({ record, profile, pantries, onReview, onSay, ...entry }: WaitingProductProps) {
  const status = findInboxStatus(record);
  const [packages, setPackages] = useState(String(record.packageCount));
  const [chosen, setChosen] = useState(record.destinationPantryProfileId ?? "");
  const pantryId = pantries.options.some(([id]) => id === chosen) ? chosen : pantries.defaultId;
  const [isSaving, save] = useSaving();
  const stock = () =>
    save(
      async () => {
        const packageCount = parseTypedAmount(packages) ?? 0;
        onSay(await withStoredData(() => stockInboxRecord(record.id, { pantryId, packageCount })));
      },
      (error) => onSay(messageOf(error, "The scanned product could not be stocked.")),
    );
  const { totalPrice, currency, shopName, barcode } = record;
  const missing = status === "needs-product-details" ? listMissingLabelFacts(record) : [];
  const isReady = status === "ready-to-stock";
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
        `${record.packageCount} x ${describeSize(record)}`,
        missing.length > 0 && `Missing: ${missing.join(", ")}`,
        totalPrice !== undefined &&
          `Reviewed total: ${currency ?? "Price"} ${totalPrice.toFixed(2)} — records to Price History when stocked`,
        shopName && `Reviewed shop: ${shopName}`,
        barcode && `Barcode: ${barcode}`,
      ]}
      picture={<PackagePicture profile={profile} />}
      onOpen={onReview}
    >
      {isReady && (
        <div className="pv-entry-stock">
          <label className="pv-field">
            <span>Packages</span>
            <input
              className="pv-input pv-number-input"
              inputMode="decimal"
              value={packages}
              onChange={(event) => setPackages(event.target.value)}
            />
          </label>
          <SelectField label="Pantry" options={pantries.options} value={pantryId} onChange={setChosen} />
        </div>
      )}
      <div className="pv-entry-actions">
        {isReady && (
          <PrimaryButton loading={isSaving} loadingLabel="Adding…" onClick={stock}>
            Add to Pantry
          </PrimaryButton>
        )}
        {onReview && (isReady || needsReview) && (
          <SecondaryButton className="pv-compact" disabled={isSaving} onClick={onReview}>
            {isReady ? "Back to Product Review" : "Process Product"}
          </SecondaryButton>
        )}
        {!isReady && !needsReview && <small>This item continues through its Shopping trip.</small>}
      </div>
    </ScanEntry>
  );
}

function listPantries() {
  const { value: profiles } = readPantryProfiles();
  const options = profiles
    .filter((pantry) => !isMasterPantryProfile(pantry))
    .map((pantry) => [pantry.id, getPantryProfileDisplayName(pantry)] as const);
  return { options, defaultId: resolveDefaultStockPantryId(profiles) };
}

/** Asks the household for what is new. */
function UpdateButton({ onDone }: { onDone: (message: string) => void }) {
  const [isSaving, save] = useSaving();
  const update = () =>
    save(
      async () => {
        const { syncProvendiHousehold } = await import("../../sync/client/householdSync");
        await syncProvendiHousehold();
        onDone("This list is up to date.");
      },
      (error) => onDone(`Update could not complete: ${messageOf(error, "try again later.")}`),
    );
  return (
    <SecondaryButton className="pv-compact" loading={isSaving} loadingLabel="Updating…" onClick={update}>
      <RefreshCw />
      Update
    </SecondaryButton>
  );
}
