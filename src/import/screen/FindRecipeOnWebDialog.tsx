import { useState } from "react";
import { ModalDialog, PrimaryButton, SecondaryButton, TextField } from "../../shell/ui";
import { openRecipeSearch, SearchSteps } from "./recipeSearch";

type FindRecipeOnWebDialogProps = { onClose: () => void; onPasteLink: () => void };

/** Looks for a recipe in the browser's own search. The link of what is found comes back here. */
export function FindRecipeOnWebDialog({ onClose, onPasteLink }: FindRecipeOnWebDialogProps) {
  const [wish, setWish] = useState("");
  const [hasSearched, setHasSearched] = useState(false);
  const search = () => {
    if (wish.trim() === "") return;
    openRecipeSearch(wish);
    setHasSearched(true);
  };
  return (
    <ModalDialog
      open
      title="Find a recipe on the web"
      onClose={onClose}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Back</SecondaryButton>
          <PrimaryButton disabled={wish.trim() === ""} onClick={search}>
            Find recipes
          </PrimaryButton>
        </>
      }
    >
      <p className="pv-body-muted">
        Tell Provendi what you would like to make. Your browser will show matching recipes for you to open and inspect.
      </p>
      <TextField
        label="What recipe would you like to find?"
        data-dialog-initial-focus=""
        placeholder="For example, chicken pie"
        value={wish}
        onKeyDown={(event) => {
          if (event.key === "Enter" && !event.nativeEvent.isComposing) search();
        }}
        onChange={(text) => {
          setWish(text);
          setHasSearched(false);
        }}
      />
      <SearchSteps hasSearched={hasSearched} />
      <SecondaryButton fullWidth onClick={onPasteLink}>
        Paste a recipe link instead
      </SecondaryButton>
    </ModalDialog>
  );
}
