import { ModalDialog, PrimaryButton, SecondaryButton } from "../../shell/ui";

export interface FirstRecipeSavedDialogProps {
  readonly onGoHome: () => void;
  readonly onViewRecipe: () => void;
  readonly onClose: () => void;
}

export default function FirstRecipeSavedDialog({ onGoHome, onViewRecipe, onClose }: FirstRecipeSavedDialogProps) {
  return (
    <ModalDialog
      open
      title="Your first recipe is saved"
      onClose={onClose}
      footer={
        <>
          <SecondaryButton onClick={onGoHome}>Go to Home</SecondaryButton>
          <PrimaryButton onClick={onViewRecipe}>View my recipe</PrimaryButton>
        </>
      }
    >
      <p>
        <strong>Well done.</strong> The recipe is safely stored in My Recipes.
      </p>
      <p>
        Open it to check what you can cook with your pantry, or return Home. You can add more ingredients and recipes at
        any time.
      </p>
    </ModalDialog>
  );
}
