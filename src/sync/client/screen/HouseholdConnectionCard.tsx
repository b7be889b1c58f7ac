import { House, RefreshCw } from "lucide-react";
import { countOf } from "../../../base/text";
import type { DeviceProfile } from "../../../device/deviceProfile";
import type { HouseholdSyncPreference } from "../../../device/syncPreference";
import {
  type ChipTone,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  StatusBadge,
} from "../../../shell/ui";
import type { SyncStatusSummary } from "../syncStatus";
import { HouseholdSyncSettingsCard } from "./HouseholdSyncSettingsCard";

export type HouseholdConnectionCardProps = {
  profile: DeviceProfile;
  status: SyncStatusSummary;
  preference: HouseholdSyncPreference;
  onPreferenceChange: (preference: HouseholdSyncPreference) => Promise<unknown>;
  onOpenDevicesAndSync: () => void;
  onRunSetup: () => void;
};

/** What this device is to its household, among the other things that it is connected to. */
export function HouseholdConnectionCard({
  profile,
  status,
  preference,
  onPreferenceChange,
  onOpenDevicesAndSync,
  onRunSetup,
}: HouseholdConnectionCardProps) {
  const isAlone = profile.deploymentMode === "standalone";
  return (
    <SectionCard aria-label="household connection controls">
      <SectionHeader
        icon={<House />}
        title="Provendi & Household"
        subtitle="Your device and household connection"
        action={<StatusBadge {...describeBadge(isAlone, status)} />}
      />
      <div>
        <strong>{isAlone ? "Independent device" : status.householdName || "Provendi Household"}</strong>
        <p>Device: {profile.displayName}</p>
        <p className="pv-body-muted">{describeConnection(isAlone, status, preference)}</p>
      </div>
      {!isAlone && (
        <ul className="pv-body-muted">
          <li>Last update: {describeLastSync(status.lastSyncAt)}</li>
          <li>{countOf(status.pendingRecords, "change")} waiting to sync</li>
          <li>{countOf(status.conflictCount, "change")} could not be combined automatically</li>
        </ul>
      )}
      <PrimaryButton onClick={onOpenDevicesAndSync}>
        <RefreshCw /> Manage Devices & Sync
      </PrimaryButton>
      <SecondaryButton onClick={onRunSetup}>Run Device Setup</SecondaryButton>
      <HouseholdSyncSettingsCard preference={preference} onSave={onPreferenceChange} />
    </SectionCard>
  );
}

/** The card in two sentences. */
export function describeHousehold({
  profile,
  status,
  preference,
}: Pick<HouseholdConnectionCardProps, "profile" | "status" | "preference">): string {
  const isAlone = profile.deploymentMode === "standalone";
  return `${describeBadge(isAlone, status).label}. ${describeConnection(isAlone, status, preference)}`;
}

function describeConnection(
  isAlone: boolean,
  { linked, connectionState, lastError }: SyncStatusSummary,
  { mode }: HouseholdSyncPreference,
): string {
  if (isAlone) return "This device keeps its Provendi records locally and does not require a Provendi login.";
  if (!linked) return "This device is set for household use but still needs to be linked.";
  if (connectionState === "needs-attention") return lastError || "The household connection needs attention.";
  if (connectionState === "offline") return "Household changes stay saved here while this device is offline.";
  return MODES[mode];
}

const MODES: Readonly<Record<HouseholdSyncPreference["mode"], string>> = {
  automatic: "This device checks for household changes in the background while Provendi is open.",
  manual: "Automatic household checks are off on this device. Select Sync now to share changes when you choose.",
  paused: "Do not disturb has paused automatic household checks on this device. You can still select Sync now.",
};

function describeLastSync(time = ""): string {
  const date = new Date(time);
  return Number.isNaN(date.getTime()) ? "Not synchronized yet" : date.toLocaleString();
}

const CONNECTIONS: Readonly<Record<SyncStatusSummary["connectionState"], { label: string; tone: ChipTone }>> = {
  "not-configured": { label: "Needs setup", tone: "neutral" },
  offline: { label: "Offline", tone: "neutral" },
  syncing: { label: "Synchronizing", tone: "info" },
  "up-to-date": { label: "Connected", tone: "success" },
  "needs-attention": { label: "Needs attention", tone: "warning" },
};

function describeBadge(isAlone: boolean, { linked, connectionState }: SyncStatusSummary) {
  if (isAlone) return { label: "Independent", tone: "neutral" } as const;
  return linked ? CONNECTIONS[connectionState] : ({ label: "Not connected", tone: "neutral" } as const);
}
