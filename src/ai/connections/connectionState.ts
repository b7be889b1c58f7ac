import { isMoment, isOneOf, isRecord, parseJson } from "../../base/guards";
import { getDeviceStore } from "../../storage/deviceStore";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { STORAGE_KEYS } from "../../storage/keys";

/**
 * What every window knows of this device's OpenRouter connection. The key itself lies in a database; this record stands
 * in the device's store, where it can be read at once and where other windows hear of a change.
 */
export interface OpenRouterConnectionState {
  /** Changes with every disconnect. Empty where nothing can be read. */
  readonly revision: string;
  /**
   * "legacy" until anything has been recorded: an earlier version may have left a key. "changing" while a key is stored
   * or removed. "unavailable" where the record can't be trusted.
   */
  readonly state: "legacy" | "changing" | "active" | "disconnected" | "unavailable";
  /** Only when active. */
  readonly connectedAt?: string;
}

const OPENROUTER_CONNECTION_REVISION_KEY = STORAGE_KEYS.openRouterRevision;
const OPENROUTER_CONNECTION_STATE_KEY = STORAGE_KEYS.openRouterState;
/** Fired in this window whenever a change begins and ends. Other windows see the stored keys change. */
export const OPENROUTER_CONNECTION_CHANGE_EVENT = "provendi-openrouter-connection-change";
/** Fired in this window once a key has been stored, and once it has been removed. */
export const AI_CONNECTION_EVENT = "provendi-ai-connection";
export const AI_DISCONNECTION_EVENT = "provendi-ai-disconnection";

const LEGACY = "legacy";
const UNAVAILABLE: OpenRouterConnectionState = { revision: "", state: "unavailable" };

/** What is stored may be older than what this window knows: then it trusts nothing until a write succeeds. */
let writeFailed = false;

export function readOpenRouterConnectionState(): OpenRouterConnectionState {
  if (writeFailed) return UNAVAILABLE;
  try {
    const revision = readConnectionRevision();
    const store = getDeviceStore();
    const text = store?.getItem(stateKeyOf(revision)) || store?.getItem(OPENROUTER_CONNECTION_STATE_KEY);
    if (!text && revision === LEGACY) return { revision, state: LEGACY };
    const record = parseJson(text ?? "");
    if (isRecord(record) && record.version === 1 && record.revision === revision) {
      const { state, connectedAt } = record;
      if (state === "active" && isMoment(connectedAt)) return { revision, state, connectedAt };
      if (isOneOf(state, ["changing", "disconnected"])) return { revision, state };
    }
    return { revision, state: "unavailable" };
  } catch {
    return UNAVAILABLE;
  }
}

/** The state as one text: a sign-in that began under another one must not end. */
export function readConnectionFence(): string {
  return fenceOf(readOpenRouterConnectionState());
}

export function fenceOf({ revision, state, connectedAt }: OpenRouterConnectionState): string {
  return JSON.stringify({ revision, state, connectedAt });
}

export function readConnectionRevision(): string {
  return getDeviceStore()?.getItem(OPENROUTER_CONNECTION_REVISION_KEY) || LEGACY;
}

/** Writes the state. With a new revision, every sign-in that is under way has lost its ground. */
export function writeConnectionState(
  { revision, state, connectedAt }: OpenRouterConnectionState,
  { isNewRevision = false } = {},
): void {
  try {
    const store = getDeviceStore();
    if (!store) throw new Error("This browser keeps nothing for this site.");
    if (isNewRevision) store.setItem(OPENROUTER_CONNECTION_REVISION_KEY, revision);
    if (state === LEGACY) {
      store.removeItem(stateKeyOf(revision));
      store.removeItem(OPENROUTER_CONNECTION_STATE_KEY);
    } else {
      const text = JSON.stringify({ version: 1, revision, state, connectedAt });
      store.setItem(stateKeyOf(revision), text);
      store.setItem(OPENROUTER_CONNECTION_STATE_KEY, text);
    }
    writeFailed = false;
  } catch (error) {
    writeFailed = true;
    throw error;
  }
  window.dispatchEvent(new Event(OPENROUTER_CONNECTION_CHANGE_EVENT));
}

/** Calls back whenever this or another window changes the connection. Gives the function that ends it. */
export function followOpenRouterConnection(onChange: () => void): () => void {
  const events = [OPENROUTER_CONNECTION_CHANGE_EVENT, AI_CONNECTION_EVENT, AI_DISCONNECTION_EVENT];
  for (const name of events) window.addEventListener(name, onChange);
  const keys = [OPENROUTER_CONNECTION_REVISION_KEY, OPENROUTER_CONNECTION_STATE_KEY];
  const unfollow = followStoredKeys(keys, () => onChange());
  return () => {
    for (const name of events) window.removeEventListener(name, onChange);
    unfollow();
  };
}

function stateKeyOf(revision: string): string {
  return `${OPENROUTER_CONNECTION_STATE_KEY}:${revision}`;
}
