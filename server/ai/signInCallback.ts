import type { FastifyReply, FastifyRequest } from "fastify";

/**
 * OpenRouter sends people back to `localhost`. Where the sign-in began under another of this machine's names, only that
 * one can finish it.
 */
export function signInCallback(isOwnHost: (host: string) => boolean) {
  return (request: FastifyRequest, reply: FastifyReply) => {
    const address = new URL(request.url, `http://${request.headers.host}`);
    const host = address.searchParams.get("host");
    reply.header("Cache-Control", "no-store");
    if (!host || !isOwnHost(host)) return reply.sendFile("openrouter-callback.html");
    address.searchParams.delete("host");
    address.hostname = host;
    return reply.redirect(address.href);
  };
}
