import { useCallback, useEffect, useRef, useState } from "react";
import { clearOpenRouterModelCache, loadOpenRouterModels } from "../../../ai/connections/modelList";
import type { OpenRouterModel } from "../../../ai/connections/openRouterModel";
import { messageOf } from "../../../base/errors";

const LONGEST_WAIT_MS = 30_000;

interface ModelList {
  readonly models: readonly OpenRouterModel[];
  readonly isLoading: boolean;
  readonly refresh: () => void;
}

/** The models of the connected account. Each load ends in a sentence; a failed one leaves the list as it was. */
export function useModelList(isConnected: boolean, imagesOnly: boolean, say: (status: string) => void): ModelList {
  const [models, setModels] = useState<readonly OpenRouterModel[]>([]);
  const [isLoading, setLoading] = useState(false);
  const running = useRef<AbortController>(undefined);

  const load = useCallback(async () => {
    running.current?.abort();
    const own = new AbortController();
    running.current = own;
    const timer = setTimeout(() => own.abort(TOO_LATE), LONGEST_WAIT_MS);
    setLoading(true);
    say("Checking the models available to your OpenRouter account…");
    let status: string;
    try {
      const found = await loadOpenRouterModels(imagesOnly, own.signal);
      if (running.current === own) setModels(found);
      status = found.length > 0 ? READY : "No suitable recipe-reading models are currently available to this account.";
    } catch (error) {
      status = error instanceof DOMException ? SLOW : messageOf(error, "AI models could not be loaded.");
    }
    clearTimeout(timer);
    if (running.current !== own) return;
    setLoading(false);
    say(status);
  }, [imagesOnly, say]);

  useEffect(() => {
    if (!isConnected) return;
    void load();
    return () => {
      running.current?.abort();
      running.current = undefined;
      setModels([]);
      setLoading(false);
    };
  }, [isConnected, load]);

  const refresh = () => {
    clearOpenRouterModelCache();
    void load();
  };
  return { models, isLoading, refresh };
}

const TOO_LATE = new DOMException("OpenRouter took too long.", "TimeoutError");
const READY =
  "Models are ready. Provendi will ask one eligible model from every independent model family and show every field for your review.";
const SLOW = "OpenRouter did not return its model list within 30 seconds. Check the connection and tap Refresh models.";
