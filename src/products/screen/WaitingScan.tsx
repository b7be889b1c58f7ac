import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import type { OpenCapture } from "../../capture/captureView";
import { readDeviceProfile } from "../../device/deviceProfile";
import type { AutomaticShoppingTrip } from "../../receipts/receiptRecords";
import { nameSlip } from "../../receipts/slips/slipLines";
import { formatTripTime } from "../../receipts/trips/screen/tripTexts";
import { SecondaryButton, useSaving } from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { openReceivedProduct } from "../inbox/reviewSubject";
import { formatInboxPrice } from "../packageViews";
import { releaseScan, type TaskScan } from "../scans/claimedScans";
import { nameScan } from "../scans/scanNames";
import type { NativeScan } from "../scans/scanRecords";
import { type EntryProps, ScanEntry } from "./ScanEntry";
import { ScanPicture } from "./ScanPicture";

const KINDS = { product: "product", recipe: "recipe", receipt: "till slip" } as const;
const ACTIONS = { product: "Process product", recipe: "Process recipe", receipt: "Process till slip" } as const;
const describePhotos = (time: string, count: number) => `${formatTripTime(time)} · ${countOf(count, "photo")}`;

/** Photos that somebody at home has taken, for anybody to go on with. */
export function WaitingScan({
  scan,
  onOpen,
  onSay,
  ...entry
}: EntryProps & { scan: TaskScan; onOpen: (view: OpenCapture) => void }) {
  const { groupId, photoRoles, processingDeviceId: holder } = scan.captureTask;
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
  const takeUp = () =>
    save(
      async () => {
        if (scan.kind === "recipe") {
          await (await import("../../capture/sharedRecipes")).takeUpSharedRecipe(groupId);
          onOpen({ kind: "recipe", captureId: groupId });
        } else {
          const { id: tripId } = await (await import("../../receipts/slips/createSlip")).takeUpSlipScan(scan);
          onOpen({ kind: "slip", tripId, origin: "inbox" });
        }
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
      facts={[describePhotos(scan.capturedAt, scan.pageCount)]}
      picture={<ScanPicture mediaId={scan.nativeScanMediaId} at={photoRoles.indexOf("front")} />}
    >
      <div className="pv-entry-actions">
        <SecondaryButton
          className="pv-compact"
          disabled={isElsewhere || isSaving}
          onClick={() => {
            if (scan.kind === "product") onOpen({ kind: "product", groupId, origin: "inbox" });
            else void takeUp();
          }}
        >
          {ACTIONS[scan.kind]}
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

type WaitingSlipProps = EntryProps & {
  trip: AutomaticShoppingTrip;
  /** The device that reads it elsewhere. */
  reader: string | undefined;
  onOpen: (view: OpenCapture) => void;
};

/** A till slip with lines that nobody has stocked or put aside yet. Several people may work on it. */
export function WaitingSlip({ trip, reader: latest, onOpen, onSay: _say, ...entry }: WaitingSlipProps) {
  const photos = trip.captures.find(({ purpose }) => purpose === "receipt")!;
  const isRead = trip.items.length > 0;
  const reader = isRead ? undefined : latest;
  return (
    <ScanEntry
      {...entry}
      name={nameSlip(trip)}
      kind="till slip"
      state={reader ? `${reader} is reading it` : isRead ? "Items to stock" : "Ready to process"}
      tone={reader ? "info" : "success"}
      facts={[describePhotos(trip.createdAt, photos.pageCount ?? 1)]}
      picture={<ScanPicture mediaId={photos.mediaId} />}
    >
      <div className="pv-entry-actions">
        <SecondaryButton
          className="pv-compact"
          onClick={() => onOpen({ kind: "slip", tripId: trip.id, origin: "inbox" })}
        >
          {ACTIONS.receipt}
        </SecondaryButton>
      </div>
    </ScanEntry>
  );
}

type ReceivedProductProps = EntryProps & { scan: NativeScan; onReview: () => void };

/** A package that a phone had sent, with what it made out by itself. */
export function ReceivedProduct({ scan, onReview, onSay: _say, ...entry }: ReceivedProductProps) {
  const {
    name,
    brand,
    barcode,
    size,
    unit,
    packageCount = "1",
    currency,
    totalPrice,
    shopName,
  } = openReceivedProduct(scan, []).values!;
  return (
    <ScanEntry
      {...entry}
      name={name ?? brand ?? barcode ?? "Scanned product"}
      kind="product"
      state="Pantry decision needed"
      tone="warning"
      facts={[
        describePhotos(scan.capturedAt, scan.pageCount),
        size && unit ? `${packageCount} x ${size} ${unit}` : "Package size needs review",
        totalPrice && `Captured total: ${formatInboxPrice(totalPrice, currency)}`,
        shopName && `Captured shop: ${shopName}`,
        barcode ? `Barcode: ${barcode}` : "No barcode captured",
      ]}
      picture={<ScanPicture mediaId={scan.nativeScanMediaId} />}
      onOpen={onReview}
    >
      <div className="pv-entry-actions">
        <SecondaryButton className="pv-compact" onClick={onReview}>
          Process Product
        </SecondaryButton>
      </div>
    </ScanEntry>
  );
}
