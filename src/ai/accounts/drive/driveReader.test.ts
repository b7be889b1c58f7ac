/*
 * Runs whole readings against a stubbed fetch and a fake clock. A test puts the reader's answers
 * into `operations`, calls read(), and then looks at the outcome and at the requests collected in
 * `sent`. Each request about the reading uses up one answer, so their order is the course of the
 * reading. Both lists are shared by the tests: `sent` is emptied before each one, while a test
 * that needs answers sets `operations` itself.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { nextTask } from "../../../base/nextTask";
import { DriveReadFailure } from "./driveFailure";
import { deriveDriveReaderRequestId, readPhotosWithDriveReader } from "./driveReader";

const PHOTO = "data:image/jpeg;base64,AAAA";
/**
 * Meets all that canDriveConnectionRead asks, and its id is the one that read() passes as
 * approved.
 */
const READY = { state: "ready", capabilityVerified: true, id: "google-1" };
const requestId = deriveDriveReaderRequestId("capture-1");

/** What the reader says of the reading, one answer after the other. */
let operations: object[] = [];
let sent: { readonly action?: string }[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  vi.stubGlobal("fetch", async (address: string, { body }: RequestInit) => {
    // A request with photos may have a Blob as its body, others have text, and a status request
    // has none.
    const request = body ? JSON.parse(body instanceof Blob ? await body.text() : `${body}`) : {};
    sent.push(request);
    // The first look at the connection and "cancel-read" match neither condition, so they take no
    // answer from the list.
    const isReading = request.action === "read" || address.includes(requestId);
    // With the list used up only the id is left. The parser drops such an operation, and the
    // reading ends as lost instead of running on.
    const operation = isReading ? { id: requestId, ...operations.shift() } : undefined;
    return Response.json({ protocolVersion: 1, ok: true, supported: true, connection: READY, operation });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Gives back what the reading returned or threw, so that tests can examine both in the same way.
 */
async function read(photos: readonly string[], signal?: AbortSignal) {
  const ended: unknown[] = [];
  // Not awaited, because the reading sleeps on faked timers and would wait for ever unless the
  // loop below moves the clock.
  readPhotosWithDriveReader(photos, { captureId: "capture-1", connectionId: "google-1", signal }).then(
    (transcription) => ended.push(transcription),
    (error) => ended.push(error),
  );
  while (ended.length === 0) {
    await vi.advanceTimersByTimeAsync(100);
    await nextTask();
  }
  return ended[0];
}

test("the same capture is the same reading on every device", () => {
  expect(requestId).toBe(deriveDriveReaderRequestId("capture-1"));
  expect(requestId).not.toBe(deriveDriveReaderRequestId("capture-2"));
  // Several inputs, as the digit after the third hyphen depends on the hash and may be 8, 9, a or
  // b.
  for (const id of ["a", "b", "c", "d", "e", "f"].map(deriveDriveReaderRequestId)) {
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  }
});

test("a reading is followed until its text is there, and not sent again", async () => {
  operations = [{ status: "running" }, { status: "running" }, { status: "complete", rawText: " Soup " }];
  expect(await read([PHOTO])).toMatchObject({ text: " Soup ", accountId: "google-1", requestId });
  // Polls carry no action, so this proves that the photos went out exactly once.
  expect(sent.filter(({ action }) => action)).toEqual([{ action: "read", requestId, images: [PHOTO] }]);
});

test("whoever gives up has the reading ended and cleaned up", async () => {
  // More answers than needed: with polls 600 ms apart, the abort at 1000 ms comes long before the
  // ninth.
  operations = Array(9).fill({ status: "running" });
  const stopping = new AbortController();
  setTimeout(() => stopping.abort(), 1000);
  expect(await read([PHOTO], stopping.signal)).toMatchObject({
    name: "AbortError",
    message: expect.stringContaining("cleanup continues"),
  });
  // Being the last request, it also shows that no poll followed the abort.
  expect(sent.at(-1)).toEqual({ action: "cancel-read", requestId });
});

test.each([
  ["EXPORT_HTTP_503", "failed", "could not finish this reading right now"],
  ["EXPORT_HTTP_429", "failed", "limited this reading request"],
  ["ABOUT_HTTP_401", "failed", "did not accept"],
  ["OTHER_HTTP_401", "failed", "could not finish this photo reading"],
  ["EXPORT_HTTP_503", "cancelled", "was cancelled"],
  ["EXPORT_EMPTY_TEXT", "recovery-required", "cleanup needs attention"],
  ["ATTEMPT_ALREADY_USED", "failed", "already used"],
])("%s, %s", async (code, status, sentence) => {
  operations = [{ status, stage: "STOPPED", error: { code } }];
  const failure = await read([PHOTO]);
  expect(failure).toBeInstanceOf(DriveReadFailure);
  expect(failure).toMatchObject({ stage: "STOPPED", status, message: expect.stringContaining(sentence) });
});

test("photos that Google doesn't take stay here", async () => {
  const large = (characters: number) => `data:image/png;base64,${"A".repeat(characters)}`;
  // repeat() cuts the count to 5,592,406 characters, which are taken as 4,194,304 bytes, just the
  // limit for one photo. Four of them are refused for their total of 16,777,216.
  const most = large((4_194_304 * 4) / 3 + 1);
  // In turn: no photo, one of 4,194,306 bytes and so two too large, too much together, and a type
  // that isn't taken.
  for (const photos of [[], [large(5_592_408)], Array(4).fill(most), ["data:image/webp;base64,AAAA"]]) {
    expect(await read(photos)).toMatchObject({ message: expect.stringContaining("up to eight JPEG or PNG photos") });
  }
  expect(sent).toEqual([]);
});
