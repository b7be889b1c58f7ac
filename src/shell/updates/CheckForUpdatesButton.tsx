import { RefreshCw } from "lucide-react";
import { useState } from "react";
import { hasNativeUpdateBridge, isNativeManagedBuild } from "../native/shellMode";
import type { NativeUpdates } from "../native/updates/nativeUpdates";
import { ModalDialog, PrimaryButton, SecondaryButton } from "../ui";
import type { UpdateCheck, UpdateCheckResult } from "./updateCheck";

/** Asks for a newer release, and says what came of it. */
export function CheckForUpdatesButton({ native, onCheck, onInstall }: UpdateCheck) {
  const [isChecking, setChecking] = useState(false);
  const [result, setResult] = useState<UpdateCheckResult | "ask-the-app">();
  const close = () => setResult(undefined);

  const check = async () => {
    if (isNativeManagedBuild() && !hasNativeUpdateBridge()) return setResult("ask-the-app");
    setChecking(true);
    const answer = await onCheck();
    // An app that brings its own pages isn't updated by a reload.
    const isForeign = answer.state === "update-available" && answer.source === "web" && isNativeManagedBuild();
    setResult(isForeign ? { state: "unavailable" } : answer);
    setChecking(false);
  };

  const answer = result && describeResult(result, native);
  const source = typeof result === "object" && result.state === "update-available" ? result.source : undefined;
  return (
    <>
      <PrimaryButton
        fullWidth
        disabled={native.installing}
        loading={isChecking}
        loadingLabel="Checking for updates"
        onClick={check}
      >
        <RefreshCw />
        Check for updates
      </PrimaryButton>
      {answer && (
        <ModalDialog
          open
          title={answer.title}
          onClose={close}
          footer={
            source ? (
              <>
                <SecondaryButton onClick={close}>Later</SecondaryButton>
                <PrimaryButton
                  onClick={() => {
                    close();
                    onInstall(source);
                  }}
                >
                  {nameInstall(source, native)}
                </PrimaryButton>
              </>
            ) : (
              <PrimaryButton onClick={close}>OK</PrimaryButton>
            )
          }
        >
          <p>{answer.message}</p>
        </ModalDialog>
      )}
    </>
  );
}

function nameInstall(source: "native" | "web", { integratedUpdater }: NativeUpdates): string {
  if (integratedUpdater) return "Install update";
  return source === "native" ? "Download one-time update" : "Yes";
}

function describeResult(result: UpdateCheckResult | "ask-the-app", { integratedUpdater, status }: NativeUpdates) {
  if (result === "ask-the-app") return ASK_THE_APP;
  const isByHand = result.state === "update-available" && result.source === "native" && !integratedUpdater;
  if (!isByHand || !status.platform) return ANSWERS[result.state];
  return { title: ANSWERS["update-available"].title, message: BY_HAND[status.platform] };
}

const ASK_THE_APP = {
  title: "Provendi AI updates",
  message:
    "Open the installed Provendi AI app from its blue icon to check for updates. Older AI versions need this development update installed once to enable the in-app updater. Your saved kitchen is kept.",
};

const BY_HAND = {
  windows:
    "This installed version needs one final manual update. Windows will ask where to save Provendi Setup. Choose Save, open the saved Setup file, and approve Install. After this, future updates stay inside Provendi.",
  android:
    "This installed version needs one final manual update. Android will open Downloads. Tap the new Provendi APK, approve Install, and return to Provendi. After this, future updates use the guided updater.",
};

const ANSWERS: Readonly<Record<UpdateCheckResult["state"], { title: string; message: string }>> = {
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
