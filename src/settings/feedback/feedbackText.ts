import { toFileStamp } from "../../base/fileStamp";
import { collapseSpaces } from "../../base/text";
import { cutText, type FeedbackReport, featureRequestTypeLabel, INGREDIENT_REQUEST } from "./feedbackReport";

const LINE = "\r\n";

/** The report as people read it. */
export function buildFeedbackReportText(report: FeedbackReport, submittedAt: string): string {
  const { category, featureRequestType, details, wantsReply, replyEmail } = report;
  return [
    "PROVENDI FEEDBACK",
    "=".repeat(20),
    "",
    "YOUR MESSAGE",
    "-".repeat(12),
    details,
    "",
    "REPORT INFORMATION",
    "-".repeat(18),
    `Report type: ${category}`,
    ...(featureRequestType ? [`Type of request: ${featureRequestTypeLabel(featureRequestType)}`] : []),
    `Submitted: ${formatTime(submittedAt)}`,
    `Reply requested: ${wantsReply ? "Yes" : "No"}`,
    `Reply email: ${replyEmail || "Not supplied"}`,
    ...describeDiagnostics(report),
  ].join(LINE);
}

function describeDiagnostics({ diagnostics }: FeedbackReport): string[] {
  if (!diagnostics) return [];
  const { appVersion, appSchemaVersion, page, browser, counts, storageBytes } = diagnostics;
  const known = [
    ["App version", appVersion],
    ["App data version", appSchemaVersion],
    ["Screen", page],
    ["Device and browser", browser],
  ].flatMap(([label, value]) => (value === undefined ? [] : [`${label}: ${value}`]));
  const records = Object.entries(counts ?? {}).map(([name, value]) => `- ${nameCount(name)}: ${formatValue(value)}`);
  const sizes = Object.values(storageBytes ?? {});
  const total = formatValue(sizes.reduce((sum, size) => sum + size, 0));
  return [
    "",
    "TECHNICAL INFORMATION FOR PROVENDI SUPPORT",
    "-".repeat(44),
    "You do not need to understand or change this section. It helps Provendi support diagnose the report.",
    "",
    ...known,
    ...(records.length > 0 ? ["", "App record summary:", ...records] : []),
    ...(sizes.length > 0
      ? ["", `Browser storage summary: ${total} characters across ${formatValue(sizes.length)} Provendi data sections.`]
      : []),
  ];
}

function formatTime(time: string): string {
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return time;
  const text = date.toLocaleString("en-ZA", {
    day: "numeric",
    month: "long",
    year: "numeric",
    hour: "2-digit",
    minute: "2-digit",
    second: "2-digit",
    hourCycle: "h23",
    timeZone: "UTC",
  });
  return `${text} UTC`;
}

const COUNT_NAMES = new Map([
  ["pantryItemCount", "Pantry items"],
  ["stockedPantryItemCount", "Pantry items currently in stock"],
  ["recipeCount", "Saved recipes"],
  ["shoppingItemCount", "Shopping-list items"],
  ["openShoppingItemCount", "Open shopping-list items"],
  ["unitSystem", "Measurement system"],
]);

function nameCount(name: string): string {
  const words = name.replace(/([a-z\d])([A-Z])/g, "$1 $2").replace(/[-_.]+/g, " ");
  return COUNT_NAMES.get(name) ?? words.charAt(0).toUpperCase() + words.slice(1);
}

function formatValue(value: string | number | boolean): string {
  return typeof value === "number" ? value.toLocaleString("en-ZA") : String(value);
}

export interface FeedbackDownloadFile {
  readonly filename: string;
  readonly mimeType: string;
  readonly text: string;
}

/** The report for people, and the same for programs. */
export function buildFeedbackDownloadFiles(
  report: FeedbackReport,
  submittedAt = new Date().toISOString(),
): readonly [readable: FeedbackDownloadFile, technical: FeedbackDownloadFile] {
  const name = `Provendi-Report-${toFileStamp(submittedAt)}`;
  return [
    {
      filename: `${name}.txt`,
      mimeType: "text/plain;charset=utf-8",
      text: buildFeedbackReportText(report, submittedAt),
    },
    {
      filename: `${name}.json`,
      mimeType: "application/json;charset=utf-8",
      text: JSON.stringify({ submittedAt, ...report }, null, 2),
    },
  ];
}

export interface FeedbackMail {
  readonly url: string;
  /** The message would have made the address too long: the readable report has the rest. */
  readonly isShortened: boolean;
}

/** Browsers on Windows open no mail program for a longer address, and say nothing. */
const LONGEST_ADDRESS = 2_048;
const REST = `…${LINE}${LINE}(The whole message is in the attached report.)`;

/** The address that opens a prepared message. What is technical stays in the file that goes with it. */
export function buildFeedbackMailtoUrl(
  { diagnostics: _attached, ...report }: FeedbackReport,
  supportAddress: string,
  submittedAt = new Date().toISOString(),
): FeedbackMail {
  const { category, featureRequestType, details } = report;
  const firstLine = cutText(collapseSpaces(details.split("\n", 1)[0]!), 72);
  const label = featureRequestType === INGREDIENT_REQUEST ? "All ingredients request" : category;
  const subject = encodeURIComponent(`[Provendi] ${label}: ${firstLine}`);
  const write = (message: string) => {
    const body = encodeURIComponent(buildFeedbackReportText({ ...report, details: message }, submittedAt));
    return `mailto:${supportAddress}?subject=${subject}&body=${body}`;
  };
  const whole = write(details);
  if (whole.length <= LONGEST_ADDRESS) return { url: whole, isShortened: false };
  let [fits, tooLong] = [0, Math.min(details.length, LONGEST_ADDRESS)];
  while (tooLong - fits > 1) {
    const middle = (fits + tooLong) >> 1;
    if (write(cutText(details, middle) + REST).length <= LONGEST_ADDRESS) fits = middle;
    else tooLong = middle;
  }
  return { url: write(cutText(details, fits) + REST), isShortened: true };
}
