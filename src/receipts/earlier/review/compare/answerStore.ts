import { type DBSchema, openDB } from "idb";
import { parseJson } from "../../../../base/guards";
import { digestLongText } from "../../../../base/hash";
import { assertDataEpochCurrent } from "../../../../storage/dataEpoch";
import { getDeviceStore } from "../../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../../storage/keys";
import { withStoredData } from "../../../../storage/withStoredData";
import { keepWithinLimits, readEarlierAnswers, type SlipAnswer, type SlipAnswers } from "./slipAnswer";

// What models have said of till slips. It is long and may cost, so it has a database of its own and outlives the review.

interface AnswerSchema extends DBSchema {
  slips: { key: [reviewKey: string, evidenceFingerprint: string]; value: SlipAnswers };
}

type SlipId = Pick<SlipAnswers, "reviewKey" | "evidenceFingerprint">;

/** Changes all answers in one transaction, so that those of other windows stay. */
async function changeAnswers(change: (slips: readonly SlipAnswers[]) => readonly SlipAnswers[]): Promise<void> {
  const database = await open();
  try {
    const { store, done } = database.transaction("slips", "readwrite");
    const slips = await store.getAll();
    const kept = keepWithinLimits(change(slips));
    const left = new Set(kept.map(keyOf));
    for (const slip of slips) {
      if (!left.has(keyOf(slip))) await store.delete([slip.reviewKey, slip.evidenceFingerprint]);
    }
    for (const slip of kept) await store.put(slip);
    await done;
  } finally {
    // An erase never waits for it.
    database.close();
  }
}

const open = () =>
  openDB<AnswerSchema>("provendi-ai-till-slip-answers", 1, {
    upgrade: (created) => void created.createObjectStore("slips", { keyPath: ["reviewKey", "evidenceFingerprint"] }),
  });

const keyOf = ({ reviewKey, evidenceFingerprint }: SlipId) => `${reviewKey}\0${evidenceFingerprint}`;

/** The answers to the same slip and the same evidence, the oldest first. */
export async function readSlipAnswers({ reviewKey, evidenceFingerprint }: SlipId): Promise<readonly SlipAnswer[]> {
  const database = await open();
  try {
    return (await database.get("slips", [reviewKey, evidenceFingerprint]))?.results ?? [];
  } finally {
    database.close();
  }
}

/** Keeps an answer. `epoch` is that of the device's data when it was asked for. */
export async function keepSlipAnswer(answer: SlipAnswer, epoch: string): Promise<void> {
  const { reviewKey, evidenceFingerprint, recordedAt: updatedAt } = answer;
  await changeAnswers((slips) => {
    // An erase that begins from here on takes the answer along.
    assertDataEpochCurrent(epoch);
    const own = slips.find((slip) => keyOf(slip) === keyOf(answer));
    const results = [...(own?.results ?? []).filter(({ id }) => id !== answer.id), answer];
    return [{ reviewKey, evidenceFingerprint, updatedAt, results }, ...slips.filter((slip) => slip !== own)];
  });
}

/** Makes way for the models' next answers. What was pasted stays. */
export async function clearModelAnswers(id: SlipId): Promise<void> {
  const updatedAt = new Date().toISOString();
  await changeAnswers((slips) =>
    slips.map((slip) =>
      keyOf(slip) === keyOf(id)
        ? { ...slip, updatedAt, results: slip.results.filter(({ source }) => source !== "openrouter") }
        : slip,
    ),
  );
}

/** Brings over what an earlier version had kept in the device's store, where it took most of the room. */
export async function takeOverEarlierAnswers(): Promise<void> {
  const text = getDeviceStore()?.getItem(STORAGE_KEYS.earlierSlipAnswers);
  if (!text) return;
  const earlier = readEarlierAnswers(parseJson(text));
  await changeAnswers((slips) => {
    const known = new Set(slips.map(keyOf));
    return [...slips, ...earlier.filter((slip) => !known.has(keyOf(slip)))];
  });
  await withStoredData(() => getDeviceStore()?.removeItem(STORAGE_KEYS.earlierSlipAnswers));
}

/** The same for the same photos in the same order, or for the same text where there are none. */
export async function fingerprintEvidence(photos: readonly string[], text: string): Promise<string> {
  const parts = photos.length > 0 ? ["mode:image", ...photos] : ["mode:ocr", text];
  return `sha256-${await digestLongText(parts.filter(Boolean).join("\0"))}`;
}
