import { isRecord } from "../../base/guards";
import { answerRequest } from "./answers";
import { deleteOtherCaches } from "./caches";
import { primeOfflineAppShell } from "./install";
import type { WorkerScope } from "./scope";

/**
 * Opens the app without a network. It stores one build's page with all files that its screens need, and serves them
 * until another build's worker takes over. It never touches the household's records.
 */
const scope = self as unknown as WorkerScope;

scope.addEventListener("install", (event) => event.waitUntil(primeOfflineAppShell()));
scope.addEventListener("activate", (event) => event.waitUntil(deleteOtherCaches().then(() => scope.clients.claim())));
scope.addEventListener("message", ({ data }) => {
  if (isRecord(data) && data.type === "SKIP_WAITING") void scope.skipWaiting();
});
scope.addEventListener("fetch", (event) => {
  const answer = answerRequest(event);
  if (answer) event.respondWith(answer);
});
