/*
 * Serves one address for the user's AI accounts: GET tells of the account in the asking browser,
 * and POST carries out the action that the body names. A request first passes the marker check,
 * then its action opens the account from the cookies, asks Gemini where needed and writes changes
 * back as cookies on the reply. Failures are thrown as UserAiErrors and become answers in the
 * error handler. Across requests, the server holds the readings under way, so that another request
 * can end them.
 */
import { randomUUID } from "node:crypto";
import { join } from "node:path";
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import { isUserAiIdentifier, UserAiError, type UserAiErrorKind } from "../../../src/ai/accounts/accountFailure";
import { USER_AI_ENDPOINT, USER_AI_HEADER, USER_AI_MARKER } from "../../../src/ai/accounts/accountRequests";
import { isReadablePhoto, LONGEST_PHOTOS, MOST_PHOTOS } from "../../../src/ai/accounts/photoBody";
import { isListOf, isText, membersOf, type PlainRecord } from "../../../src/base/guards";
import { ServerBusyError } from "../../uploadTurns";
import { readAccountSecret } from "./accountSecret";
import { GEMINI_ADDRESS, listGeminiModels, readWithGemini } from "./gemini";
import { describeGeminiAccount, type GeminiAccount, geminiAccounts, lastingError } from "./geminiAccount";

export interface UserAiOptions {
  readonly dataFolder: string;
  readonly now: () => number;
  /** What seals the accounts in their browsers. Without it, the server makes a secret of its own. */
  readonly accountSecret?: string;
  readonly geminiAddress?: string;
}

interface Call {
  readonly request: FastifyRequest;
  readonly reply: FastifyReply;
  readonly body: PlainRecord;
}

/** Google's codes have neither blanks nor anything that a header couldn't carry. */
const CODE = /^[!-~]{1,4096}$/;

/**
 * The user's own AI accounts. Each lies in its browser, sealed: the server opens it for the request that needs it, keeps
 * none and writes none down. Of the providers, this server asks Gemini alone.
 */
export async function userAiRoutes(app: FastifyInstance, options: UserAiOptions): Promise<void> {
  const { dataFolder, now, accountSecret, geminiAddress = GEMINI_ADDRESS } = options;
  // Handed on as a function, so the secret is fetched when a cookie first has to be sealed or
  // opened, not when the server starts.
  const readSecret = () => readAccountSecret(join(dataFolder, "ai-accounts.secret"), accountSecret);
  const accounts = geminiAccounts(USER_AI_ENDPOINT, readSecret, now);
  /** The readings under way, so that whoever began one can end it. */
  const readings = new Map<string, AbortController>();
  // Two browsers may choose the same request id, so the account's id goes in front. The blank ends
  // that id, which lets `forget` find all readings of one account by their start.
  const nameReading = (account: GeminiAccount, requestId: unknown) => `${account.id} ${requestId}`;

  const access = (key: string, signal?: AbortSignal) => ({ address: geminiAddress, key, now, signal });

  // The page names the account that it means. If the browser has since connected another, the ids
  // differ and the action stops here, before it touches the wrong one.
  function findAccount({ request, body }: Call): GeminiAccount {
    const account = accounts.read(request);
    if (account && account.id === body.accountId) return account;
    throw refuse("authentication", "account-missing", "Connect this AI account again in Account & Connections.");
  }

  const actions: Readonly<Record<string, (call: Call) => Promise<object> | object>> = {
    async "connect-api"({ request, reply, body }) {
      if (body.provider !== "gemini") throw refuse("unsupported", "provider-unsupported", ONLY_GEMINI);
      const { key, allowApiUsage } = body;
      // Checked before Google is asked: without consent, or with a code that doesn't fit a header,
      // nothing is sent.
      if (!isText(key) || !CODE.test(key) || allowApiUsage !== true) {
        throw refuse("invalid-input", "key-invalid", "This is not a code from Google. Copy it again on Google's page.");
      }
      // Listing the models is also the test of the code. If Google refuses it, this throws and no
      // cookie is written.
      const models = await listGeminiModels(access(key));
      // Each connection gets a new id, even with the same code, so a condition left from an
      // earlier account no longer matches.
      accounts.save(request, reply, { id: `gemini-${randomUUID()}`, key, condition: { models } });
      return {};
    },
    async "refresh-models"(call) {
      const account = findAccount(call);
      const { lastError } = account.condition;
      try {
        const models = await listGeminiModels(access(account.key));
        // That the models can be listed doesn't end a limit.
        const isWaiting = (lastError?.retryAt ?? 0) > now();
        // A limit with 34 seconds to go stays. An error without a retry time counts as 0 and is
        // dropped, as the list has just shown that the code works.
        const condition = { models, ...(isWaiting && { lastError }) };
        accounts.saveCondition(call.request, call.reply, account.id, condition);
      } catch (error) {
        // The cookie is put on the reply before the error goes on. The error handler sends that
        // same reply, so the browser gets both.
        noteFailure(call, account, error);
        throw error;
      }
      return {};
    },
    async transcribe(call) {
      const account = findAccount(call);
      // Without a `modelId`, the first of the account's models reads.
      const { requestId, images, modelId = account.condition.models[0] } = call.body;
      if (!isUserAiIdentifier(requestId) || !isUserAiIdentifier(modelId) || !arePhotos(images)) {
        throw refuse("invalid-input", "invalid-images", "Choose between one and eight saved recipe photos.");
      }
      const ending = new AbortController();
      const reading = nameReading(account, requestId);
      readings.set(reading, ending);
      // If the page goes away, the request to Google ends too. The response also closes after a
      // normal answer, but by then there is nothing left to abort.
      call.reply.raw.once("close", () => ending.abort());
      try {
        const text = await readWithGemini(access(account.key, ending.signal), modelId, images);
        // The reading worked, so an earlier failure no longer holds. Without one, the cookie needs
        // no writing.
        if (account.condition.lastError) {
          const { models } = account.condition;
          accounts.saveCondition(call.request, call.reply, account.id, { models });
        }
        return { requestId, accountId: account.id, provider: "gemini", modelId, text };
      } catch (error) {
        noteFailure(call, account, error);
        throw error;
      } finally {
        // Runs after failures as well. Otherwise the map would grow with each reading that went
        // wrong.
        readings.delete(reading);
      }
    },
    "cancel-request"({ request, body }) {
      const account = accounts.read(request);
      // A reading that has ended already is no longer in the map, and cancelling it still
      // succeeds.
      if (account) readings.get(nameReading(account, body.requestId))?.abort();
      return {};
    },
    disconnect(call) {
      // Called for its check alone: it throws where the page means another account than the
      // browser holds.
      findAccount(call);
      return { revocationConfirmed: false, message: forget(call, "Gemini was disconnected from this device.") };
    },
    "erase-accounts"(call) {
      // Needs no account id, unlike disconnecting. Where there is no account, no code is left to
      // take back at Google, so this counts as confirmed.
      if (!accounts.read(call.request)) return { revocationConfirmed: true };
      return { revocationConfirmed: false, message: forget(call, "Gemini was removed from this device.") };
    },
    "cancel-authorization": () => ({}),
    "start-chatgpt"() {
      throw refuse("unsupported", "provider-unsupported", ONLY_GEMINI);
    },
    "transcribe-photo"() {
      throw refuse("unsupported", "provider-unsupported", ONLY_GEMINI);
    },
  };

  function noteFailure({ request, reply }: Call, { id, condition }: GeminiAccount, error: unknown): void {
    const lastError = error instanceof UserAiError ? lastingError(error) : undefined;
    // Other failures leave the condition as it was. The models are written again because the
    // cookie is replaced as a whole.
    if (lastError) accounts.saveCondition(request, reply, id, { models: condition.models, lastError });
  }

  /** Google isn't told, so whoever has the code can go on using it. */
  function forget({ request, reply }: Call, done: string): string {
    const account = accounts.read(request);
    // Goes by the account and not by the request, so readings begun in another tab of the same
    // browser end too.
    for (const [name, reading] of readings) if (account && name.startsWith(`${account.id} `)) reading.abort();
    accounts.forget(request, reply);
    return `${done} Your code stays valid at Google until you delete it on Google's page.`;
  }

  // JSON only: a foreign page may send this machine plain text without asking.
  app.removeContentTypeParser("text/plain");
  // Runs before the body is read, so a request without the marker is turned away before its photos
  // are taken in. The cache header comes first and so stands on refusals too.
  app.addHook("onRequest", async (request, reply) => {
    reply.header("Cache-Control", "no-store");
    if (request.headers[USER_AI_HEADER.toLowerCase()] !== USER_AI_MARKER) {
      throw refuse("invalid-input", "marker-missing", "This request did not come from Provendi.");
    }
  });
  app.setErrorHandler<Error & { statusCode?: number }>((error, _request, reply) => {
    // A failure that has its name is told in the body with `ok: false`, under status 200. Other
    // errors keep their own status.
    if (error instanceof UserAiError) return reply.code(200).send(fail(error));
    const { statusCode = 500 } = error;
    if (error instanceof ServerBusyError) {
      return reply.code(statusCode).send(fail(refuse("unavailable", "server-busy", error.message)));
    }
    // 413 means that the body was over the limit, and 415 becomes MALFORMED. An error without a
    // status counts as 500 and is BROKEN.
    const info = statusCode === 413 ? TOO_LARGE : statusCode < 500 ? MALFORMED : BROKEN;
    // Only the kind of error: its text may quote what was sent.
    if (info === BROKEN) console.error("[Provendi] An AI account could not be asked.", error.name);
    return reply.code(statusCode).send(fail(info));
  });

  app.get(USER_AI_ENDPOINT, (request, reply) => {
    const account = accounts.read(request);
    // Must come before the answer is sent, as it may add cookies to it.
    if (account) accounts.renew(request, reply, account);
    return reply.send(succeed({ supported: true, accounts: account ? [describeGeminiAccount(account)] : [] }));
  });
  // The 10,000 on top leave room for the ids and the JSON around the photos.
  app.post(USER_AI_ENDPOINT, { bodyLimit: LONGEST_PHOTOS + 10_000 }, async (request, reply) => {
    const body = membersOf(request.body);
    // Asks for the table's own members. A plain lookup would also find inherited ones, such as
    // `constructor`, and call them.
    const act = isText(body.action) && Object.hasOwn(actions, body.action) ? actions[body.action] : undefined;
    if (!act) throw MALFORMED;
    return succeed(await act({ request, reply, body }));
  });
}

function arePhotos(images: unknown): images is readonly string[] {
  return (
    isListOf(images, isText) && images.length >= 1 && images.length <= MOST_PHOTOS && images.every(isReadablePhoto)
  );
}

const succeed = (members: object) => ({ protocolVersion: 1, ok: true, ...members });
const fail = ({ info }: UserAiError) => ({ protocolVersion: 1, ok: false, error: info });

function refuse(kind: UserAiErrorKind, code: string, message: string): UserAiError {
  return new UserAiError({ kind, code, message });
}

const ONLY_GEMINI = "This copy of Provendi can connect Gemini only.";
const TOO_LARGE = refuse("invalid-input", "invalid-images", "These photos are too large to read together.");
const MALFORMED = refuse("invalid-input", "invalid-request", "The AI connection did not understand this request.");
const BROKEN = refuse("unavailable", "server-error", "The AI connection could not complete this request.");
