import { isFiniteNumber, isRecord, isText, type PlainRecord, parseJson } from "../../../base/guards";
import { collapseSpaces } from "../../../base/text";
import { type OpenRouterCompletionRequest, requestOpenRouterCompletion } from "../../connections/completion";
import type { OpenRouterModel } from "../../connections/openRouterModel";
import { withoutCodeMarks } from "../codeBlock";

/** What is printed on a package or its price label, as far as a reader could tell. */
export interface ProductRecognition {
  readonly barcode: string | null;
  readonly barcodeFormat: string | null;
  readonly name: string | null;
  readonly brand: string | null;
  /** Of one package. */
  readonly packageQuantity: number | null;
  readonly packageUnit: string | null;
  /** The size as it is printed, or the kind of package. */
  readonly packageLabel: string | null;
  readonly packageCount: number | null;
  readonly unitPrice: number | null;
  readonly unitPriceUnit: string | null;
  readonly totalPrice: number | null;
  readonly currency: string | null;
  readonly shopName: string | null;
}

const TYPES: Readonly<Record<keyof ProductRecognition, "string" | "number">> = {
  barcode: "string",
  barcodeFormat: "string",
  name: "string",
  brand: "string",
  packageQuantity: "number",
  packageUnit: "string",
  packageLabel: "string",
  packageCount: "number",
  unitPrice: "number",
  unitPriceUnit: "string",
  totalPrice: "number",
  currency: "string",
  shopName: "string",
};

export const PRODUCT_RECOGNITION_FIELDS = Object.keys(TYPES) as readonly (keyof ProductRecognition)[];

const LONGEST_PRODUCT_ANSWER = 49_152;
const LONGEST_TEXT = 240;

/** The one object of an answer, perhaps between the marks of a code block. Throws the sentence for what is none. */
export function readProductAnswer(rawAnswer: unknown): unknown {
  const text = isText(rawAnswer) ? rawAnswer.trim() : "";
  if (text === "" || text.length > LONGEST_PRODUCT_ANSWER) {
    throw new Error("The model returned an empty or oversized product answer.");
  }
  const answer = parseJson(withoutCodeMarks(text));
  if (answer === undefined) throw new Error("The model did not return valid product JSON.");
  return answer;
}

/** Throws the sentence that says what is wrong with an answer. */
export function parseProductRecognitionAnswer(rawAnswer: unknown): ProductRecognition {
  const answer = readProductAnswer(rawAnswer);
  if (!isRecord(answer)) throw new Error("The model answer was not a product object.");
  const isWhole = PRODUCT_RECOGNITION_FIELDS.every((name) => Object.hasOwn(answer, name));
  if (!isWhole || Object.keys(answer).length !== PRODUCT_RECOGNITION_FIELDS.length) {
    throw new Error("The model answer contained missing or unsupported product fields.");
  }
  const members = PRODUCT_RECOGNITION_FIELDS.map((name) => [name, readField(answer, name)] as const);
  if (members.every(([, value]) => value === null)) {
    throw new Error("The model did not find any usable product detail in the source images.");
  }
  return Object.fromEntries(members) as unknown as ProductRecognition;
}

function readField(answer: PlainRecord, name: keyof ProductRecognition): string | number | null {
  const value = answer[name];
  if (value === null) return null;
  if (TYPES[name] === "number") {
    if (isFiniteNumber(value) && value >= 0) return value;
    throw new Error(`AI product field ${name} must be a non-negative number or null.`);
  }
  if (!isText(value)) throw new Error(`AI product field ${name} must be text or null.`);
  const text = collapseSpaces(value);
  if (text.length > LONGEST_TEXT) throw new Error(`AI product field ${name} was too long.`);
  return text || null;
}

/** People get the same prompt to use on the website of an AI. */
export const INDEPENDENT_PRODUCT_REVIEW_PROMPT = [
  "Independently read only the supplied original product photographs.",
  "Perform your own visual reading of every image. No OCR text, Android recognition value, current form value, saved product profile, or pantry/shopping value is supplied as evidence.",
  "Use only facts visibly printed in the photographs. Do not search the web, infer a barcode digit, guess a brand, invent a package size, calculate a missing price, or identify an ingredient that is not printed.",
  "For packageQuantity and packageUnit, read the printed net weight, net volume or actual count of items in the package. Read that information from any supplied photo, including a barcode/back-label photo. Serving or yield counts, such as how many cups a coffee jar makes, are not the package quantity and must not replace a printed net weight or volume. Use null for every value that is not visibly printed or cannot be read confidently. Preserve decimal quantities exactly as printed. packageCount is the number of retail packages only when the images prove a multipack. unitPriceUnit is the printed price basis such as kg, L or each. shopName is allowed only when it is visibly printed on a price label in the source images.",
  "Return one valid JSON object and nothing else. It must contain exactly these keys:",
  "{",
  PRODUCT_RECOGNITION_FIELDS.map((name) => `  "${name}": ${TYPES[name]}|null`).join(",\n"),
  "}",
].join("\n");

export interface IndependentProductReview {
  readonly actualModelId: string;
  readonly rawResponse: string;
  readonly recognition: ProductRecognition;
}

/** One model's own opinion on the photos alone. */
export async function runIndependentProductReview(
  photos: readonly string[],
  model: OpenRouterModel,
  signal: AbortSignal,
  request: (
    request: OpenRouterCompletionRequest,
  ) => ReturnType<typeof requestOpenRouterCompletion> = requestOpenRouterCompletion,
): Promise<IndependentProductReview> {
  if (photos.length === 0) {
    throw new Error("At least one original product image is required for independent AI review.");
  }
  const answered = await request({
    model,
    prompt: INDEPENDENT_PRODUCT_REVIEW_PROMPT,
    sourceText: "",
    sourceLabel: "IMAGE-ONLY INDEPENDENT PRODUCT REVIEW",
    imageDataUrls: photos,
    maxTokens: 2048,
    reasoningEffort: "none",
    signal,
  });
  return { ...answered, recognition: parseProductRecognitionAnswer(answered.rawResponse) };
}
