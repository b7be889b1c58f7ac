import { useCallback, useEffect, useRef, useState } from "react";
import { messageOf } from "../../../base/errors";
import { clearOpenRouterModelCache, loadOpenRouterModels } from "../modelList";
import type { OpenRouterModel } from "../openRouterModel";

const LONGEST_WAIT_MS = 30_000;
const NONE: readonly OpenRouterModel[] = [];

/** What a screen says of the list, in whole sentences. */
export interface ModelListWords {
  readonly busy: string;
  readonly describe: (models: readonly OpenRouterModel[]) => string;
  readonly slow: string;
  readonly failed: string;
}

interface ModelList {
  /** Empty until they are known. */
  readonly models: readonly OpenRouterModel[];
  readonly isKnown: boolean;
  readonly isLoading: boolean;
  readonly refresh: () => void;
}

/**
 * The models of the connected account. Each load ends in a sentence, and a failed one leaves the list as it was. A
 * network that is back loads it again, and other words begin anew.
 */
export function useModelList(
  isConnected: boolean,
  imagesOnly: boolean,
  words: ModelListWords,
  say: (status: string) => void,
): ModelList {
  const [models, setModels] = useState<readonly OpenRouterModel[]>();
  const [isLoading, setLoading] = useState(false);
  const running = useRef<AbortController>(undefined);

  const load = useCallback(async () => {
    running.current?.abort();
    const own = new AbortController();
    running.current = own;
    const timer = setTimeout(() => own.abort(), LONGEST_WAIT_MS);
    setLoading(true);
    say(words.busy);
    let status: string;
    try {
      const found = await loadOpenRouterModels(imagesOnly, own.signal);
      if (running.current === own) setModels(found);
      status = words.describe(found);
    } catch (error) {
      status = error instanceof DOMException ? words.slow : messageOf(error, words.failed);
    }
    clearTimeout(timer);
    if (running.current !== own) return;
    setLoading(false);
    say(status);
  }, [imagesOnly, words, say]);

  useEffect(() => {
    if (!isConnected) return;
    void load();
    window.addEventListener("online", load);
    return () => {
      window.removeEventListener("online", load);
      running.current?.abort();
      running.current = undefined;
      setModels(undefined);
      setLoading(false);
    };
  }, [isConnected, load]);

  const refresh = () => {
    clearOpenRouterModelCache();
    void load();
  };
  return { models: models ?? NONE, isKnown: models !== undefined, isLoading, refresh };
}
