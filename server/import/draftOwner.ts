import { randomUUID } from "node:crypto";
import type { FastifyReply, FastifyRequest } from "fastify";

const COOKIE = "provendi-import-owner";
const TEN_YEARS = 10 * 365 * 24 * 60 * 60;

/** Which browser asks; the empty text for one that has imported nothing yet. */
export function readDraftOwner({ headers }: FastifyRequest): string {
  return new RegExp(`(?:^|; ?)${COOKIE}=([\\da-f-]{36})(?:;|$)`).exec(headers.cookie ?? "")?.[1] ?? "";
}

/** The same, with a name for a browser that has none. */
export function nameDraftOwner(request: FastifyRequest, reply: FastifyReply): string {
  const owner = readDraftOwner(request) || randomUUID();
  reply.header("Set-Cookie", `${COOKIE}=${owner}; Path=/; Max-Age=${TEN_YEARS}; HttpOnly; SameSite=Strict`);
  return owner;
}
