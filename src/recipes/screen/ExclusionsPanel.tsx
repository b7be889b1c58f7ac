/*
 * Shows pantry ingredients with a tick box each, narrowed by search text, category and
 * subcategory, and passes changed ticks to the owner for saving. The owner's excludedIds stay the
 * truth; an optimistic copy laid over them drives the boxes, the count and the clear button while
 * a save is under way. Ticking and clearing both go through one change function, which updates
 * that copy and then waits for onChange. Filters are derived anew from the ingredients at each
 * drawing, so a choice that no longer exists falls away by itself.
 */
import { memo, startTransition, useCallback, useMemo, useOptimistic, useState } from "react";
import { memoizeByObject } from "../../base/memo";
import { countOf } from "../../base/text";
import {
  formatDisplayCategoryLabel,
  listDisplayCategories,
  listDisplaySubcategories,
} from "../../catalogue/display/categories";
import type { PantryItem } from "../../pantry/pantryRecords";
import {
  ConfirmationDialog,
  LongGrid,
  PrimaryButton,
  SearchField,
  SecondaryButton,
  SectionCard,
  SelectField,
} from "../../shell/ui";
import { filterExclusionIngredients } from "../cookingExclusions";

/**
 * A change is a function over the ids and not a finished list, so it can be applied to the ids
 * shown here and again to those the owner holds. It has to be pure and return a list without
 * altering the one it got, as React may run it more than once.
 */
export type ChangeExclusions = (change: (ids: readonly string[]) => readonly string[]) => Promise<void>;

type ExclusionsPanelProps = {
  /** What can be excluded, by name. */
  ingredients: readonly PantryItem[];
  /**
   * The saved state. It should hold the new ids by the time onChange resolves, because the
   * optimistic copy is dropped then and the boxes follow this list again.
   */
  excludedIds: readonly string[];
  /** For what the selections hold, where they don't hold for all recipes. */
  about?: string | undefined;
  /** Resolves also where the change could not be saved: that has been said by then. */
  onChange: ChangeExclusions;
  onClose: () => void;
};

/**
 * Stands for no narrowing by category; the subcategory uses the empty string for the same purpose.
 */
const ALL = "All";

/** What the household doesn't eat. */
export function ExclusionsPanel({ ingredients, excludedIds, about, onChange, onClose }: ExclusionsPanelProps) {
  const [searchText, setSearchText] = useState("");
  // What was picked last, which may no longer be on offer. Rendering and filtering use the checked
  // category and subCategory below instead.
  const [chosenCategory, setCategory] = useState(ALL);
  const [chosenSubCategory, setSubCategory] = useState("");
  // A tick shows at once, and for good when it is saved.
  const [shownIds, show] = useOptimistic(excludedIds, (ids, change: (ids: readonly string[]) => readonly string[]) =>
    change(ids),
  );
  // A set, because every drawn row asks whether its id is in it.
  const excluded = useMemo(() => new Set(shownIds), [shownIds]);
  /** What was ticked as the panel opened stands first for as long as it is open: nothing jumps below a finger. */
  const [firstIds] = useState(excluded);
  const [isClearing, askToClear] = useState(false);
  // Text of blanks alone doesn't count as a search, so the ticked ingredients keep their place at
  // the top.
  const isSearching = searchText.trim() !== "";

  const categories = useMemo(() => listDisplayCategories(ingredients), [ingredients]);
  // If the last ingredient of the chosen category goes, the list falls back to All instead of
  // staying empty. The choice itself is kept and applies again should the category return.
  const category = categories.includes(chosenCategory) ? chosenCategory : ALL;
  const subCategories = useMemo(
    () => (category === ALL ? [] : listDisplaySubcategories(ingredients, category)),
    [ingredients, category],
  );
  // The same check for the subcategory. Under All there are none to choose from, so this is always
  // empty there.
  const subCategory = subCategories.includes(chosenSubCategory) ? chosenSubCategory : "";
  const found = useMemo(() => {
    const matching = filterExclusionIngredients(ingredients, { searchText, category, subCategory });
    // During a search the order of the filter stands, and earlier ticks get no precedence.
    if (isSearching) return matching;
    // Ids ticked at the opening come first: with a unticked and b ticked the result is 1 - 0 = 1,
    // which puts b ahead. Equal pairs give 0 and keep their order, as the sort is stable. toSorted
    // works on a copy, so the filter's result stays untouched.
    return matching.toSorted((a, b) => Number(firstIds.has(b.id)) - Number(firstIds.has(a.id)));
  }, [ingredients, searchText, isSearching, category, subCategory, firstIds]);

  // Both users of this function ignore its promise, which settles without waiting for the save,
  // because startTransition returns nothing.
  const change: ChangeExclusions = useCallback(
    async (make) =>
      startTransition(async () => {
        // An optimistic update has to happen inside a transition and lasts as long as that
        // transition does. Several quick ticks stack up, each change being applied to the result
        // of the one before.
        show(make);
        // Awaiting the save keeps the transition open. Without it the tick would jump back until
        // the saved ids arrived; after a failed save, going back to excludedIds is what undoes the
        // tick.
        await onChange(make);
      }),
    [onChange, show],
  );
  // Keeps its identity as long as onChange keeps its own, which lets the memoized rows skip
  // drawing. An owner that passes a new onChange at every render loses that.
  const tick = useCallback(
    (id: string, isExcluded: boolean) =>
      change((ids) => (isExcluded ? [...ids, id] : ids.filter((other) => other !== id))),
    [change],
  );

  return (
    <SectionCard>
      <button type="button" className="pv-title-return" aria-expanded="true" onClick={onClose}>
        <h2 className="pv-group-title">Exclusions</h2>
      </button>
      <p className="pv-body-muted">
        Any recipe containing a pantry ingredient selected below, will be excluded for cooking and will be marked grey.
        Foods made from it have to be ticked as well: peanut butter for those who can’t eat peanuts, mayonnaise for
        eggs. So do other kinds, such as red onion.
      </p>
      <p>{about ?? "This holds for everybody in your household."}</p>
      <SearchField
        aria-label="Search pantry"
        placeholder="Search ingredients"
        value={searchText}
        onChange={setSearchText}
        onInput={({ currentTarget }) => {
          // What is found stands below the field, where a phone's keyboard takes half of the screen.
          if (!isSearching && matchMedia("(pointer: coarse)").matches) currentTarget.scrollIntoView({ block: "start" });
        }}
        countLabel={found.length}
        found={countOf(found.length, "ingredient")}
      />
      <div className="pv-field-pairs pv-exclusion-places" data-idle={(isSearching && category === ALL) || undefined}>
        <SelectField
          label="Category"
          value={category}
          options={categories.map((name) => [name, name] as const)}
          onChange={(name) => {
            // The subcategory is reset along with the category; otherwise a name that occurs under
            // both would stay chosen unnoticed.
            setCategory(name);
            setSubCategory("");
          }}
        />
        <SelectField
          label="Subcategory"
          value={subCategory}
          options={[["", "All subcategories"], ...subCategories.map((name) => [name, name] as const)]}
          onChange={setSubCategory}
        />
      </div>
      <div className="pv-toolbar">
        <p className="pv-grow" role="status">
          {excluded.size} selected
        </p>
        <SecondaryButton className="pv-compact" disabled={excluded.size === 0} onClick={() => askToClear(true)}>
          Clear exclusions
        </SecondaryButton>
        {about && (
          <PrimaryButton className="pv-compact" onClick={onClose}>
            Done
          </PrimaryButton>
        )}
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would have to be the list itself */}
      <div role="group" aria-label="Excluded pantry ingredients">
        {found.length === 0 && <p role="status">No pantry ingredients match these filters.</p>}
        <LongGrid items={found} className="pv-list">
          {(item) => <Ingredient key={item.id} item={item} isExcluded={excluded.has(item.id)} onTick={tick} />}
        </LongGrid>
      </div>
      <ConfirmationDialog
        open={isClearing}
        title="Clear exclusions?"
        message={`This takes off ${countOf(excluded.size, "tick")}${about ? "" : " for everybody in your household"}, also on food that makes somebody ill.`}
        confirmLabel="Clear"
        destructive
        onCancel={() => askToClear(false)}
        onConfirm={() => {
          askToClear(false);
          // Empties the whole list, including ticks that the present search or filters keep out of
          // sight.
          void change(() => []);
        }}
      />
    </SectionCard>
  );
}

type IngredientProps = { item: PantryItem; isExcluded: boolean; onTick: (id: string, isExcluded: boolean) => void };

/**
 * Memoized so that one tick redraws the row whose isExcluded changed and not the others on show.
 */
const Ingredient = memo(function Ingredient({ item, isExcluded, onTick }: IngredientProps) {
  return (
    <label className="pv-row">
      <span className="pv-row-text">
        <strong>{item.name}</strong>
        <small>{describeAisle(item)}</small>
      </span>
      <input
        type="checkbox"
        className="pv-check"
        checked={isExcluded}
        onChange={(event) => onTick(item.id, event.target.checked)}
      />
    </label>
  );
});

/** Every key press draws other rows, and an aisle is found by many rules. */
const describeAisle = memoizeByObject((item: PantryItem) => formatDisplayCategoryLabel(item));
