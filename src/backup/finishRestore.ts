import { messageOf } from "../base/errors";
import { STORAGE_KEYS } from "../storage/keys";
import { keepRecordsBeside } from "../storage/media/backup/recordsBeside";
import { readUnfinishedRestore, replaceProductPhotos } from "../storage/media/backup/unfinishedRestore";
import { removeStoredValue } from "../storage/storedValues";
import type { SubjectBackup } from "../storage/subjectBackup";
import { withStoredData } from "../storage/withStoredData";

/**
 * Puts in place what a restore could keep only once, after its stores are written. The mark among these has every start
 * try again until it is done. The caller holds the locks of the queues.
 */
export async function finishRestore(subjects: readonly SubjectBackup[]): Promise<void> {
  try {
    await keepRecordsBeside();
    const restore = await readUnfinishedRestore();
    if (restore) {
      for (const { place, replace } of subjects.flatMap(({ elsewhere = [] }) => elsewhere)) {
        await replace(restore.values[place]);
      }
      await replaceProductPhotos(restore);
    }
    await withStoredData(() => removeStoredValue(STORAGE_KEYS.unfinishedRestore, "remote"));
  } catch (cause) {
    const message = "Some photos or sounds aren't in place yet. They follow at a later start.";
    throw new Error(`${message} ${messageOf(cause, "")}`.trim(), { cause });
  }
}
