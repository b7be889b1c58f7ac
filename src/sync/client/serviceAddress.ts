import { HOUSEHOLD_SERVICE_PATH } from "../service/protocol";

const REFUSAL =
  "Use an HTTPS household service address. HTTP is allowed only for localhost or a loopback address during local testing. Leaving this blank uses the current Provendi server, which must also be HTTPS or loopback.";

export type CheckedServiceAddress =
  | { readonly valid: true; readonly serviceUrl: string }
  | { readonly valid: false; readonly serviceUrl: string; readonly message: string };

/** The address of a household's service in its usual form. A blank one is the server that this page came from. */
export function validateHouseholdServiceAddress(
  address: string,
  origin = globalThis.location?.origin ?? "",
): CheckedServiceAddress {
  const serviceUrl = address.trim().replace(/(?<!\/)\/+$/, "");
  const asked = serviceUrl || origin;
  return !asked || isAcceptableServiceUrl(asked)
    ? { valid: true, serviceUrl }
    : { valid: false, serviceUrl, message: REFUSAL };
}

export function requireValidServiceAddress(address: string): string {
  const checked = validateHouseholdServiceAddress(address);
  if (!checked.valid) throw new Error(checked.message);
  return checked.serviceUrl;
}

export function householdSyncEndpoint(serviceUrl: string): string {
  return serviceUrl.endsWith(HOUSEHOLD_SERVICE_PATH) ? serviceUrl : serviceUrl + HOUSEHOLD_SERVICE_PATH;
}

/** Tokens travel only where nobody listens. A name that merely begins like this machine's is somebody else's. */
function isAcceptableServiceUrl(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, username, password, hostname } = new URL(address);
  if (username || password) return false;
  if (protocol === "https:") return true;
  const name = hostname.toLowerCase().replace(/\.$/, "");
  return protocol === "http:" && /^(localhost|.+\.localhost|\[::1\]|127(\.\d{1,3}){3})$/.test(name);
}
