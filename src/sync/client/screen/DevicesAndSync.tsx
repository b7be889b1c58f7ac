import { type ReactNode, useState } from "react";
import { type DeviceProfile, nameOtherDevice } from "../../../device/deviceProfile";
import type { WebVersionStatus } from "../../../shell/release";
import { ConfirmationDialog, Notice, ScreenMessage, SecondaryButton } from "../../../shell/ui";
import type { UpdateCheck } from "../../../shell/updates/updateCheck";
import type { ListedDevice } from "../../service/protocol";
import { revokeProvendiHouseholdDevice } from "../devices";
import { hasHomeWifi } from "../homeWifi/appBridge";
import { syncProvendiHousehold } from "../householdSync";
import { deleteProvendiHousehold, LEAVING_ALONE, UnconfirmedDepartureError, unlinkProvendiHousehold } from "../leaving";
import { agreeToSharedKitchen } from "../membership";
import type { HouseholdInvitation } from "../pairingLink";
import { setAsideDamagedRecovery } from "../recoveryMarkers";
import type { OpenPairingCode, SyncStatusSummary } from "../syncStatus";
import { describeProvendiSyncResult } from "../syncTexts";
import { HOUSEHOLD_PAUSED } from "../versionGate";
import { ConnectionCard } from "./ConnectionCard";
import { DeleteHouseholdDialog } from "./DeleteHouseholdDialog";
import HomeWifiCard from "./HomeWifiCard";
import { HouseholdDevicesList, hasNamesake } from "./HouseholdDevicesList";
import { PairingCard } from "./PairingCard";
import { SetupCard } from "./SetupCard";
import { ThisDeviceCard } from "./ThisDeviceCard";
import { useHouseholdActions } from "./useHouseholdActions";
import { useHouseholdDevices } from "./useHouseholdDevices";

export type DevicesAndSyncProps = {
  profile: DeviceProfile;
  status: SyncStatusSummary;
  openCode: OpenPairingCode | null;
  release: WebVersionStatus;
  /** What the address has invited this device to. */
  invitation: HouseholdInvitation | null;
  onInvitationUsed: () => void;
  updates: UpdateCheck;
  /** The guided setup asks what the device is for. */
  onRunSetup: () => void;
};

type Asking =
  | { readonly about: "join"; readonly join: () => unknown }
  | { readonly about: "agree" }
  | { readonly about: "delete" }
  | { readonly about: "unlink" }
  | { readonly about: "unlink-alone" }
  | { readonly about: "revoke"; readonly device: ListedDevice };

/** How this device belongs to its household, and who else does. */
export function DevicesAndSync({
  profile,
  status,
  openCode,
  release,
  invitation,
  onInvitationUsed,
  updates,
  onRunSetup,
}: DevicesAndSyncProps) {
  const { linked } = status;
  // One that was taken out is linked until its user has seen why, and knows nothing of the household any more.
  const isMember = linked && !status.lockedOut;
  const isByWifi = hasHomeWifi();
  const householdName = status.householdName || "Provendi Household";
  const actions = useHouseholdActions(release, profile.syncTransport, status.lastError);
  const devices = useHouseholdDevices({
    isWanted: isMember && actions.isAllowed,
    isExpecting: openCode !== null,
    lastSyncAt: status.lastSyncAt,
  });
  const [asking, setAsking] = useState<Asking | null>(null);
  const own = devices.state.devices.find(({ deviceId }) => deviceId === profile.deviceId);
  const others = devices.state.devices.filter((device) => device !== own);
  const isOwner = own?.isHouseholdOwner;
  // Until the list has come, the device's own note tells.
  const seemsOwner = isOwner ?? profile.role === "home-base";

  const unlink = async (withoutService = false) => {
    try {
      return DEPARTED[(await unlinkProvendiHousehold({ withoutService })).remoteRevocation];
    } catch (error) {
      if (error instanceof UnconfirmedDepartureError) setAsking({ about: "unlink-alone" });
      throw error;
    }
  };
  const confirm = () => {
    setAsking(null);
    switch (asking?.about) {
      case "join":
        return asking.join();
      case "agree":
        return actions.runIfCurrent("sync", shareKitchen, "");
      case "unlink":
      case "unlink-alone":
        return actions.runUnlessOutdated("unlink", () => unlink(asking.about === "unlink-alone"), "");
      case "delete":
        return actions.runUnlessOutdated("delete", deleteProvendiHousehold, DELETED);
      case "revoke": {
        const revoke = async () => {
          await revokeProvendiHouseholdDevice(asking.device.deviceId);
          await devices.load();
        };
        return actions.runIfCurrent("revoke", revoke, "The device was revoked from this household.");
      }
    }
  };
  const question = asking && asking.about !== "delete" ? ask(asking, others) : null;

  return (
    <>
      {actions.isRecoveryDamaged && (
        <Notice tone="warning">
          <div>
            <strong>An interrupted household connection can't be finished</strong>
            <p>
              What this device noted about it is damaged, and keeps it from joining or leaving a household. Put it aside
              to go on. A device may then remain in the household's list.
            </p>
          </div>
          <SecondaryButton
            className="pv-compact"
            onClick={() => actions.run("set-aside", setAsideDamagedRecovery, "The damaged note was put aside.")}
          >
            Put it aside
          </SecondaryButton>
        </Notice>
      )}
      {!actions.isAllowed && HOUSEHOLD_PAUSED[release.state] && (
        <Notice tone="neutral" role="note">
          <div>{HOUSEHOLD_PAUSED[release.state]}</div>
        </Notice>
      )}
      {linked && invitation && (
        <Notice tone="info" dismissLabel="Dismiss invitation" onDismiss={onInvitationUsed}>
          <div>
            {isMember
              ? `This device already belongs to ${householdName}. Unlink it first if it should join another household.`
              : "Unlink this device first. Its new code is then filled in."}
          </div>
        </Notice>
      )}
      <div className="pv-columns">
        <div className="pv-stack">
          {isByWifi && <HomeWifiCard isLinked={linked} />}
          {linked ? (
            <>
              <ConnectionCard
                profile={profile}
                status={status}
                isCutOff={!actions.isAllowed && (release.state === "offline" || release.state === "unavailable")}
                actions={actions}
                isOwner={isOwner === true}
                onAgree={status.awaitsAgreement ? () => setAsking({ about: "agree" }) : null}
                onUnlink={() => setAsking({ about: "unlink" })}
                onDelete={() => setAsking({ about: "delete" })}
              />
              {/* Not before it is known who makes codes. */}
              {!isByWifi && isMember && (seemsOwner || isOwner === false) && (
                <PairingCard
                  openCode={openCode}
                  mayInvite={seemsOwner}
                  toldError={status.lastError}
                  actions={actions}
                  onJoinedByUsb={() => {
                    void devices.load();
                    actions.say("The Android device joined this household through the USB setup assistant.");
                  }}
                />
              )}
            </>
          ) : (
            // Whoever was invited by a code joins by it also where the app has another way.
            (!isByWifi || invitation) && (
              <SetupCard
                profile={profile}
                invitation={invitation}
                actions={actions}
                onInvitationUsed={onInvitationUsed}
                onJoin={(join) => setAsking({ about: "join", join })}
              />
            )
          )}
        </div>
        <div className="pv-stack">
          {isMember && actions.isAllowed && (
            <HouseholdDevicesList
              state={devices.state}
              currentDeviceId={profile.deviceId}
              toldError={status.lastError}
              onRetry={devices.load}
              onRevoke={isOwner ? (device) => setAsking({ about: "revoke", device }) : null}
            />
          )}
          <ThisDeviceCard
            profile={profile}
            linked={linked}
            isByWifi={isByWifi}
            isOwner={seemsOwner}
            release={release}
            actions={actions}
            updates={updates}
            onRenamed={devices.load}
            onUnlink={() => setAsking({ about: "unlink" })}
            onRunSetup={onRunSetup}
          />
        </div>
      </div>
      {question && (
        <ConfirmationDialog open destructive {...question} onCancel={() => setAsking(null)} onConfirm={confirm} />
      )}
      {asking?.about === "delete" && (
        <DeleteHouseholdDialog
          householdName={status.householdName}
          onCancel={() => setAsking(null)}
          onConfirm={confirm}
        />
      )}
      <ScreenMessage outcome={actions.outcome} dismissLabel="Dismiss message" onDismiss={() => actions.say("")} />
    </>
  );
}

async function shareKitchen(): Promise<string> {
  await agreeToSharedKitchen();
  return describeProvendiSyncResult(await syncProvendiHousehold());
}

const DELETED =
  "The household and all synchronized household data were permanently deleted. This device is now standalone.";

const UNSURE = "Another device has the same name. To be sure, first type a Device Name on one of them.";

const DEPARTED = {
  confirmed: "This device now uses Provendi independently.",
  "already-revoked": "This device had already been revoked and is now cleared locally. It is ready to pair again.",
  unconfirmed:
    "This device is cleared locally and ready to pair again. If it still appears on the home base, revoke it there.",
};

function ask(
  asking: Exclude<Asking, { about: "delete" }>,
  others: readonly ListedDevice[],
): {
  title: string;
  message: ReactNode;
  confirmLabel: string;
} {
  switch (asking.about) {
    case "join":
    case "agree":
      return {
        title: "Join This Household?",
        message:
          "The household's pantry, recipes, books, occasions, shopping, shops, prices, and shared settings will replace that content on this device. This device's identity, appearance, voice, and role stay local. Make a full backup first if this device has household content you need to keep.",
        confirmLabel: "Join Household",
      };
    case "unlink":
      return {
        title: "Unlink This Device?",
        message:
          "Household content stays on this device, but it will stop synchronizing until it is paired again. The device registration will be revoked. This does not delete the remote household or its synchronized data. If this is the household's only linked device, Unlink is refused; pair another device first or choose Delete household.",
        confirmLabel: "Unlink",
      };
    case "unlink-alone":
      return LEAVING_ALONE;
    case "revoke": {
      const effect = `${nameOtherDevice(asking.device.displayName)} will no longer be allowed to pull or push household records. Its local content is not deleted.`;
      return {
        title: "Revoke Household Device?",
        message: hasNamesake(asking.device, others) ? `${effect} ${UNSURE}` : effect,
        confirmLabel: "Revoke",
      };
    }
  }
}
