import { messageOf } from "../../../base/errors";
import { readDeviceProfile } from "../../../device/deviceProfile";
import { getNativeShellMode } from "../../../shell/native/shellMode";
import type { Page } from "../../../shell/pagePart";
import { isSameBinding, isSameSession, type PairingBinding } from "../../service/nativeConnection";
import { hasHomeWifi, introduceDevice, tellApp } from "./appBridge";
import { type AppMessage, type HouseholdNeeded, type HouseholdOffer, parseAppMessage } from "./appMessages";
import { connectStatus, isConnecting, setConnectStatus } from "./connectStatus";
import { forgetMembershipReceipt, readMembershipReceipt } from "./receipt";

const CONNECTED = "Connected. Your household updates automatically.";

/** What is done for one session between two apps. Whatever has been replaced by another stops at its next step. */
interface Attempt {
  readonly binding?: PairingBinding;
  readonly running: Set<AppMessage["type"]>;
  isCommitted: boolean;
}

let attempt: Attempt | undefined;
/** The user wants to connect: what comes back by itself is then brought up to date in sight. */
let isAsked = false;

/** Carries out what the app around the page asks for once it has found another device on the home Wi-Fi. */
export default function followApp(page: Page): () => void {
  const introduce = () => {
    try {
      introduceDevice("descriptor");
    } catch {
      // A name that can't be shown to others is refused when somebody connects.
    }
  };
  let known = describeDevice();
  const unfollow = page.device.subscribe(() => {
    const now = describeDevice();
    if (now === known) return;
    known = now;
    introduce();
    // The receipt is written in the same task, after the link.
    queueMicrotask(repeatMembership);
    if (!readDeviceProfile().linkedHouseholdId && connectStatus.getState().stage === "connected") {
      setConnectStatus("idle");
    }
  });
  window.addEventListener("provendi-ai-connect", hear);
  introduce();
  repeatMembership();
  return () => {
    window.removeEventListener("provendi-ai-connect", hear);
    unfollow();
    attempt = undefined;
    isAsked = false;
  };
}

function describeDevice(): string {
  const { deviceId, displayName, linkedHouseholdId } = readDeviceProfile();
  return JSON.stringify([deviceId, displayName, linkedHouseholdId]);
}

/** The app may have been closed before it could answer. */
function repeatMembership(): void {
  const receipt = readMembershipReceipt();
  if (receipt) tellApp("membership-ready", { receipt });
}

/** The user's wish to connect this device with another one. */
export function connectDevice(): void {
  try {
    if (!hasHomeWifi())
      throw new Error("The app connection is not ready yet. Open Provendi AI from its app icon and retry.");
    search();
    introduceDevice("connect");
  } catch (error) {
    setConnectStatus("error", messageOf(error, "The connection could not start yet. Retry when both apps are open."));
  }
}

function search(): void {
  attempt = undefined;
  isAsked = true;
  setConnectStatus("searching", "Finding your other device automatically. Keep both apps open on the same home Wi-Fi.");
}

function hear(event: Event): void {
  const message = parseAppMessage((event as CustomEvent).detail);
  switch (message?.type) {
    case "connect-started":
      search();
      break;
    case "progress": {
      const { stage } = connectStatus.getState();
      if (stage !== "connected" && stage !== "error") setConnectStatus(message.stage, message.message);
      break;
    }
    case "failed":
      fail(message);
      break;
    case "membership-committed":
      commit(message);
      break;
    case "reconnected":
      void reconnect();
      break;
    case "household-needed":
    case "household-offer":
      void carryOut(message);
  }
}

async function carryOut(message: HouseholdNeeded | HouseholdOffer): Promise<void> {
  const { type, binding } = message;
  if (!attempt?.binding || !isSameSession(attempt.binding, binding)) attempt = begin(binding);
  const own = attempt;
  if (own.running.has(type)) return;
  own.running.add(type);
  isAsked = false;
  const isCurrent = () => attempt === own;
  setConnectStatus("syncing", "Connecting the household automatically…");
  try {
    const { awaitKitchen, provideHousehold, takeHousehold } = await import("./householdOfApp");
    if (!isCurrent()) return;
    if (message.type === "household-needed") await provideHousehold(message, isCurrent);
    else await takeHousehold(message, isCurrent, repeatMembership);
    if (!isCurrent()) return;
    const isWaiting = type === "household-needed" && !own.isCommitted;
    if (isWaiting) setConnectStatus("syncing", "Waiting for the other device to finish connecting…");
    else setConnectStatus("connected", CONNECTED);
    // Automatic exchanges say what goes wrong.
    if (type === "household-offer") awaitKitchen(isCurrent).catch(() => {});
  } catch (error) {
    if (isCurrent()) setConnectStatus("error", messageOf(error, "Connection paused. Saved data was kept."));
  } finally {
    own.running.delete(type);
  }
}

function begin(binding?: PairingBinding): Attempt {
  return { ...(binding && { binding }), running: new Set(), isCommitted: false };
}

/** The apps remember each other, and have found each other again. */
async function reconnect(): Promise<void> {
  const before = connectStatus.getState();
  const isWanted = isAsked && before.stage !== "error";
  isAsked = false;
  if (isWanted) {
    attempt = begin();
    setConnectStatus("syncing", "Updating the household…");
  }
  const own = attempt;
  const shown = connectStatus.getState();
  const isCurrent = () => attempt === own && (isWanted || connectStatus.getState() === shown);
  try {
    const { catchUp } = await import("./householdOfApp");
    await catchUp(isWanted);
    if (!isCurrent()) return;
    if (isWanted) setConnectStatus("connected", "Connected. Household is up to date.");
    else if (before.stage === "error") setConnectStatus("idle");
  } catch (error) {
    if (isCurrent()) setConnectStatus("error", messageOf(error, "The saved household is not ready to reconnect."));
  }
}

function fail({ binding, message }: AppMessage & { type: "failed" }): void {
  void forgetMembershipReceipt(binding);
  const isMeant = attempt?.binding
    ? !binding || isSameBinding(attempt.binding, binding)
    : isConnecting(connectStatus.getState().stage) && (!binding || isForThisDevice(binding));
  if (!isMeant) return;
  attempt = undefined;
  isAsked = false;
  setConnectStatus("error", message || "Connection paused. Saved changes remain on this device.");
}

/** A computer connects others; a phone is connected itself. */
function isForThisDevice({ expectedJoiningDeviceId }: PairingBinding): boolean {
  return getNativeShellMode() === "windows" || expectedJoiningDeviceId === readDeviceProfile().deviceId;
}

/** The phone is in the household. The phone itself says so once it has the household's kitchen. */
function commit({ receipt }: AppMessage & { type: "membership-committed" }): void {
  void forgetMembershipReceipt(receipt);
  const { binding } = attempt ?? {};
  const isExpected =
    getNativeShellMode() === "windows" &&
    binding !== undefined &&
    isSameSession(binding, receipt) &&
    binding.expectedJoiningDeviceId === receipt.deviceId &&
    receipt.householdId === readDeviceProfile().linkedHouseholdId;
  if (!attempt || !isExpected) return;
  const own = attempt;
  own.isCommitted = true;
  setConnectStatus("connected", CONNECTED);
  import("./householdOfApp").then(({ awaitKitchen }) => awaitKitchen(() => attempt === own)).catch(() => {});
}
