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
import { withStoredData } from "../../storage/withStoredData";
import { getPlanRange } from "../planDates";
import { renameRecipeOccasion, updateRecipeOccasionDates } from "../planEditing";
import type { RecipeOccasion } from "../planRecords";
import { DateRangeFields } from "./DateRangeFields";
import { ExcludeButton, PlanExclusions, type PlanExclusionsSource } from "./PlanExclusions";
import { OCCASION_DATE_MESSAGES, RENAME_MESSAGES } from "./planTexts";

type OccasionEditPanelProps = { plan: RecipeOccasion; exclusions: PlanExclusionsSource; onClose: () => void };

/** The name, the dates and the exclusions of an occasion. */
export function OccasionEditPanel({ plan, exclusions, onClose }: OccasionEditPanelProps) {
  const [name, setName] = useState(plan.name);
  const [excludedIds, setExcludedIds] = useState(plan.excludedIngredientIds ?? []);
  /** The occasion's time of change when the form was filled, moved on by what is saved here. */
  const [revision, setRevision] = useState(plan.updatedAt);
  const [step, setStep] = useState<"name" | "dates" | "exclusions">("name");
  const [message, setMessage] = useState("");
  const [isSaving, save] = useSaving();
  const hasNewExclusions = !isSameValue([...excludedIds].sort(), [...(plan.excludedIngredientIds ?? [])].sort());
  useAskingBeforeReload(name !== plan.name || hasNewExclusions);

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
    return <OccasionDates plan={plan} revision={revision} onSaved={setRevision} onClose={() => setStep("name")} />;
  }
  const submit = async () => {
    const edit = { occasionId: plan.id, name, excludedIngredientIds: excludedIds, expectedUpdatedAt: revision };
    const { status } = await withStoredData(() => renameRecipeOccasion(edit));
    if (status === "updated") onClose();
    else setMessage(RENAME_MESSAGES[status]);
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
        <TextField label="Occasion name" autoFocus value={name} onChange={setName} />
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

type OccasionDatesProps = {
  plan: RecipeOccasion;
  revision: string;
  onSaved: (revision: string) => void;
  onClose: () => void;
};

function OccasionDates({ plan, revision, onSaved, onClose }: OccasionDatesProps) {
  const { start = formatLocalIsoDate(), end = start } = getPlanRange(plan);
  const [dates, setDates] = useState({ startDate: start, endDate: end });
  const [message, setMessage] = useState("");
  const [isSaving, save] = useSaving();
  const submit = (chosen: Partial<typeof dates>) =>
    save(
      async () => {
        const edit = { occasionId: plan.id, ...chosen, expectedUpdatedAt: revision };
        const { status, occasions } = await withStoredData(() => updateRecipeOccasionDates(edit));
        if (status !== "updated") return setMessage(OCCASION_DATE_MESSAGES[status]);
        onSaved(occasions.find(({ id }) => id === plan.id)!.updatedAt);
        onClose();
      },
      (error) => setMessage(messageOf(error, "The dates could not be saved. Please try again.")),
    );
  return (
    <EditCard label="Edit planning dates" title="Occasion dates" back="Back" onBack={onClose}>
      <DateRangeFields
        labels={["From", "To"]}
        start={dates.startDate}
        end={dates.endDate}
        onChange={(change) => setDates({ ...dates, ...change })}
      />
      <div className="pv-toolbar">
        <SecondaryButton disabled={isSaving} onClick={() => submit({})}>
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
