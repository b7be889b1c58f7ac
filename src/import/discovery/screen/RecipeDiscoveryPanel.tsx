import { ExternalLink, X } from "lucide-react";
import { useEffect, useMemo, useRef, useState } from "react";
import type { OpenRouterModel } from "../../../ai/connections/openRouterModel";
import { type ModelListWords, useModelList } from "../../../ai/connections/screen/useModelList";
import { useOpenRouterSaved } from "../../../ai/connections/screen/useOpenRouterSaved";
import { startOpenRouterSignIn } from "../../../ai/connections/signIn";
import { isPaidOpenRouterUseAllowed, writeOpenRouterUsagePolicy } from "../../../ai/connections/usagePolicy";
import { messageOf } from "../../../base/errors";
import { compareNames } from "../../../base/order";
import { countOf } from "../../../base/text";
import {
  ConfirmationDialog,
  FilterChip,
  Notice,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  SelectField,
} from "../../../shell/ui";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import { keepSearchedIngredients, takeSearchedIngredients } from "../keptIngredients";
import { MOST_INGREDIENTS, type RecipeSearchResult, searchRecipePagesByIngredients } from "../searchRecipePages";

const LONGEST_SEARCH_MS = 90_000;

type RecipeDiscoveryPanelProps = {
  selectedIngredients: readonly { readonly id: string; readonly name: string }[];
  onRemoveIngredient: (id: string) => void;
  onClearIngredients: () => void;
};

/** Lets AI look on the web for recipes that use the chosen ingredients. It costs credit, so the user allows it first. */
export function RecipeDiscoveryPanel(props: RecipeDiscoveryPanelProps) {
  const { selectedIngredients: selected, onRemoveIngredient, onClearIngredients } = props;
  const isSaved = useOpenRouterSaved();
  const [payment, setPayment] = useState<Payment>(() => (isPaidOpenRouterUseAllowed() ? "allowed" : "locked"));
  const [status, setStatus] = useState("");
  const [work, setWork] = useState<"asking" | "enabling" | "signing-in">();
  const { models: all, isKnown, isLoading } = useModelList(isSaved === true, false, WORDS[payment], setStatus);
  const isPaidAllowed = payment !== "locked";
  const models = useMemo(() => filterWebSearchModels(all, isPaidAllowed), [all, isPaidAllowed]);
  const [wantedId, setWantedId] = useState(() => getDeviceStore()?.getItem(STORAGE_KEYS.recipeDiscoveryModel) ?? "");
  const model = models.find(({ id }) => id === wantedId) ?? models[0];
  const search = useRecipeSearch(selected);

  // Whoever leaves the search without leaving the page has no use for them.
  useEffect(() => () => void takeSearchedIngredients(), []);

  const chooseModel = (id: string) => {
    setWantedId(id);
    withStoredData(() => getDeviceStore()?.setItem(STORAGE_KEYS.recipeDiscoveryModel, id)).catch(() =>
      setStatus("This choice could not be saved. Allow storage on this device and try again."),
    );
  };

  const enable = async () => {
    setWork("enabling");
    try {
      await withStoredData(() => writeOpenRouterUsagePolicy("allow-paid"));
      setPayment("enabled");
    } catch {
      setStatus("This choice could not be saved. Allow storage on this device and try again.");
    }
    setWork(undefined);
  };

  const connect = async () => {
    setWork("signing-in");
    keepSearchedIngredients(selected.map(({ id }) => id));
    try {
      await startOpenRouterSignIn();
    } catch (error) {
      takeSearchedIngredients();
      setStatus(messageOf(error, "The AI connection could not be opened."));
    }
    setWork(undefined);
  };

  const isReady = isSaved && isPaidAllowed && isKnown && !isLoading;
  const hint = isReady && !search.isRunning ? findHint(selected.length, model) : undefined;
  return (
    <SectionCard>
      <SectionHeader
        title="Add New Recipe by Ingredient"
        action={<span className="pv-body-muted">{countOf(selected.length, "selected ingredient")}</span>}
      />
      <p className="pv-body-muted">
        Please click/tap on the ingredient name below to select ingredients for Add New Recipe by Ingredient, then ask
        AI to find matching recipe pages online.
      </p>
      {selected.length > 0 ? (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form
        <div className="pv-cluster" role="group" aria-label="Ingredients selected for recipe search">
          {selected.map(({ id, name }) => (
            <FilterChip
              key={id}
              icon={<X />}
              aria-label={`Remove ${name} from recipe search`}
              onClick={() => onRemoveIngredient(id)}
            >
              {name}
            </FilterChip>
          ))}
        </div>
      ) : (
        !hint && <p>No ingredients selected yet.</p>
      )}
      {selected.length > MOST_INGREDIENTS && (
        <Notice tone="danger">Select no more than 20 ingredients for one useful recipe search.</Notice>
      )}
      {isKnown && (
        <SelectField
          label="AI model"
          aria-label="AI model for recipe search"
          value={model?.id ?? ""}
          options={
            models.length > 0
              ? models.map(({ id, name, access }) => [id, `${name} — ${COSTS[access]}`] as const)
              : [["", "No web-search model available"]]
          }
          disabled={isLoading || models.length === 0}
          onChange={chooseModel}
        />
      )}
      {isSaved && !isPaidAllowed && (
        <Notice tone="warning" role="note">
          No paid request will be sent. Open Menu → Account & Connections and select Allow paid AI use only after you
          have intentionally added credit to OpenRouter.
        </Notice>
      )}
      <p role="status">{hint || search.status || status || (isSaved === false && NOT_CONNECTED)}</p>
      <div className="pv-cluster">
        {isSaved === false && (
          <PrimaryButton loading={work === "signing-in"} loadingLabel="Opening AI connection…" onClick={connect}>
            Connect OpenRouter
          </PrimaryButton>
        )}
        {isSaved && isPaidAllowed && (
          <PrimaryButton
            disabled={!isReady || !model || hint !== undefined}
            loading={search.isRunning}
            loadingLabel="Finding recipes"
            onClick={() => model && search.run(model)}
          >
            Get Recipes
          </PrimaryButton>
        )}
        {isSaved && !isPaidAllowed && (
          <PrimaryButton
            loading={work === "enabling"}
            loadingLabel="Enabling web search"
            onClick={() => setWork("asking")}
          >
            Enable Recipe Web Search
          </PrimaryButton>
        )}
        <SecondaryButton disabled={selected.length === 0} onClick={onClearIngredients}>
          Clear Selection
        </SecondaryButton>
      </div>
      <p className="pv-body-muted pv-small">
        Online recipe discovery uses OpenRouter web search, which consumes account credit even when the selected AI
        model is free. Provendi does not add a fee.
      </p>
      {search.results.length > 0 && <FoundRecipes results={search.results} />}
      <ConfirmationDialog
        open={work === "asking" || work === "enabling"}
        title="Enable recipe web search?"
        message="OpenRouter web search consumes your OpenRouter account credit even when the selected AI model is free. Provendi does not add a fee. Photos that AI reads will use your credit, too. Allow paid OpenRouter use on this device and enable recipe web search?"
        confirmLabel="Allow paid use"
        cancelLabel="Keep free only"
        confirming={work === "enabling"}
        confirmingLabel="Enabling web search"
        onCancel={() => {
          setWork(undefined);
          setStatus("Recipe web search remains off. No paid OpenRouter request was enabled or sent.");
        }}
        onConfirm={enable}
      />
    </SectionCard>
  );
}

interface Search {
  /** The ingredients that it is for. */
  readonly key: string;
  readonly isRunning: boolean;
  readonly status: string;
  readonly results: readonly RecipeSearchResult[];
}

/** Found pages belong to the ingredients that they were found for: others end the search and clear them. */
function useRecipeSearch(selected: RecipeDiscoveryPanelProps["selectedIngredients"]) {
  const key = selected
    .map(({ id }) => id)
    .sort()
    .join(" ");
  const none: Search = { key, isRunning: false, status: "", results: [] };
  const [latest, setLatest] = useState(none);
  const running = useRef<AbortController>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other ingredients end the search
  useEffect(
    () => () => {
      running.current?.abort();
      running.current = undefined;
      setLatest(none);
    },
    [key],
  );

  const run = async (model: OpenRouterModel) => {
    const own = new AbortController();
    running.current = own;
    const timer = setTimeout(() => own.abort(), LONGEST_SEARCH_MS);
    setLatest({ ...none, isRunning: true, status: "Searching recipe websites for the selected ingredients…" });
    let ended: Search;
    try {
      const ingredientNames = selected.map(({ name }) => name);
      const results = await searchRecipePagesByIngredients({ model, ingredientNames, signal: own.signal });
      const status = `${countOf(results.length, "recipe choice")} found. Open one to review the full recipe.`;
      ended = { ...none, results, status };
    } catch (error) {
      const status = own.signal.aborted
        ? "The recipe search took longer than 90 seconds. Try again or select fewer ingredients."
        : messageOf(error, "The recipe search could not be completed.");
      ended = { ...none, status };
    }
    clearTimeout(timer);
    if (running.current === own) setLatest(ended);
  };

  return { ...(latest.key === key ? latest : none), run };
}

function FoundRecipes({ results }: { results: readonly RecipeSearchResult[] }) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form
    <div className="pv-stack" role="group" aria-label="Recipe search results">
      <p>
        Open a recipe to inspect it. To save it, copy its page address, then choose{" "}
        <strong>Recipes → Add Recipe → Import recipe URL</strong> and paste it there.
      </p>
      <ul className="pv-list">
        {results.map(({ url, title, source, summary }) => (
          <li key={url}>
            <a className="pv-row" href={url} target="_blank" rel="noopener noreferrer">
              <span className="pv-row-text">
                <strong>{title}</strong>
                <small>{source}</small>
                {summary && <span>{summary}</span>}
              </span>
              <ExternalLink />
            </a>
          </li>
        ))}
      </ul>
    </div>
  );
}

/** Whether searches may cost money: not yet, since before, or since the user has just said so here. */
type Payment = "locked" | "allowed" | "enabled";

const COSTS = { free: "free model", "user-account": "uses account credit" } as const;
const NOT_CONNECTED = "Connect your OpenRouter account once on this device to let Provendi search the web for recipes.";

const OPENING: Omit<ModelListWords, "describe"> = {
  busy: "Checking the AI connection on this device…",
  slow: "Checking the OpenRouter models took too long. Close and reopen this task to try again.",
  failed: "The AI connection could not be checked.",
};

const WORDS: Readonly<Record<Payment, ModelListWords>> = {
  locked: {
    ...OPENING,
    describe: () =>
      "Free models only is active. Online recipe discovery is locked because OpenRouter web search uses account credit even with a free AI model.",
  },
  allowed: {
    ...OPENING,
    describe: () => "Paid OpenRouter use is allowed. Choose ingredients below, then select Get Recipes.",
  },
  enabled: {
    busy: "Enabling recipe web search and refreshing eligible AI models…",
    slow: "Refreshing the OpenRouter models took too long. Close and reopen this task to try again.",
    failed: "Eligible web-search models could not be refreshed.",
    describe: () => "Recipe web search is enabled. Select Get Recipes when your ingredient list is ready.",
  },
};

/** Free models first. The search itself costs credit with any of them. */
function filterWebSearchModels(models: readonly OpenRouterModel[], isPaidAllowed: boolean): OpenRouterModel[] {
  const costOf = ({ access }: OpenRouterModel) => (access === "free" ? 0 : 1);
  return models
    .filter((model) => model.supportsTools && (isPaidAllowed || model.access === "free"))
    .sort((a, b) => costOf(a) - costOf(b) || compareNames(a.name, b.name));
}

/** What is missing for a search. */
function findHint(count: number, model: OpenRouterModel | undefined): string | undefined {
  if (count === 0) return "Select at least one ingredient before getting recipes.";
  if (count > MOST_INGREDIENTS) return "Reduce the selection to 20 ingredients or fewer before getting recipes.";
  return model ? undefined : "No eligible AI model that supports web search is available on this OpenRouter account.";
}
