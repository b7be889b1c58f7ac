import { Pencil, Plus, Trash2, X } from "lucide-react";
import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { formatLocalIsoDate } from "../../base/calendarDate";
import { messageOf } from "../../base/errors";
import { isSameValue } from "../../base/sameValue";
import {
  ActionButtonSecondary,
  IconButton,
  LongGrid,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SelectionActionBar,
  TextField,
  useAskingBeforeReload,
  useSaving,
} from "../../shell/ui";
import { useOpenedForm } from "../../shell/useOpenedForm";
import { withStoredData } from "../../storage/withStoredData";
import { getOrderedMealtimes, listTypedMealtimes } from "../mealtimes";
import { formatPlanDateLabel, formatPlanDateRange, getPlanRange } from "../planDates";
import { createRecipeOccasion, PLAN_DETAILS, updateMealPlanDetails } from "../planEditing";
import type { PlanKind, RecipeOccasion } from "../planRecords";
import { DateRangeFields } from "./DateRangeFields";
import { ExcludeButton, PlanExclusions, type PlanExclusionsSource } from "./PlanExclusions";
import type { OpenLayer } from "./planLayers";
import { CREATE_MESSAGES, EDIT_MESSAGES, KEEPS_YOURS, PLAN_WORDS } from "./planTexts";

type PlanFormProps = {
  kind: PlanKind;
  /** The meal plan that is changed; without one, a plan is created. */
  plan?: RecipeOccasion | undefined;
  exclusions: PlanExclusionsSource;
  onSaved: (plan: RecipeOccasion) => void;
  onCancel: () => void;
  /** Leaves the form for one of the plan's meals. */
  onOpenLayer: OpenLayer;
};

/** The form of a new plan, or of a meal plan's name and dates. */
export function PlanForm({ kind, plan, exclusions, onSaved, onCancel, onOpenLayer }: PlanFormProps) {
  const words = PLAN_WORDS[kind];
  const { opened, news, refuse } = useOpenedForm(() => readForm(plan), PLAN_DETAILS);
  const [form, setForm] = useState(opened);
  const [isExcluding, setExcluding] = useState(false);
  const [message, setMessage] = useState("");
  const [isSaving, save] = useSaving();
  const isChanged = !isSameValue(form, opened);
  useAskingBeforeReload(isChanged);
  const change = (next: Partial<typeof form>) => setForm((latest) => ({ ...latest, ...next }));
  const { mealtimes } = form;

  const mealtimeFields = useRef<HTMLFieldSetElement>(null);
  const addMealtime = () => {
    flushSync(() => change({ mealtimes: [...mealtimes, ""] }));
    [...mealtimeFields.current!.querySelectorAll("input")].at(-1)?.focus();
  };

  const submit = async () => {
    const { name, startDate, endDate, excludedIngredientIds } = form;
    const details = { startDate, endDate, excludedIngredientIds };
    if (plan) {
      const edit = { ...details, occasionId: plan.id, name, madeFrom: opened };
      const { status, occasions } = await withStoredData(() => updateMealPlanDetails(edit));
      const newest = occasions.find(({ id }) => id === plan.id);
      if (status === "updated") return onSaved(newest!);
      if (status !== "stale") return setMessage(EDIT_MESSAGES[status]);
      refuse(readForm(newest), form);
      return setMessage(`${EDIT_MESSAGES.stale} ${KEEPS_YOURS}`);
    }
    const named = listTypedMealtimes(mealtimes);
    if (kind === "meal-plan" && named.includes("")) {
      const unnamed = name.trim() === "" ? [CREATE_MESSAGES.empty(words.kind)] : [];
      return setMessage([...unnamed, "Name each mealtime before saving the plan."].join(" "));
    }
    const request = { ...details, kind, ...(kind === "meal-plan" && { mealtimes: named }) };
    const result = await withStoredData(() => createRecipeOccasion(name, request));
    if (result.status === "created") onSaved(result.occasion);
    else setMessage(CREATE_MESSAGES[result.status](words.kind));
  };

  if (isExcluding) {
    return (
      <PlanExclusions
        source={exclusions}
        about={`These selections apply only to this ${words.kind} when you save.`}
        excludedIds={form.excludedIngredientIds}
        onChange={async (make) =>
          setForm((latest) => ({ ...latest, excludedIngredientIds: [...make(latest.excludedIngredientIds)] }))
        }
        onClose={() => setExcluding(false)}
      />
    );
  }
  return (
    <form
      className="pv-stack"
      // The plan's own checks say what is wrong, below the fields.
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        void save(submit, (error) =>
          setMessage(messageOf(error, `This ${plan ? "meal plan" : "plan"} could not be saved. Please try again.`)),
        );
      }}
    >
      <section className="pv-section-card pv-new-plan" aria-label={`${words.title} controls`}>
        <TextField
          label={words.name}
          autoFocus={!plan}
          placeholder={`Enter ${words.name} here`}
          value={form.name}
          onChange={(name) => change({ name })}
        >
          {news.name && <small>Now {news.name}</small>}
        </TextField>
        <DateRangeFields labels={["Start", "End"]} start={form.startDate} end={form.endDate} onChange={change}>
          {(news.startDate || news.endDate) && (
            <small>Now {formatPlanDateRange(opened.startDate, opened.endDate)}</small>
          )}
        </DateRangeFields>
        {kind === "meal-plan" && !plan && (
          <fieldset ref={mealtimeFields} className="pv-editor-block">
            <legend>Mealtimes</legend>
            {mealtimes.map((mealtime, index) => (
              <div key={index} className="pv-field-with-button">
                <input
                  className="pv-input"
                  aria-label={`Mealtime ${index + 1}`}
                  placeholder={index === 0 ? "For example, Dinner" : `Mealtime ${index + 1}`}
                  value={mealtime}
                  onChange={(event) => change({ mealtimes: mealtimes.with(index, event.target.value) })}
                />
                {mealtimes.length > 1 && (
                  <IconButton
                    aria-label={`Remove mealtime ${index + 1}`}
                    title={`Remove mealtime ${index + 1}`}
                    onClick={() => change({ mealtimes: mealtimes.toSpliced(index, 1) })}
                  >
                    <X />
                  </IconButton>
                )}
              </div>
            ))}
            <ActionButtonSecondary className="pv-compact" onClick={addMealtime}>
              <Plus />
              Add mealtime
            </ActionButtonSecondary>
          </fieldset>
        )}
        {plan && (
          <p className="pv-body-muted">
            {getOrderedMealtimes(plan).join(", ") || "No mealtimes"}. Use Mealtimes on the timetable to change columns.
          </p>
        )}
        <ExcludeButton
          count={new Set([...exclusions.householdIds, ...form.excludedIngredientIds]).size}
          onClick={() => setExcluding(true)}
        />
        {message && (
          <p className="pv-field-error" role="alert">
            {message}
          </p>
        )}
      </section>
      <SelectionActionBar inPlace>
        <SecondaryButton disabled={isSaving} onClick={onCancel}>
          Cancel
        </SecondaryButton>
        <PrimaryButton type="submit" loading={isSaving}>
          {words.save}
        </PrimaryButton>
      </SelectionActionBar>
      {plan && <MealSlotsSection plan={plan} isBlocked={isChanged} onOpenLayer={onOpenLayer} />}
    </form>
  );
}

function readForm(plan: RecipeOccasion | undefined) {
  const today = formatLocalIsoDate();
  const { start = today, end = start } = plan ? getPlanRange(plan) : {};
  return {
    name: plan?.name ?? "",
    startDate: start,
    endDate: end,
    mealtimes: [""] as readonly string[],
    excludedIngredientIds: plan?.excludedIngredientIds ?? [],
  };
}

type MealSlotsProps = { plan: RecipeOccasion; isBlocked: boolean; onOpenLayer: OpenLayer };

/** Every meal by itself, for changes on a single day. */
function MealSlotsSection({ plan, isBlocked, onOpenLayer }: MealSlotsProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <SectionCard className="pv-list-card">
      <details className="pv-details" onToggle={(event) => setOpen(event.currentTarget.open)}>
        <summary>Individual meal slots</summary>
        {isOpen && (
          <div className="pv-details-body">
            {isBlocked && <p>Save or cancel plan changes before editing an individual meal slot.</p>}
            <div className="pv-section-header">
              <h2 className="pv-group-title">Meal slots</h2>
              <ActionButtonSecondary
                className="pv-compact"
                disabled={isBlocked}
                onClick={() =>
                  onOpenLayer({ kind: "new-meal", date: getPlanRange(plan).start ?? formatLocalIsoDate(), name: "" })
                }
              >
                <Plus />
                Add meal slot
              </ActionButtonSecondary>
            </div>
            <LongGrid items={plan.meals ?? []} className="pv-list" mostDrawn={60}>
              {({ id, date, name }) => (
                <div key={id} className="pv-row pv-row-tight">
                  <span className="pv-row-text">
                    {formatPlanDateLabel(date)} · {name}
                  </span>
                  <span className="pv-icon-group">
                    <IconButton
                      aria-label={`Rename ${name} on ${date}`}
                      title="Rename"
                      disabled={isBlocked}
                      onClick={() => onOpenLayer({ kind: "rename-meal", mealId: id })}
                    >
                      <Pencil />
                    </IconButton>
                    <IconButton
                      aria-label={`Delete ${name} on ${date}`}
                      title="Delete"
                      disabled={isBlocked}
                      onClick={() => onOpenLayer({ kind: "delete-meal", mealId: id })}
                    >
                      <Trash2 />
                    </IconButton>
                  </span>
                </div>
              )}
            </LongGrid>
          </div>
        )}
      </details>
    </SectionCard>
  );
}
