import { createHash, randomBytes, X509Certificate } from "node:crypto";
import type { AddressInfo } from "node:net";
import { pathToFileURL } from "node:url";
import fastify, { type FastifyReply, type FastifyRequest } from "fastify";
import { generate } from "selfsigned";

const CODE_LIFETIME_MS = 600_000;
/** All that the real service lets a page of another origin send. It shows such pages none of its own. */
const ALLOWED_HEADERS = "authorization, content-type, x-title";

export interface ChatRequest {
  model: string;
  messages: { role: string; content: { type: string; text?: string; image_url?: { url: string } }[] }[];
}

/** What a request comes to. Without a word on something, all is well with it. */
export interface Outcome {
  /** A status that refuses the request. */
  refusal?: number;
  retryAfterSeconds?: number;
  /** The model that answers in place of the one asked. */
  model?: string;
  /** The answer comes only once this has ended. */
  after?: Promise<unknown>;
  content?: string;
  /** The web pages that the answer cites. */
  citations?: readonly { url: string; title: string; content?: string }[];
}

/**
 * Plays OpenRouter for the built app, which reaches it at the real address when its browser starts with `browserArgs`.
 * It is as strict as the real one is documented to be.
 */
export async function startOpenRouter() {
  const { private: key, cert } = await generate([{ name: "commonName", value: "openrouter.ai" }], { keySize: 2048 });
  const server = fastify({ https: { key, cert } });
  const sha256 = (data: string | Buffer) => createHash("sha256").update(data);
  const pending = new Map<string, { challenge: string; since: number }>();
  const keys = new Set<string>();

  const service = {
    browserArgs: [] as string[],
    address: "",
    /** Every request so far, such as "GET /api/v1/key". */
    requests: [] as string[],
    /** The keys that the account has given out and not taken back. */
    keys,
    /** The entries of the model list. */
    models: [] as { id: string }[],
    /** What the free models' own vendors ask for. */
    prices: { prompt: "0", completion: "0" } as Record<string, string>,
    /** What a model answers. */
    answer: (_request: ChatRequest): string | Outcome | Promise<string | Outcome> => "{}",
    /** The requests to models that nobody has answered or given up yet. */
    open: 0,
    close: () => {
      server.server.closeAllConnections();
      return server.close();
    },
  };

  const refuse = (reply: FastifyReply, code: number, message: string) =>
    reply.code(code).send({ error: { code, message } });
  const hasKey = ({ headers }: FastifyRequest) => keys.has((headers.authorization ?? "").replace(/^Bearer /, ""));

  server.addHook("onRequest", async (request, reply) => {
    if (request.method !== "OPTIONS") service.requests.push(`${request.method} ${request.url.split("?")[0]}`);
    if (request.url.startsWith("/api/")) reply.header("Access-Control-Allow-Origin", "*");
  });
  server.options("/api/*", (_request, reply) =>
    reply.headers({ "Access-Control-Allow-Headers": ALLOWED_HEADERS, "Access-Control-Allow-Methods": "*" }).send(),
  );

  server.get<{ Querystring: Record<string, string> }>("/auth", (request, reply) => {
    const { callback_url = "", code_challenge = "", code_challenge_method } = request.query;
    const callback = URL.canParse(callback_url) ? new URL(callback_url) : null;
    const isAllowed = callback?.protocol === "https:" || callback?.hostname === "localhost";
    if (!callback || !isAllowed || code_challenge_method !== "S256" || !/^[\w-]{43}$/.test(code_challenge)) {
      return refuse(reply, 400, "Invalid sign-in");
    }
    const code = randomBytes(24).toString("base64url");
    pending.set(code, { challenge: code_challenge, since: Date.now() });
    const approved = new URL(callback);
    approved.searchParams.set("code", code);
    const link = (address: URL, text: string) => `<a href="${address.href.replaceAll("&", "&amp;")}">${text}</a>`;
    return reply
      .type("text/html")
      .send(`<h1>OpenRouter</h1>${link(approved, "Authorize")} ${link(callback, "Cancel")}`);
  });

  server.post<{ Body: Record<string, string> }>("/api/v1/auth/keys", (request, reply) => {
    const { code = "", code_verifier = "", code_challenge_method } = request.body;
    const begun = pending.get(code);
    pending.delete(code);
    const isProven = begun?.challenge === sha256(code_verifier).digest("base64url") && code_challenge_method === "S256";
    if (!isProven || Date.now() - begun.since > CODE_LIFETIME_MS) return refuse(reply, 403, "Invalid code");
    const created = `sk-or-v1-${randomBytes(32).toString("hex")}`;
    keys.add(created);
    return reply.send({ key: created, user_id: "user" });
  });

  server.get("/api/v1/key", (request, reply) =>
    hasKey(request)
      ? reply.send({ data: { label: "sk-or-v1-abc...123", is_free_tier: true, usage: 0, limit: null } })
      : refuse(reply, 401, "No auth credentials found"),
  );

  server.get("/api/v1/models/user", (request, reply) =>
    hasKey(request) ? reply.send({ data: service.models }) : refuse(reply, 401, "No auth credentials found"),
  );

  // Anybody may ask who offers a model.
  server.get<{ Params: { "*": string } }>("/api/v1/models/*", (request, reply) => {
    const id = request.params["*"].replace(/\/endpoints$/, "");
    const model = service.models.find((known) => known.id === id);
    if (!model) return refuse(reply, 404, "Not found");
    const [tag = ""] = id.split("/");
    const endpoint = { tag, provider_name: nameVendor(id), model_id: id, status: 0, pricing: service.prices };
    return reply.send({ data: { ...model, endpoints: [endpoint] } });
  });

  server.post<{ Body: ChatRequest }>("/api/v1/chat/completions", { bodyLimit: 100_000_000 }, async (request, reply) => {
    const { model } = request.body;
    if (!hasKey(request)) return refuse(reply, 401, "No auth credentials found");
    if (!service.models.some(({ id }) => id === model)) return refuse(reply, 400, `${model} is not a valid model ID`);
    service.open += 1;
    reply.raw.once("close", () => {
      service.open -= 1;
    });
    const answer = await service.answer(request.body);
    const outcome: Outcome = typeof answer === "string" ? { content: answer } : answer;
    await outcome.after;
    if (outcome.refusal) {
      const { retryAfterSeconds: retry_after } = outcome;
      return reply.code(outcome.refusal).send({ error: { code: outcome.refusal, message: "Refused", retry_after } });
    }
    const annotations = outcome.citations?.map((page) => ({ type: "url_citation", url_citation: page }));
    const message = { role: "assistant", content: outcome.content ?? "{}", ...(annotations && { annotations }) };
    return reply.send({
      id: "gen-1",
      model: outcome.model ?? model,
      provider: nameVendor(model),
      usage: { cost: 0 },
      choices: [{ finish_reason: "stop", message }],
    });
  });

  await server.listen({ host: "127.0.0.1", port: 0 });
  const { port } = server.server.address() as AddressInfo;
  service.address = `https://localhost:${port}`;
  const publicKey = new X509Certificate(cert).publicKey.export({ type: "spki", format: "der" });
  service.browserArgs = [
    `--host-resolver-rules=MAP openrouter.ai:443 127.0.0.1:${port}`,
    `--ignore-certificate-errors-spki-list=${sha256(publicKey).digest("base64")}`,
  ];
  return service;
}

/** "minimax/m3" is offered by "Minimax". */
function nameVendor(modelId: string): string {
  const [vendor = ""] = modelId.split("/");
  return vendor.charAt(0).toUpperCase() + vendor.slice(1);
}

// By hand: `npx tsx journeys/support/openRouter.ts`, then the app with what this prints.
if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href) {
  const { address } = await startOpenRouter();
  console.log(`Open ${address}/auth once to accept its certificate, then: VITE_OPENROUTER_URL=${address} npm start`);
}
