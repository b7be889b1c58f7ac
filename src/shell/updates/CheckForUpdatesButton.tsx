import { RefreshCw } from "lucide-react";
import { useState } from "react";
import { ModalDialog, PrimaryButton, SecondaryButton } from "../ui";
import type { UpdateCheckResult } from "./updateCheck";

type CheckForUpdatesButtonProps = { onCheck: () => Promise<UpdateCheckResult>; onInstall: () => void };

/** Asks for a newer release, and says what came of it. */
export function CheckForUpdatesButton({ onCheck, onInstall }: CheckForUpdatesButtonProps) {
  const [isChecking, setChecking] = useState(false);
  const [result, setResult] = useState<UpdateCheckResult>();
  const close = () => setResult(undefined);

  const check = async () => {
    setChecking(true);
    setResult(await onCheck());
    setChecking(false);
  };
  const install = () => {
    close();
    onInstall();
  };

  return (
    <>
      <PrimaryButton fullWidth loading={isChecking} loadingLabel="Checking for updates" onClick={check}>
        <RefreshCw />
        Check for updates
      </PrimaryButton>
      {result && (
        <ModalDialog
          open
          title={ANSWERS[result].title}
          onClose={close}
          footer={
            result === "update-available" ? (
              <>
                <SecondaryButton onClick={close}>Later</SecondaryButton>
                <PrimaryButton onClick={install}>Yes</PrimaryButton>
              </>
            ) : (
              <PrimaryButton onClick={close}>OK</PrimaryButton>
            )
          }
        >
          <p>{ANSWERS[result].message}</p>
        </ModalDialog>
      )}
    </>
  );
}

const ANSWERS: Readonly<Record<UpdateCheckResult, { title: string; message: string }>> = {
  "update-available": {
    title: "Update available",
    message: "Update available, do you want to install it now?",
  },
  current: { title: "Provendi is up to date", message: "No updates available, Provendi is up to date." },
  offline: {
    title: "Update check unavailable",
    message:
      "Provendi could not check for updates because this device is offline. Please connect to the internet and try again.",
  },
  unavailable: {
    title: "Update check unavailable",
    message: "Provendi could not check for updates right now. Please try again later.",
  },
};
