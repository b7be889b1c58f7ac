import { POE_TILL_SLIP_PROMPT } from "../../../ai/accounts/poe/poeReader";
import { readOpenRouterConnection } from "../../../ai/connections/connection";
import { receiptLineVoteAmount } from "../../../ai/reading/receipts/mappedSlip";
import { describeReceiptFailure, recognizeReceipt } from "../../../ai/reading/receipts/receiptReading";
import { messageOf } from "../../../base/errors";
import { assertDataEpochCurrent, readDataEpoch } from "../../../storage/dataEpoch";
import { readScanPhotos } from "../../../storage/media/scanPhotoSets";
import { readAsDataUrl } from "../../../storage/media/vault/vaultObject";
import { withStoredData } from "../../../storage/withStoredData";
import { readChosenPhotoAccount, readWithPhotoAccount } from "../../photoAccounts";
import { reviewTillSlipText } from "../../text/reviewSlipText";
import type { TillSlipRecognition, TillSlipRecognitionLine } from "../../text/slipTextRecords";
import { keepSlipReading, type SlipScan } from "./slipScans";

export interface SlipReading {
  readonly photoCount: number;
  readonly recognition?: TillSlipRecognition;
  /** Why its photos weren't read. */
  readonly problem?: string;
}

/** Has the user's AI account read the photos of a slip, once. Without any of them, its rows are typed. */
export async function readReceivedSlip(scan: SlipScan, signal: AbortSignal): Promise<SlipReading> {
  const epoch = readDataEpoch();
  const photos = await readScanPhotos(scan.nativeScanMediaId ?? "").catch(() => []);
  const photoCount = photos.length;
  if (scan.slipReading) return { photoCount, recognition: scan.slipReading };
  if (photoCount === 0) return { photoCount };
  try {
    const recognition = await readPhotos(photos, signal);
    signal.throwIfAborted();
    await withStoredData(() => {
      assertDataEpochCurrent(epoch);
      keepSlipReading(scan.id, recognition);
    }).catch((error) => console.warn("[Provendi] What was read of a till slip could not be kept.", error));
    return { photoCount, recognition };
  } catch (error) {
    signal.throwIfAborted();
    return {
      photoCount,
      problem: describeReceiptFailure(error) ?? messageOf(error, "The image reader did not finish."),
    };
  }
}

/** Without its prices a slip says nothing here. */
const ALL_THAT_IS_PRINTED = { pricing: true, shop: true, purchaseDate: true, expiry: false };

async function readPhotos(photos: readonly Blob[], signal: AbortSignal): Promise<TillSlipRecognition> {
  if (!navigator.onLine) throw new Error("This device is offline.");
  const account = readChosenPhotoAccount("receipt");
  if (account) {
    const text = await readWithPhotoAccount(account, {
      kind: "receipt",
      prompt: POE_TILL_SLIP_PROMPT,
      photos: await Promise.all(photos.map(readAsDataUrl)),
      signal,
    });
    return reviewTillSlipText(text).recognition;
  }
  if (!(await readOpenRouterConnection())) throw new Error("No AI account is connected on this device.");
  const { recognition, items } = await recognizeReceipt(photos, { signal, capturePreferences: ALL_THAT_IS_PRINTED });
  // Where readers don't agree on a price, somebody has to look at it.
  const doubtful = new Set(items.filter(({ hasPrice }) => !hasPrice).map(({ lineIndex }) => lineIndex));
  const lines = recognition.lines.map((line, at) =>
    completePackages(doubtful.has(at) ? { ...line, confidence: "low" } : line),
  );
  return { ...recognition, lines };
}

/** Slips print the size of a package, and how many there are only where it isn't one. */
function completePackages(line: TillSlipRecognitionLine): TillSlipRecognitionLine {
  const { packageQuantity, packageUnit, unit, quantity, ...others } = line;
  const packageCount = packageQuantity && packageUnit ? receiptLineVoteAmount(line)?.packageCount : undefined;
  if (!packageCount) return line;
  const whole = quantity && unit ? { quantity, unit } : {};
  return { ...others, ...whole, packageQuantity, packageUnit, packageCount } as TillSlipRecognitionLine;
}
