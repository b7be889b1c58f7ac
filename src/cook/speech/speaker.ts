import { toSpokenText } from "./spokenText";

/** How a reading ended. "failed": this device can't read aloud, whatever its browser says. */
export type SpeechOutcome = "spoken" | "cancelled" | "failed";

const RATE = 0.95;
const CANCELLED = new Set(["canceled", "interrupted"]);

/** What is being said. The utterance is held, since browsers forget it otherwise and never say that it ended. */
let pending:
  | { readonly utterance: SpeechSynthesisUtterance; readonly end: (outcome: SpeechOutcome) => void }
  | undefined;
/** Each reading is another one: what belongs to an earlier one falls silent. */
let current = {};

/** Looked for when it is needed: browsers without it, and without voices, run the same page. */
function findSpeaker(): SpeechSynthesis | undefined {
  return typeof SpeechSynthesisUtterance === "undefined" ? undefined : globalThis.speechSynthesis;
}

export function isSpeechSynthesisAvailable(): boolean {
  return findSpeaker() !== undefined;
}

/** The voices of this device. Browsers fill the list some time after the start. */
export function getSpeechVoices(): readonly SpeechSynthesisVoice[] {
  return findSpeaker()?.getVoices() ?? [];
}

/** Tells when the list of voices has changed. */
export function followSpeechVoices(onChange: () => void): () => void {
  const speaker = findSpeaker();
  speaker?.addEventListener?.("voiceschanged", onChange);
  return () => speaker?.removeEventListener?.("voiceschanged", onChange);
}

export function speakText(text: string, voiceURI = ""): Promise<SpeechOutcome> {
  return speakTextSequence([text], voiceURI);
}

/** Reads the texts one after another, in place of whatever was being read. */
export async function speakTextSequence(texts: readonly string[], voiceURI = ""): Promise<SpeechOutcome> {
  cancelSpeech();
  const reading = current;
  for (const text of texts.map(toSpokenText).filter(Boolean)) {
    const outcome = await speak(text, voiceURI);
    if (reading !== current) return "cancelled";
    if (outcome !== "spoken") return outcome;
  }
  return "spoken";
}

/** Its callers go on at once: a browser may never tell them. */
export function cancelSpeech(): void {
  current = {};
  const stopped = pending;
  pending = undefined;
  findSpeaker()?.cancel();
  stopped?.end("cancelled");
}

function speak(text: string, voiceURI: string): Promise<SpeechOutcome> {
  const speaker = findSpeaker();
  if (!speaker) return Promise.resolve("failed");
  return new Promise((resolve) => {
    const utterance = new SpeechSynthesisUtterance(text);
    utterance.rate = RATE;
    const voice = getSpeechVoices().find((candidate) => candidate.voiceURI === voiceURI);
    if (voice) {
      utterance.voice = voice;
      utterance.lang = voice.lang;
    }
    utterance.onend = () => resolve("spoken");
    utterance.onerror = ({ error }) => resolve(CANCELLED.has(error) ? "cancelled" : "failed");
    pending = { utterance, end: resolve };
    speaker.speak(utterance);
  });
}
