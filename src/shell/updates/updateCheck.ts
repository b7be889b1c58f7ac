import { settleWithin } from "../../base/settleWithin";
import { useKept } from "../kept";
import { type NativeUpdateState, nativeUpdates } from "../native/updates/nativeUpdates";
import type { Page } from "../pagePart";
import type { WebVersionStatus } from "../release";
import { checkNow, reloadNow } from "./webVersionCheck";

export type UpdateCheckResult =
  | { readonly state: "update-available"; readonly source: "native"; readonly changesOnly?: true }
  | { readonly state: "update-available"; readonly source: "web" }
  | { readonly state: "current" | "offline" | "unavailable" };

/** An installed app may take minutes to answer, or never do so. Nobody waits that long for a button. */
const LONGEST_WAIT_MS = 15_000;

export interface CheckedVersions {
  readonly web: Pick<WebVersionStatus, "state">;
  readonly native: Pick<NativeUpdateState, "state" | "aiChangesOnly" | "aiNativePrerequisite">;
}

/** Asks the server and the installed app for newer versions of themselves, at the same time. */
export async function checkVersions(page: Page): Promise<CheckedVersions> {
  let native: CheckedVersions["native"] = { state: "unavailable" };
  const asking = page.kept
    .get(nativeUpdates)
    .checkNow()
    .then((status) => {
      native = status;
    });
  const [web] = await Promise.all([checkNow(page), settleWithin(asking, LONGEST_WAIT_MS)]);
  return { web, native };
}

/** The answer for a user who asks for a newer release. */
async function checkForUpdates(page: Page): Promise<UpdateCheckResult> {
  const checked = await checkVersions(page);
  // An update that was seen earlier stays known, but nobody can load it now.
  return navigator.onLine ? judgeVersions(checked) : { state: "offline" };
}

export function judgeVersions({ web, native }: CheckedVersions): UpdateCheckResult {
  if (native.state === "update-available") {
    const changesOnly = native.aiChangesOnly && !native.aiNativePrerequisite;
    return { state: "update-available", source: "native", ...(changesOnly && { changesOnly }) };
  }
  if (web.state === "update-available") return { state: "update-available", source: "web" };
  const isAppCurrent = native.state === "current" || native.state === "not-installed";
  if (web.state === "current" && isAppCurrent) return { state: "current" };
  return { state: web.state === "offline" || native.state === "offline" ? "offline" : "unavailable" };
}

/** What "Check for updates" needs, wherever it stands. */
export function useUpdateCheck(page: Page) {
  const [native] = useKept(page, nativeUpdates);
  return {
    native,
    onCheck: () => checkForUpdates(page),
    onInstall: (source: "native" | "web") => {
      if (source === "native") native.downloadUpdate();
      else void reloadNow(page);
    },
  };
}

export type UpdateCheck = ReturnType<typeof useUpdateCheck>;
