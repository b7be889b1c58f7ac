import { useState } from "react";
import { messageOf } from "../../base/errors";
import { saveNewRecipeToVault } from "../../recipes/vault/vaultSaves";
import { ModalDialog, PrimaryButton, SecondaryButton, TextField } from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { createVideoOnlyRecipeDraft, duplicateRecipeMessage } from "../review/plainRecipes";
import { ImportStatus, type ImportWork } from "./ImportStatus";

const FAILED = "The video-only recipe could not be saved.";

type VideoOnlyRecipeDialogProps = { onClose: () => void; onSaved: (recipeId: string) => void };

/** Keeps the link of a video under a name, without looking for a written recipe. */
export function VideoOnlyRecipeDialog({ onClose, onSaved }: VideoOnlyRecipeDialogProps) {
  const [typed, setTyped] = useState({ name: "", link: "" });
  const [work, setWork] = useState<ImportWork>();
  const [name, link] = [typed.name.trim(), typed.link.trim()];
  const type = (change: Partial<typeof typed>) => {
    setTyped({ ...typed, ...change });
    setWork(undefined);
  };

  const save = async () => {
    if (!URL.canParse(link) || !/^https?:$/.test(new URL(link).protocol)) {
      return setWork({ message: "Enter a complete video link beginning with http:// or https://." });
    }
    setWork({ isBusy: true, message: "Saving the name and original video link without analysing the video..." });
    try {
      const result = await withStoredData(() => saveNewRecipeToVault(createVideoOnlyRecipeDraft(name, link)));
      if (result.status === "duplicate") return setWork({ message: duplicateRecipeMessage(result) });
      onSaved(result.recipe.id);
    } catch (error) {
      setWork({ message: messageOf(error, FAILED) });
    }
  };

  return (
    <ModalDialog
      open
      title="Add Video Only Recipe"
      closeDisabled={work?.isBusy}
      unsavedChanges={{
        active: !work?.isBusy && (name !== "" || link !== ""),
        title: "Discard this video-only recipe?",
        message: "The recipe name and video link have not been saved.",
      }}
      onClose={onClose}
      footer={({ requestClose }) => (
        <>
          <SecondaryButton disabled={work?.isBusy} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton
            disabled={name === "" || link === ""}
            loading={work?.isBusy}
            loadingLabel="Saving video link"
            onClick={save}
          >
            Save Video Only Recipe
          </PrimaryButton>
        </>
      )}
    >
      <p className="pv-body-muted">
        Use this when the video has no dependable written recipe. Provendi saves only your recipe name and the original
        video link; it does not analyse the video.
      </p>
      <TextField
        label="Recipe name (required)"
        data-dialog-initial-focus=""
        autoComplete="off"
        placeholder="Auntie's bread video"
        disabled={work?.isBusy}
        value={typed.name}
        onChange={(text) => type({ name: text })}
      />
      <TextField
        label="Video link (required)"
        type="url"
        inputMode="url"
        autoComplete="off"
        placeholder="https://www.youtube.com/watch?v=..."
        disabled={work?.isBusy}
        value={typed.link}
        onChange={(text) => type({ link: text })}
      />
      <ImportStatus work={work} />
    </ModalDialog>
  );
}
