import { useState } from "react";
import { saveNewRecipeToVault } from "../../recipes/vault/vaultSaves";
import { TextField } from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { createVideoOnlyRecipeDraft } from "../review/plainRecipes";
import { findTypedWebLink } from "../sharedPage";
import { PlainRecipeDialog, type PlainRecipeProps } from "./PlainRecipeDialog";

/** Keeps the link of a video under a name, without looking for a written recipe. */
export function VideoOnlyRecipeDialog(props: PlainRecipeProps) {
  const [typed, setTyped] = useState("");

  const save = async (name: string, say: (message: string) => void) => {
    const link = findTypedWebLink(typed);
    if (!link) {
      throw new Error("Enter a complete video link beginning with http:// or https://.");
    }
    say("Saving the name and original video link without analysing the video...");
    return withStoredData(() => saveNewRecipeToVault(createVideoOnlyRecipeDraft(name, link)));
  };

  return (
    <PlainRecipeDialog
      {...props}
      kind="Video"
      about="Use this when the video has no dependable written recipe. Provendi saves only your recipe name and the original video link; it does not analyse the video."
      placeholder="Auntie's bread video"
      unsaved="The recipe name and video link have not been saved."
      savingLabel="Saving video link"
      isFilled={typed.trim() !== ""}
      save={save}
    >
      {({ isBusy, onEdited }) => (
        <TextField
          label="Video link (required)"
          type="url"
          inputMode="url"
          autoComplete="off"
          placeholder="https://www.youtube.com/watch?v=..."
          disabled={isBusy}
          value={typed}
          onChange={(text) => {
            setTyped(text);
            onEdited();
          }}
        />
      )}
    </PlainRecipeDialog>
  );
}
