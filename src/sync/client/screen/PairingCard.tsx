import { Cable, X } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { useCode } from "../../../shell/frame/useCode";
import { findPublicAddress } from "../../../shell/publicAddress";
import { SecondaryButton, SectionCard, SectionHeader } from "../../../shell/ui";
import { JOINING_REPLACES } from "../../service/protocol";
import { BEGIN_ANEW, cancelProvendiPairingInvite, createProvendiPairingInvite, HOME_BASE_INVITES } from "../devices";
import { buildJoinHouseholdLink } from "../pairingLink";
import type { OpenPairingCode } from "../syncStatus";
import { hasUsbSetup } from "../usbSetup";
import type { HouseholdActions } from "./useHouseholdActions";

const loadQrCode = () => import("./PairingQrCode");
const loadUsbSetup = () => import("./UsbHouseholdSetupDialog");

type PairingCardProps = {
  openCode: OpenPairingCode | null;
  /** Only the home device makes codes. */
  mayInvite: boolean;
  /** What the household's card says already. It may tell how to begin anew. */
  toldError: string | undefined;
  actions: HouseholdActions;
  /** A device at this computer's cable has joined. */
  onJoinedByUsb: () => void;
};

/** Lets another device join. */
export function PairingCard({ openCode, mayInvite, toldError, actions, onJoinedByUsb }: PairingCardProps) {
  const { running, isAllowed, runIfCurrent } = actions;
  const [isUsbOpen, setUsbOpen] = useState(false);
  const isExpired = useExpiry(openCode?.expiresAt);
  return (
    <SectionCard data-setting-id="pairing-code">
      <SectionHeader
        title="Pair Another Device"
        action={
          mayInvite && (
            <SecondaryButton
              className="pv-compact"
              disabled={!isAllowed || running !== null}
              loading={running === "invite"}
              loadingLabel="Creating"
              onClick={() =>
                runIfCurrent(
                  "invite",
                  createProvendiPairingInvite,
                  "One-use pairing code created. It expires after 30 minutes.",
                )
              }
            >
              New code
            </SecondaryButton>
          )
        }
      />
      {openCode && !isExpired ? (
        <InvitationCode code={openCode}>
          <SecondaryButton
            className="pv-compact"
            disabled={running !== null}
            onClick={() =>
              runIfCurrent(
                "cancel",
                cancelProvendiPairingInvite,
                "The pairing code was cancelled and can no longer be used.",
              )
            }
          >
            <X /> Cancel code
          </SecondaryButton>
        </InvitationCode>
      ) : mayInvite ? (
        <p className="pv-body-muted">
          {findPublicAddress() ? ONE_CODE_EACH : `${ONE_CODE_EACH} ${ONLY_THIS_COMPUTER}`}
        </p>
      ) : (
        <>
          <p className="pv-body-muted">{HOME_BASE_INVITES}</p>
          {!toldError?.includes(JOINING_REPLACES) && (
            <details className="pv-details">
              <summary>Is it gone for good?</summary>
              <p className="pv-details-body">{BEGIN_ANEW}</p>
            </details>
          )}
        </>
      )}
      {mayInvite && hasUsbSetup() && (
        <SecondaryButton disabled={!isAllowed || running !== null} onClick={() => setUsbOpen(true)}>
          <Cable /> Set up through USB
        </SecondaryButton>
      )}
      {isUsbOpen && <UsbSetup onClose={() => setUsbOpen(false)} onCompleted={onJoinedByUsb} />}
    </SectionCard>
  );
}

function UsbSetup(props: { onClose: () => void; onCompleted: () => void }) {
  const { code: Dialog } = useCode(loadUsbSetup);
  return Dialog ? <Dialog {...props} /> : null;
}

const ONE_CODE_EACH = "Each device needs a code of its own.";
/** Said where there is no address for other devices. */
export const ONLY_THIS_COMPUTER =
  "So far only browsers on this computer can open Provendi. Its README tells how phones can.";

/** A code that another device may join with, and how it does. */
export function InvitationCode({ code, children }: { code: OpenPairingCode; children?: ReactNode }) {
  const address = findPublicAddress();
  return (
    <div className="pv-invitation">
      {address && <QrCode code={code.pairingCode} origin={address} />}
      <div>
        <strong className="pv-code">{code.pairingCode}</strong>
        {address ? (
          <p>
            {ONE_CODE_EACH} Point its camera at this one, or open <b>{address}</b> there, choose Connected household
            device and type it.
          </p>
        ) : (
          <p>
            {ONE_CODE_EACH} {ONLY_THIS_COMPUTER}
          </p>
        )}
        <div className="pv-toolbar">
          <p className="pv-body-muted pv-grow">Expires {formatTime(code.expiresAt)}</p>
          {children}
        </div>
      </div>
    </div>
  );
}

function QrCode({ code, origin }: { code: string; origin: string }) {
  const { code: PairingQrCode } = useCode(loadQrCode);
  return (
    <div className="pv-pairing-qr">
      {PairingQrCode && (
        <PairingQrCode value={buildJoinHouseholdLink(code, origin)} label={`Join household with code ${code}`} />
      )}
    </div>
  );
}

/** Whether the time has come, told at that very moment. */
export function useExpiry(expiresAt = ""): boolean {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setTimeout(() => setNow(Date.now()), Math.max(0, Date.parse(expiresAt) - Date.now()));
    return () => clearTimeout(timer);
  }, [expiresAt]);
  return Date.parse(expiresAt) <= now;
}

function formatTime(time: string): string {
  return new Date(time).toLocaleTimeString(undefined, { hour: "2-digit", minute: "2-digit" });
}
