import type { OpenRouterModel } from "../../../ai/connections/openRouterModel";
import { isPaidOpenRouterUseAllowed } from "../../../ai/connections/usagePolicy";
import { countOf } from "../../../base/text";
import { SelectField } from "../../../shell/ui";
import { type CrossCheckChoices, MODEL_ACCESS, REASONING_LEVELS } from "../crossCheckChoices";

type CrossCheckSettingsProps = {
  choices: CrossCheckChoices;
  eligible: readonly OpenRouterModel[];
  familyCount: number;
  isRunning: boolean;
  isLoading: boolean;
  onChoose: (name: keyof CrossCheckChoices, value: string) => void;
};

/** Whom to ask. */
export function CrossCheckSettings(props: CrossCheckSettingsProps) {
  const { choices, eligible, familyCount, isRunning, isLoading, onChoose } = props;
  const isPaidAllowed = isPaidOpenRouterUseAllowed();
  const known = eligible.some(({ id }) => id === choices.preferredModel);
  return (
    <details className="pv-details">
      <summary>
        {countOf(familyCount, "independent model family is", "independent model families are")} available with these
        settings.
      </summary>
      <div className="pv-details-body">
        <div className="pv-field-pairs">
          <SelectField
            label="Model access"
            value={choices.access}
            options={isPaidAllowed ? MODEL_ACCESS : MODEL_ACCESS.slice(0, 1)}
            disabled={isRunning}
            onChange={(access) => onChoose("access", access)}
          />
          <SelectField
            label="Reasoning level"
            value={choices.reasoning}
            options={REASONING_LEVELS}
            disabled={isRunning}
            onChange={(reasoning) => onChoose("reasoning", reasoning)}
          />
        </div>
        {!isPaidAllowed && (
          <p className="pv-card-subtitle">
            Paid models are locked. To use OpenRouter credit deliberately, open Menu → Account & Connections and select
            Allow paid AI use.
          </p>
        )}
        <SelectField
          label="Preferred first model"
          value={known ? choices.preferredModel : ""}
          options={[
            ["", "Automatic rotation (recommended)"],
            ...eligible.map(({ id, name, access }) => [id, access === "free" ? `${name} — free` : name] as const),
          ]}
          disabled={isRunning || isLoading}
          onChange={(model) => onChoose("preferredModel", model)}
        />
      </div>
    </details>
  );
}
