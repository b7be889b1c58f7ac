import { useEffect, useRef, useState } from "react";
import { countOf } from "../../../base/text";
import {
  ConfirmationDialog,
  FormSection,
  ModalDialog,
  Notice,
  PrimaryButton,
  SecondaryButton,
  TextAreaField,
} from "../../../shell/ui";
import type { SavedRecipe } from "../../recipeRecords";
import { DeletedElsewhere } from "./DeletedElsewhere";
import type { RecipeEditorDialogProps, Removal } from "./editorProps";
import { IngredientFields } from "./IngredientFields";
import { MethodFields } from "./MethodFields";
import { OriginFields, RecipeDetailFields } from "./RecipeDetailFields";
import { usePasting } from "./usePasting";
import { type Attention, type RecipeEditor, useRecipeEditor } from "./useRecipeEditor";
import "./editor.css";

/** Where a recipe is typed in or corrected. It works on a copy, which another version of the same recipe leaves alone. */
export function RecipeEditorDialog({ open, recipe, ...props }: RecipeEditorDialogProps) {
  return open && recipe ? <OpenEditor key={recipe.id} recipe={recipe} {...props} /> : null;
}

type OpenEditorProps = Omit<RecipeEditorDialogProps, "open" | "recipe"> & { readonly recipe: SavedRecipe };

function OpenEditor({ mode = "edit", closeAfterSave = true, saveLabel: label, ...props }: OpenEditorProps) {
  const editor = useRecipeEditor({ isKept: true, ...props, mode, closeAfterSave });
  const form = useRef<HTMLFieldSetElement>(null);
  const [removal, setRemoval] = useState<Removal>();
  const isNew = mode === "create";
  const saveLabel = label ?? WORDS[mode].saveLabel;
  const fields = { editor, saveLabel, onRemove: setRemoval };

  usePasting(form, editor.paste);

  useEffect(() => {
    if (editor.attention) lookAt(form.current, editor.attention);
  }, [editor.attention]);

  return (
    <ModalDialog
      open
      title={WORDS[mode].title}
      fitVisualViewport
      closeDisabled={editor.isBusy}
      unsavedChanges={{ ...WORDS[editor.hasSaved ? "edit" : mode].guard, active: editor.isUnsaved }}
      onClose={props.onClose}
      footer={({ requestClose }) => (
        <EditorFooter
          editor={editor}
          news={props.isGone ? "" : editor.newsFromElsewhere}
          saveLabel={saveLabel}
          onCancel={requestClose}
        />
      )}
    >
      <fieldset ref={form} className="pv-recipe-editor" disabled={editor.isBusy}>
        {props.isGone && <DeletedElsewhere recipe={props.recipe} />}
        {!props.isGone && editor.newsFromElsewhere && (
          <Notice tone="warning">
            <div>{editor.newsFromElsewhere}</div>
          </Notice>
        )}
        <ReviewBanner count={editor.issues.length} saveLabel={saveLabel} />
        <RecipeDetailFields editor={editor} isNew={isNew}>
          {!isNew && <OriginFields {...fields} />}
        </RecipeDetailFields>
        <IngredientFields {...fields} />
        <MethodFields {...fields} />
        <FormSection>
          <TextAreaField
            label="Chef Notes"
            placeholder="Add practical notes you want visible while cooking."
            value={editor.recipe.notes}
            onChange={(notes) => editor.edit({ ...editor.recipe, notes })}
          />
        </FormSection>
        {isNew && (
          // Most recipes are typed in for their ingredients: these come into sight with the name.
          <FormSection>
            <OriginFields {...fields} />
          </FormSection>
        )}
      </fieldset>
      <ConfirmationDialog
        open={removal !== undefined}
        title={removal?.title ?? ""}
        message={removal?.message}
        confirmLabel="Remove"
        destructive
        onCancel={() => setRemoval(undefined)}
        onConfirm={() => {
          removal?.remove();
          setRemoval(undefined);
        }}
      />
    </ModalDialog>
  );
}

const WORDS = {
  create: {
    title: "Add Recipe Manually",
    saveLabel: "Save recipe",
    guard: {
      title: "Discard new recipe?",
      message: "The recipe has not been saved. Discard it and return to Recipes?",
      confirmLabel: "Discard changes",
    },
  },
  edit: {
    title: "Edit Recipe",
    saveLabel: "Save changes",
    guard: {
      title: "Discard recipe edits?",
      message: "Your recipe edits have not been saved. Discard them?",
      confirmLabel: "Discard changes",
    },
  },
};

const PLACES: Record<Attention["place"], string> = {
  title: "[name=title]",
  source: "[name=source]",
  ingredients: "[name=ingredient]",
  steps: "[name=step]",
  // Not its field: a keyboard on the screen would hide what can be chosen.
  review: ".pv-recipe-row[data-review]",
};

function lookAt(form: HTMLElement | null, { place }: Attention): void {
  const element = form?.querySelector<HTMLElement>(PLACES[place]);
  element?.focus({ preventScroll: true });
  element?.scrollIntoView({ block: place === "review" ? "start" : "center" });
}

function ReviewBanner({ count, saveLabel }: { count: number; saveLabel: string }) {
  if (count === 0) return null;
  return (
    <Notice tone="info" role="note">
      <div>
        <strong>{`Resolve ${countOf(count, "review item")}`}</strong>
        <p>
          Choose a match from All ingredients for each blue row, then select {saveLabel}. If one row contains several
          ingredients, add a separate row for each one.
        </p>
      </div>
    </Notice>
  );
}

type EditorFooterProps = { editor: RecipeEditor; news: string; saveLabel: string; onCancel: () => void };

function EditorFooter({ editor, news, saveLabel, onCancel }: EditorFooterProps) {
  const { message, issues, status, isBusy, save } = editor;
  const remaining = `${countOf(issues.length, "required ingredient match", "required ingredient matches")} remaining.`;
  const own = message || (issues.length > 0 ? remaining : "");
  return (
    <>
      <p className="pv-editor-status" role="status" data-news={message || news ? "" : undefined}>
        {[news, own].filter(Boolean).join(" ") || "Ready to save."}
      </p>
      <SecondaryButton disabled={isBusy} onClick={onCancel}>
        {editor.hasSaved && !editor.isUnsaved ? "Close" : "Cancel"}
      </SecondaryButton>
      <PrimaryButton
        loading={status === "saving" || status === "preparing"}
        loadingLabel={status === "preparing" ? "Preparing image..." : "Saving..."}
        disabled={isBusy}
        onClick={save}
      >
        {status === "saved" ? "Saved" : saveLabel}
      </PrimaryButton>
    </>
  );
}
