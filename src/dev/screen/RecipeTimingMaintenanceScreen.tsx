import { Clock } from "lucide-react";
import { useEffect, useState } from "react";
import { messageOf } from "../../base/errors";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { readRecipeVault } from "../../recipes/vault/vaultStore";
import { PrimaryButton, SectionCard, SectionHeader, TextAreaField, useSaving } from "../../shell/ui";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import { applyRecipeTimingUpdates, checkSafety, type SafetyCheck } from "../recipeTimingMaintenance";
import { DevPage } from "./DevPage";

/** Gives recipes the times that somebody has verified against their sources. */
export default function RecipeTimingMaintenanceScreen() {
  const [status, setStatus] = useState("Reading the current recipe library…");
  const [updates, setUpdates] = useState("[]");
  const [check, setCheck] = useState<SafetyCheck>();
  const [recipes, setRecipes] = useState(() => readRecipeVault().value);
  const [isApplying, start] = useSaving();

  useEffect(() => followStoredKeys([STORAGE_KEYS.recipes], () => setRecipes(readRecipeVault().value)), []);
  useEffect(() => {
    checkSafety().then(
      (passed) => {
        setUpdates(passed.updates);
        setStatus(passed.status);
        setCheck(passed);
      },
      (error) => setStatus(messageOf(error, "The safety snapshot could not be saved.")),
    );
  }, []);

  const apply = async () => {
    if (check) setStatus(await applyRecipeTimingUpdates(updates, check));
  };
  return (
    <DevPage>
      <SectionCard>
        <SectionHeader
          icon={<Clock />}
          title="Recipe Timing Maintenance"
          subtitle="Development-only tool for adding missing timing fields and explicitly correcting source-verified values."
        />
        <p>{summarize(recipes)}</p>
        <p role="status">{status}</p>
        <TextAreaField
          label="Verified timing updates (JSON)"
          rows={14}
          spellCheck={false}
          value={updates}
          onChange={setUpdates}
        />
        <PrimaryButton
          fullWidth
          disabled={!check}
          loading={isApplying}
          loadingLabel="Applying verified timings"
          onClick={() => start(apply, (error) => setStatus(messageOf(error, "Unknown error.")))}
        >
          Apply verified missing timings
        </PrimaryButton>
      </SectionCard>
    </DevPage>
  );
}

function summarize(recipes: readonly SavedRecipe[]): string {
  const times = recipes.map(({ timing = {} }) => [timing.prepMinutes, timing.cookMinutes, timing.totalMinutes]);
  const [prep, cooking, total] = [0, 1, 2].map((field) => times.filter((row) => row[field]).length);
  const all = times.filter((row) => row.every(Boolean)).length;
  return `${recipes.length} recipes · prep ${prep} · cooking ${cooking} · total ${total} · all three ${all}`;
}
