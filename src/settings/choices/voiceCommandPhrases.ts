import { isRecord, isText } from "../../base/guards";

/** What people say to cook mode: the phrases that trigger each command, which every device may change. */
const DEFAULT_PHRASES = {
  "go-to-step": ["step", "go to step"],
  "next-step": ["next step", "next", "forward step"],
  "previous-step": ["previous step", "back", "back step", "last step", "go back"],
  "read-step": [
    "read step",
    "read the step",
    "read out the step",
    "read the current step",
    "read out the current step",
    "read the recipe step",
    "read out the recipe step",
    "say the step",
  ],
  "repeat-last": ["repeat", "repeat that", "say that again", "repeat last", "read that again"],
  "read-recipe": [
    "recipe",
    "read recipe",
    "read the recipe",
    "read out the recipe",
    "say the recipe",
    "read the whole recipe",
    "read the entire recipe",
    "read the full recipe",
    "read all steps",
  ],
  "read-ingredients": [
    "ingredients",
    "read ingredients",
    "read the ingredients",
    "read out the ingredients",
    "say ingredients",
    "read step ingredients",
    "read the step ingredients",
  ],
  "read-all-ingredients": ["all ingredients", "read all ingredients"],
  "stop-reading": ["stop", "stop reading", "stop speaking", "be quiet"],
  "timer-start": [
    "timer",
    "start",
    "resume",
    "set timer",
    "start timer",
    "resume timer",
    "continue timer",
    "timer start",
  ],
  "timer-pause": ["pause", "stop", "pause timer", "stop timer"],
  "timer-reset": ["reset", "reset timer", "cancel timer", "clear timer"],
  "timer-silence": ["alarm off", "silence alarm", "dismiss alarm", "stop alarm"],
} as const;

export type VoiceCommandId = keyof typeof DEFAULT_PHRASES;
export type VoiceCommandPhrases = Readonly<Record<VoiceCommandId, readonly string[]>>;

export const DEFAULT_VOICE_COMMAND_PHRASES: VoiceCommandPhrases = DEFAULT_PHRASES;
export const VOICE_COMMAND_PHRASE_VERSION = 2;

/** A command with more phrases than this keeps the first ones. */
export const MAX_VOICE_COMMAND_PHRASES = 12;

/** The words that version 1 didn't have yet. All its other phrases are those of today. */
const ADDED_SINCE_VERSION_1: Partial<Record<VoiceCommandId, readonly string[]>> = {
  "next-step": [],
  "previous-step": ["back"],
  "read-step": [],
  "repeat-last": [],
  "read-recipe": ["recipe"],
  "read-ingredients": ["ingredients"],
  "stop-reading": ["stop"],
  "timer-start": ["start", "resume"],
  "timer-pause": ["pause", "stop"],
  "timer-reset": ["reset"],
  "timer-silence": ["alarm off"],
};

/** The phrases of every command: those stored, or today's defaults where none are. An empty list keeps a command silent. */
function normalizeVoiceCommandPhrases(stored: unknown): VoiceCommandPhrases {
  return fillPhrases((command) => readPhrases(stored, command));
}

/** The same for phrases stored under an earlier version, whose lists nobody edited become today's. */
export function upgradeVoiceCommandPhrases(stored: unknown, storedVersion: unknown): VoiceCommandPhrases {
  if (typeof storedVersion === "number" && storedVersion >= VOICE_COMMAND_PHRASE_VERSION) {
    return normalizeVoiceCommandPhrases(stored);
  }
  return fillPhrases((command) => {
    const phrases = readPhrases(stored, command);
    const added = ADDED_SINCE_VERSION_1[command];
    if (!phrases || !added) return phrases;
    const original = DEFAULT_VOICE_COMMAND_PHRASES[command].filter((phrase) => !added.includes(phrase));
    return listMatchingForms(phrases) === listMatchingForms(original) ? undefined : phrases;
  });
}

/** A phrase as it is kept: lower case, with nothing but a to z, digits, dots, hyphens and single spaces. */
export function normalizeVoicePhrase(text: string): string {
  return text
    .toLowerCase()
    .replace(/[^a-z0-9.-]+/g, " ")
    .trim();
}

/** A phrase as it is compared: without articles and "please". */
export function normalizeVoicePhraseForMatching(text: string): string {
  return normalizeVoicePhrase(text)
    .replace(/\b(?:an?|the|please)\b/g, " ")
    .replace(/ +/g, " ")
    .trim();
}

function fillPhrases(read: (command: VoiceCommandId) => readonly string[] | undefined): VoiceCommandPhrases {
  const commands = Object.keys(DEFAULT_PHRASES) as VoiceCommandId[];
  return Object.fromEntries(
    commands.map((command) => [command, read(command) ?? [...DEFAULT_VOICE_COMMAND_PHRASES[command]]]),
  ) as unknown as VoiceCommandPhrases;
}

function readPhrases(stored: unknown, command: VoiceCommandId): readonly string[] | undefined {
  const phrases = isRecord(stored) ? stored[command] : undefined;
  if (!Array.isArray(phrases)) return undefined;
  const filled = phrases.filter(isText).map(normalizeVoicePhrase).filter(Boolean);
  return [...new Set(filled.slice(0, MAX_VOICE_COMMAND_PHRASES))];
}

function listMatchingForms(phrases: readonly string[]): string {
  return [...new Set(phrases.map(normalizeVoicePhraseForMatching))].filter(Boolean).sort().join("\n");
}
