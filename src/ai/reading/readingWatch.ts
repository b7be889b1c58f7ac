import { assertDataEpochCurrent, readDataEpoch, registerDataResetAbortController } from "../../storage/dataEpoch";

export interface AutomaticRecognitionProgress {
  readonly stage: "models" | "reading" | "matching";
  readonly completedReaders: number;
  readonly totalReaders: number;
  /** What to say in place of the usual sentence. */
  readonly message?: string;
}

export type ReportProgress = (progress: AutomaticRecognitionProgress) => void | Promise<void>;

/** What may end a reading before it has an answer, and the way to its owner. */
export interface ReadingWatch {
  /** Ends all that the reading has begun. */
  readonly signal: AbortSignal;
  /** Throws when the reading has to stop. Comes after every wait. */
  check(): void;
  /** Reports come one after the other, and the owner's failure is the reading's. */
  report(progress: AutomaticRecognitionProgress): Promise<void>;
  end(): void;
}

export function watchReading(caller?: AbortSignal, onProgress?: ReportProgress): ReadingWatch {
  const epoch = readDataEpoch();
  const controller = new AbortController();
  const unregister = registerDataResetAbortController(controller);
  const cancel = () => controller.abort();
  caller?.addEventListener("abort", cancel);
  let failure: { readonly error: unknown } | undefined;
  let reports = Promise.resolve();

  function check(): void {
    assertDataEpochCurrent(epoch);
    if (failure && !caller?.aborted) throw failure.error;
    if (caller?.aborted || controller.signal.aborted) {
      throw new DOMException("AI recognition was cancelled.", "AbortError");
    }
  }

  return {
    signal: controller.signal,
    check,
    report(progress) {
      reports = reports.then(async () => {
        check();
        try {
          await onProgress?.(progress);
        } catch (error) {
          failure = { error };
          controller.abort();
        }
        check();
      });
      return reports;
    },
    end() {
      controller.abort();
      caller?.removeEventListener("abort", cancel);
      unregister();
    },
  };
}
