import type { Redrawing } from "./redraw";
import type { RedrawingAnswer, RedrawingRequest } from "./redrawWorker";

/**
 * Redraws a picture while the page goes on: a phone's photo takes a second or more. Gives null where that can't be done,
 * as for drawings, in older browsers, and when a newer build has taken the worker's file away. A frame goes with it.
 */
export function redrawAside(picture: Blob | VideoFrame, redrawing: Redrawing): Promise<RedrawingAnswer | null> {
  return new Promise((resolve) => {
    let worker: Worker | undefined;
    const end = (answer: RedrawingAnswer | null) => {
      worker?.terminate();
      resolve(answer);
    };
    try {
      worker = new Worker(new URL("./redrawWorker.ts", import.meta.url), { type: "module" });
      worker.onmessage = ({ data }: MessageEvent<RedrawingAnswer | null>) => end(data);
      worker.onerror = () => end(null);
      const request: RedrawingRequest = { picture, redrawing };
      worker.postMessage(request, picture instanceof Blob ? [] : [picture]);
    } catch {
      end(null);
    }
  });
}
