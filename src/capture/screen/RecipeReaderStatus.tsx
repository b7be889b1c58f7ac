import { useEffect, useState } from "react";
import { useStore } from "zustand";
import { followOpenRouterConnection } from "../../ai/connections/connectionState";
import { aiReadiness } from "../../ai/connections/readinessStatus";
import { resolveRecipeConnectionKey } from "../../ai/connections/recipeConnection";
import { RECIPE_READER_CHANGE_EVENT } from "../../ai/connections/recipeReaderChoice";
import { AiConnectionScanStatus } from "../../ai/connections/screen/AiConnectionScanStatus";
import { GooglePhotoReaderStatusLine } from "../../ai/connections/screen/drive/GooglePhotoReaderStatusLine";
import { readChosenRecipeReader } from "../../import/queue/captureReader";
import type { Page } from "../../shell/pagePart";
import { resolveCapturePageLimit } from "../scan/pageLimit";

export const POE_READER_NAME = "Gemma 4 31B via Poe";

/** One line above a scan: who will read the recipe, and whether that is possible now. */
export function RecipeReaderStatus({ page }: { page: Page }) {
  const reader = useChosenReader();
  if (reader === "minimax") return <MiniMaxStatus />;
  if (reader === "google-drive") return <GooglePhotoReaderStatusLine />;
  if (reader === "poe") return <StatusLine state="connected">{POE_READER_NAME}</StatusLine>;
  return <AiConnectionScanStatus page={page} />;
}

const MOST_PAGES = resolveCapturePageLimit();

/** Says of a reader that takes few pages how many, before they are photographed. */
export function RecipeReaderLimit({ pages }: { pages: number }) {
  const reader = useChosenReader();
  if (pages >= MOST_PAGES) return null;
  const name = reader === "poe" ? POE_READER_NAME : reader === "minimax" && "MiniMax recipe reader";
  return (
    <p className="pv-card-subtitle">
      {name ? `${name} · up` : "Up"} to {pages} pages. Finish recipe sends these photos for reading.
    </p>
  );
}

/** Told before the first photo: nobody can read it yet. */
export function AccountHint() {
  const reader = useChosenReader();
  const isAwaited = useStore(aiReadiness, ({ status }) => status === "setup-required");
  if (!isAwaited || reader) return null;
  return <p className="pv-card-subtitle">Connect an AI account to have photos read. Until then they are kept here.</p>;
}

function useChosenReader() {
  const [reader, setReader] = useState(() => readChosenRecipeReader()?.reader);
  useEffect(() => {
    const listening = new AbortController();
    const check = () => setReader(readChosenRecipeReader()?.reader);
    window.addEventListener(RECIPE_READER_CHANGE_EVENT, check, { signal: listening.signal });
    return () => listening.abort();
  }, []);
  return reader;
}

const MINIMAX_LINES = {
  checking: "Checking recipe connection…",
  connected: "MiniMax selected",
  "setup-required": "MiniMax sign-in required",
  offline: "Offline · photos stay here",
  unavailable: "Recipe connection could not be checked",
} as const;

type MiniMaxState = keyof typeof MINIMAX_LINES;

function MiniMaxStatus() {
  const [state, setState] = useState<MiniMaxState>("checking");
  useEffect(() => {
    let latest = 0;
    const check = async () => {
      const own = ++latest;
      const found = await findMiniMaxState();
      if (own === latest) setState(found);
    };
    void check();
    const listening = new AbortController();
    for (const name of ["focus", "online", "offline"]) {
      window.addEventListener(name, check, { signal: listening.signal });
    }
    const unfollow = followOpenRouterConnection(check);
    return () => {
      latest = -1;
      listening.abort();
      unfollow();
    };
  }, []);
  return <StatusLine state={state}>{MINIMAX_LINES[state]}</StatusLine>;
}

async function findMiniMaxState(): Promise<MiniMaxState> {
  if (!navigator.onLine) return "offline";
  try {
    return (await resolveRecipeConnectionKey()) ? "connected" : "setup-required";
  } catch {
    return "unavailable";
  }
}

export function StatusLine({ state, children }: { state: string; children: string }) {
  return (
    <p className="pv-scan-status" data-state={state} role="status">
      {state === "checking" && <span className="pv-button-spinner" aria-hidden="true" />}
      <span>{children}</span>
    </p>
  );
}
