import { CalendarPlus, ChevronLeft, ChevronRight, FolderInput, Pencil, Trash2 } from "lucide-react";
import { useContext, useDeferredValue, useLayoutEffect, useMemo, useRef, useState } from "react";
import type { PantryItem } from "../../../pantry/pantryRecords";
import { PantryItemsDialog } from "../../../pantry/screen/PantryItemsDialog";
import { AddToPlanDialog } from "../../../plans/screen/AddToPlanDialog";
import { usePlanningAction } from "../../../plans/screen/usePlanningAction";
import { RecipeCostCard, RecipeCosting } from "../../../prices/screen/RecipeCosting";
import {
  DialogSuspendedContext,
  Notice,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  TextWithFractions,
  useStateOf,
  ViewerDialog,
} from "../../../shell/ui";
import { settleRecipe } from "../../availability/requirements";
import { describeExclusions, findRecipeExclusions } from "../../cookingExclusions";
import type { SavedRecipe } from "../../recipeRecords";
import { formatRecipeTitleWithReference } from "../../vault/recipeReferences";
import { RecipeEditorDialog } from "../editor/RecipeEditorDialog";
import { useRecipePicture } from "../useRecipePicture";
import { DeleteRecipeDialog } from "./DeleteRecipeDialog";
import { MissingIngredientsBar } from "./MissingIngredientsBar";
import { MissingIngredientsDialog } from "./MissingIngredientsDialog";
import { MoveRecipeDialog } from "./MoveRecipeDialog";
import { OriginalRecipeDialog } from "./picture/OriginalRecipeDialog";
import { PictureOptionsDialog } from "./picture/PictureOptionsDialog";
import { RecipePicture } from "./picture/RecipePicture";
import { usePictureTools } from "./picture/usePictureTools";
import { chooseMethodSource, useRecipeOrigin } from "./picture/useRecipeOrigin";
import { VideoPlayer } from "./picture/VideoPlayer";
import { RecipeActionFeedback, type RecipeOutcome } from "./RecipeActionFeedback";
import { RecipeIngredients } from "./RecipeIngredients";
import { RecipeMethod } from "./RecipeMethod";
import { ReviewPanel } from "./ReviewPanel";
import type { UniversalRecipeViewProps } from "./universalRecipeViewProps";
import { useMainAction } from "./useMainAction";
import { useReading } from "./useReading";

import "./view.css";

/** One recipe in full, read against the pantries, and the place from which the household acts on it. */
export function UniversalRecipeView({ open, recipe, ...props }: UniversalRecipeViewProps) {
  // Somebody else may delete a recipe while its editor is open, or Back leave the screen: what is typed there stays.
  const [edited, setEdited] = useState<SavedRecipe>();
  const shown = (open && recipe) || edited;
  if (!shown) return null;
  return <OpenRecipe {...props} recipe={shown} onEdit={setEdited} />;
}

type OpenRecipeProps = Omit<UniversalRecipeViewProps, "open" | "recipe"> & {
  readonly recipe: SavedRecipe;
  /** Called with the recipe while it is being edited. */
  readonly onEdit: (recipe: SavedRecipe | undefined) => void;
};

/** What lies over the recipe: one of its dialogs, or the pantry item of an ingredient. */
type Layer =
  | "missing"
  | "edit"
  | "review"
  | "move"
  | "delete"
  | "plan"
  | "picture"
  | "photos"
  | "video"
  | "costing"
  | { readonly pantryItemId: string };

const NOTHING: readonly PantryItem[] = [];

function OpenRecipe({ recipe: stored, pantryItems, activeServings, unitSystem, ...props }: OpenRecipeProps) {
  const { onBack, onSaveRecipe, onDelete } = props;
  const [notice, setNotice] = useStateOf<RecipeOutcome | undefined>(stored.id, undefined);
  const [layer, setLayer] = useStateOf<Layer | undefined>(stored.id, undefined);
  // All its lines are read for the rest, once its title and picture are drawn, or for whoever is quicker than that.
  const isDrawn = useDeferredValue(true, false);
  const isRead = isDrawn || layer !== undefined;
  const recipe = isRead ? settleRecipe(stored) : stored;
  const read = useMemo(() => (isRead ? recipe : { ...recipe, ingredients: [] }), [isRead, recipe]);
  const reading = useReading(read, isRead ? pantryItems : NOTHING, activeServings, unitSystem);
  const excluded = useMemo(
    () => (props.exclusions ? findRecipeExclusions(read, props.exclusions) : []),
    [read, props.exclusions],
  );
  const isExcluded = excluded.length > 0;
  const { main, quiet, shopping } = useMainAction(props, reading, isExcluded, setNotice);
  const body = useRef<HTMLDivElement>(null);
  const isSuspended = useContext(DialogSuspendedContext);
  const picture = useRecipePicture(recipe);
  const origin = useRecipeOrigin(recipe);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another recipe is read from its start
  useLayoutEffect(() => {
    body.current?.scrollTo(0, 0);
  }, [recipe.id]);

  const open = (next: Layer) => {
    setNotice(undefined);
    setLayer(next);
    if (next === "edit" || next === "review") props.onEdit(recipe);
  };
  const close = () => {
    setLayer(undefined);
    props.onEdit(undefined);
  };
  const pictureTools = usePictureTools(recipe, onSaveRecipe, setNotice, () => layer === "picture" && close());
  const methodSource = chooseMethodSource(recipe, origin);
  const openMethodSource = () => {
    if (methodSource?.opens === "link") window.open(methodSource.url, "_blank", "noopener,noreferrer");
    else if (methodSource) open(methodSource.opens);
  };
  const succeed = (message: string) => setNotice({ message, tone: "success" });
  const plannedServings = reading.scaled.desiredServings || Math.max(1, activeServings);
  const planningAction = usePlanningAction(props.planning, recipe, plannedServings, setNotice, () => open("plan"));
  const remove = () => {
    if (props.undeletableReason) setNotice({ message: props.undeletableReason, tone: "danger" });
    else open("delete");
  };
  const edit = onSaveRecipe && (() => open("edit"));
  const review = onSaveRecipe && (() => open("review"));

  return (
    <>
      <ViewerDialog
        open
        title={formatRecipeTitleWithReference(recipe)}
        hideBackButton
        titleReturnsOnClick
        bodyRef={body}
        onClose={onBack}
        footer={
          <>
            <SecondaryButton disabled={!props.canGoPrevious} onClick={props.onPrevious}>
              <ChevronLeft />
              Previous
            </SecondaryButton>
            <SecondaryButton disabled={!props.canGoNext} onClick={props.onNext}>
              <ChevronRight />
              Next
            </SecondaryButton>
            {planningAction && (
              <SecondaryButton loading={planningAction.isBusy} onClick={planningAction.run}>
                <CalendarPlus />
                {planningAction.shortLabel}
              </SecondaryButton>
            )}
            {edit && (
              <>
                <SecondaryButton onClick={() => open("move")}>
                  <FolderInput />
                  Move / Copy
                </SecondaryButton>
                <SecondaryButton onClick={edit}>
                  <Pencil />
                  Edit
                </SecondaryButton>
              </>
            )}
            {onDelete && (
              <SecondaryButton className="pv-danger" onClick={remove}>
                <Trash2 />
                Delete
              </SecondaryButton>
            )}
          </>
        }
      >
        <RecipeActionFeedback notice={notice} onDismiss={() => setNotice(undefined)} />
        <div className="pv-recipe-top">
          <RecipePicture
            recipe={recipe}
            picture={picture}
            origin={origin}
            tools={pictureTools}
            optionsOpen={layer === "picture"}
            onOpenOptions={() => open("picture")}
            onPlay={() => open("video")}
            onOpenPhotos={() => open("photos")}
            onEdit={edit}
          />
          {isExcluded && (
            <Notice tone="warning">
              <div className="pv-grow">{describeExclusions(excluded)}</div>
              {props.exclusions?.onOpen && (
                <SecondaryButton
                  className="pv-compact"
                  onClick={() => props.exclusions?.onOpen?.(excluded.every(({ isOfPlan }) => isOfPlan))}
                >
                  Exclusions
                </SecondaryButton>
              )}
            </Notice>
          )}
          {isRead && (
            <MissingIngredientsBar
              isExcluded={isExcluded}
              availability={props.isStockUnknown ? undefined : reading.summary}
              planningAction={planningAction}
              action={main}
              quietAction={quiet}
              hint={reading.missingCount > 0 ? shopping?.disabledReason : undefined}
              onSummaryClick={() => open("missing")}
            />
          )}
        </div>
        {isRead && (
          <>
            <ReviewPanel recipe={recipe} onReview={review} />
            <div className="pv-columns pv-columns-side-first">
              <RecipeIngredients
                reading={reading}
                unitSystem={unitSystem}
                isStockUnknown={props.isStockUnknown}
                excludedRows={excluded.flatMap(({ rows }) => rows)}
                onOpenPantryItem={(pantryItemId) => open({ pantryItemId })}
              />
              <div className="pv-stack">
                <RecipeMethod
                  recipe={recipe}
                  source={methodSource && { label: methodSource.label, open: openMethodSource }}
                />
                {props.costing?.enabled && (
                  <RecipeCostCard
                    recipe={recipe}
                    servings={reading.scaled.desiredServings}
                    costing={props.costing}
                    onOpen={() => open("costing")}
                  />
                )}
                <SectionCard>
                  <SectionHeader title="Chef Notes" />
                  <p className="pv-chef-notes">
                    <TextWithFractions
                      text={
                        recipe.notes.trim() || "No chef notes added yet. Tap Edit to add cooking notes for this recipe."
                      }
                    />
                  </p>
                </SectionCard>
              </div>
            </div>
          </>
        )}
      </ViewerDialog>
      {layer === "missing" && reading.blockingCount > 0 && (
        <MissingIngredientsDialog
          {...props}
          recipe={recipe}
          groups={reading.groups}
          pantryItems={pantryItems}
          message={notice?.message ?? ""}
          onMessage={succeed}
          shopping={shopping}
          onOpenPantryItem={(pantryItemId) => open({ pantryItemId })}
          onClose={close}
        />
      )}
      {layer === "picture" && (
        <PictureOptionsDialog
          recipe={recipe}
          picture={picture}
          origin={origin}
          tools={pictureTools}
          onPlay={() => open("video")}
          onOpenPhotos={() => open("photos")}
          onClose={close}
        />
      )}
      {layer === "photos" && <OriginalRecipeDialog photos={origin.photos} onClose={close} />}
      {layer === "video" && origin.embedUrl && !isSuspended && (
        <VideoPlayer title={recipe.title} embedUrl={origin.embedUrl} onClose={close} />
      )}
      {typeof layer === "object" && (
        <PantryItemsDialog
          id={layer.pantryItemId}
          items={reading.matchedItems}
          pantryProfiles={props.pantryProfiles}
          onOpen={(pantryItemId) => open({ pantryItemId })}
          onClose={close}
        />
      )}
      {layer === "plan" && props.planning && (
        <AddToPlanDialog
          planning={props.planning}
          recipe={recipe}
          servings={plannedServings}
          onAdded={succeed}
          onClose={close}
        />
      )}
      {layer === "costing" && props.costing && (
        <RecipeCosting
          recipe={recipe}
          servings={reading.scaled.desiredServings}
          costing={props.costing}
          onResolveCostGaps={
            props.onOpenKitchenManager &&
            (() =>
              props.onOpenKitchenManager?.({
                recipe: { id: recipe.id, servings: reading.scaled.desiredServings, onReview: review },
              }))
          }
          onClose={close}
        />
      )}
      {layer === "delete" && onDelete && (
        <DeleteRecipeDialog
          recipe={recipe}
          onDelete={onDelete}
          onKept={(message) => {
            close();
            setNotice({ message, tone: "danger" });
          }}
          onClose={close}
        />
      )}
      {onSaveRecipe && layer === "move" && (
        <MoveRecipeDialog recipe={recipe} onSave={onSaveRecipe} onSaved={succeed} onClose={close} />
      )}
      {onSaveRecipe && (
        <RecipeEditorDialog
          open={layer === "edit" || layer === "review"}
          recipe={recipe}
          startsAtReview={layer === "review"}
          isGone={props.isDeleted?.(recipe)}
          onSave={onSaveRecipe}
          onClose={close}
        />
      )}
    </>
  );
}
