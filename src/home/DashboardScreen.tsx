import { SlidersHorizontal } from "lucide-react";
import { useMemo, useState } from "react";
import type { UnitSystem } from "../catalogue/units/unitSystems";
import type { DeviceLayout } from "../device/deviceProfile";
import type { PantryItem, PantryProfile } from "../pantry/pantryRecords";
import type { PantryAvailability } from "../pantry/stockLevel";
import { selectOpeningItems } from "../pantry/viewedPantry";
import { resolvePantryVisibility } from "../pantry/writeTarget";
import type { RecipeOccasion } from "../plans/planRecords";
import type { Costing } from "../prices/costing";
import type { RecipeAvailabilityProgress } from "../recipes/availability/availabilityState";
import type { ChangeableExclusions } from "../recipes/exclusions";
import type { FrameworkRecipe } from "../recipes/recipeCards";
import type { SavedRecipe } from "../recipes/recipeRecords";
import { getRecipeListNeighbours } from "../recipes/screen/recipeList";
import type { HomeVisibility } from "../settings/deviceSettings";
import type { ExperienceMode } from "../settings/experienceMode";
import type { PageActions } from "../shell/pagePart";
import { IconButton, ScreenMessage, SecondaryButton, SectionCard, useScreenMessage } from "../shell/ui";
import { UseSoonDialog } from "../useSoon/screen/UseSoonDialog";
import type { UseSoonDialogProps } from "../useSoon/useSoonProps";
import { CookNowCard } from "./CookNowCard";
import { type CookNowGroup, groupHomeRecipes, listHomeRecipes } from "./cookNow";
import { FirstSteps } from "./FirstSteps";
import { HomeSearch } from "./HomeSearch";
import "./home.css";
import { NothingToCook } from "./NothingToCook";
import { OpenedRecipe } from "./OpenedRecipe";
import { PantryOverviewCard } from "./PantryOverviewCard";
import { PlannerRow } from "./PlannerRow";
import { ServingsField } from "./ServingsField";

export interface DashboardScreenProps {
  /** What the loaded pantries hold. */
  readonly pantryItems: readonly PantryItem[];
  /** The same, as recipes count them. */
  readonly recipePantryItems: readonly PantryItem[];
  readonly pantryProfiles: readonly PantryProfile[];
  readonly loadedPantryIds: readonly string[];
  readonly hiddenPantryIds: readonly string[];
  /** How many ingredients the household's own pantry holds. */
  readonly myPantryItemCount: number;
  /** The cards of the recipes whose readiness is known. */
  readonly frameworkRecipes: readonly FrameworkRecipe[];
  /** How many recipes that don't suit tonight could be cooked; absent until that is known. */
  readonly readyForOtherMeals: number | undefined;
  readonly savedRecipes: readonly SavedRecipe[];
  /** Then nobody knows what can be cooked, and Home claims nothing about it. */
  readonly pantryUnreadable: boolean;
  readonly recipesUnreadable: boolean;
  readonly recipeAvailabilityLoading: boolean;
  readonly recipeAvailabilityProgress: RecipeAvailabilityProgress;
  readonly openShoppingItemCount: number;
  readonly unitSystem: UnitSystem;
  readonly experienceMode: ExperienceMode;
  readonly searchValue: string;
  readonly onSearchChange: (text: string) => void;
  readonly homeServings: number;
  readonly onHomeServingsChange: (servings: number) => Promise<void>;
  readonly homeVisibility: HomeVisibility;
  /** Opens the settings of Home. */
  readonly onChooseHome: () => void;
  readonly deviceLayout: DeviceLayout;
  readonly plans: readonly RecipeOccasion[];
  readonly plansUnreadable: boolean;
  /** Today's date, as plans write it. */
  readonly today: string;
  readonly onOpenPlanner: () => void;
  readonly useSoon: Omit<UseSoonDialogProps, "onOpenIngredient">;
  readonly onOpenKitchenManager?: PageActions["openKitchenManager"] | undefined;
  readonly onStockPantry: () => void;
  readonly onOpenPantryAvailability: (availability: PantryAvailability) => void;
  readonly onOpenPantrySearch: (name: string, ingredientId: string) => void;
  readonly onOpenRecipeAvailability: (availability: CookNowGroup["id"] | "all") => void;
  readonly onOpenRecipeAddOptions: () => void;
  readonly onImportRecipe?: PageActions["importRecipe"] | undefined;
  readonly onScanPackage?: PageActions["scanProduct"] | undefined;
  /** The device is taking over its household's kitchen. */
  readonly isKitchenOnItsWay: boolean;
  /** Inside an app that joins devices by itself, a household may have a kitchen already. */
  readonly mayJoinByItself: boolean;
  readonly onSaveRecipe: PageActions["saveRecipe"];
  readonly onAddMissingToShopping?: PageActions["addMissingToShopping"] | undefined;
  readonly onCookRecipe?: PageActions["openCookMode"] | undefined;
  readonly costing: Costing;
  readonly exclusions: ChangeableExclusions;
}

/** Home: what can be cooked tonight with what there is. */
export default function DashboardScreen(props: DashboardScreenProps) {
  const { frameworkRecipes, savedRecipes, pantryItems, pantryProfiles, searchValue, homeVisibility } = props;
  const { loadedPantryIds, hiddenPantryIds } = props;
  const { readyForOtherMeals, homeServings: sessionServings, onCookRecipe } = props;
  const isKnown = !props.pantryUnreadable && !(props.recipesUnreadable && savedRecipes.length === 0);
  const isSearched = searchValue.trim() !== "";
  const [openId, setOpenId] = useState<string>();
  const [outcome, say] = useScreenMessage();
  const recipes = useMemo(() => listHomeRecipes(frameworkRecipes, searchValue), [frameworkRecipes, searchValue]);
  const groups = useMemo(() => groupHomeRecipes(recipes, homeVisibility), [recipes, homeVisibility]);
  const openingItems = useMemo(
    () =>
      selectOpeningItems(
        pantryItems,
        pantryProfiles,
        loadedPantryIds,
        resolvePantryVisibility(pantryProfiles, { hiddenPantryIds }).visiblePantryIds,
      ),
    [pantryItems, pantryProfiles, loadedPantryIds, hiddenPantryIds],
  );

  const managerButton = props.onOpenKitchenManager && (
    <IconButton
      className="pv-icon-button-solid"
      aria-label="Kitchen Manager"
      title="Kitchen Manager"
      onClick={() => props.onOpenKitchenManager?.({})}
    >
      <SlidersHorizontal />
    </IconButton>
  );

  if (
    props.experienceMode === "basic" &&
    isKnown &&
    savedRecipes.length === 0 &&
    !props.isKitchenOnItsWay &&
    !props.mayJoinByItself
  ) {
    return (
      <section className="pv-screen">
        <h1 className="pv-visually-hidden">Home</h1>
        <FirstSteps
          ingredientCount={props.myPantryItemCount}
          action={managerButton}
          onAddIngredient={props.onStockPantry}
          onScanPackage={props.onScanPackage}
          onAddRecipe={props.onOpenRecipeAddOptions}
          onImportRecipe={props.onImportRecipe}
        />
      </section>
    );
  }

  const findLack = () => {
    if (savedRecipes.length === 0) return "recipe";
    if (isSearched) return "match";
    if (readyForOtherMeals) return "meal";
    return pantryItems.some(({ quantity }) => quantity > 0) ? "closeRecipe" : "stock";
  };
  const opened = savedRecipes.find(({ id }) => id === openId);
  const { previousId, nextId } = getRecipeListNeighbours(recipes, openId);

  return (
    <>
      <section className="pv-screen">
        <h1 className="pv-visually-hidden">Home</h1>
        <div className="pv-toolbar">
          {homeVisibility.searchBar && (
            <HomeSearch
              value={searchValue}
              onChange={props.onSearchChange}
              recipes={frameworkRecipes}
              pantryItems={pantryItems}
              onOpenRecipe={setOpenId}
              onOpenIngredient={props.onOpenPantrySearch}
            />
          )}
          <div className="pv-home-line">
            <ServingsField
              servings={props.homeServings}
              onChange={props.onHomeServingsChange}
              onFailure={(message) => say(message, "danger")}
            />
            {managerButton}
          </div>
        </div>
        {homeVisibility.pantryOverview && !props.pantryUnreadable && (
          <PantryOverviewCard
            items={openingItems}
            action={
              <UseSoonDialog {...props.useSoon} onOpenIngredient={(id, name) => props.onOpenPantrySearch(name, id)} />
            }
            onOpen={props.onOpenPantryAvailability}
          />
        )}
        {homeVisibility.cookTonight && isKnown && <PlannerRow {...props} onOpen={props.onOpenPlanner} />}
        {homeVisibility.cookTonight && isKnown && (
          <CookNowCard
            groups={groups}
            deviceLayout={props.deviceLayout}
            isLoading={props.recipeAvailabilityLoading}
            progress={props.recipeAvailabilityProgress}
            openShoppingItemCount={homeVisibility.notificationBadge ? props.openShoppingItemCount : undefined}
            showAvailabilityLabels={homeVisibility.recipeAvailabilityLabels}
            isSearched={isSearched}
            readyForOtherMeals={readyForOtherMeals ?? 0}
            empty={
              readyForOtherMeals !== undefined && (
                <NothingToCook
                  lacking={findLack()}
                  readyForOtherMeals={readyForOtherMeals}
                  searchText={searchValue}
                  onAddRecipe={props.onOpenRecipeAddOptions}
                  onAddIngredient={props.onStockPantry}
                  onViewRecipes={() => props.onOpenRecipeAvailability("all")}
                  onViewReadyRecipes={() => props.onOpenRecipeAvailability("ready")}
                  onClearSearch={() => props.onSearchChange("")}
                />
              )
            }
            onOpenGroup={props.onOpenRecipeAvailability}
            onOpenRecipe={setOpenId}
          />
        )}
        {!homeVisibility.pantryOverview && !homeVisibility.cookTonight && !homeVisibility.searchBar && (
          <SectionCard>
            <p>Everything on Home is switched off. “Reset” at the end of its settings brings the usual parts back.</p>
            <SecondaryButton onClick={props.onChooseHome}>Choose what Home shows</SecondaryButton>
          </SectionCard>
        )}
        <ScreenMessage outcome={outcome} dismissLabel="Dismiss message" onDismiss={() => say("")} />
      </section>
      {opened && (
        <OpenedRecipe
          open
          recipe={opened}
          pantryItems={props.recipePantryItems}
          exclusions={props.exclusions}
          isStockUnknown={props.pantryUnreadable}
          pantryProfiles={pantryProfiles}
          activeServings={props.homeServings}
          unitSystem={props.unitSystem}
          canGoPrevious={previousId !== undefined}
          canGoNext={nextId !== undefined}
          onBack={() => setOpenId(undefined)}
          onPrevious={() => setOpenId(previousId)}
          onNext={() => setOpenId(nextId)}
          onSaveRecipe={props.onSaveRecipe}
          onAddMissingToShopping={props.pantryUnreadable ? undefined : props.onAddMissingToShopping}
          onCook={onCookRecipe && (() => onCookRecipe(opened.id, { sessionServings }))}
          costing={props.costing}
          onOpenKitchenManager={props.onOpenKitchenManager}
        />
      )}
    </>
  );
}
