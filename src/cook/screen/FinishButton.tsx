import { Notice, PrimaryButton, SecondaryButton } from "../../shell/ui";
import type { Finishing } from "./useFinishing";

type FinishButtonProps = {
  label: string;
  isSolid: boolean;
  isMade: boolean;
  finishing: Finishing;
  onFinish: () => void;
};

/** Says beside itself what goes wrong: elsewhere it would be out of sight. */
export function FinishButton({ label, isSolid, isMade, finishing, onFinish }: FinishButtonProps) {
  const Button = isSolid ? PrimaryButton : SecondaryButton;
  return (
    <>
      {finishing.isSaving && <p role="status">Please wait — saving cooking and updating shopping.</p>}
      {finishing.error && finishing.dialog?.kind !== "review" && <Notice tone="danger">{finishing.error}</Notice>}
      <Button
        fullWidth
        disabled={isMade}
        loading={finishing.isSaving}
        loadingLabel="Saving cooking…"
        onClick={onFinish}
      >
        {isMade ? "Cooking saved" : label}
      </Button>
    </>
  );
}
