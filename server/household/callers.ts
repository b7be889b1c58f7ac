import { timingSafeEqual } from "node:crypto";
import type { IncomingHttpHeaders } from "node:http";
import type { Member } from "../../src/sync/service/households";
import type { ServiceStore } from "../../src/sync/service/serviceStore";
import { hashText } from "./requests";

/** Who asks, by the token that came with the request. Nothing in its body is believed about that. */
export type Caller =
  | (Member & { readonly kind: "member"; readonly tokenHash: string })
  | { readonly kind: "removed" }
  | { readonly kind: "stranger" };

export function identifyCaller(store: ServiceStore, headers: IncomingHttpHeaders): Caller {
  const [, token] = /^Bearer ([\w-]{32,160})$/.exec(headers.authorization ?? "") ?? [];
  const deviceId = headers["x-provendi-device-id"];
  if (!token || typeof deviceId !== "string") return { kind: "stranger" };
  const tokenHash = hashText(token);
  const bearsToken = (known: { tokenHash: string }) => isSameHash(known.tokenHash, tokenHash);
  const credential = store.credentials.listOf(deviceId).find(bearsToken);
  if (credential) return { kind: "member", householdId: credential.householdId, deviceId, tokenHash };
  return { kind: store.revokedCredentials.listOf(deviceId).some(bearsToken) ? "removed" : "stranger" };
}

function isSameHash(one: string, other: string): boolean {
  return one.length === other.length && timingSafeEqual(Buffer.from(one), Buffer.from(other));
}
