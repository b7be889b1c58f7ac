import type { StoreApi } from "zustand/vanilla";
import { APP_RELEASE } from "../release";
import { isStartupReady, type StartupState, takesInput } from "../start/startup";
import { isBridge } from "./shellMode";

/** Tells the app around the page when it may show it: once the page has been drawn and can be used. */
export function announceContent(startup: StoreApi<StartupState>): () => void {
  let isReady = false;
  let frame = 0;
  const follow = (state: StartupState) => {
    // An app that holds its own welcome wants to know before the page's one has played.
    const isReadyNow = takesInput(state) || (state.holdUntilReady && isStartupReady(state));
    if (isReadyNow === isReady) return;
    isReady = isReadyNow;
    cancelAnimationFrame(frame);
    if (isReady) frame = requestAnimationFrame(() => (frame = requestAnimationFrame(announce)));
  };
  const unfollow = startup.subscribe(follow);
  return () => {
    unfollow();
    cancelAnimationFrame(frame);
  };
}

function announce(): void {
  const { buildId } = APP_RELEASE;
  post(globalThis.ProvendiAIContentReady, `ready:${buildId}`);
  post(window.chrome?.webview, `content-ready:${buildId}`);
}

function post(bridge: unknown, text: string): void {
  try {
    if (isBridge(bridge)) bridge.postMessage(text);
  } catch {
    // The page is as good without it.
  }
}
