import type { FastifyReply, FastifyRequest } from "fastify";
import {
  normalizeUserAiFailure,
  type UserAiError,
  type UserAiFailureInfo,
} from "../../../src/ai/accounts/accountFailure";
import type { UserAiAccount } from "../../../src/ai/accounts/accountStatus";
import { isFiniteNumber, isListOf, isRecord, isText } from "../../../src/base/guards";
import { sealedCookie } from "./sealedCookies";

/** A browser's own Gemini account, with the code that its user has pasted. */
export interface GeminiAccount {
  readonly id: string;
  readonly key: string;
  readonly savedAt: number;
  readonly condition: Condition;
}

/** What was last heard of the account. */
interface Condition {
  readonly models: readonly string[];
  readonly lastError?: UserAiFailureInfo;
}

/** Nobody says when a limit without a time ends, so it is tried again after a while. */
const UNTIMED_LIMIT_MS = 10 * 60 * 1000;

/** Browsers forget every cookie after 400 days, unless it is written again. */
const RENEWAL_MS = 30 * 24 * 60 * 60 * 1000;

/**
 * The code and its condition lie in the browser, apart from each other: an answer that arrives late may bring an old
 * condition, but never a code that its user has taken away.
 */
export function geminiAccounts(path: string, readSecret: () => Buffer, now: () => number) {
  const openCookies = () => ({
    code: sealedCookie("provendi-gemini", path, readSecret()),
    condition: sealedCookie("provendi-gemini-state", path, readSecret()),
  });
  let opened: ReturnType<typeof openCookies> | undefined;
  const cookies = () => {
    opened ??= openCookies();
    return opened;
  };

  return {
    read(request: FastifyRequest): GeminiAccount | undefined {
      // A browser without an account needs no secret, so that the page works where nothing can be kept.
      if (!request.headers.cookie?.includes("provendi-gemini")) return undefined;
      const code = cookies().code.read(request);
      if (!isRecord(code) || !isText(code.id) || !isText(code.key) || !isFiniteNumber(code.savedAt)) return undefined;
      const { id, key, savedAt } = code;
      const condition = cookies().condition.read(request);
      const isOwn = isRecord(condition) && condition.id === id && isListOf(condition.models, isText);
      if (!isOwn) return { id, key, savedAt, condition: { models: [] } };
      const { models, heardAt } = condition as { models: string[]; heardAt?: unknown };
      const lastError = isRecord(condition.lastError) ? normalizeUserAiFailure(condition.lastError) : undefined;
      const isUntimed = lastError?.kind === "limit" && lastError.retryAt === undefined;
      const isOver = isUntimed && !(isFiniteNumber(heardAt) && now() - heardAt < UNTIMED_LIMIT_MS);
      return { id, key, savedAt, condition: { models, ...(lastError && !isOver && { lastError }) } };
    },
    save(request: FastifyRequest, reply: FastifyReply, { condition, ...code }: Omit<GeminiAccount, "savedAt">): void {
      cookies().code.write(request, reply, { ...code, savedAt: now() });
      this.saveCondition(request, reply, code.id, condition);
    },
    renew(request: FastifyRequest, reply: FastifyReply, account: GeminiAccount): void {
      if (now() - account.savedAt > RENEWAL_MS) this.save(request, reply, account);
    },
    saveCondition(request: FastifyRequest, reply: FastifyReply, id: string, condition: Condition): void {
      cookies().condition.write(request, reply, { id, heardAt: now(), ...condition });
    },
    forget(request: FastifyRequest, reply: FastifyReply): void {
      cookies().code.write(request, reply, undefined);
      cookies().condition.write(request, reply, undefined);
    },
  };
}

/** The account as its page sees it: without the code. */
export function describeGeminiAccount({ id, condition }: GeminiAccount): UserAiAccount {
  const { models, lastError } = condition;
  return {
    id,
    provider: "gemini",
    label: "Gemini",
    mode: "api",
    connected: true,
    canRead: models.length > 0 && lastError?.kind !== "authentication",
    allowApiUsage: true,
    models: models.map((model) => ({ id: model, label: model })),
    ...(lastError?.retryAt && { retryAt: lastError.retryAt }),
    ...(lastError && { lastError }),
  };
}

/** What a failure says of the account itself. One that only befell this request says nothing. */
export function lastingError({ info }: UserAiError): UserAiFailureInfo | undefined {
  const isLasting = ["limit", "authentication", "billing"].includes(info.kind) || info.retryAt !== undefined;
  return isLasting ? info : undefined;
}
