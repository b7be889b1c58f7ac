import { mkdtempSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { FastifyInstance } from "fastify";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { createAppServer } from "../app";

let app: FastifyInstance;
let phonePhoto: Buffer<ArrayBuffer>;
beforeAll(async () => {
  // A conversion's time runs out only where a test says so, however busy the machine is.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  app = await createAppServer({ folder: tmpdir(), dataFolder: mkdtempSync(join(tmpdir(), "provendi-")) });
  phonePhoto = (await readFile(new URL("../../src/testing/phone-photo.heic", import.meta.url))) as Buffer<ArrayBuffer>;
});
afterAll(async () => {
  await app.close();
  vi.useRealTimers();
});

async function convert(photo: Uint8Array<ArrayBuffer>, name = "image") {
  const form = new FormData();
  form.append(name, new File([photo], "IMG_0001.HEIC"));
  const { headers, body } = new Response(form);
  const payload = Buffer.from(await new Response(body).arrayBuffer());
  return app.inject({
    method: "POST",
    url: "/api/capture/normalize-heif",
    headers: { host: "provendi.localhost", "content-type": headers.get("content-type")! },
    payload,
  });
}

/** Width and height as the first frame of a JPEG names them. */
function readSize(jpeg: Buffer): [number, number] {
  let at = 2;
  while ((jpeg[at + 1]! & 0xfc) !== 0xc0) at += 2 + jpeg.readUInt16BE(at + 2);
  return [jpeg.readUInt16BE(at + 7), jpeg.readUInt16BE(at + 5)];
}

test("a phone's photo comes back as an upright JPEG that tells nothing of where it was taken", async () => {
  const answer = await convert(phonePhoto);
  expect(answer).toMatchObject({
    statusCode: 200,
    headers: { "content-type": "image/jpeg", "cache-control": "no-store" },
  });
  expect(answer.rawPayload.subarray(0, 3).toString("hex")).toBe("ffd8ff");
  // Held upright, the phone writes 400 × 300 pixels and a quarter turn.
  expect(readSize(answer.rawPayload)).toEqual([300, 400]);
  expect(answer.rawPayload.includes("Exif")).toBe(false);
  expect(answer.rawPayload.includes("ICC_PROFILE")).toBe(true);
});

/** The same photo, which says of itself that it is this large. */
function claimSize(width: number, height: number): Buffer<ArrayBuffer> {
  const photo = Buffer.from(phonePhoto);
  const at = photo.indexOf("ispe") + 8;
  photo.writeUInt32BE(width, at);
  photo.writeUInt32BE(height, at + 4);
  return photo;
}

test.each([
  ["a text", () => Buffer.from("soup"), 422, "not a readable HEIF photo"],
  ["nothing", () => Buffer.alloc(0), 422, "not a readable HEIF photo"],
  ["a photo cut short", () => phonePhoto.subarray(0, 900), 422, "not a readable HEIF photo"],
  ["a photo of 90 million pixels", () => claimSize(10_000, 9_000), 422, "too many pixels"],
  ["a photo above 30 MB", () => Buffer.alloc(30_020_000), 413, "larger than 30 MB"],
])("%s is refused with a sentence for the user", async (_, photo, statusCode, sentence) => {
  const answer = await convert(photo());
  expect(answer.statusCode).toBe(statusCode);
  expect(answer.json()).toEqual({ error: expect.stringContaining(sentence) });
});

test("of three photos at once one is asked to wait", async () => {
  const answers = await Promise.all([phonePhoto, phonePhoto, phonePhoto].map((photo) => convert(photo)));
  expect(answers.map(({ statusCode }) => statusCode).sort()).toEqual([200, 200, 503]);
  expect(answers.find(({ statusCode }) => statusCode === 503)?.headers["retry-after"]).toBe("2");
  expect((await convert(phonePhoto, "photo")).statusCode).toBe(422);
});

test("a conversion that takes too long is stopped", async () => {
  const answer = convert(phonePhoto);
  while (vi.getTimerCount() === 0) await new Promise(setImmediate);
  vi.advanceTimersByTime(18_000);
  expect((await answer).json()).toEqual({ error: expect.stringContaining("took too long") });
});
