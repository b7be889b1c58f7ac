import { messageOf } from "../../../base/errors";
import type { TillSlipRecognition } from "../../../receipts/text/slipTextRecords";
import { requestOpenRouterCompletion } from "../../connections/completion";
import type { OpenRouterModel } from "../../connections/openRouterModel";
import { MOST_SLIP_TOKENS } from "./receiptReading";
import { parseTillSlipAiAnswer } from "./slipAnswer";
import { ON_ONE_LINE, TILL_SLIP_IMAGE_PROMPT, TILL_SLIP_OCR_ONLY_PROMPT } from "./slipPrompt";

/** What a model is shown of a slip: its photos, or what earlier versions have kept of its text where there are none. */
export interface SlipEvidence {
  readonly photos: readonly string[];
  readonly text: string;
}

export interface ModelSlipReading {
  readonly actualModelId: string;
  /** As it came. */
  readonly rawResponse: string;
  readonly recognition?: TillSlipRecognition;
  /** Why its answer can't be used. */
  readonly problem?: string;
}

/** What one model reads of a slip. Throws where the request itself fails. */
export async function readTillSlipWithAi(
  model: OpenRouterModel,
  { photos, text }: SlipEvidence,
  signal: AbortSignal,
): Promise<ModelSlipReading> {
  const isSeen = photos.length > 0;
  const answer = await requestOpenRouterCompletion({
    model,
    prompt: `${isSeen ? TILL_SLIP_IMAGE_PROMPT : TILL_SLIP_OCR_ONLY_PROMPT}\n${ON_ONE_LINE}`,
    sourceLabel: "LEGACY OCR-ONLY EVIDENCE",
    sourceText: isSeen ? "" : text,
    imageDataUrls: photos,
    maxTokens: MOST_SLIP_TOKENS,
    reasoningEffort: "none",
    signal,
  });
  try {
    return { ...answer, recognition: parseTillSlipAiAnswer(answer.rawResponse) };
  } catch (cause) {
    return { ...answer, problem: messageOf(cause, "The AI answer could not be read.") };
  }
}
