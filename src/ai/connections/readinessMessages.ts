/*
 * Turns a provider's readiness and its display name into the sentence a user reads. The record is
 * keyed by the full status union, so a status added there without a sentence fails type checking
 * instead of breaking the call.
 */
import type { ProviderReadiness } from "./readinessStatus";

const MESSAGES: Readonly<Record<ProviderReadiness, (name: string) => string>> = {
  checking: () => "Checking connection…",
  connected: (name) => `${name} connected.`,
  offline: () => "Offline. Reconnecting automatically…",
  "setup-required": (name) => `${name} is not connected. Open Account & Connections.`,
  "reconnect-required": (name) => `${name} needs attention. Open Account & Connections.`,
  limited: (name) => `${name}'s allowance is unavailable. Check Account & Connections.`,
  unavailable: (name) => `${name} could not be checked. Reconnecting automatically…`,
};

/** What the user reads of one provider. */
export function describeReadiness(name: string, status: ProviderReadiness): string {
  return MESSAGES[status](name);
}
