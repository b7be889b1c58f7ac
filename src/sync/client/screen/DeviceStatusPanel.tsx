import { Inbox } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import { useKept } from "../../../shell/kept";
import { nativeUpdates } from "../../../shell/native/updates/nativeUpdates";
import type { Page } from "../../../shell/pagePart";
import { PrimaryButton, SecondaryButton, useClosingOutside } from "../../../shell/ui";
import { checkNow, webVersionStatus } from "../../../shell/updates/webVersionCheck";
import { describeDeviceStatus } from "../status/deviceStatus";
import { shownStatus } from "../status/shownStatus";
import { readStatusInputs, runDeviceStatusAction, statusWork } from "../status/statusActions";
import { isSyncAllowed } from "../versionGate";

const MARK = ".pv-device-status";

/** Whether this device is up to date, what waits, and the one thing to do about it. */
export default function DeviceStatusPanel({ page, onClose }: { page: Page; onClose: () => void }) {
  const panel = useRef<HTMLElement>(null);
  const status = useDeviceStatus(page);
  const seconds = useSecondsOf(status.isBusy);
  const { linked } = page.data.getState().syncStatus;

  useClosingOutside(panel, onClose, MARK);
  useEffect(() => panel.current?.focus(), []);
  // A server that was away may be back, and until that is known nothing is shared.
  useEffect(() => {
    const { state } = page.kept.get(webVersionStatus);
    if (state === "offline" || state === "unavailable") void checkNow(page);
  }, [page]);
  // Whoever opens it wants to know how things stand now. That may have to wait until the app's version is known.
  const hasAsked = useRef(false);
  const mayAsk = linked && !status.isBusy && isSyncAllowed(page);
  useEffect(() => {
    if (!mayAsk || hasAsked.current) return;
    hasAsked.current = true;
    runDeviceStatusAction(page, "sync");
  }, [mayAsk, page]);

  const run = () => {
    hasAsked.current = true;
    panel.current?.focus();
    if (status.button) runDeviceStatusAction(page, status.button.action);
  };
  return (
    <section
      ref={panel}
      className="pv-status-panel"
      role="dialog"
      aria-label="Device status"
      tabIndex={-1}
      onKeyDown={(event) => {
        if (event.key !== "Escape") return;
        event.stopPropagation();
        onClose();
        document.querySelector<HTMLElement>(MARK)?.focus();
      }}
      onBlur={({ relatedTarget, currentTarget }) => {
        const isLeft = relatedTarget instanceof Element && !currentTarget.contains(relatedTarget);
        if (isLeft && !relatedTarget.closest(MARK)) onClose();
      }}
    >
      <h2>{status.heading}</h2>
      {status.isBusy && (
        <p className="pv-working" role="status">
          <span className="pv-button-spinner" aria-hidden="true" />
          {status.progress === status.heading ? "Please wait" : status.progress.replace(/…$/, "")}
          {seconds > 0 ? ` — elapsed: ${seconds} seconds` : "…"}
        </p>
      )}
      {status.error && (
        <p className="pv-field-error" role="alert">
          {status.error}
        </p>
      )}
      <p>{status.webLine}</p>
      {status.nativeLine && <p>{status.nativeLine}</p>}
      <hr />
      <div>
        <strong>{status.sharing?.title ?? "Household sharing is not set up"}</strong>
        <p className="pv-body-muted">
          {status.sharing?.detail ??
            "This device can be up to date without household sharing. Open Devices & Sync when you want to link it."}
        </p>
        {status.counts && <p className="pv-body-muted">{status.counts}</p>}
      </div>
      {status.button && (
        <PrimaryButton disabled={status.isBlocked} onClick={run}>
          {status.button.label}
        </PrimaryButton>
      )}
      {page.actions.openScanInbox && (
        <SecondaryButton
          className="pv-compact"
          aria-haspopup="dialog"
          onClick={() => {
            document.querySelector<HTMLElement>(MARK)?.focus();
            onClose();
            page.actions.openScanInbox?.();
          }}
        >
          <Inbox />
          Scanned Product Inbox
        </SecondaryButton>
      )}
      <SecondaryButton
        className="pv-compact"
        onClick={() => {
          onClose();
          page.navigateToScreen("devices-sync");
        }}
      >
        Devices & Sync
      </SecondaryButton>
    </section>
  );
}

function useDeviceStatus(page: Page) {
  // Each of these redraws the panel; what they say is read together.
  useStore(page.data, (data) => data.syncStatus);
  useStore(page.data, (data) => data.settings);
  useKept(page, webVersionStatus);
  useKept(page, nativeUpdates);
  const { error } = useStore(statusWork);
  const { tone } = useStore(shownStatus);
  return { ...describeDeviceStatus(readStatusInputs(page), tone === "green"), error: error?.message };
}

/** How long it has been so, in whole seconds. */
function useSecondsOf(isBusy: boolean): number {
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    if (!isBusy) return;
    const timer = setInterval(() => setSeconds((count) => count + 1), 1000);
    return () => {
      clearInterval(timer);
      setSeconds(0);
    };
  }, [isBusy]);
  return seconds;
}
