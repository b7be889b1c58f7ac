import { memo, useEffect, useRef, useState } from "react";
import { ManualAiWebsitePanel } from "../../../../ai/connections/screen/ManualAiWebsitePanel";
import { type ModelListWords, useModelList } from "../../../../ai/connections/screen/useModelList";
import { useOpenRouterSaved } from "../../../../ai/connections/screen/useOpenRouterSaved";
import { isPaidOpenRouterUseAllowed } from "../../../../ai/connections/usagePolicy";
import type { ManualAiWebsite } from "../../../../ai/reading/manualWebsites";
import { messageOf } from "../../../../base/errors";
import { countOf } from "../../../../base/text";
import { ConfirmationDialog, PrimaryButton, SecondaryButton } from "../../../../shell/ui";
import { readDataEpoch } from "../../../../storage/dataEpoch";
import { readScanPhotos } from "../../../../storage/media/scanPhotoSets";
import { readAsDataUrl } from "../../../../storage/media/vault/vaultObject";
import { fingerprintEvidence, keepSlipAnswer, readSlipAnswers } from "../compare/answerStore";
import { askModels, rankSlipModels } from "../compare/askModels";
import { writeSlipText } from "../compare/comparedFields";
import { parsePastedTillSlipAnswer, TILL_SLIP_CROSS_CHECK_PROMPT } from "../compare/pastedAnswer";
import type { SlipAnswer } from "../compare/slipAnswer";
import type { ReviewedSlip } from "../slipRecords";
import { SlipAnswers, type SlipUses } from "./SlipAnswers";

type SlipComparisonProps = SlipUses & {
  original: ReviewedSlip;
  /** What its answers are kept under. */
  reviewKey: string;
  photosId: string | undefined;
  /** Leaves the page for the sign-in, and finds everything here again. */
  onSignIn: () => Promise<void>;
};

interface Evidence {
  readonly photos: readonly string[];
  readonly text: string;
  readonly fingerprint: string;
}

/** What AI models read on the slip. Nothing of the review changes before somebody takes a value. */
export const SlipComparison = memo(function SlipComparison(props: SlipComparisonProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <details
      className="pv-details"
      onToggle={(event) => event.target === event.currentTarget && setOpen(event.currentTarget.open)}
    >
      <summary>
        <h3 className="pv-details-title">Optional AI cross-check</h3>
      </summary>
      {isOpen && <OpenComparison {...props} />}
    </details>
  );
});

function OpenComparison({ original, reviewKey, photosId, onSignIn, ...uses }: SlipComparisonProps) {
  const isConnected = useOpenRouterSaved();
  const [evidence, setEvidence] = useState<Evidence>();
  const [answers, setAnswers] = useState<readonly SlipAnswer[]>([]);
  const [status, setStatus] = useState("");
  const [work, setWork] = useState<"asking" | "running" | "signing-in">();
  const [isManual, setManual] = useState(false);
  /** What has been taken so far counts for one round of answers. */
  const [round, setRound] = useState(0);
  const running = useRef<AbortController>(undefined);
  useEffect(() => () => running.current?.abort(), []);
  useEffect(() => {
    let isCurrent = true;
    const read = async () => {
      const files = photosId ? await readScanPhotos(photosId).catch(() => []) : [];
      const photos = await Promise.all(files.map(readAsDataUrl));
      const text = photos.length > 0 ? "" : writeSlipText(original);
      const fingerprint = await fingerprintEvidence(photos, text);
      const kept = await readSlipAnswers({ reviewKey, evidenceFingerprint: fingerprint }).catch(() => []);
      if (!isCurrent) return;
      setEvidence({ photos, text, fingerprint });
      setAnswers(kept);
    };
    read().catch((error) => isCurrent && setStatus(messageOf(error, "The till slip could not be prepared.")));
    return () => {
      isCurrent = false;
    };
  }, [original, reviewKey, photosId]);

  const hasPhotos = !evidence || evidence.photos.length > 0;
  const words = hasPhotos ? PHOTO_WORDS : TEXT_WORDS;
  const { models, isKnown, isLoading, refresh } = useModelList(
    isConnected === true && evidence !== undefined,
    hasPhotos,
    words,
    setStatus,
  );
  const isRunning = work === "running";

  const run = async () => {
    setWork(undefined);
    const chosen = rankSlipModels(models);
    if (!evidence) return;
    if (chosen.length === 0) {
      return setStatus("No eligible AI endpoint is currently available. Refresh AI models or check the connection.");
    }
    const own = new AbortController();
    running.current = own;
    const pasted = answers.filter(({ source }) => source === "manual-website");
    setRound((now) => now + 1);
    setAnswers(pasted);
    setWork("running");
    const endpoints = `${chosen.length} eligible AI ${hasPhotos ? "model " : ""}${chosen.length === 1 ? "endpoint" : "endpoints"}`;
    setStatus(
      hasPhotos
        ? `Sending every original receipt photo—but no OCR or shopping-list data—to all ${endpoints}…`
        : `Sending the clearly labelled OCR-only legacy evidence to all ${endpoints}…`,
    );
    const finished = await askModels({
      models: chosen,
      evidence,
      reviewKey,
      evidenceFingerprint: evidence.fingerprint,
      signal: own.signal,
      onProgress(received) {
        setAnswers([...received, ...pasted]);
        setStatus(`Received ${received.length} of ${chosen.length} eligible AI endpoint results…`);
      },
    }).catch((error) => {
      if (!own.signal.aborted) setStatus(messageOf(error, "The AI review could not finish."));
      return undefined;
    });
    if (own.signal.aborted) return;
    setWork(undefined);
    if (!finished) return;
    setAnswers([...finished, ...pasted]);
    setStatus(describeRun(finished, hasPhotos, new Set(chosen.map(({ family }) => family)).size));
  };

  const begin = async () => {
    if (isConnected) {
      if (!isKnown) return refresh();
      return isPaidOpenRouterUseAllowed() ? setWork("asking") : run();
    }
    setWork("signing-in");
    setStatus(
      "Opening the secure OpenRouter connection page… Provendi will bring you back to this till-slip review after approval.",
    );
    try {
      await onSignIn();
    } catch (error) {
      setStatus(messageOf(error, "The OpenRouter connection could not be started."));
      setWork(undefined);
    }
  };

  const paste = (pasted: string, { id, name, url }: ManualAiWebsite): string => {
    if (!evidence) throw new Error("The original till-slip evidence is still loading. Try again in a moment.");
    const recordedAt = new Date().toISOString();
    const answer: SlipAnswer = {
      id: `manual:${id}:${recordedAt}`,
      reviewKey,
      evidenceFingerprint: evidence.fingerprint,
      source: "manual-website",
      providerId: id,
      providerName: `${name} · manually pasted`,
      providerUrl: url,
      requestedModelId: `manual:${id}`,
      actualModelId: `manual:${id}`,
      status: "success",
      recordedAt,
      rawResponse: pasted,
      ...parsePastedTillSlipAnswer(pasted),
    };
    setAnswers((before) => [...before, answer]);
    setRound((now) => now + 1);
    keepSlipAnswer(answer, readDataEpoch()).catch((error) =>
      console.warn("[Provendi] A pasted answer about a till slip was not kept.", error),
    );
    setStatus(
      `${name}'s pasted answer is ready below as a separate source. Choose every field yourself; nothing was applied automatically.`,
    );
    return `${name}'s answer was recorded as a separate till-slip source.`;
  };

  const notConnected =
    isConnected === false &&
    "Select Cross-check with AI to connect OpenRouter. Provendi will return to this till-slip review automatically after the connection is approved.";
  const count = evidence?.photos.length ?? 0;
  return (
    <div className="pv-details-body">
      <p className="pv-card-subtitle">
        {hasPhotos
          ? "AI reads every original photo independently. It receives no OCR, current receipt fields, or shopping-list names, and changes nothing unless you explicitly use a result."
          : "OCR-only legacy review: no receipt photograph is available. AI can inspect only the OCR text and changes nothing unless you explicitly use a result."}
      </p>
      <p role="status">
        {status || (evidence ? notConnected : "Loading the original till-slip photo before AI review…")}
      </p>
      <div className="pv-cluster">
        <PrimaryButton
          disabled={!evidence || isConnected === undefined || isLoading}
          loading={isRunning || work === "signing-in"}
          loadingLabel={isRunning ? "Cross-checking…" : "Opening OpenRouter…"}
          onClick={begin}
        >
          Cross-check with AI
        </PrimaryButton>
        {isConnected && (
          <SecondaryButton disabled={isRunning} loading={isLoading} loadingLabel="Loading models…" onClick={refresh}>
            Refresh AI models
          </SecondaryButton>
        )}
      </div>
      {isManual && evidence ? (
        <ManualAiWebsitePanel
          subject="till-slip"
          prompt={TILL_SLIP_CROSS_CHECK_PROMPT}
          sourceText=""
          images={evidence.photos}
          onClose={() => setManual(false)}
          onImportAnswer={paste}
        />
      ) : (
        <details className="pv-details">
          <summary>Advanced manual fallback</summary>
          <div className="pv-details-body">
            <p className="pv-body-muted">
              Use this only when no automatic AI connection is available and the original till-slip photo is present.
            </p>
            <SecondaryButton onClick={() => (hasPhotos ? setManual(true) : setStatus(NO_PHOTO_TO_SEND))}>
              Use an AI website manually
            </SecondaryButton>
          </div>
        </details>
      )}
      {answers.length > 0 && (
        <SlipAnswers
          key={round}
          {...uses}
          original={original}
          answers={answers}
          disabled={isRunning}
          hasPhotos={hasPhotos}
          say={setStatus}
        />
      )}
      <ConfirmationDialog
        open={work === "asking"}
        title={
          hasPhotos
            ? "Send the original till-slip photos for independent AI reading?"
            : "Run a legacy OCR-only AI review?"
        }
        message={
          hasPhotos
            ? `${countOf(count, "original till-slip photo")} will be sent directly from this device to every eligible free and explicitly enabled paid AI endpoint. OCR, current receipt fields and shopping-list names will not be sent. OpenRouter's terms, usage limits and provider charges apply. Answers are recorded for comparison; nothing is applied automatically.`
            : "No source photo is available. Only the clearly labelled OCR-only legacy evidence will be sent to every eligible free and explicitly enabled paid AI endpoint. The result is not an independent visual reading. Answers are recorded for comparison; nothing is applied automatically."
        }
        confirmLabel="Run AI review"
        onCancel={() => setWork(undefined)}
        onConfirm={run}
      />
    </div>
  );
}

const NO_PHOTO_TO_SEND =
  "A manual AI website review needs the original till-slip photo. This older receipt has OCR text only, so the automatic OCR-only review remains available.";

const LIST_WORDS = {
  busy: "Checking the AI models available to this account…",
  slow: "The AI model list did not load within 30 seconds. Check the connection and try Refresh AI models.",
  failed: "AI models could not be loaded.",
};
const NO_MODELS = "No suitable AI model is currently available to this account.";
const PHOTO_WORDS: ModelListWords = {
  ...LIST_WORDS,
  describe: (models) =>
    models.length > 0
      ? "AI models are ready to read every original till-slip photo independently. OCR and shopping-list values will not be sent."
      : NO_MODELS,
};
const TEXT_WORDS: ModelListWords = {
  ...LIST_WORDS,
  describe: (models) =>
    models.length > 0
      ? "AI models are ready for a clearly labelled legacy OCR-only review. No photograph is available."
      : NO_MODELS,
};

function describeRun(answers: readonly SlipAnswer[], hasPhotos: boolean, families: number): string {
  const read = answers.filter(({ status }) => status === "success").length;
  if (read === 0) return "No AI model returned a usable till-slip result. The original receipt draft is unchanged.";
  const ready = hasPhotos
    ? `${countOf(read, "AI image reading is", "AI image readings are")} ready below from ${countOf(answers.length, "attempted endpoint")}. Each endpoint read the original image without OCR or shopping data. Compare every result with the red OCR result and choose each field yourself.`
    : `${countOf(read, "OCR-only AI result is", "OCR-only AI results are")} ready below. No model visually inspected a receipt photo.`;
  if (families >= 3) return ready;
  return `${ready} Only ${countOf(families, "independent model family is", "independent model families are")} currently available, so compare this reduced evidence carefully.`;
}
