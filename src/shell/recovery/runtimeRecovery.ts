import { isRecord, parseJson } from "../../base/guards";
import { settleWithin } from "../../base/settleWithin";
import { APP_RELEASE } from "../release";

// The page's early scripts carry their own copy of this module: it stays small and needs no other file of the build.

// These keys live as long as the window.
export const RUNTIME_RECOVERY_MARKER_KEY = "provendi-runtime-recovery-running";
export const ANDROID_WORKER_UPGRADE_KEY = "provendi-android-worker-upgrade";

/** Asks the server itself, whatever any cache holds. */
export const UNCACHED: RequestInit = { cache: "no-store", credentials: "same-origin" };

const CACHES_OF_ALL_BUILDS = /^(provendi|mirevo)/;
const CACHES_OF_EARLY_BUILDS = /^provendi-(shell|assets)-/;

export interface RecoveryAttempt {
  readonly buildId: string;
  readonly at: number;
}

/** Earlier builds kept their bare build id: such an attempt counts as long past. */
export function readRecoveryAttempt(marker: string | null): RecoveryAttempt | null {
  if (!marker) return null;
  const value = parseJson(marker);
  if (isRecord(value) && typeof value.buildId === "string" && typeof value.at === "number") {
    return { buildId: value.buildId, at: value.at };
  }
  return { buildId: marker, at: 0 };
}

export function isRecoveryMarkerForOtherBuild(marker: string | null, buildId: string): boolean {
  const marked = readRecoveryAttempt(marker)?.buildId.trim();
  return Boolean(marked) && marked !== buildId.trim();
}

/** Clears the temporary files of the server and of early builds. Says whether the server has answered. */
async function resetRuntimeCaches(): Promise<boolean> {
  let answered = false;
  const askServer = async () => {
    if (navigator.onLine) answered = (await fetch(`/api/runtime-cache-reset?at=${Date.now()}`, UNCACHED)).ok;
  };
  await settleWithin(Promise.allSettled([askServer(), deleteCaches(CACHES_OF_EARLY_BUILDS)]));
  return answered;
}

/** Takes the offline workers away too, but only when the server answers: without it they are what opens the app. */
export async function resetOfflineFiles(): Promise<void> {
  if (await resetRuntimeCaches()) await removeOfflineWorkers();
}

/** No offline worker runs on these hosts: developers use them, and the Android application serves the page from one. */
export function isLoopbackHost(host: string): boolean {
  return ["localhost", "127.0.0.1", "::1", "[::1]"].includes(host);
}

/** What a loopback host must be free of. */
export async function removeOfflineWorkersAndCaches(): Promise<void> {
  await Promise.all([removeOfflineWorkers(), deleteCaches(CACHES_OF_ALL_BUILDS)]);
}

/** The Android application names itself in the address that it opens. */
export function isInstalledAndroid(): boolean {
  return new URLSearchParams(location.search).has("provendiAndroidVersionCode");
}

/** Each build registers its worker by an address of its own. */
export function isOfThisBuild(worker: ServiceWorker | null): boolean {
  return worker !== null && new URL(worker.scriptURL).searchParams.get("v") === APP_RELEASE.buildId;
}

async function removeOfflineWorkers(): Promise<void> {
  const registrations = (await navigator.serviceWorker?.getRegistrations()) ?? [];
  await Promise.all(registrations.map((registration) => registration.unregister()));
}

async function deleteCaches(names: RegExp): Promise<void> {
  if (!("caches" in window)) return;
  const all = await caches.keys();
  await Promise.all(all.filter((name) => names.test(name)).map((name) => caches.delete(name)));
}

/** Opens the page anew in place of itself. The parameters only make the address a fresh one. */
export function reopenPage(parameters: Readonly<Record<string, string>>): void {
  const address = new URL(location.href);
  for (const [name, value] of Object.entries(parameters)) address.searchParams.set(name, value);
  location.replace(address);
}
