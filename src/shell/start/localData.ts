import { createStore, type StoreApi } from "zustand/vanilla";
import { runWhenIdle } from "../../base/whenIdle";
import { subscribeStorageChanges } from "../../storage/changeBus";
import { DATA_EPOCH_STORAGE_KEY, readDataEpoch } from "../../storage/dataEpoch";
import { fetchAwaitedCode, getCode } from "../code";
import type { LocalRecords, ProvendiLocalData, RecordReader } from "../pagePart";
import { followToday } from "../today";

const LOADING_FAILED = "Your kitchen could not finish loading. Retry loading; your saved information is kept.";

export interface LocalData {
  readonly state: StoreApi<ProvendiLocalData>;
  /** Reads everything again. */
  refresh(): void;
  /** Reads the records and follows their changes in all windows. */
  start(): () => void;
}

/**
 * The records that screens share. The few small ones are read at once, the large ones one after the other once the
 * page is idle. A change reads only the records it touches, and changes made together are read together.
 */
export function createLocalData(readers: readonly RecordReader[]): LocalData {
  const atStart = readers.filter((reader) => reader.when === "start");
  const onceIdle = readers.filter((reader) => reader.when === "idle");
  const untouched = (of: readonly RecordReader[]) =>
    Object.assign({}, ...of.map((reader) => reader.empty)) as LocalRecords;
  const state = createStore<ProvendiLocalData>(() => ({ ...untouched(readers), ready: false, arrived: new Set() }));

  const due = new Set(readers);
  let epoch: string | undefined;
  let running = false;
  let asked = false;
  let callOffIdle: (() => void) | undefined;

  function ask(touched: (reader: RecordReader) => boolean): void {
    for (const reader of readers) if (touched(reader)) due.add(reader);
    if (asked || due.size === 0) return;
    asked = true;
    queueMicrotask(read);
  }

  function read(): void {
    asked = false;
    if (!running) return;
    if (atStart.some((reader) => !getCode(reader.load))) return void loadThenRead();
    noticeErasedData();
    try {
      keep(atStart.filter((reader) => due.delete(reader)));
      state.setState({ ready: true });
    } catch (error) {
      fail(error);
      return;
    }
    if (due.size > 0) callOffIdle ??= runWhenIdle(readNext);
  }

  async function loadThenRead(): Promise<void> {
    try {
      await Promise.all(atStart.map((reader) => fetchAwaitedCode(reader.load)));
      ask(() => false);
    } catch (error) {
      fail(error);
    }
  }

  /** One large record at a time, so that input never waits for all of them. */
  async function readNext(): Promise<void> {
    const reader = onceIdle.find((candidate) => due.has(candidate));
    try {
      if (reader) {
        await fetchAwaitedCode(reader.load);
        if (!running) return;
        noticeErasedData();
        due.delete(reader);
        keep([reader]);
      }
    } catch (error) {
      if (reader) due.delete(reader);
      // What was read before stays on the screens. Without it the kitchen would look emptier than it is.
      if (reader && !hasArrived(reader)) fail(error);
    }
    callOffIdle = onceIdle.some((candidate) => due.has(candidate)) ? runWhenIdle(readNext) : undefined;
  }

  function keep(read: readonly RecordReader[]): void {
    if (read.length === 0) return;
    const records = Object.assign({}, ...read.map((reader) => getCode(reader.load)?.())) as LocalRecords;
    const arrived = new Set([...state.getState().arrived, ...(Object.keys(records) as (keyof LocalRecords)[])]);
    state.setState({ ...records, arrived });
  }

  /** After the device's data was erased, nothing of it may be shown again. */
  function noticeErasedData(): void {
    const now = readDataEpoch();
    if (now === epoch) return;
    const isFirst = epoch === undefined;
    epoch = now;
    if (isFirst) return;
    for (const reader of readers) due.add(reader);
    state.setState({ ...untouched(onceIdle), arrived: new Set() });
  }

  function hasArrived(reader: RecordReader): boolean {
    const { arrived } = state.getState();
    return (Object.keys(reader.empty) as (keyof LocalRecords)[]).every((name) => arrived.has(name));
  }

  function fail(error: unknown): void {
    console.error("[Provendi] The kitchen's records could not be read.", error);
    state.setState({ startupError: LOADING_FAILED, ready: false });
  }

  function refresh(): void {
    state.setState({ startupError: undefined });
    ask(() => true);
  }

  function start(): () => void {
    running = true;
    const follow = (key: string | undefined) => {
      if (state.getState().startupError) refresh();
      else ask((reader) => key === undefined || reader.keys.includes(key));
    };
    // Other windows' changes are followed by the store's own event: a message could arrive before what it speaks of.
    const followOtherWindows = ({ key }: StorageEvent) =>
      follow(key === null || key === DATA_EPOCH_STORAGE_KEY ? undefined : key);
    const unsubscribe = subscribeStorageChanges(follow);
    window.addEventListener("storage", followOtherWindows);
    refresh();
    let day: string | undefined;
    // Records may depend on the day: what expired yesterday counts no longer.
    const stopDays = followToday((today) => {
      if (day !== undefined && day !== today) ask(() => true);
      day = today;
    });
    return () => {
      stopDays();
      running = false;
      callOffIdle?.();
      callOffIdle = undefined;
      window.removeEventListener("storage", followOtherWindows);
      unsubscribe();
    };
  }

  return { state, refresh, start };
}
