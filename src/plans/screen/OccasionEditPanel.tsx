import { ArrowLeft, CalendarDays } from "lucide-react";
import { type ReactNode, useState } from "react";
import { formatLocalIsoDate } from "../../base/calendarDate";
import { messageOf } from "../../base/errors";
import { isSameValue } from "../../base/sameValue";
import {
  ActionButtonSecondary,
  PrimaryButton,
  SecondaryButton,
  TextField,
  useAskingBeforeReload,
  useSaving,
} from "../../shell/ui";
import { useOpenedForm } from "../../shell/useOpenedForm";
import { withStoredData } from "../../storage/withStoredData";
import { formatPlanDateRange } from "../planDates";
import {
  PLAN_DETAILS,
  type PlanDetails,
  readPlanDetails,
  renameRecipeOccasion,
  updateRecipeOccasionDates,
} from "../planEditing";
import type { RecipeOccasion } from "../planRecords";
import { DateRangeFields } from "./DateRangeFields";
import { ExcludeButton, PlanExclusions, type PlanExclusionsSource } from "./PlanExclusions";
import { KEEPS_YOURS, OCCASION_DATE_MESSAGES, RENAME_MESSAGES } from "./planTexts";

type OccasionEditPanelProps = { plan: RecipeOccasion; exclusions: PlanExclusionsSource; onClose: () => void };

/** The name, the dates and the exclusions of an occasion. */
export function OccasionEditPanel({ plan, exclusions, onClose }: OccasionEditPanelProps) {
  const { opened, news, refuse } = useOpenedForm(() => readPlanDetails(plan), PLAN_DETAILS);
  const [name, setName] = useState(opened.name);
  const [excludedIds, setExcludedIds] = useState(opened.excludedIngredientIds);
  const [step, setStep] = useState<"name" | "dates" | "exclusions">("name");
  const [message, setMessage] = useState("");
  const [isSaving, save] = useSaving();
  const hasNewExclusions = !isSameValue([...excludedIds].sort(), [...opened.excludedIngredientIds].sort());
  useAskingBeforeReload(name !== opened.name || hasNewExclusions);

  if (step === "exclusions") {
    return (
      <PlanExclusions
        source={exclusions}
        about="These selections apply only to this occasion when you save."
        excludedIds={excludedIds}
        onChange={async (make) => setExcludedIds((latest) => [...make(latest)])}
        onClose={() => setStep("name")}
      />
    );
  }
  if (step === "dates") {
    return <OccasionDates plan={plan} onClose={() => setStep("name")} />;
  }
  const submit = async () => {
    const edit = { occasionId: plan.id, name, excludedIngredientIds: excludedIds, madeFrom: opened };
    const { status, occasions } = await withStoredData(() => renameRecipeOccasion(edit));
    if (status === "updated") return onClose();
    if (status !== "stale") return setMessage(RENAME_MESSAGES[status]);
    refuse(readPlanDetails(findPlan(occasions, plan)), { ...opened, name });
    setMessage(`${RENAME_MESSAGES.stale} ${KEEPS_YOURS}`);
  };
  return (
    <EditCard label="Edit planning collection" title="Edit Occasion" back="Back to Diary" onBack={onClose}>
      <form
        className="pv-stack"
        onSubmit={(event) => {
          event.preventDefault();
          void save(submit, (error) =>
            setMessage(messageOf(error, "This occasion could not be saved. Please try again.")),
          );
        }}
      >
        <TextField label="Occasion name" autoFocus value={name} onChange={setName}>
          {news.name && <small>Now {news.name}</small>}
        </TextField>
        <div className="pv-toolbar">
          <ActionButtonSecondary className="pv-compact" onClick={() => setStep("dates")}>
            <CalendarDays />
            Edit dates
          </ActionButtonSecondary>
          <ExcludeButton
            count={new Set([...exclusions.householdIds, ...excludedIds]).size}
            onClick={() => setStep("exclusions")}
          />
        </div>
        <PrimaryButton type="submit" loading={isSaving}>
          {hasNewExclusions ? "Save Occasion" : "Save Name"}
        </PrimaryButton>
        {message && <p role="status">{message}</p>}
      </form>
    </EditCard>
  );
}

const findPlan = (plans: readonly RecipeOccasion[], { id }: RecipeOccasion) => plans.find((plan) => plan.id === id)!;

function OccasionDates({ plan, onClose }: { plan: RecipeOccasion; onClose: () => void }) {
  const { opened, news, refuse } = useOpenedForm(() => readPlanDetails(plan), PLAN_DETAILS);
  const { startDate: start = formatLocalIsoDate(), endDate: end = start } = opened;
  const [dates, setDates] = useState<Pick<PlanDetails, "startDate" | "endDate">>({ startDate: start, endDate: end });
  const [message, setMessage] = useState("");
  const [isSaving, save] = useSaving();
  const submit = (chosen: typeof dates) =>
    save(
      async () => {
        const edit = { occasionId: plan.id, ...chosen, madeFrom: opened };
        const { status, occasions } = await withStoredData(() => updateRecipeOccasionDates(edit));
        if (status === "updated") return onClose();
        if (status !== "stale") return setMessage(OCCASION_DATE_MESSAGES[status]);
        refuse(readPlanDetails(findPlan(occasions, plan)), { ...opened, ...chosen });
        setMessage(`${OCCASION_DATE_MESSAGES.stale} ${KEEPS_YOURS}`);
      },
      (error) => setMessage(messageOf(error, "The dates could not be saved. Please try again.")),
    );
  return (
    <EditCard label="Edit planning dates" title="Occasion dates" back="Back" onBack={onClose}>
      <DateRangeFields
        labels={["From", "To"]}
        start={dates.startDate ?? ""}
        end={dates.endDate ?? ""}
        onChange={(change) => setDates({ ...dates, ...change })}
      >
        {("startDate" in news || "endDate" in news) && (
          <small>Now {formatPlanDateRange(opened.startDate, opened.endDate)}</small>
        )}
      </DateRangeFields>
      <div className="pv-toolbar">
        <SecondaryButton disabled={isSaving} onClick={() => submit({ startDate: undefined, endDate: undefined })}>
          Clear Date
        </SecondaryButton>
        <PrimaryButton loading={isSaving} onClick={() => submit(dates)}>
          Save Date
        </PrimaryButton>
      </div>
      {message && <p role="status">{message}</p>}
    </EditCard>
  );
}

type EditCardProps = { label: string; title: string; back: string; onBack: () => void; children: ReactNode };

function EditCard({ label, title, back, onBack, children }: EditCardProps) {
  return (
    <section className="pv-section-card pv-new-plan" aria-label={label}>
      <div className="pv-section-header">
        <h2 className="pv-section-title">{title}</h2>
        <ActionButtonSecondary className="pv-compact" onClick={onBack}>
          <ArrowLeft />
          {back}
        </ActionButtonSecondary>
      </div>
      {children}
    </section>
  );
}
