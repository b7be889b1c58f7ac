import { useEffect, useEffectEvent, useState } from "react";
import { openAccountConnectionsScreen } from "../../../ai/connections/openAccountConnections";
import { ConnectToAiControl } from "../../../ai/connections/screen/ConnectToAiControl";
import { messageOf } from "../../../base/errors";
import { isScanTakenElsewhere } from "../../../products/scans/claimedScans";
import { joinClasses, Notice, PrimaryButton, RecipePlaceholder, SecondaryButton, useSaving } from "../../../shell/ui";
import { noteRecipeNewsSeen, retryAutomaticRecipeCapture } from "../captureAnswers";
import {
  type AccountReading,
  type AutomaticRecipeJob,
  canReviewWithoutAi,
  leadsToAccounts,
  nameJob,
  needsConnection,
} from "../recipeJob";
import { findRecipeOfCapture } from "../saveReading";
import { AccountReadingEditor } from "./AccountReadingEditor";
import { AccountRecipeReview } from "./AccountRecipeReview";
import { AccountTextReview } from "./AccountTextReview";
import { OriginalPages } from "./OriginalPages";
import "./queue.css";
import { RecipeIngredientHelp } from "./RecipeIngredientHelp";
import { RecipeReadingFailureNotice } from "./RecipeReadingFailureNotice";
import { RecipeReadingHelp } from "./RecipeReadingHelp";
import { RecipeScanProgress } from "./RecipeScanProgress";
import { RetryReading } from "./RetryReading";
import { SaveRecipeToBookDialog } from "./SaveRecipeToBookDialog";
import { useRecipeJob } from "./useRecipeJob";

type AutomaticRecipeQueuePanelProps = {
  jobId: string;
  /** On a screen the panel is a card; in a dialog it is the dialog's content. */
  isCard?: boolean;
  /** The recipe is in its book. */
  onSaved: (recipeId: string) => void;
  /** The user reviews the import as it was written. */
  onReviewWithoutAi: () => void;
};

/** One capture from its reading to its book: what is being done, and what only the user can do. */
export function AutomaticRecipeQueuePanel({ jobId, isCard = false, ...props }: AutomaticRecipeQueuePanelProps) {
  const { job, error, isRead } = useRecipeJob(jobId);
  const [isChoosingBook, setChoosingBook] = useState(false);
  const [wasOffered, setOffered] = useState(false);
  if (job?.status === "awaiting-destination" && !wasOffered) {
    setOffered(true);
    setChoosingBook(true);
  }
  const tellSaved = useEffectEvent(props.onSaved);
  const [edited, setEdited] = useState<{ readonly part: "recipe" | "text"; readonly reading: AccountReading }>();
  // What is being edited stays open, whatever another window does with the capture.
  const savedRecipeId = job?.status === "completed" && !edited ? findRecipeOfCapture(job)?.id : undefined;
  useEffect(() => {
    if (savedRecipeId) tellSaved(savedRecipeId);
  }, [savedRecipeId]);

  const isNews = job?.isNews === true;
  useEffect(() => {
    // Whoever can't note it here is told once more.
    if (isNews) noteRecipeNewsSeen(jobId).catch(() => undefined);
  }, [isNews, jobId]);

  const isWorking = job?.status === "queued" || job?.status === "processing";
  const hasBookToChoose = job?.result?.accepted === true && job.status !== "completed";
  return (
    <section className={isCard ? joinClasses("pv-section-card", isWorking && "pv-picture-side") : "pv-stack"}>
      {isCard && isWorking && (
        <div className="pv-hero">
          <RecipePlaceholder title={nameJob(job)} />
        </div>
      )}
      <div className="pv-stack">
        {error && <Notice tone="danger">{error}</Notice>}
        {job ? (
          <Capture
            job={job}
            onChooseBook={() => setChoosingBook(true)}
            onEdit={(part) => job.accountReading && setEdited({ part, reading: job.accountReading })}
            onReviewWithoutAi={props.onReviewWithoutAi}
          />
        ) : (
          isRead && !error && <p role="status">This saved capture is no longer available.</p>
        )}
      </div>
      {edited && <AccountReadingEditor jobId={jobId} {...edited} onClose={() => setEdited(undefined)} />}
      {job && hasBookToChoose && isChoosingBook && (
        <SaveRecipeToBookDialog job={job} onClose={() => setChoosingBook(false)} />
      )}
    </section>
  );
}

type CaptureProps = {
  job: AutomaticRecipeJob;
  onChooseBook: () => void;
  onEdit: (part: "recipe" | "text") => void;
  onReviewWithoutAi: () => void;
};

function Capture({ job, onChooseBook, onEdit, onReviewWithoutAi }: CaptureProps) {
  const { status, result, allowAi, aiFailure, accountReading } = job;
  const [error, setError] = useState("");
  const [isRetrying, run] = useSaving();
  const retry = () => {
    setError("");
    return run(
      () => retryAutomaticRecipeCapture(job.id),
      (failure) => setError(messageOf(failure, "Recipe reading could not restart. Your original is kept.")),
    );
  };
  const isWorking = status === "queued" || status === "processing";
  const isStopped = status === "waiting" && !result?.accepted && !accountReading?.recipe;
  const question = status === "needs-help" ? result?.ingredients.find((row) => !row.accepted) : undefined;
  if ((isStopped || status === "queued") && !result?.accepted && isScanTakenElsewhere(job.id)) {
    return (
      <>
        <h2 className="pv-section-title">{nameJob(job)}</h2>
        <p role="status">Another device of your household has taken this recipe on.</p>
      </>
    );
  }
  const isNotConnected = /not connected/i.test(aiFailure?.technicalDetails ?? "");
  return (
    <>
      <h2 className="pv-section-title">{nameJob(job)}</h2>
      {isWorking && <RecipeScanProgress job={job} />}
      {isStopped && <RecipeReadingFailureNotice job={job} />}
      {isStopped && !accountReading && allowAi !== false && (
        <RetryReading job={job} isRetrying={isRetrying} onRetry={retry}>
          {canReviewWithoutAi(job) && <SecondaryButton onClick={onReviewWithoutAi}>Review without AI</SecondaryButton>}
        </RetryReading>
      )}
      {!isWorking && !isStopped && (
        <p className="pv-card-subtitle" role="status">
          {status === "completed" && !findRecipeOfCapture(job)
            ? "This saved recipe is no longer available."
            : job.message}
        </p>
      )}
      {job.imageCount > 0 && !isWorking && status !== "completed" && <OriginalPages captureId={job.id} />}
      {accountReading?.recipe && status !== "completed" && (
        <AccountRecipeReview job={job} reading={accountReading} read={accountReading.recipe} onEdit={onEdit} />
      )}
      {accountReading && !accountReading.recipe && status !== "completed" && (
        <AccountTextReview
          job={job}
          reading={accountReading}
          isRetrying={isRetrying}
          onRetry={retry}
          onEdit={() => onEdit("text")}
        />
      )}
      {isWorking && !result && !accountReading && (
        <p className="pv-body-muted">Recipe book choice opens after AI finishes.</p>
      )}
      {status === "needs-help" && result && (
        <>
          {result.reasons.length > 0 ? (
            <RecipeReadingHelp job={job} result={result} />
          ) : (
            question && <RecipeIngredientHelp key={question.lineIndex} jobId={job.id} row={question} />
          )}
          <p className="pv-card-subtitle">
            You can leave this for later. Clear recipe details remain saved in the capture.
          </p>
        </>
      )}
      {error && <Notice tone="danger">{error}</Notice>}
      {allowAi === false && (
        <ConnectToAiControl
          taskId={job.id}
          kind="recipe"
          explicitChoice
          actionLabel="Analyse saved recipe"
          onConnected={retry}
        />
      )}
      {allowAi !== false && needsConnection(job) && (
        <ConnectToAiControl taskId={job.id} kind="recipe" reconnect={!isNotConnected} />
      )}
      {leadsToAccounts(job) && (
        <PrimaryButton onClick={openAccountConnectionsScreen}>Account & Connections</PrimaryButton>
      )}
      {result?.accepted && status !== "completed" && (
        <PrimaryButton disabled={isWorking} onClick={onChooseBook}>
          Choose recipe book
        </PrimaryButton>
      )}
    </>
  );
}
