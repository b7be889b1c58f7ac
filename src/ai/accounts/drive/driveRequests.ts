import { parseJson } from "../../../base/guards";
import { withTimeLimit } from "../../../base/timeLimit";
import { writePhotoRequest } from "../photoBody";
import { type DriveReaderStatus, parseDriveReaderStatus, UNSUPPORTED_DRIVE_READER } from "./driveStatus";

export const DRIVE_READER_ENDPOINT = "/api/user-ai/drive-reader";
/** Only a page of the app's own can send these: pages of other sites would have to ask first. */
export const DRIVE_READER_HEADER = "x-provendi-drive-reader";
const DRIVE_READER_ERASE_HEADER = "X-Provendi-Confirm-Device-Erasure";
const LONGEST_REQUEST_MS = 20_000;

interface RequestOptions {
  /** Without one, the request only reads the status. */
  readonly body?: { readonly action: string; readonly [field: string]: unknown };
  readonly images?: readonly string[];
  /** Asks for this reading in place of the latest. */
  readonly operationId?: string;
  readonly signal?: AbortSignal;
}

/** Every request comes back with the reader's present status. */
export async function sendDriveReaderRequest(options: RequestOptions = {}): Promise<DriveReaderStatus> {
  const { body, images, operationId, signal } = options;
  const query = operationId ? `?operationId=${encodeURIComponent(operationId)}` : "";
  const text = images && body ? await writePhotoRequest(body, "images", images) : JSON.stringify(body);
  return withTimeLimit(LONGEST_REQUEST_MS, signal, async (ending) => {
    const response = await fetch(`${DRIVE_READER_ENDPOINT}${query}`, {
      method: body ? "POST" : "GET",
      headers: {
        [DRIVE_READER_HEADER]: "1",
        ...(body && { "Content-Type": "application/json" }),
        ...(body?.action === "erase-local" && { [DRIVE_READER_ERASE_HEADER]: "erase" }),
      },
      body: text,
      cache: "no-store",
      credentials: "same-origin",
      signal: ending,
    });
    if (response.ok) return parseDriveReaderStatus(parseJson(await response.text()));
    if (!body && [404, 405, 501].includes(response.status)) return UNSUPPORTED_DRIVE_READER;
    throw new Error("Google photo reading could not finish. Your original photos are kept.");
  });
}
