import { readDeviceProfile } from "../../../device/deviceProfile";
import { getNativeShellMode, isBridge } from "../../../shell/native/shellMode";
import { normalizeDeviceName } from "../deviceNames";

/** Whether the app around the page finds other devices on the home Wi-Fi. It loads with the first page. */
export function hasHomeWifi(): boolean {
  return (
    getNativeShellMode() !== null &&
    globalThis.ProvendiAIConnectVersion === 2 &&
    isBridge(globalThis.ProvendiAIConnection) &&
    window.top === window
  );
}

export function tellApp(type: string, members: object = {}): void {
  if (hasHomeWifi()) globalThis.ProvendiAIConnection?.postMessage(JSON.stringify({ v: 2, type, ...members }));
}

/** Says which device this is, alone or as the wish to connect it. */
export function introduceDevice(type: "descriptor" | "connect"): void {
  const { displayName, deviceId, linkedHouseholdId } = readDeviceProfile();
  tellApp(type, {
    deviceName: normalizeDeviceName(displayName),
    browserDeviceId: deviceId,
    ...(linkedHouseholdId && { householdId: linkedHouseholdId }),
  });
}
