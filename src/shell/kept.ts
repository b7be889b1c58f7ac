import { useCallback, useSyncExternalStore } from "react";
import type { ScreenId } from "./navigation/screens";
import type { Page } from "./pagePart";

/** A value that outlives its screen. Choosing a destination puts it back: any screen, or the one named. */
export interface KeptValue<Value> {
  readonly initial: Value;
  readonly resetBy?: "any" | ScreenId;
}

export interface KeptValues {
  get<Value>(kept: KeptValue<Value>): Value;
  set<Value>(kept: KeptValue<Value>, value: Value): void;
  subscribe(listener: () => void): () => void;
}

/** Like `useState`, for a value that the page keeps. */
export function useKept<Value>({ kept }: Page, value: KeptValue<Value>): [Value, (next: Value) => void] {
  const set = useCallback((next: Value) => kept.set(value, next), [kept, value]);
  const get = () => kept.get(value);
  return [useSyncExternalStore(kept.subscribe, get, get), set];
}

export function createKeptValues(): KeptValues & { chooseDestination(screen: ScreenId): void } {
  const values = new Map<KeptValue<unknown>, unknown>();
  const listeners = new Set<() => void>();
  const notify = () => {
    for (const listener of listeners) listener();
  };
  return {
    get: <Value>(kept: KeptValue<Value>) => (values.has(kept) ? (values.get(kept) as Value) : kept.initial),
    set(kept, value) {
      values.set(kept, value);
      notify();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    chooseDestination(screen) {
      for (const kept of [...values.keys()]) {
        if (kept.resetBy === "any" || kept.resetBy === screen) values.delete(kept);
      }
      notify();
    },
  };
}
