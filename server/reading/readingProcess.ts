import { TEXT_READERS, type TextReaders } from "./textReaders";

export interface ReadingRequest {
  readonly reader: keyof TextReaders;
  readonly given: readonly unknown[];
}

/** What was read, the sentence that refuses the text, or neither where it can't be read. */
export interface ReadingAnswer {
  readonly value?: unknown;
  readonly refusal?: string;
}

process.on("message", ({ reader, given }: ReadingRequest) => process.send?.(read(reader, given)));
process.on("disconnect", () => process.exit());
process.send?.("ready");

function read(reader: keyof TextReaders, given: readonly unknown[]): ReadingAnswer {
  try {
    return { value: (TEXT_READERS[reader] as (...given: readonly unknown[]) => unknown)(...given) };
  } catch (error) {
    // Readers refuse with a plain error. Any other kind is the engine's own.
    return error instanceof Error && error.name === "Error" ? { refusal: error.message } : {};
  }
}
