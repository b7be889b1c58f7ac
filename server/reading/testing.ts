import type { ReadText } from "./readAside";
import { TEXT_READERS } from "./textReaders";

/** Reads texts within the test: a process of its own takes seconds to start. */
export const readHere = (async (reader: keyof typeof TEXT_READERS, ...given: readonly unknown[]) =>
  (TEXT_READERS[reader] as (...given: readonly unknown[]) => unknown)(...given)) as ReadText;
