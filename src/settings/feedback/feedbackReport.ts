import {
  isBoolean,
  isFilledText,
  isFiniteNumber,
  isOneOf,
  isRecord,
  isText,
  type PlainRecord,
} from "../../base/guards";

export const FEEDBACK_REPORT_TYPES = ["Problem", "Suggestion", "Feature request"] as const;
export type FeedbackReportType = (typeof FEEDBACK_REPORT_TYPES)[number];

export const INGREDIENT_REQUEST = "Add ingredient to the Master Ingredient List";
export const FEATURE_REQUEST_TYPES = ["App feature or improvement", INGREDIENT_REQUEST] as const;
export type FeatureRequestType = (typeof FEATURE_REQUEST_TYPES)[number];

export interface FeedbackReport {
  readonly submissionId?: string;
  readonly category: FeedbackReportType;
  readonly featureRequestType?: FeatureRequestType;
  readonly details: string;
  readonly wantsReply: boolean;
  readonly replyEmail?: string;
  readonly diagnostics?: FeedbackDiagnostics;
}

/** What the report says of the app. It holds counts and lengths, never a word of the kitchen. */
export interface FeedbackDiagnostics {
  readonly appVersion?: string;
  readonly appSchemaVersion?: number;
  readonly page?: string;
  readonly browser?: string;
  readonly counts?: Readonly<Record<string, string | number | boolean>>;
  readonly storageBytes?: Readonly<Record<string, number>>;
}

export function featureRequestTypeLabel(type: FeatureRequestType): string {
  return type === INGREDIENT_REQUEST ? "Add ingredient to All ingredients" : type;
}

type Validation =
  { readonly ok: true; readonly value: FeedbackReport } | { readonly ok: false; readonly error: string };

const EMAIL_ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

export function validateFeedbackReport(input: unknown): Validation {
  const refuse = (error: string): Validation => ({ ok: false, error });
  if (!isRecord(input)) return refuse("The report could not be read.");
  const category = clean(input.category, 40);
  if (!isOneOf(category, FEEDBACK_REPORT_TYPES)) return refuse("Choose a valid report type.");
  const details = clean(input.details, 8_000);
  if (!details) return refuse("Describe the problem, feedback, or request before sending.");
  const replyEmail = clean(input.replyEmail, 254).toLowerCase();
  if (replyEmail && !EMAIL_ADDRESS.test(replyEmail)) return refuse("Enter a valid email address.");
  const wantsReply = input.wantsReply === true;
  if (wantsReply && !replyEmail) return refuse("Enter an email address so we can reply.");
  const submissionId = clean(input.submissionId, 100);
  const requestType = clean(input.featureRequestType, 100);
  const diagnostics = readDiagnostics(input.diagnostics);
  return {
    ok: true,
    value: {
      ...(/^[\w-]{8,100}$/.test(submissionId) && { submissionId }),
      category,
      ...(category === "Feature request" && {
        featureRequestType: isOneOf(requestType, FEATURE_REQUEST_TYPES) ? requestType : FEATURE_REQUEST_TYPES[0],
      }),
      details,
      wantsReply,
      ...(wantsReply && { replyEmail }),
      ...(diagnostics && { diagnostics }),
    },
  };
}

function readDiagnostics(input: unknown): FeedbackDiagnostics | undefined {
  if (!isRecord(input)) return undefined;
  const text = (name: string, most: number) => {
    const value = clean(input[name], most);
    return value && { [name]: value };
  };
  const schema = isFilledText(input.appSchemaVersion) ? Number(input.appSchemaVersion) : input.appSchemaVersion;
  const diagnostics: FeedbackDiagnostics = {
    ...text("appVersion", 40),
    ...(isFiniteNumber(schema) && { appSchemaVersion: schema }),
    ...text("page", 500),
    ...text("browser", 600),
    ...members(input, "counts", 30, 80, (value) =>
      isText(value) ? clean(value, 160) : isFiniteNumber(value) || isBoolean(value) ? value : undefined,
    ),
    ...members(input, "storageBytes", 80, 100, (value) => {
      const size = Number(value);
      return Number.isFinite(size) && size >= 0 ? Math.round(size) : undefined;
    }),
  };
  return Object.keys(diagnostics).length > 0 ? diagnostics : undefined;
}

/** The first members of a record, each with a clean name and a sound value. */
function members(
  input: PlainRecord,
  name: "counts" | "storageBytes",
  most: number,
  longestKey: number,
  read: (value: unknown) => string | number | boolean | undefined,
) {
  const given = input[name];
  if (!isRecord(given)) return undefined;
  const kept = Object.entries(given)
    .slice(0, most)
    .map(([key, value]) => [clean(key, longestKey), read(value)] as const)
    .filter(([key, value]) => key !== "" && value !== undefined);
  return kept.length > 0 && { [name]: Object.fromEntries(kept) };
}

function clean(value: unknown, most: number): string {
  const text = value === undefined || value === null ? "" : String(value);
  // Half a character, as some programs paste it, can't be put into an address.
  return cutText(
    text
      .replaceAll("\0", "")
      .replace(/\p{Surrogate}/gu, "\uFFFD")
      .trim(),
    most,
  );
}

const segmenter = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** The beginning of a text, without half an emoji at its end. */
export function cutText(text: string, most: number): string {
  const next = segmenter.segment(text).containing(most);
  return next ? text.slice(0, next.index) : text;
}
