import { APP_VERSION } from "../../shell/appVersion";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS, STORAGE_SCHEMA_VERSION } from "../../storage/keys";
import type { FeedbackDiagnostics } from "./feedbackReport";
import type { LocalDataSummary } from "./localSummary";

export function collectDiagnostics(counts: LocalDataSummary): FeedbackDiagnostics {
  const store = getDeviceStore();
  return {
    appVersion: APP_VERSION,
    appSchemaVersion: STORAGE_SCHEMA_VERSION,
    page: location.pathname,
    browser: navigator.userAgent,
    counts,
    storageBytes: Object.fromEntries(Object.values(STORAGE_KEYS).map((key) => [key, store?.getItem(key)?.length ?? 0])),
  };
}
