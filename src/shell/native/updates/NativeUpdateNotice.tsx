/*
 * Renders what describeNativeUpdate says of the update state, or nothing when it returns null.
 * Either button calls downloadUpdate, and installing blocks a second request.
 */
import { RefreshCw } from "lucide-react";
import { PrimaryButton, SecondaryButton } from "../../ui";
import { describeNativeUpdate } from "./describeUpdate";
import type { NativeUpdates } from "./nativeUpdates";

/** Offers the newer version of the installed app. */
export default function NativeUpdateNotice({ updates }: { updates: NativeUpdates }) {
  const notice = describeNativeUpdate(updates);
  if (!notice) return null;
  const { installing, downloadUpdate } = updates;
  // Only the primary button shows busyLabel; the secondary one is merely disabled while
  // installing. An urgent notice gets the alert role instead of status.
  const { heading, text, button, busyLabel, isSecondary, isUrgent } = notice;
  return (
    <div className="pv-notice pv-tone-info" role={isUrgent ? "alert" : "status"}>
      <RefreshCw />
      <div>
        <strong>{heading}</strong>
        <p>{text}</p>
      </div>
      {isSecondary ? (
        <SecondaryButton disabled={installing} onClick={downloadUpdate}>
          {button}
        </SecondaryButton>
      ) : (
        <PrimaryButton loading={installing} loadingLabel={busyLabel} onClick={downloadUpdate}>
          {button}
        </PrimaryButton>
      )}
    </div>
  );
}
