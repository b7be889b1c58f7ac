/*
 * A small HTTP server on this machine that answers like Gemini, for tests of the app's server.
 * `startGemini` gives back one mutable object, which the routes look at anew for each request: a
 * test changes its keys, models or `answer` and the next request follows. In return, the routes
 * note the readings and how many are still open.
 */
import type { AddressInfo } from "node:net";
import fastify, { type FastifyReply, type FastifyRequest } from "fastify";

/**
 * Models to a page. A longer list makes the app ask again with a page token.
 */
const PAGE = 50;

export interface GeminiRequest {
  readonly contents: readonly {
    readonly parts: readonly { readonly text?: string; readonly inlineData?: { mimeType: string; data: string } }[];
  }[];
}

/** What a reading comes to: the text, or another end. */
export type GeminiOutcome =
  | string
  | {
      /**
       * An HTTP status. With it, the answer is an error with `status` and `details`, and
       * `finishReason` and `text` are not used.
       */
      readonly refusal?: number;
      readonly status?: string;
      readonly details?: readonly object[];
      readonly finishReason?: string;
      readonly text?: string;
      /** The answer comes only once this has ended. */
      readonly after?: Promise<unknown>;
    };

/** Plays Google's Gemini for the app's server, as strictly as the real one is documented to be. */
export async function startGemini() {
  const server = fastify();
  const service = {
    address: "",
    /** The codes that its accounts have. */
    keys: new Set<string>(),
    models: ["gemini-3.5-flash-lite", "gemini-3.1-flash-lite"],
    /** The model and the photos of every reading so far. */
    readings: [] as { readonly model: string; readonly photos: readonly string[]; readonly prompt: string }[],
    /** Readings that nobody has answered or given up yet. */
    open: 0,
    // Tests put their own function here. This one gives an empty text, which the app tells as a
    // failure.
    answer: (_request: GeminiRequest, _model: string): GeminiOutcome => "",
    close: () => {
      // A reading whose `after` never ends would otherwise keep its connection, and closing would
      // wait for it.
      server.server.closeAllConnections();
      return server.close();
    },
  };

  // The message holds the keys, so that a test which looks for them in the app's answers notices
  // when Google's words are passed on.
  const refuse = (reply: FastifyReply, code: number, status: string, details: readonly object[] = []) =>
    reply.code(code).send({ error: { code, status, message: `Refused ${[...service.keys].join()}`, details } });
  const hasKey = ({ headers }: FastifyRequest) => service.keys.has(`${headers["x-goog-api-key"]}`);
  const refuseKey = (reply: FastifyReply) =>
    refuse(reply, 400, "INVALID_ARGUMENT", [{ "@type": "ErrorInfo", reason: "API_KEY_INVALID" }]);

  server.get<{ Querystring: { pageToken?: string } }>("/v1beta/models", (request, reply) => {
    if (!hasKey(request)) return refuseKey(reply);
    const start = Number(request.query.pageToken ?? 0);
    const models = service.models.slice(start, start + PAGE).map((id) => ({
      name: `models/${id}`,
      displayName: id,
      supportedGenerationMethods: [id.includes("embedding") ? "embedContent" : "generateContent"],
    }));
    // With 64 models, the first page names "50" as the next and the second page names none.
    const next = start + PAGE < service.models.length ? { nextPageToken: `${start + PAGE}` } : {};
    return reply.send({ models, ...next });
  });

  server.post<{ Params: { call: string }; Body: GeminiRequest }>(
    "/v1beta/models/:call",
    { bodyLimit: 100_000_000 },
    async (request, reply) => {
      if (!hasKey(request)) return refuseKey(reply);
      const [model = "", method] = request.params.call.split(":");
      if (method !== "generateContent" || !service.models.includes(model)) return refuse(reply, 404, "NOT_FOUND");
      const parts = request.body.contents.flatMap((content) => content.parts);
      const photos = parts.flatMap(({ inlineData }) =>
        inlineData ? `data:${inlineData.mimeType};base64,${inlineData.data}` : [],
      );
      // Noted before the outcome is known, so refused readings are listed too.
      service.readings.push({ model, photos, prompt: parts.map(({ text = "" }) => text).join("") });
      service.open += 1;
      // The response closes when it has been sent and also when the app hangs up, so `open` falls
      // in both cases.
      reply.raw.once("close", () => {
        service.open -= 1;
      });
      const answer = service.answer(request.body, model);
      const outcome = typeof answer === "string" ? { text: answer } : answer;
      await outcome.after;
      if (outcome.refusal) return refuse(reply, outcome.refusal, outcome.status ?? "REFUSED", outcome.details);
      const content = { role: "model", parts: [{ text: outcome.text ?? "" }] };
      return reply.send({ candidates: [{ content, finishReason: outcome.finishReason ?? "STOP" }] });
    },
  );

  // Port 0 lets the system choose a free one, which can be read only once the server listens.
  await server.listen({ host: "127.0.0.1", port: 0 });
  service.address = `http://127.0.0.1:${(server.server.address() as AddressInfo).port}`;
  return service;
}

/** A code of the form that Google gives out. */
export const GEMINI_CODE = `AIza${"Sy0-_".repeat(7)}`;
