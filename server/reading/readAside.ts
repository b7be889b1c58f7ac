import { type ChildProcess, fork } from "node:child_process";
import { createRequire } from "node:module";
import { fileURLToPath, pathToFileURL } from "node:url";
import { nameNeighbourhood } from "../neighbourhood";
import { createQueues } from "../queues";
import type { ReadingAnswer, ReadingRequest } from "./readingProcess";
import type { TextReaders } from "./textReaders";

const READER = fileURLToPath(new URL("./readingProcess.ts", import.meta.url));
const TYPESCRIPT = pathToFileURL(createRequire(import.meta.url).resolve("tsx")).href;
const MOST_MEMORY_MB = 512;
const LONGEST_READING_MS = 10_000;
/** Its start takes seconds, so it stays for the next text. */
const IDLE_MS = 5 * 60_000;
/** Of one home. Whoever comes after so many would wait longer than a page does. */
const MOST_WAITING = 10;

/** Reads a text, or gives nothing where that can't be done. Throws the sentence that refuses a text. */
export type ReadText = <Name extends keyof TextReaders>(
  reader: Name,
  ...given: Parameters<TextReaders[Name]>
) => Promise<ReturnType<TextReaders[Name]> | undefined>;

/** The same for whoever asks from an address: those who send many texts wait for themselves, and not others for them. */
export type ReadTextFor = (address: string) => ReadText;

/**
 * Texts from elsewhere are read in a process of its own, one at a time: whatever they are made of, the server goes on
 * answering. A text that takes too long, or too much memory, ends the process, and the next one gets another.
 */
export function createAsideReader(longestMs = LONGEST_READING_MS) {
  const queue = createQueues();
  let running: Promise<ChildProcess> | undefined;
  let idle: NodeJS.Timeout | undefined;

  const end = () => {
    clearTimeout(idle);
    running?.then((process) => process.kill("SIGKILL")).catch(() => undefined);
    running = undefined;
  };

  const answer = async (request: ReadingRequest): Promise<ReadingAnswer> => {
    clearTimeout(idle);
    // The one that is kept may have ended by itself, or never begun.
    const kept = await running?.catch(() => undefined);
    if (!kept?.connected) running = start();
    const reader = kept?.connected ? kept : await running!.catch(() => undefined);
    // A server that is short of memory can't begin one. Why is nothing for whoever sent the text.
    if (!reader) return {};
    const result = await ask(reader, request, longestMs);
    if (!result) end();
    idle = setTimeout(end, IDLE_MS).unref();
    return result ?? {};
  };

  const readTextFor = (address: string) => {
    const home = `home ${nameNeighbourhood(address)}`;
    return async (reader: keyof TextReaders, ...given: readonly unknown[]) => {
      const work = () => queue("all", Number.POSITIVE_INFINITY, () => answer({ reader, given }));
      const { value, refusal } = await queue(home, MOST_WAITING, work);
      if (refusal !== undefined) throw new Error(refusal);
      return value;
    };
  };
  return { readTextFor: readTextFor as ReadTextFor, end };
}

function start(): Promise<ChildProcess> {
  const execArgv = ["--import", TYPESCRIPT, `--max-old-space-size=${MOST_MEMORY_MB}`];
  const reader = fork(READER, { execArgv, serialization: "advanced", stdio: ["ignore", "ignore", "ignore", "ipc"] });
  return new Promise((resolve, reject) => {
    reader.once("message", () => resolve(reader));
    // Also later: an error that nobody hears ends the server.
    reader.on("error", reject);
    reader.once("exit", (code) => reject(new Error(`The reader of texts ended early (${code}).`)));
  });
}

/** Nothing where the process had to be given up. */
function ask(reader: ChildProcess, request: ReadingRequest, longestMs: number): Promise<ReadingAnswer | undefined> {
  return new Promise((resolve) => {
    const end = (answer?: unknown) => {
      clearTimeout(timer);
      reader.off("message", end).off("exit", giveUp);
      resolve(answer as ReadingAnswer | undefined);
    };
    const giveUp = () => end();
    const timer = setTimeout(giveUp, longestMs);
    reader.once("message", end).once("exit", giveUp);
    if (reader.connected) reader.send(request, (error) => error && giveUp());
    else giveUp();
  });
}
