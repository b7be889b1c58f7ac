import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installDeviceStore } from "../../../testing/deviceStore";
import {
  disablePoeReaders,
  erasePoeReaderLocal,
  isPoeReaderEnabled,
  readPhotosWithPoe,
  readPoeReaderStatus,
  setPoeReaderEnabled,
} from "./poeReader";

const prepare = vi.hoisted(() => vi.fn(async (photo: string) => photo));
vi.mock("../../../storage/media/imagePreparation", () => ({ prepareCapturedScanImage: prepare }));

const PHOTO = "data:image/jpeg;base64,AAAA";
const ask = vi.fn<typeof fetch>();
const answer = (body: object, status = 200) =>
  ask.mockImplementation(async () => Response.json({ protocolVersion: 1, ok: true, ...body }, { status }));

beforeEach(() => {
  installDeviceStore();
  vi.stubGlobal("fetch", ask);
  for (const mock of [ask, prepare]) mock.mockClear();
  setPoeReaderEnabled("recipe", true);
});
afterEach(() => vi.unstubAllGlobals());

const read = (photos: readonly string[]) => readPhotosWithPoe({ kind: "recipe", prompt: "Read", photos });

test("once Poe is turned off, no photo leaves", async () => {
  prepare.mockImplementation(async (photo) => {
    if (prepare.mock.calls.length === 3) disablePoeReaders();
    return photo;
  });
  await expect(read(Array(5).fill(PHOTO))).rejects.toThrow("Enable Poe for this photo type");
  expect([prepare.mock.calls.length, ask.mock.calls.length]).toEqual([3, 0]);
  prepare.mockImplementation(async (photo) => photo);
});

test("photos go in one request, and come back as text", async () => {
  answer({ text: " Soup \n" });
  expect(await read([PHOTO, PHOTO])).toBe("Soup");
  const body = JSON.parse(await new Response(ask.mock.calls[0]?.[1]?.body).text());
  expect(body).toMatchObject({ action: "read", kind: "recipe", prompt: "Read", imageDataUrls: [PHOTO, PHOTO] });
  expect(body.requestId).toMatch(/^[\da-f]{32}$/);
  await expect(read(Array(9).fill(PHOTO))).rejects.toThrow("one to eight photos");
  prepare.mockImplementationOnce(async () => "x".repeat(24_000_001));
  await expect(read([PHOTO])).rejects.toThrow("too large");
  expect(ask).toHaveBeenCalledTimes(1);
});

test("a server without Poe is no failure, unless photos should go there", async () => {
  ask.mockImplementation(async () => new Response("Not found", { status: 404 }));
  expect(await readPoeReaderStatus()).toEqual({ supported: false, connected: false });
  await expect(read([PHOTO])).rejects.toMatchObject({ name: "PoeReaderError", code: "invalid-response" });
  await erasePoeReaderLocal();
  expect(isPoeReaderEnabled("recipe")).toBe(false);
});

test("a sign-in that has run out is none", async () => {
  const [past, soon] = [new Date(Date.now() - 1000).toISOString(), new Date(Date.now() + 60_000).toISOString()];
  const status = (changes: object) => {
    answer({ supported: true, connected: true, ...changes });
    return readPoeReaderStatus();
  };
  expect(await status({ expiresAt: soon })).toMatchObject({ connected: true });
  expect(await status({ expiresAt: past })).toMatchObject({ connected: false });
  expect(await status({ authorization: { id: "a", status: "waiting", expiresAt: past } })).toMatchObject({
    authorization: { status: "failed", message: expect.stringContaining("expired") },
  });
  await expect(status({ supported: false })).rejects.toMatchObject({ code: "invalid-response" });
});
