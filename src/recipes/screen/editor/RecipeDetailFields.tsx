import type { ReactNode } from "react";
import { FormSection, NumberInput, SecondaryButton, TextField } from "../../../shell/ui";
import { clearRecipeSourceDetails, recipeHasSourceDetails } from "../../recipeSource";
import type { Removal } from "./editorProps";
import { PictureField } from "./PictureField";
import { editServings, editTime } from "./recipeDraft";
import { TimeFields } from "./TimeFields";
import type { RecipeEditor } from "./useRecipeEditor";

type OriginFieldsProps = {
  editor: RecipeEditor;
  saveLabel: string;
  onRemove: (removal: Removal) => void;
};

const TIMES = { prepMinutes: "Prep minutes", cookMinutes: "Cook minutes", totalMinutes: "Total minutes" };

type RecipeDetailFieldsProps = { editor: RecipeEditor; isNew: boolean; children?: ReactNode };

/** What a recipe is called, for how many it is, and how long it takes. */
export function RecipeDetailFields({
  editor: { recipe, edit, isUnsaved, hasSaved },
  isNew,
  children,
}: RecipeDetailFieldsProps) {
  return (
    <FormSection>
      <TextField
        label="Recipe name"
        name="title"
        data-dialog-initial-focus={isNew ? "" : undefined}
        autoComplete="off"
        value={recipe.title}
        onChange={(title) => edit({ ...recipe, title })}
      />
      {isNew && !isUnsaved && !hasSaved && <p className="pv-body-muted pv-small">Copied a recipe? Paste it here.</p>}
      <div className="pv-recipe-facts">
        <label className="pv-field">
          <span>Servings</span>
          <NumberInput
            className="pv-input"
            min={1}
            inputMode="decimal"
            value={recipe.servings || ""}
            onChange={(number) => edit(editServings(recipe, Number(number)))}
          />
        </label>
        <TextField label="Category" value={recipe.category} onChange={(category) => edit({ ...recipe, category })} />
      </div>
      <div className="pv-recipe-facts">
        <TimeFields
          labels={TIMES}
          timing={recipe.timing}
          onChange={(field, minutes) => edit(editTime(recipe, field, minutes))}
        />
      </div>
      {children}
    </FormSection>
  );
}

/** Its picture, and where it comes from. */
export function OriginFields({ editor, saveLabel, onRemove }: OriginFieldsProps) {
  const { recipe, edit } = editor;
  // Nothing of a recipe that was typed in has been imported.
  const isImported = !recipe.importDebug.manualEntry && recipeHasSourceDetails(recipe);
  return (
    <>
      <PictureField editor={editor} onRemove={onRemove} />
      <TextField
        label="Source URL"
        type="url"
        name="source"
        value={recipe.sourceUrl}
        onChange={(sourceUrl) => edit({ ...recipe, sourceUrl })}
      />
      {isImported && (
        <SecondaryButton
          className="pv-danger"
          onClick={() =>
            onRemove({
              title: "Remove imported source details?",
              message: "Remove the imported source link and source details from this recipe draft?",
              remove: () =>
                edit(
                  clearRecipeSourceDetails(recipe),
                  `Imported source details cleared. Select ${saveLabel} to keep this change.`,
                ),
            })
          }
        >
          Clear imported source details
        </SecondaryButton>
      )}
    </>
  );
}
