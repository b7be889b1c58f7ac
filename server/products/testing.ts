import type { AddressInfo } from "node:net";
import fastify, { type FastifyReply } from "fastify";

/** What a database answers: a product's members, nothing for one that it doesn't know, or another end. */
export type DatabaseOutcome =
  | Readonly<Record<string, unknown>>
  | undefined
  | "limit"
  /** A proxy's page in place of the database. */
  | "down"
  | "silent";

/** Plays both product databases, with answers of the forms that they document. */
export async function startProductDatabases() {
  const server = fastify();
  const service = {
    /** As the server's settings name them. */
    addresses: { openFoodFacts: "", upcItemDb: "" },
    /** The codes that each was asked for. */
    asked: { openFoodFacts: [] as string[], upcItemDb: [] as string[] },
    openFoodFacts: (_gtin: string): DatabaseOutcome => undefined,
    upcItemDb: (_gtin: string): DatabaseOutcome => undefined,
    close() {
      server.server.closeAllConnections();
      return server.close();
    },
  };

  const end = (reply: FastifyReply, outcome: "limit" | "down" | "silent", limit: number) => {
    if (outcome === "silent") return reply.hijack();
    if (outcome === "limit" && limit === 429) {
      return reply.code(429).header("Retry-After", "3600").send({ code: "EXCEED_LIMIT", message: "Daily limit" });
    }
    return reply.code(503).type("text/html").send("<html><title>503</title></html>");
  };

  server.get<{ Params: { file: string } }>("/off/api/v2/product/:file", async ({ params, headers }, reply) => {
    const code = params.file.replace(/\.json$/, "");
    if (!headers["user-agent"]?.includes("Provendi")) return reply.code(403).send();
    service.asked.openFoodFacts.push(code);
    const outcome = service.openFoodFacts(code);
    if (typeof outcome === "string") return end(reply, outcome, 503);
    // It writes short codes with 13 digits.
    const written = code.length === 12 ? `0${code}` : code;
    if (outcome) return { code: written, product: { code: written, ...outcome }, status: 1 };
    return reply.code(404).send({ code, status: 0, status_verbose: "product not found" });
  });

  server.get<{ Querystring: { upc: string } }>("/upc/prod/trial/lookup", async ({ query }, reply) => {
    service.asked.upcItemDb.push(query.upc);
    const outcome = service.upcItemDb(query.upc);
    if (typeof outcome === "string") return end(reply, outcome, 429);
    const items = outcome ? [{ ean: query.upc.padStart(13, "0"), ...outcome }] : [];
    return { code: "OK", total: items.length, offset: 0, items };
  });

  await server.listen({ host: "127.0.0.1", port: 0 });
  const address = `http://127.0.0.1:${(server.server.address() as AddressInfo).port}`;
  service.addresses = { openFoodFacts: `${address}/off`, upcItemDb: `${address}/upc` };
  return service;
}
