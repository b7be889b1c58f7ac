import { fork } from "node:child_process";
import { createRequire } from "node:module";
import { fileURLToPath, pathToFileURL } from "node:url";
import type { FastifyInstance } from "fastify";
import { refuseWhileBusy, ServerBusyError } from "../uploadTurns";
import type { HeifAnswer, HeifRequest } from "./heifDecoder";

const LARGEST_PHOTO = 30_000_000;
/** The form around the photo takes a little more. */
const LARGEST_FORM = LARGEST_PHOTO + 10_000;
const MOST_PIXELS = 64_000_000;
const LONGEST_SIDE = 4096;
/** The page waits for twenty seconds. */
const LONGEST_CONVERSION = 18_000;
/** Each takes up to half a gigabyte. */
const MOST_CONVERSIONS = 2;

const DECODER = fileURLToPath(new URL("./heifDecoder.ts", import.meta.url));
const TYPESCRIPT = pathToFileURL(createRequire(import.meta.url).resolve("tsx")).href;

const SENTENCES = {
  tooLarge: "The selected image is larger than 30 MB. Crop it and try again.",
  tooManyPixels: "This photo has too many pixels. Choose a smaller one.",
  tooLong: "Preparing this HEIF photo took too long. Crop it and try again.",
  unreadable: "The selected file is not a readable HEIF photo. Try choosing the original photo again.",
};

/** Turns HEIF photos, which few browsers read, into JPEG. */
export async function heifPhotos(app: FastifyInstance): Promise<void> {
  let conversions = 0;

  app.addContentTypeParser(
    "multipart/form-data",
    { parseAs: "buffer" },
    async (_request: unknown, body: Buffer) => body,
  );
  app.setErrorHandler<{ statusCode?: number }>((error, _request, reply) => {
    if (error instanceof ServerBusyError) return reply.code(error.statusCode).send({ error: error.message });
    const { statusCode = 500 } = error;
    if (statusCode >= 500) console.error("[Provendi] A HEIF photo could not be converted.", error);
    return reply.code(statusCode).send({ error: statusCode === 413 ? SENTENCES.tooLarge : SENTENCES.unreadable });
  });

  app.post<{ Body: Buffer<ArrayBuffer> }>(
    "/api/capture/normalize-heif",
    { bodyLimit: LARGEST_FORM },
    async (request, reply) => {
      reply.header("Cache-Control", "no-store");
      if (conversions >= MOST_CONVERSIONS) refuseWhileBusy(reply);
      conversions += 1;
      try {
        const photo = await readPhoto(request.body, request.headers["content-type"]);
        const answer = await convert(photo);
        return "jpeg" in answer
          ? reply.type("image/jpeg").send(Buffer.from(answer.jpeg))
          : reply.code(422).send({ error: SENTENCES[answer.refusal] });
      } finally {
        conversions -= 1;
      }
    },
  );
}

async function readPhoto(body: Uint8Array<ArrayBuffer>, contentType = ""): Promise<Uint8Array> {
  const form = await new Response(body, { headers: { "Content-Type": contentType } }).formData();
  const photo = form.get("image");
  return photo instanceof File ? new Uint8Array(await photo.arrayBuffer()) : new Uint8Array();
}

/** In a process of its own, which can be stopped whatever the file does to the decoder. */
async function convert(photo: Uint8Array): Promise<HeifAnswer | { refusal: "tooLong" }> {
  const decoder = fork(DECODER, { execArgv: ["--import", TYPESCRIPT], serialization: "advanced" });
  let timer: NodeJS.Timeout | undefined;
  try {
    return await new Promise((resolve, reject) => {
      timer = setTimeout(() => resolve({ refusal: "tooLong" }), LONGEST_CONVERSION);
      decoder.once("message", resolve);
      decoder.once("error", reject);
      decoder.once("exit", (code) => reject(new Error(`The HEIF decoder ended early (${code}).`)));
      decoder.send({ photo, mostPixels: MOST_PIXELS, longestSide: LONGEST_SIDE } satisfies HeifRequest);
    });
  } finally {
    clearTimeout(timer);
    decoder.kill("SIGKILL");
  }
}
