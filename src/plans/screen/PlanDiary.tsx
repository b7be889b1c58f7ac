import { useState, useSyncExternalStore } from "react";
import { messageOf } from "../../base/errors";
import { MessagePanel, type Say, WorkspaceLibraryList } from "../../shell/ui";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";
import { withStoredData } from "../../storage/withStoredData";
import { isPlanLoaded, readRecipeWorkspacePreferences, setPlanLoaded } from "../diaryPreferences";
import type { PlanLayer } from "./planLayers";
import { describePlan, kindOf, PLAN_WORDS } from "./planTexts";
import type { Planner } from "./usePlanner";
import { usePlansUnreadable } from "./useRecipeOccasions";

type DiaryProps = { planner: Planner; openLayer: (layer: PlanLayer) => void; say: Say };

/** All plans of one kind. */
export function PlanDiary({ planner, openLayer, say }: DiaryProps) {
  const { kind, plans } = planner;
  const words = PLAN_WORDS[kind];
  const [queries, setQueries] = useState({ occasion: "", "meal-plan": "" });
  const isUnreadable = usePlansUnreadable();
  const preferences = useSyncExternalStore(followPreferences, readRecipeWorkspacePreferences);
  const find = (id: string) => plans.find((plan) => plan.id === id)!;
  if (isUnreadable) return <MessagePanel title={UNREADABLE.title} message={UNREADABLE.message} />;
  return (
    <WorkspaceLibraryList
      title={words.diary}
      searchPlaceholder={words.search}
      closeSearchLabel="Close diary search"
      query={queries[kind]}
      onQueryChange={(query) => setQueries({ ...queries, [kind]: query })}
      createLabel={`Create new ${words.kind}`}
      onCreate={planner.startCreation}
      emptyMessage={`Create ${kind === "occasion" ? "an occasion" : "a meal plan"} to begin.`}
      entries={plans
        .filter((plan) => kindOf(plan) === kind)
        .map((plan) => ({
          id: plan.id,
          name: plan.name,
          detail: describePlan(plan),
          loaded: isPlanLoaded(preferences, kind, plan.id),
          canEdit: true,
          canDelete: true,
        }))}
      onOpen={(id) => planner.openPlan(find(id))}
      onEdit={(id) =>
        planner.show({
          planId: id,
          mealId: find(id).meals?.[0]?.id ?? "",
          view: kind === "meal-plan" ? "edit" : "rename",
          isFromDiary: true,
        })
      }
      onDelete={(planId) => openLayer({ kind: "delete-plan", planId })}
      onLoadedChange={(id, isLoaded) =>
        withStoredData(() => setPlanLoaded(kind, id, isLoaded)).catch((error) =>
          say(messageOf(error, "The display selection could not be saved."), "danger"),
        )
      }
    />
  );
}

const UNREADABLE = {
  title: "Your meal plans could not be read",
  message:
    "All are kept as they are. Until they can be read, none can be added or changed, and no recipe can be deleted.",
};

function followPreferences(notify: () => void): () => void {
  return followStoredKeys([STORAGE_KEYS.recipeWorkspacePreferences], notify);
}
