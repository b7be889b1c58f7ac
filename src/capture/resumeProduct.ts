import {
  isUnfinishedProduct,
  UNFINISHED_PRODUCT,
  type UnfinishedProduct,
} from "../receipts/products/unfinishedProduct";
import type { Page } from "../shell/pagePart";
import { resumeForm } from "../shell/resumeForm";
import { forgetForm, type UnfinishedForm } from "../storage/unfinishedForms";
import { withStoredData } from "../storage/withStoredData";
import { openCapture } from "./captureView";

/** What was typed of a scanned package when its page ended is kept with its scan, and its form opens again. */
export default function resumeProduct(page: Page): undefined {
  const open = async ({ id, content: { groupId, details } }: UnfinishedForm<UnfinishedProduct>) => {
    const { findTaskScan, isScanTakenElsewhere } = await import("../products/scans/claimedScans");
    if (findTaskScan(groupId) && !isScanTakenElsewhere(groupId)) {
      const { saveProductDetails } = await import("../receipts/products/editProduct");
      await withStoredData(() => void saveProductDetails(groupId, details, { replaceBarcode: true }));
      page.kept.set(openCapture, { kind: "product", groupId });
    }
    forgetForm(id);
  };
  resumeForm(page, UNFINISHED_PRODUCT, isUnfinishedProduct, (form) => {
    open(form).catch((error) => console.warn("[Provendi] What was typed of a package could not be kept.", error));
  });
}
