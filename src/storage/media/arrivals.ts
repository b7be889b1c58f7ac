import { isText } from "../../base/guards";

/**
 * Tells of pictures whose record came before them, so that whatever shows a placeholder looks again. One window fetches
 * them for all that are open.
 */
const listeners = new Set<(mediaId: string) => void>();

export function announcePicture(mediaId: string): void {
  tell(mediaId);
  openChannel()?.postMessage(mediaId);
}

export function followPictures(listener: (mediaId: string) => void): () => void {
  openChannel();
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function tell(mediaId: string): void {
  for (const listener of [...listeners]) listener(mediaId);
}

let channel: BroadcastChannel | undefined;

function openChannel(): BroadcastChannel | undefined {
  if (channel || typeof BroadcastChannel === "undefined") return channel;
  channel = new BroadcastChannel("provendi-pictures");
  channel.onmessage = ({ data }: MessageEvent<unknown>) => isText(data) && tell(data);
  // Outside a browser an open channel would keep the process running.
  (channel as { unref?: () => void }).unref?.();
  return channel;
}
