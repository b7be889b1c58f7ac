import { useEffect, useRef, useState } from "react";
import { messageOf } from "../../../base/errors";
import { collapseSpaces, countOf } from "../../../base/text";
import { ModalDialog, PrimaryButton, Refusal, SecondaryButton, StatusBadge, TextField } from "../../../shell/ui";
import { PAIRING_CODE_VALID_MS } from "../../service/pairingCode";
import { createProvendiPairingInvite, listProvendiHouseholdDevices } from "../devices";
import { isReadyForSetup, requestWindowsUsbHouseholdAction, type UsbAndroidDevice } from "../usbSetup";

type UsbHouseholdSetupDialogProps = { onClose: () => void; onCompleted: () => void };

/** The device that was opened with a code, until it has joined. */
interface Awaited {
  readonly name: string;
  readonly knownIds: readonly string[];
  readonly startedAt: number;
  readonly expiresAt: number;
}

const LONGEST_NAME = 60;
const LOOK_EVERY_MS = 2000;
const CLOCK_DIFFERENCE_MS = 5000;

/** Opens the app on an Android device at this computer's cable, with a code to join the household. */
export default function UsbHouseholdSetupDialog({ onClose, onCompleted }: UsbHouseholdSetupDialogProps) {
  const [devices, setDevices] = useState<readonly UsbAndroidDevice[]>([]);
  const [serial, setSerial] = useState("");
  const [names, setNames] = useState<Readonly<Record<string, string>>>({});
  const [work, setWork] = useState<"scan" | "open">();
  const [awaited, setAwaited] = useState<Awaited>();
  const [status, setStatus] = useState("");
  const [error, setError] = useState("");
  const latestScan = useRef(0);
  const selected = devices.find((device) => device.serial === serial);

  const scan = async () => {
    latestScan.current += 1;
    const own = latestScan.current;
    const isLatest = () => own === latestScan.current;
    setWork("scan");
    setError("");
    setStatus("Checking USB-connected Android devices...");
    try {
      const found = await requestWindowsUsbHouseholdAction({ action: "scan" });
      if (!isLatest()) return;
      const count = countOf(found.length, "USB-connected Android device");
      setDevices(found);
      setNames((typed) => ({
        ...Object.fromEntries(found.map((device) => [device.serial, device.suggestedName])),
        ...typed,
      }));
      setSerial((chosen) =>
        found.some((device) => device.serial === chosen)
          ? chosen
          : ((found.find(isReadyForSetup) ?? found[0])?.serial ?? ""),
      );
      setStatus(found.length > 0 ? `${count} found.` : NONE_FOUND);
    } catch (failure) {
      if (!isLatest()) return;
      setDevices([]);
      setSerial("");
      setStatus("");
      setError(messageOf(failure, "USB-connected devices could not be checked."));
    }
    setWork(undefined);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening looks once
  useEffect(() => {
    void scan();
    return () => {
      latestScan.current += 1;
    };
  }, []);

  const open = async (device: UsbAndroidDevice) => {
    const name = collapseSpaces(names[device.serial] || device.suggestedName)
      .slice(0, LONGEST_NAME)
      .trimEnd();
    if (!name) return setError("Enter the household name to use for this Android device.");
    setWork("open");
    setError("");
    setStatus("Creating a secure one-use household invitation...");
    try {
      const known = await listProvendiHouseholdDevices();
      const { pairingCode } = await createProvendiPairingInvite();
      await requestWindowsUsbHouseholdAction({
        action: "open-pairing",
        serial: device.serial,
        pairingCode,
        deviceName: name,
      });
      setAwaited({
        name,
        knownIds: known.map(({ deviceId }) => deviceId),
        startedAt: Date.now(),
        // By this device's clock, as it is compared with.
        expiresAt: Date.now() + PAIRING_CODE_VALID_MS,
      });
      setStatus(
        `Provendi opened on ${name}. Review the connection message on that device and select Join household. This window will confirm when it is connected.`,
      );
    } catch (failure) {
      setStatus("");
      setError(messageOf(failure, "The household setup could not be opened on this device."));
    }
    setWork(undefined);
  };

  const completed = useRef(onCompleted);
  completed.current = onCompleted;
  useEffect(() => {
    if (!awaited) return;
    let isOver = false;
    const look = async () => {
      const joined = await listProvendiHouseholdDevices().then(
        (listed) => listed.find((device) => hasJoined(device, awaited)),
        () => undefined,
      );
      if (isOver) return;
      if (joined) {
        setAwaited(undefined);
        setStatus(`${joined.displayName} is connected to the household and ready to synchronize.`);
        completed.current();
      } else if (Date.now() >= awaited.expiresAt) {
        setAwaited(undefined);
        setStatus("");
        setError(EXPIRED);
      }
    };
    void look();
    const timer = setInterval(look, LOOK_EVERY_MS);
    return () => {
      isOver = true;
      clearInterval(timer);
    };
  }, [awaited]);

  const isConnecting = work === "open" || awaited !== undefined;
  return (
    <ModalDialog
      open
      title="Set up Android through USB"
      closeDisabled={work === "open"}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={isConnecting} loading={work === "scan"} loadingLabel="Scanning" onClick={scan}>
            Scan again
          </SecondaryButton>
          <PrimaryButton
            disabled={!selected || !isReadyForSetup(selected) || work !== undefined}
            loading={isConnecting}
            loadingLabel="Waiting for device"
            onClick={() => selected && open(selected)}
          >
            Set up and connect household
          </PrimaryButton>
        </>
      }
    >
      <div className="pv-stack">
        <p>
          This optional assistant uses the existing secure household invitation. It does not copy Provendi data through
          USB or replace normal synchronization.
        </p>
        {devices.length > 0 && (
          <fieldset className="pv-list" disabled={isConnecting}>
            <legend className="pv-visually-hidden">USB-connected Android devices</legend>
            {devices.map((device) => (
              <label key={device.serial} className="pv-row">
                <input
                  type="radio"
                  name="usb-device"
                  checked={device.serial === serial}
                  onChange={() => setSerial(device.serial)}
                />
                <span className="pv-row-text">
                  <strong>{device.model || "Android device"}</strong>
                  <small>{describeDevice(device)}</small>
                </span>
                <StatusBadge
                  label={isReadyForSetup(device) ? "Ready" : "Needs attention"}
                  tone={isReadyForSetup(device) ? "success" : "warning"}
                />
              </label>
            ))}
          </fieldset>
        )}
        {selected && (
          <TextField
            label="Household device name"
            maxLength={LONGEST_NAME}
            placeholder="Kitchen Tablet"
            disabled={isConnecting || selected.state !== "device"}
            value={names[serial] ?? ""}
            onChange={(name) => setNames({ ...names, [serial]: name })}
          >
            <small>Provendi suggested a name from the device. Change it before connecting if needed.</small>
          </TextField>
        )}
        <details className="pv-details">
          <summary>How to enable USB debugging</summary>
          <div className="pv-details-body">
            <ol className="pv-guide-steps">
              {DEBUGGING_STEPS.map((step) => (
                <li key={step}>{step}</li>
              ))}
            </ol>
            <p>Turn USB debugging off again after setup if you do not normally use developer tools.</p>
          </div>
        </details>
        <div role="status">
          {awaited && <p>Waiting for {awaited.name} to confirm the household connection...</p>}
          {status && <p className="pv-body-muted">{status}</p>}
        </div>
      </div>
      <Refusal>{error}</Refusal>
    </ModalDialog>
  );
}

/** A device that is new, or has come back under the chosen name. */
function hasJoined(
  device: { deviceId: string; displayName: string; status: string; lastSeenAt: string },
  { name, knownIds, startedAt }: Awaited,
): boolean {
  const isBack = device.displayName === name && Date.parse(device.lastSeenAt) >= startedAt - CLOCK_DIFFERENCE_MS;
  return device.status === "active" && (!knownIds.includes(device.deviceId) || isBack);
}

function describeDevice({ state, provendiInstalled }: UsbAndroidDevice): string {
  if (state === "unauthorized") {
    return "Unlock this device and select Allow on its USB debugging message, then scan again.";
  }
  if (state === "offline") return "Android reports this device as offline. Reconnect its cable, then scan again.";
  return provendiInstalled ? "Ready for secure household setup." : "Provendi is not installed on this device yet.";
}

const NONE_FOUND = "No USB-connected Android devices were found. Follow the steps below, then scan again.";

const EXPIRED =
  "The device did not confirm the connection before the one-use code expired. Nothing was changed on the device; try again when it is unlocked and online.";

const DEBUGGING_STEPS = [
  "On Android, open Settings and find About phone or About tablet.",
  "Tap Build number seven times, then return to Settings.",
  "Open Developer options and turn on USB debugging.",
  "Connect the USB cable, unlock the device and choose File transfer if Android asks.",
  "Accept Allow USB debugging for this computer, then select Scan again here.",
];
