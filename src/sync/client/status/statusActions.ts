import { createStore } from "zustand/vanilla";
import { messageOf } from "../../../base/errors";
import type { Page } from "../../../shell/pagePart";
import { checkNow, reloadNow, webVersionStatus } from "../../../shell/updates/webVersionCheck";
import { describeDeviceStatus, type StatusAction, type StatusInputs } from "./deviceStatus";
import { shownStatus } from "./shownStatus";

interface StatusWork extends Pick<StatusInputs, "action" | "error"> {
  readonly failedAt?: string;
}

/** What was asked for and what came of it, for as long as the page lives. */
export const statusWork = createStore<StatusWork>(() => ({}));

export function readStatusInputs(page: Page): StatusInputs {
  const { syncStatus: household, settings } = page.data.getState();
  const web = page.kept.get(webVersionStatus);
  const { action, error } = statusWork.getState();
  const isAutomatic = settings.householdSyncPreference.mode === "automatic";
  return { household, web, isAutomatic, action, error };
}

/** Keeps the mark in the header true. */
export default function watchDeviceStatus(page: Page): () => void {
  const show = () => {
    // Until then it looks like a device without a household, which has nothing to wait for.
    if (!page.data.getState().arrived.has("syncStatus")) return;
    if (hasSucceededSince(page)) return statusWork.setState({}, true);
    const { tone } = shownStatus.getState();
    const status = describeDeviceStatus(readStatusInputs(page), tone === "green");
    shownStatus.setState({ tone: status.tone, heading: status.heading, isBusy: status.isBusy });
  };
  const unfollow = [page.data.subscribe(show), page.kept.subscribe(show), statusWork.subscribe(show)];
  show();
  return () => {
    for (const end of unfollow) end();
  };
}

/** Whether the device has managed by itself meanwhile what had failed. */
function hasSucceededSince(page: Page): boolean {
  const { error, failedAt = "" } = statusWork.getState();
  const { linked, lastSyncAt = "", connectionState } = page.data.getState().syncStatus;
  const { state, checkedAt } = page.kept.get(webVersionStatus);
  const isShared = lastSyncAt > failedAt && connectionState === "up-to-date";
  const isCurrent = state === "current" && (checkedAt ?? "") > failedAt;
  return error !== undefined && (linked ? isShared : isCurrent);
}

/** One at a time. What goes wrong stays in sight until it is tried again, or succeeds by itself. */
export async function runDeviceStatusAction(page: Page, action: StatusAction): Promise<void> {
  if (statusWork.getState().action) return;
  statusWork.setState({ action }, true);
  try {
    await (action === "sync" ? sync() : bringDeviceUpToDate(page));
    statusWork.setState({}, true);
  } catch (error) {
    const message = messageOf(error, FAILED[action]);
    statusWork.setState({ error: { from: action, message }, failedAt: new Date().toISOString() }, true);
  }
}

const FAILED: Readonly<Record<StatusAction, string>> = {
  sync: "Household sync could not finish. Please try again.",
  status: "This device could not be brought up to date. Please try again.",
};

async function bringDeviceUpToDate(page: Page): Promise<void> {
  const { state } = page.kept.get(webVersionStatus);
  const now = state === "current" || state === "update-available" ? state : (await checkNow(page)).state;
  if (now === "update-available") return reloadNow(page);
  if (now !== "current") throw new Error("Update checking is unavailable. Select Retry to check again.");
  if (page.data.getState().syncStatus.linked) await sync();
}

/** Only a device in a household needs the code for it. */
async function sync(): Promise<void> {
  await (await import("../householdSync")).syncProvendiHousehold();
}
