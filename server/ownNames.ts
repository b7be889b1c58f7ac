/** This machine's own names. Others are refused, so that no foreign site can reach the server through its own name. */
const LOCAL_NAMES = ["localhost", "provendi.localhost", "127.0.0.1", "[::1]"];

export interface OwnNames {
  /** Whether a request's Host header names this server. */
  isOwnHost(host: string | undefined): boolean;
  /** Whether a page of this origin is one of ours, or runs on this machine. */
  isOwnPage(origin: string): boolean;
}

/** With the public origin's name, under which the home network knows this server. */
export function createOwnNames(publicOrigin?: string): OwnNames {
  const names = new Set([...LOCAL_NAMES, ...(publicOrigin ? [new URL(publicOrigin).hostname] : [])]);
  return {
    // The port counts, too: an address with an impossible one can't be answered.
    isOwnHost: (host = "") => URL.canParse(`http://${host}`) && names.has(host.replace(/:\d+$/, "").toLowerCase()),
    isOwnPage(origin) {
      if (!URL.canParse(origin)) return false;
      const { protocol, hostname } = new URL(origin);
      return /^https?:$/.test(protocol) && (names.has(hostname) || hostname.endsWith(".localhost"));
    },
  };
}
