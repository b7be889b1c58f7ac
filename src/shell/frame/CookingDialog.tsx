import { useStore } from "zustand";
import type { CookOpening } from "../cookOpening";
import { ModalDialog, SecondaryButton } from "../ui";

const TITLES = {
  checking: "Opening cooking",
  refused: "Cooking could not open",
  excluded: "Recipe excluded from cooking",
};

/** Says how the opening of cook mode stands. */
export function CookingDialog({ cooking }: { cooking: CookOpening }) {
  const now = useStore(cooking.state);
  if (now.step === "closed") return null;
  return (
    <ModalDialog
      open
      title={TITLES[now.step]}
      onClose={cooking.close}
      footer={<SecondaryButton onClick={cooking.close}>{now.step === "checking" ? "Cancel" : "Close"}</SecondaryButton>}
    >
      <p role="status">{now.step === "checking" ? "Checking this recipe before cooking…" : now.text}</p>
    </ModalDialog>
  );
}
