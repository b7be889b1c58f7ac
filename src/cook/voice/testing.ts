import type { SpeechRecogniser } from "./recogniser";

/** Plays the browser's speech recogniser: tests say what it hears. */
export class FakeRecogniser implements SpeechRecogniser {
  static latest: FakeRecogniser | undefined;
  continuous = false;
  interimResults = true;
  lang = "";
  onstart: SpeechRecogniser["onstart"] = null;
  onend: SpeechRecogniser["onend"] = null;
  onerror: SpeechRecogniser["onerror"] = null;
  onresult: SpeechRecogniser["onresult"] = null;
  starts = 0;
  isOn = false;

  constructor() {
    FakeRecogniser.latest = this;
  }

  start(): void {
    if (this.isOn) throw new Error("It has started already.");
    this.starts += 1;
    this.isOn = true;
    this.onstart?.();
  }

  /** As in browsers, the end is reported a little later. */
  abort(): void {
    if (this.isOn) queueMicrotask(() => this.end());
  }

  stop(): void {
    this.abort();
  }

  end(): void {
    if (!this.isOn) return;
    this.isOn = false;
    this.onend?.();
  }

  fail(error: string): void {
    this.onerror?.({ error });
    this.end();
  }

  hear(...transcripts: readonly string[]): void {
    const results = transcripts.map((transcript) => Object.assign([{ transcript }], { isFinal: true }));
    this.onresult?.({ resultIndex: 0, results });
  }
}
