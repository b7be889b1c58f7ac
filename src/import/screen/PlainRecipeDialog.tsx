import { type ReactNode, useState } from "react";
import { messageOf } from "../../base/errors";
import type { RecipeSaveResult } from "../../recipes/vault/vaultSaves";
import { ModalDialog, PrimaryButton, SecondaryButton, TextField } from "../../shell/ui";
import { duplicateRecipeMessage } from "../review/plainRecipes";
import { ImportStatus, type ImportWork } from "./ImportStatus";

export type PlainRecipeProps = { onClose: () => void; onSaved: (recipeId: string) => void };

/** What the fields of such a recipe need of its dialog. */
interface PlainRecipeForm {
  readonly isBusy: boolean;
  /** Something else was entered: what was said of it before is over. */
  readonly onEdited: (message?: string) => void;
}

type PlainRecipeDialogProps = PlainRecipeProps & {
  kind: "Photo" | "Video";
  about: string;
  placeholder: string;
  /** What closing the dialog would lose. */
  unsaved: string;
  savingLabel: string;
  /** What the recipe consists of is there. */
  isFilled: boolean;
  /** Says meanwhile what it is doing. */
  save: (name: string, say: (message: string) => void) => Promise<RecipeSaveResult>;
  children: (form: PlainRecipeForm) => ReactNode;
};

/** Keeps a recipe under a name as it is, without reading it: its photos, or the link of a video. */
export function PlainRecipeDialog({ kind, isFilled, save, onClose, onSaved, ...props }: PlainRecipeDialogProps) {
  const [typed, setTyped] = useState("");
  const [work, setWork] = useState<ImportWork>();
  const name = typed.trim();
  const isBusy = work?.isBusy === true;
  const kindInText = `${kind.toLowerCase()}-only recipe`;

  const submit = async () => {
    try {
      const result = await save(name, (message) => setWork({ isBusy: true, message }));
      if (result.status === "duplicate") setWork({ message: duplicateRecipeMessage(result) });
      else onSaved(result.recipe.id);
    } catch (error) {
      setWork({ message: messageOf(error, `The ${kindInText} could not be saved.`) });
    }
  };

  return (
    <ModalDialog
      open
      title={`Add ${kind} Only Recipe`}
      closeDisabled={isBusy}
      unsavedChanges={{
        active: !isBusy && (name !== "" || isFilled),
        title: `Discard this ${kindInText}?`,
        message: props.unsaved,
      }}
      onClose={onClose}
      footer={({ requestClose }) => (
        <>
          <SecondaryButton disabled={isBusy} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton
            disabled={name === "" || !isFilled}
            loading={isBusy}
            loadingLabel={props.savingLabel}
            onClick={submit}
          >
            Save {kind} Only Recipe
          </PrimaryButton>
        </>
      )}
    >
      <p className="pv-body-muted">{props.about}</p>
      <TextField
        label="Recipe name (required)"
        data-dialog-initial-focus=""
        autoComplete="off"
        placeholder={props.placeholder}
        disabled={isBusy}
        value={typed}
        onChange={(text) => {
          setTyped(text);
          setWork(undefined);
        }}
      />
      {props.children({ isBusy, onEdited: (message) => setWork(message ? { message } : undefined) })}
      <ImportStatus work={work} />
    </ModalDialog>
  );
}
