import { isBoolean, isListOf, isRecord, isText } from "../../base/guards";
import { isBridge } from "../../shell/native/shellMode";

declare global {
  var __provendiUsbHouseholdSetupVersion: unknown;
}

/** An Android device at the cable, as the Windows app sees it. */
export interface UsbAndroidDevice {
  readonly serial: string;
  /** "device" once it allows USB debugging. */
  readonly state: string;
  readonly model: string;
  readonly suggestedName: string;
  readonly provendiInstalled: boolean;
}

type UsbRequest =
  | { readonly action: "scan" }
  | {
      readonly action: "open-pairing";
      readonly serial: string;
      readonly pairingCode: string;
      readonly deviceName: string;
    };

const LONGEST_ANSWER_MS = 20_000;

export function hasUsbSetup(): boolean {
  return isBridge(window.chrome?.webview) && globalThis.__provendiUsbHouseholdSetupVersion === 1;
}

/** Asks the Windows app about the devices at its cables. What it throws has a sentence for the user. */
export function requestWindowsUsbHouseholdAction(request: UsbRequest): Promise<readonly UsbAndroidDevice[]> {
  const webview = window.chrome?.webview;
  if (!webview) {
    return Promise.reject(new Error("USB household setup is available only in the installed Windows Provendi app."));
  }
  const requestId = `usb-household-${Date.now()}-${Math.random().toString(36).slice(2)}`;
  return new Promise((resolve, reject) => {
    const end = (finish: () => void) => {
      clearTimeout(timer);
      webview.removeEventListener("message", hear);
      finish();
    };
    const hear = (event: Event) => {
      const { data } = event as MessageEvent<unknown>;
      const isAnswer =
        isRecord(data) && data.type === "provendi-usb-household-response" && data.requestId === requestId;
      if (!isAnswer || !isBoolean(data.ok)) return;
      const { ok, error, devices } = data;
      const sentence = isText(error) && error ? error : "The Windows USB action could not be completed.";
      end(() => (ok ? resolve(isListOf(devices, isUsbDevice) ? devices : []) : reject(new Error(sentence))));
    };
    const timer = setTimeout(
      () => end(() => reject(new Error("The Windows USB check took too long. Reconnect the cable and try again."))),
      LONGEST_ANSWER_MS,
    );
    webview.addEventListener("message", hear);
    webview.postMessage({ type: "provendi-usb-household", requestId, ...request });
  });
}

function isUsbDevice(value: unknown): value is UsbAndroidDevice {
  return (
    isRecord(value) &&
    [value.serial, value.state, value.model, value.suggestedName].every(isText) &&
    isBoolean(value.provendiInstalled)
  );
}

export function isReadyForSetup({ state, provendiInstalled }: UsbAndroidDevice): boolean {
  return state === "device" && provendiInstalled;
}
