import { Monitor, Smartphone, Tablet, Unlink } from "lucide-react";
import { DEVICE_ROLE_LABELS, type DeviceKind, nameOtherDevice } from "../../../device/deviceProfile";
import { IconButton, Notice, SecondaryButton, SectionCard, SectionHeader } from "../../../shell/ui";
import type { ListedDevice } from "../../service/protocol";
import type { HouseholdDevicesLoadState } from "./useHouseholdDevices";

const ICONS: Readonly<Record<DeviceKind, typeof Monitor>> = {
  desktop: Monitor,
  tablet: Tablet,
  phone: Smartphone,
  unknown: Smartphone,
};

type HouseholdDevicesListProps = {
  state: HouseholdDevicesLoadState;
  currentDeviceId: string;
  /** What the household's card says already. */
  toldError: string | undefined;
  onRetry: () => void;
  /** Only the home device takes others out. */
  onRevoke: ((device: ListedDevice) => void) | null;
};

/** Whether another one of these devices goes by the same name. */
export function hasNamesake({ deviceId, displayName }: ListedDevice, devices: readonly ListedDevice[]): boolean {
  return devices.some((other) => other.deviceId !== deviceId && other.displayName === displayName);
}

export function HouseholdDevicesList({
  state,
  currentDeviceId,
  toldError,
  onRetry,
  onRevoke,
}: HouseholdDevicesListProps) {
  const { devices, status, errorMessage } = state;
  const others = devices.filter(({ deviceId }) => deviceId !== currentDeviceId);
  const isLoading = status === "idle" || status === "loading";
  return (
    <SectionCard className="pv-list-card">
      <SectionHeader title="Household Devices" />
      <div className="pv-list" aria-live="polite" aria-busy={isLoading}>
        {devices.map((device) => {
          const { deviceId, deviceKind, displayName, isHouseholdOwner, linkedAt } = device;
          const role = device.role === "home-base" ? "full" : device.role;
          const Icon = ICONS[deviceKind] ?? Smartphone;
          const isThis = deviceId === currentDeviceId;
          const name = isThis ? displayName : nameOtherDevice(displayName);
          const joined = !isThis && hasNamesake(device, others) ? new Date(linkedAt).toLocaleString() : undefined;
          const revokeLabel = `Revoke ${joined ? `${name}, joined ${joined}` : name}`;
          return (
            <div key={deviceId} className="pv-row pv-device">
              <Icon aria-hidden="true" />
              <span className="pv-row-text">
                <strong>{isThis ? `${name} (this device)` : name}</strong>
                <small>
                  {DEVICE_ROLE_LABELS[isHouseholdOwner ? "home-base" : role]} · {joined ? `Joined ${joined}` : "Active"}
                </small>
              </span>
              {!isThis && onRevoke && (
                <IconButton aria-label={revokeLabel} title={revokeLabel} onClick={() => onRevoke(device)}>
                  <Unlink />
                </IconButton>
              )}
            </div>
          );
        })}
        {isLoading && devices.length === 0 && <p className="pv-body-muted">Loading household devices…</p>}
      </div>
      {status === "error" && (
        <Notice tone="danger">
          <div>
            <strong>Household devices could not be loaded.</strong>
            {errorMessage !== toldError && <p>{errorMessage}</p>}
          </div>
          <SecondaryButton onClick={onRetry}>Retry</SecondaryButton>
        </Notice>
      )}
    </SectionCard>
  );
}
