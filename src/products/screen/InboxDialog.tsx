import { useCallback, useMemo, useRef, useState } from "react";
import { useStore } from "zustand";
import { type OpenCapture, openCapture } from "../../capture/captureView";
import { nameReaderElsewhere } from "../../receipts/slips/readingClaim";
import { readAutomaticShopping, TRIPS_KEY } from "../../receipts/tripStore";
import type { Page } from "../../shell/pagePart";
import { EmptyCard, ModalDialog, Notice, useTicks } from "../../shell/ui";
import { useDrawnCount } from "../../shell/useDrawnCount";
import { useStored } from "../../shell/useStored";
import { purchaseList } from "../../stock/purchases/purchaseStore";
import { INBOX_KEY, readScannedItemsInbox } from "../inbox/inboxStore";
import { openInboxRecord, openReceivedProduct, type ReviewSubject } from "../inbox/reviewSubject";
import { PRODUCT_KEY, readProductCatalogue } from "../productCatalogue";
import { readNativeScans, scanList } from "../scans/nativeScans";
import { type ListedEntry, listInboxEntries } from "./inboxEntries";
import { ProductReviewDialog } from "./ProductReviewDialog";
import { SelectedEntries } from "./SelectedEntries";
import { UpdateButton } from "./UpdateButton";
import { listPantries, WaitingProduct } from "./WaitingProduct";
import { ReceivedProduct, WaitingScan, WaitingSlip } from "./WaitingScan";
import "../../receipts/trips/screen/trips.css";
import "./products.css";

type InboxDialogProps = {
  page: Page;
  /** What has just become of something here, as a sentence. */
  done?: string | undefined;
  /** The package that has just come here: it stands first. */
  newRecordId?: string | undefined;
  onClose: () => void;
};

const OWN_RECIPES = "Recipes that you photographed are behind the clock in Scan.";

/** What became of it stands above it, wherever it was found in the list. */
const showFromTop = (added: Element | null) => added?.closest(".pv-dialog-body")?.scrollTo(0, 0);

const readScans = () => readNativeScans().value;
const readTasks = () => readAutomaticShopping().value;
const readPurchases = () => purchaseList.read().value;
const readInbox = () => readScannedItemsInbox().value;
const readProducts = () => readProductCatalogue().value;

/** What was scanned in the household and isn't finished, for anybody at home to finish. */
export default function InboxDialog({ page, done = "", newRecordId, onClose }: InboxDialogProps) {
  const scans = useStored(scanList.key, readScans);
  const { trips, readers } = useStored(TRIPS_KEY, readTasks);
  const purchases = useStored(purchaseList.key, readPurchases);
  const rows = useStored(INBOX_KEY, readInbox);
  const products = useStored(PRODUCT_KEY, readProducts);
  const entries = useMemo(() => listInboxEntries({ scans, trips, purchases, rows }), [scans, trips, purchases, rows]);
  const targets = useMemo(() => new Map(entries.map(({ key, target }) => [key, target])), [entries]);
  const ticks = useTicks(
    "inbox",
    useCallback((key) => targets.has(key), [targets]),
  );
  const [message, setMessage] = useState(done);
  const [newId, setNewId] = useState(newRecordId);
  const [pantries] = useState(listPantries);
  const [reviewed, setReviewed] = useState<ReviewSubject>();
  const isInHousehold = useStore(page.data, (data) => data.syncStatus.linked);
  const isUnreadable = [readScannedItemsInbox(), readNativeScans()].some(({ status }) => status === "malformed");
  const end = useRef<HTMLDivElement>(null);
  const drawn = entries.slice(0, useDrawnCount(end, entries.length));
  const open = (view: OpenCapture) => page.kept.set(openCapture, view);

  const draw = (entry: ListedEntry) => {
    const row = {
      isSelected: ticks.has(entry.key),
      onSelect: (isSelected: boolean) => ticks.tick(entry.key, isSelected),
      onSay: setMessage,
    };
    switch (entry.kind) {
      case "scan":
        return <WaitingScan key={entry.key} {...row} scan={entry.scan} onOpen={open} />;
      case "slip":
        return (
          <WaitingSlip
            key={entry.key}
            {...row}
            trip={entry.trip}
            reader={nameReaderElsewhere(readers, entry.trip.id)}
            onOpen={open}
          />
        );
      case "received":
        return (
          <ReceivedProduct
            key={entry.key}
            {...row}
            scan={entry.scan}
            onReview={() => setReviewed(openReceivedProduct(entry.scan, products))}
          />
        );
      case "record": {
        const subject = openInboxRecord(entry.record, products);
        return (
          <WaitingProduct
            key={entry.key}
            {...row}
            record={entry.record}
            profile={subject.profile}
            pantries={pantries}
            onReview={() => setReviewed(subject)}
          />
        );
      }
    }
  };
  const isNew = (entry: ListedEntry) => entry.kind === "record" && entry.record.id === newId;
  const isWaiting = ({ kind }: ListedEntry) => kind === "scan" || kind === "slip";
  const added = entries.find(isNew);
  const waiting = drawn.filter(isWaiting);
  const scanned = drawn.filter((entry) => !isWaiting(entry) && entry !== added);

  return (
    <ModalDialog open title="Scanned Product Inbox" onClose={onClose}>
      {isUnreadable && (
        <Notice tone="danger">
          Some of what was scanned could not be read. It is kept as it is, and the rest goes on.
        </Notice>
      )}
      <div>
        <div className={isInHousehold ? "pv-total pv-entry-head" : undefined}>
          <h3 className="pv-section-title">
            <span role="status">Needs Attention ({entries.length})</span>
          </h3>
          {isInHousehold && <UpdateButton onDone={setMessage} />}
        </div>
        <p className="pv-card-subtitle">
          Finish products and till slips here{isInHousehold && ", and recipes that a device could not read"}. Scans
          leave this list when you finish them. {entries.length > 0 && OWN_RECIPES}
          {isInHousehold && " Connected devices update automatically."}
        </p>
      </div>
      {message && <p role="status">{message}</p>}
      {entries.length > 0 && <SelectedEntries list="inbox" targets={targets} ticks={ticks} onDone={setMessage} />}
      {entries.length === 0 && !isUnreadable && (
        <EmptyCard title="Inbox clear" message={`There are no unfinished products or till slips. ${OWN_RECIPES}`} />
      )}
      {added && (
        <section key={newId} ref={showFromTop}>
          <h3 className="pv-group-title">Just saved to Scanned Products & Inbox</h3>
          <ul className="pv-list" aria-label="Just saved">
            {draw(added)}
          </ul>
        </section>
      )}
      {waiting.length > 0 && (
        <section>
          <h3 className="pv-group-title">{isInHousehold ? "Household Inbox" : "Saved scans"}</h3>
          <ul className="pv-list" aria-label="Household Inbox">
            {waiting.map(draw)}
          </ul>
        </section>
      )}
      {scanned.length > 0 && (
        <ul className="pv-list" aria-label="Scanned products">
          {scanned.map(draw)}
        </ul>
      )}
      <div ref={end} />
      {reviewed && (
        <ProductReviewDialog
          {...reviewed}
          onClose={() => setReviewed(undefined)}
          onSaved={(saved, review) => {
            setReviewed(undefined);
            setMessage(saved);
            setNewId(review?.record?.id);
          }}
        />
      )}
    </ModalDialog>
  );
}
