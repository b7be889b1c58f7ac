import { createStore, type StoreApi } from "zustand/vanilla";
import { runAfterDrawing, runWhenIdle } from "../../base/whenIdle";
import { DATA_EPOCH_STORAGE_KEY, readDataEpoch } from "../../storage/dataEpoch";
import { getDeviceStore } from "../../storage/deviceStore";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { fetchAwaitedCode, getCode } from "../code";
import type { LocalRecords, ProvendiLocalData, RecordReader } from "../pagePart";
import { followToday } from "../today";

const LOADING_FAILED = "Your kitchen could not finish loading. Retry loading; your saved information is kept.";

type RecordName = keyof LocalRecords;

export interface LocalData {
  readonly state: StoreApi<ProvendiLocalData>;
  /** Reads everything again. */
  refresh(): void;
  /** A screen can't be drawn without these records. Those that are read only when they are needed are read now. */
  want(names: readonly RecordName[]): void;
  /** Reads the records and follows their changes in all windows. */
  start(): () => void;
}

/**
 * The records that screens share. The few small ones are read at once, the large ones one after the other once the
 * page is idle. A change reads only the records it touches, and changes made together are read together. What only some
 * screens need is neither read nor followed until the first of them is wanted.
 */
export function createLocalData(readers: readonly RecordReader[]): LocalData {
  const atStart = readers.filter((reader) => reader.when === "start");
  // Somebody waits for what is needed.
  const onceIdle = (["needed", "idle"] as const).flatMap((when) => readers.filter((reader) => reader.when === when));
  const untouched = (of: readonly RecordReader[]) =>
    Object.assign({}, ...of.map((reader) => reader.empty)) as LocalRecords;
  const state = createStore<ProvendiLocalData>(() => ({
    ...untouched(readers),
    ready: false,
    arrived: NONE,
    lost: NONE,
  }));

  const wanted = new Set(readers.filter((reader) => reader.when !== "needed"));
  /** What the screen in view can't be drawn without. */
  let awaited: readonly RecordReader[] = [];
  const due = new Set(wanted);
  let epoch: string | undefined;
  let running = false;
  let asked = false;
  let callOffIdle: (() => void) | undefined;
  let isReading = false;
  let isFirst = true;

  function ask(touched: (reader: RecordReader) => boolean): void {
    for (const reader of wanted) if (touched(reader)) due.add(reader);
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
    goOn();
  }

  async function loadThenRead(): Promise<void> {
    try {
      await Promise.all(atStart.map((reader) => fetchAwaitedCode(reader.load)));
      ask(() => false);
    } catch (error) {
      fail(error);
    }
  }

  /** Whoever has chosen a screen waits for its records. Everything else is read when the page is idle. */
  function goOn(): void {
    if (isReading || !onceIdle.some((reader) => due.has(reader))) return;
    if (awaited.some((reader) => due.has(reader) && !hasArrived(reader))) {
      callOffIdle?.();
      callOffIdle = undefined;
      // The page takes input before it fetches anything more.
      if (isFirst) callOffIdle = runAfterDrawing(readNext);
      else void readNext();
    } else {
      callOffIdle ??= runWhenIdle(readNext);
    }
  }

  /** One large record at a time, so that input never waits for all of them. */
  async function readNext(): Promise<void> {
    callOffIdle = undefined;
    isFirst = false;
    isReading = true;
    const reader = [...awaited, ...onceIdle].find((candidate) => due.has(candidate));
    try {
      if (reader) await readInTurns(reader);
    } catch (error) {
      if (reader) due.delete(reader);
      fail(error, reader);
    }
    isReading = false;
    if (running) goOn();
  }

  async function readInTurns(reader: RecordReader): Promise<void> {
    await fetchAwaitedCode(reader.load);
    for (const key of reader.keys) await getDeviceStore()?.unpackAhead(key);
    if (reader.readAhead) await (await fetchAwaitedCode(reader.readAhead))();
    if (!running) return;
    noticeErasedData();
    due.delete(reader);
    keep([reader]);
  }

  function keep(read: readonly RecordReader[]): void {
    if (read.length === 0) return;
    const records = Object.assign({}, ...read.map((reader) => getCode(reader.load)?.())) as LocalRecords;
    const arrived = new Set([...state.getState().arrived, ...namesOf(records)]);
    state.setState({ ...records, arrived });
  }

  /** After the device's data was erased, nothing of it may be shown again. */
  function noticeErasedData(): void {
    const now = readDataEpoch();
    if (now === epoch) return;
    const isFirst = epoch === undefined;
    epoch = now;
    if (isFirst) return;
    for (const reader of wanted) due.add(reader);
    state.setState({ ...untouched(onceIdle), arrived: NONE });
  }

  function hasArrived(reader: RecordReader): boolean {
    const { arrived } = state.getState();
    return namesOf(reader.empty).every((name) => arrived.has(name));
  }

  /** Records that only some screens need keep no other from being used. */
  function fail(error: unknown, reader?: RecordReader): void {
    console.error("[Provendi] The kitchen's records could not be read.", error);
    // What was read before stays on the screens. Without it the kitchen would look emptier than it is.
    if (reader && hasArrived(reader)) return;
    if (reader?.when !== "needed") state.setState({ startupError: LOADING_FAILED, ready: false });
    else state.setState(({ lost }) => ({ lost: new Set([...lost, ...namesOf(reader.empty)]) }));
  }

  function refresh(): void {
    state.setState({ startupError: undefined, lost: NONE });
    ask(() => true);
  }

  function want(names: readonly RecordName[]): void {
    awaited = onceIdle.filter((reader) => names.some((name) => name in reader.empty));
    const added = awaited.filter((reader) => !wanted.has(reader));
    for (const reader of added) wanted.add(reader);
    ask((reader) => added.includes(reader));
  }

  function start(): () => void {
    running = true;
    const keys = [DATA_EPOCH_STORAGE_KEY, ...readers.flatMap((reader) => reader.keys)];
    const unfollow = followStoredKeys(keys, (key) => {
      if (state.getState().startupError) refresh();
      else ask((reader) => key === undefined || key === DATA_EPOCH_STORAGE_KEY || reader.keys.includes(key));
    });
    refresh();
    // What couldn't be fetched without a network comes with it.
    const goOnline = () => {
      const { startupError, lost } = state.getState();
      if (startupError || lost.size > 0) refresh();
    };
    window.addEventListener("online", goOnline);
    let day: string | undefined;
    // Records may depend on the day: what expired yesterday counts no longer.
    const stopDays = followToday((today) => {
      if (day !== undefined && day !== today) ask(() => true);
      day = today;
    });
    return () => {
      stopDays();
      window.removeEventListener("online", goOnline);
      running = false;
      callOffIdle?.();
      callOffIdle = undefined;
      unfollow();
    };
  }

  return { state, refresh, want, start };
}

const NONE: ReadonlySet<never> = new Set();

function namesOf(records: Partial<LocalRecords>): RecordName[] {
  return Object.keys(records) as RecordName[];
}
