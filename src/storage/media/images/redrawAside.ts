import type { Redrawing } from "./redraw";
import type { RedrawingRequest } from "./redrawWorker";

/**
 * Redraws a picture while the page goes on: a phone's photo takes a second or more. Gives null where that can't be done,
 * as for drawings, in older browsers, and when a newer build has taken the worker's file away.
 */
export function redrawAside(picture: Blob, redrawing: Redrawing): Promise<string | null> {
  return new Promise((resolve) => {
    let worker: Worker | undefined;
    const end = (dataUrl: string | null) => {
      worker?.terminate();
      resolve(dataUrl);
    };
    try {
      worker = new Worker(new URL("./redrawWorker.ts", import.meta.url), { type: "module" });
      worker.onmessage = ({ data }: MessageEvent<string | null>) => end(data);
      worker.onerror = () => end(null);
      worker.postMessage({ picture, redrawing } satisfies RedrawingRequest);
    } catch {
      end(null);
    }
  });
}
