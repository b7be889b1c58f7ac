import type { FastifyInstance, FastifyReply } from "fastify";
import { nameNeighbourhood } from "./neighbourhood";

/** Whatever is smaller, anybody may send at any time. */
const LARGE_BYTES = 1024 * 1024;
/** Each may have 30 MB, and lies in memory until it is answered. */
const MOST_AT_ONCE = 8;
const MOST_FROM_ONE_HOME = 4;

/** Each endpoint says it in its own form. */
export class ServerBusyError extends Error {
  readonly statusCode = 503;

  constructor() {
    super("The computer that runs Provendi is busy with other photos and files. Try again in a minute.");
  }
}

export function refuseWhileBusy(reply: FastifyReply): never {
  reply.header("Retry-After", "2");
  throw new ServerBusyError();
}

/** Lets in a few large bodies at a time, whichever endpoint they are for. The others are refused before they are read. */
export function takeUploadsInTurn(app: FastifyInstance): void {
  const underWay = new Map<FastifyReply, string>();
  app.addHook("onRequest", async (request, reply) => {
    const { "content-length": length = 0, "transfer-encoding": isUnmeasured } = request.headers;
    if (!isUnmeasured && Number(length) <= LARGE_BYTES) return;
    const home = nameNeighbourhood(request.ip);
    const fromThere = [...underWay.values()].filter((other) => other === home);
    if (underWay.size >= MOST_AT_ONCE || fromThere.length >= MOST_FROM_ONE_HOME) refuseWhileBusy(reply);
    underWay.set(reply, home);
    // Also when it is broken off.
    reply.raw.once("close", () => underWay.delete(reply));
  });
}
