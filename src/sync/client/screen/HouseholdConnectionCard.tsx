import { House, Smartphone } from "lucide-react";
import type { DeviceProfile } from "../../../device/deviceProfile";
import { type ChipTone, PrimaryButton, SectionCard, SectionHeader, StatusBadge } from "../../../shell/ui";
import type { SyncStatusSummary } from "../syncStatus";

export type HouseholdConnectionCardProps = {
  profile: DeviceProfile;
  status: SyncStatusSummary;
  onOpenDevicesAndSync: () => void;
};

/** What this device is to its household, among the other things that it is connected to. */
export function HouseholdConnectionCard({ profile, status, onOpenDevicesAndSync }: HouseholdConnectionCardProps) {
  const isAlone = profile.deploymentMode === "standalone";
  return (
    <SectionCard>
      <SectionHeader
        icon={<House />}
        title="Provendi & Household"
        subtitle="Your device and household connection"
        action={<StatusBadge {...describe(isAlone, status)} />}
      />
      <div>
        <strong>{isAlone ? "Independent device" : status.householdName || "Provendi Household"}</strong>
        <p className="pv-body-muted">Device: {profile.displayName}</p>
      </div>
      <PrimaryButton onClick={onOpenDevicesAndSync}>
        <Smartphone /> Manage Devices & Sync
      </PrimaryButton>
    </SectionCard>
  );
}

const CONNECTIONS: Readonly<Record<SyncStatusSummary["connectionState"], { label: string; tone: ChipTone }>> = {
  "not-configured": { label: "Needs setup", tone: "neutral" },
  offline: { label: "Offline", tone: "neutral" },
  syncing: { label: "Synchronizing", tone: "info" },
  "up-to-date": { label: "Connected", tone: "success" },
  "needs-attention": { label: "Needs attention", tone: "warning" },
};

function describe(isAlone: boolean, { linked, connectionState }: SyncStatusSummary) {
  if (isAlone) return { label: "Independent", tone: "neutral" } as const;
  return linked ? CONNECTIONS[connectionState] : ({ label: "Not connected", tone: "neutral" } as const);
}
