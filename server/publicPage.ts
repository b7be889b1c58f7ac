import { lookup } from "node:dns";
import http, { type IncomingMessage } from "node:http";
import https from "node:https";
import { BlockList, isIP, type LookupFunction } from "node:net";
import { networkInterfaces } from "node:os";

const LONGEST_MS = 15_000;
/** What a page says of itself stands near its start. */
const MOST_BYTES = 3_000_000;
const MOST_REDIRECTS = 5;

/** A page of the open web, at the address where it was found. */
export interface PublicPage {
  readonly address: string;
  readonly text: string;
}

/**
 * Nothing stands there ("missing"), the website answers people only ("refused"), or the address, or one that it leads to,
 * lies within this machine or its network ("inside").
 */
export type NoPublicPage = "missing" | "refused" | "inside";

type AddressRule = (address: string) => boolean;

interface PageOptions {
  readonly isAllowed?: AddressRule;
  readonly cookie?: string;
}

/** Opens a page of the open web. Fails when the page may be there another time. */
export async function openPublicPage(
  address: string,
  { isAllowed = isPublicAddress, cookie = "" }: PageOptions = {},
): Promise<PublicPage | NoPublicPage> {
  const signal = AbortSignal.timeout(LONGEST_MS);
  let next: string | undefined = address;
  let base: URL | undefined;
  for (let opened = 0; next !== undefined && opened <= MOST_REDIRECTS; opened += 1) {
    if (!URL.canParse(next, base)) return "missing";
    base = new URL(next, base);
    const response = await open(base, isAllowed, signal, cookie);
    if (typeof response === "string") return response;
    const { statusCode = 500, headers } = response;
    if (statusCode < 300) return { address: base.href, text: await readText(response) };
    response.destroy();
    if (statusCode === 401 || statusCode === 403) return "refused";
    if (statusCode === 429 || statusCode >= 500) throw new Error(`The page answered with status ${statusCode}.`);
    next = headers.location;
  }
  return "missing";
}

/** The page's text alone. */
export async function readPublicPage(address: string, isAllowed?: AddressRule): Promise<string | undefined> {
  const page = await openPublicPage(address, { isAllowed });
  return typeof page === "string" ? undefined : page.text;
}

class RefusedAddress extends Error {}

async function open(
  url: URL,
  isAllowed: AddressRule,
  signal: AbortSignal,
  cookie: string,
): Promise<IncomingMessage | NoPublicPage> {
  const client = { "http:": http, "https:": https }[url.protocol];
  const host = url.hostname.replace(/^\[|\]$/g, "");
  if (!client) return "missing";
  if (isIP(host) && !isAllowed(host)) return "inside";
  const options = {
    signal,
    agent: false,
    lookup: createLookup(isAllowed),
    headers: {
      "User-Agent": "Mozilla/5.0 (compatible; Provendi)",
      Accept: "text/html",
      "Accept-Encoding": "identity",
      ...(cookie && { Cookie: cookie }),
    },
  };
  try {
    return await new Promise((resolve, reject) => {
      client.get(url, options, resolve).on("error", reject);
    });
  } catch (error) {
    if (error instanceof RefusedAddress) return "inside";
    throw error;
  }
}

/** The very addresses that are checked are connected to: a name may lead elsewhere when it is asked again. */
function createLookup(isAllowed: AddressRule): LookupFunction {
  return (hostname, options, callback) => {
    lookup(hostname, { ...options, all: true }, (error, addresses) => {
      const [first] = addresses ?? [];
      if (error || !first) return callback(error ?? new Error("The host has no address."), "");
      if (!addresses.every(({ address }) => isAllowed(address))) return callback(new RefusedAddress(hostname), "");
      return options.all ? callback(null, addresses) : callback(null, first.address, first.family);
    });
  };
}

async function readText(response: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of response as AsyncIterable<Buffer>) {
    chunks.push(chunk);
    size += chunk.length;
    if (size >= MOST_BYTES) break;
  }
  const bytes = Buffer.concat(chunks).subarray(0, MOST_BYTES);
  return new TextDecoder(findEncoding(bytes, response.headers["content-type"])).decode(bytes);
}

/** The encoding that the answer names, or the page itself near its start. Old pages have others than UTF-8. */
function findEncoding(bytes: Buffer, contentType = ""): string {
  const pattern = /charset\s*=\s*["']?([\w:-]+)/i;
  const [, name = "utf-8"] = pattern.exec(contentType) ?? pattern.exec(bytes.toString("latin1", 0, 2048)) ?? [];
  try {
    return new TextDecoder(name).encoding;
  } catch {
    return "utf-8";
  }
}

const blocked = new BlockList();
for (const [network, prefix] of [
  ["0.0.0.0", 8],
  ["10.0.0.0", 8],
  ["100.64.0.0", 10],
  ["127.0.0.0", 8],
  ["169.254.0.0", 16],
  ["172.16.0.0", 12],
  ["192.0.0.0", 24],
  ["192.0.2.0", 24],
  ["192.88.99.0", 24],
  ["192.168.0.0", 16],
  ["198.18.0.0", 15],
  ["198.51.100.0", 24],
  ["203.0.113.0", 24],
  ["224.0.0.0", 3],
] as const) {
  blocked.addSubnet(network, prefix, "ipv4");
}
// Of these, some carry addresses of the older kind within them.
for (const [network, prefix] of [
  ["2001::", 23],
  ["2001:db8::", 32],
  ["2002::", 16],
] as const) {
  blocked.addSubnet(network, prefix, "ipv6");
}
const publicIpv6 = new BlockList();
publicIpv6.addSubnet("2000::", 3, "ipv6");

/** Whether an address belongs to the open web. What stands at home may have a public one, too. */
export function isPublicAddress(address: string, ownNetworks = listOwnNetworks()): boolean {
  const family = isIP(address) === 4 ? "ipv4" : "ipv6";
  if (isIP(address) === 0 || blocked.check(address, family)) return false;
  if (family === "ipv6" && !publicIpv6.check(address, family)) return false;
  const nearby = new BlockList();
  for (const network of ownNetworks) {
    const [start = "", prefix] = network.split("/");
    nearby.addSubnet(start, Number(prefix), isIP(start) === 4 ? "ipv4" : "ipv6");
  }
  return !nearby.check(address, family);
}

/** Asked for each time, since a laptop changes them. */
function listOwnNetworks(): string[] {
  return Object.values(networkInterfaces()).flatMap((addresses = []) => addresses.flatMap(({ cidr }) => cidr ?? []));
}
