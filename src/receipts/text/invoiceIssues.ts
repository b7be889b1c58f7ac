const UNSURE_PRODUCT = "This line cannot be assigned safely to a product without review.";
const UNPRICED_SUMMARY = "This summary label needs one exact nonnegative N$ amount with two decimal places.";
const UNKNOWN_SUMMARY = "This summary line is retained but cannot safely be assigned.";
export const TOTAL_DIFFERS = "Proposed line amounts do not add to the printed total; no amount was corrected.";

/** What can be wrong with a tax invoice, as sentences. */
export const INVOICE_ISSUES = {
  unsupportedInput: "A nonempty, bounded receipt text is required.",
  boundary: "This proposal supports one Checkers heading and one VAT/TAX INVOICE to TOTAL section only.",
  quantity: "A printed quantity must follow exactly one unambiguous product once.",
  unitPrice: "The printed @ quantity needs one exact currency unit price.",
  quantityPrice: "Printed quantity times unit price does not equal the printed line amount; no value was corrected.",
  unequalRuns: "Description and currency-amount runs must have equal lengths; no unmatched value was assigned.",
  product: UNSURE_PRODUCT,
  noProducts: "No supported product rows were found.",
  totalAmount: UNPRICED_SUMMARY,
  printedCount: "The printed bracket count is out of range.",
  currency: "Unsupported or mixed currency in the summary.",
  secondPayment: "Only one payment before the tax section is supported.",
  paymentAmount: UNPRICED_SUMMARY,
  secondTaxHeader: "Only one tax section is supported.",
  taxHeader: "Tax columns must explicitly read RATE TAX GROSS NET.",
  taxColumns: "A tax row requires the explicit supported column header.",
  taxRow: "Each supported tax rate needs exactly TAX, GROSS and NET amounts.",
  taxSum: "Printed tax and net do not add to printed gross; no amount was changed.",
  summary: UNKNOWN_SUMMARY,
  noPayment: "One supported payment summary is required.",
  noTax: "The explicit supported tax summary is required.",
  paymentTotal: "Printed payment and total differ; no amount was corrected.",
  unsafeSum: "The item sum exceeds the exact integer range.",
  itemTotal: TOTAL_DIFFERS,
  taxTotal: "Printed tax gross amounts do not add to the total.",
  overlapConflict:
    "The overlapping receipt sections could not be matched safely. Check the original photos or edit the retained reading; no overlapping prices were assigned.",
  // These only want to be looked at.
  sequence: "Equal runs were paired in their retained order. Confirm these proposed matches against the photo.",
  overlap:
    "Matching overlapping photo text was counted once. Retained labels and explicit photo prices resolved the grouped rows; check every proposed pairing against the photos.",
  repeated:
    "The reading repeats this till slip. Matching repeated text was counted once; all original text is kept. Check these item and price pairings against the photo.",
} as const;
export type InvoiceIssue = keyof typeof INVOICE_ISSUES;

const REVIEWS: ReadonlySet<InvoiceIssue> = new Set(["sequence", "overlap", "repeated"]);
/** Whether the items can't be confirmed as they are. */
export const isStop = (issue: InvoiceIssue): boolean => !REVIEWS.has(issue);
