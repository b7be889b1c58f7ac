import { useCallback, useSyncExternalStore } from "react";
import type { FrameworkSettings } from "../settings/settings";
import type { ScreenId } from "./navigation/screens";
import type { Page } from "./pagePart";

/** A value that outlives its screen. */
export interface KeptValue<Value> {
  readonly initial: Value;
  /** Choosing a destination puts it back: any screen, or the one named. */
  readonly resetBy?: "any" | ScreenId;
  /** So does another value of this setting. */
  readonly resetBySetting?: keyof FrameworkSettings;
}

export interface KeptValues {
  get<Value>(kept: KeptValue<Value>): Value;
  set<Value>(kept: KeptValue<Value>, value: Value): void;
  subscribe(listener: () => void): () => void;
}

/** A value that outlives the screen that shows it, with what sets it. */
export type Held<Value> = readonly [value: Value, set: (next: Value) => void];

/** Like `useState`, for a value that the page keeps. */
export function useKept<Value>({ kept }: Page, value: KeptValue<Value>): Held<Value> {
  const set = useCallback((next: Value) => kept.set(value, next), [kept, value]);
  const get = () => kept.get(value);
  return [useSyncExternalStore(kept.subscribe, get, get), set];
}

interface KeptValueStore extends KeptValues {
  reset(isTouched: (kept: KeptValue<unknown>) => boolean): void;
}

export function createKeptValues(): KeptValueStore {
  const values = new Map<KeptValue<unknown>, unknown>();
  const listeners = new Set<() => void>();
  const notify = () => {
    for (const listener of [...listeners]) listener();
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
    reset(isTouched) {
      for (const kept of [...values.keys()].filter(isTouched)) values.delete(kept);
      notify();
    },
  };
}
