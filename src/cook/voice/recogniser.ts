/** The browser's speech recogniser, as far as it is used here. Browsers differ in its name, and few types know it. */
export interface SpeechRecogniser {
  continuous: boolean;
  interimResults: boolean;
  lang: string;
  onstart: (() => void) | null;
  onend: (() => void) | null;
  onerror: ((event: { readonly error: string }) => void) | null;
  onresult: ((event: SpeechResults) => void) | null;
  start(): void;
  stop(): void;
  abort(): void;
}

export interface SpeechResults {
  readonly resultIndex: number;
  readonly results: ArrayLike<ArrayLike<{ readonly transcript: string }> & { readonly isFinal: boolean }>;
}

type Recognition = new () => SpeechRecogniser;

function findRecognition(): Recognition | undefined {
  const names = globalThis as { SpeechRecognition?: Recognition; webkitSpeechRecognition?: Recognition };
  return names.SpeechRecognition ?? names.webkitSpeechRecognition;
}

export function isSpeechRecognitionAvailable(): boolean {
  return findRecognition() !== undefined;
}

export function createRecogniser(): SpeechRecogniser | undefined {
  const Recognition = findRecognition();
  if (!Recognition) return undefined;
  const recogniser = new Recognition();
  recogniser.continuous = true;
  recogniser.interimResults = false;
  recogniser.lang = globalThis.navigator?.language || "en-US";
  return recogniser;
}
