import { groupBy } from "../../base/groups";
import { classifyAiRequestFailure, isFatalAiFailure } from "./requestFailure";

/** Fewer can't check each other. */
export const MINIMUM_MODEL_FAMILIES = 3;
export const MINIMUM_MODEL_FAMILIES_MESSAGE =
  "At least three different eligible model families are required. Change the access or reasoning setting, or refresh the model list.";

const MOST_AT_ONCE = 3;
const MOST_REQUESTS_PER_FAMILY = 4;

interface ModelRequestOptions<Model, Result> {
  readonly models: readonly Model[];
  /** Gives a result for failures, too: an exception ends the whole run. */
  readonly request: (model: Model, index: number) => Promise<Result>;
  readonly concurrency?: number;
  /** The results so far, with gaps where models are still at work. */
  readonly onProgress?: (results: readonly (Result | undefined)[], completed: number) => void;
}

/** Asks every model once, a few at a time. After a fatal answer no further one is asked; those under way finish. */
export function runModelRequests<Model, Result>(options: ModelRequestOptions<Model, Result>): Promise<Result[]> {
  const { models, request, concurrency, onProgress } = options;
  return runInTurn(models, concurrency, onProgress, async (model, index, run) => {
    const result = await request(model, index);
    if (isFatalAiFailure(result)) run.stopped = true;
    return result;
  });
}

interface FamilyReviewOptions<Model, Result> extends Omit<ModelRequestOptions<Model, Result>, "request"> {
  readonly familyKey: (model: Model) => string;
  readonly maxRequestsPerFamily?: number;
  /** Marks the models to try right after a family's first one. */
  readonly preferFallbackEndpoint?: (model: Model) => boolean;
  /** `sequence` counts all requests of the review. */
  readonly request: (model: Model, sequence: number) => Promise<Result>;
  readonly isFailure: (result: Result) => boolean;
  readonly isTransientFailure: (result: Result) => boolean;
  readonly isFatalFailure?: (result: Result) => boolean;
}

/** One result for each model family: where a model fails, another of its family is asked. */
export function runModelFamilyReview<Model, Result>(options: FamilyReviewOptions<Model, Result>): Promise<Result[]> {
  const { isFailure, isTransientFailure, isFatalFailure = isFatalAiFailure } = options;
  const most = Math.min(Math.max(options.maxRequestsPerFamily ?? 3, 1), MOST_REQUESTS_PER_FAMILY);
  const families = [...groupBy(options.models, options.familyKey).values()];
  let sequence = 0;

  return runInTurn(families, options.concurrency, options.onProgress, async (family, _index, run) => {
    let last: Result | undefined;
    let requests = 0;
    let worthAnotherTry: Model | undefined;
    const ask = async (model: Model) => {
      requests += 1;
      const result = await options.request(model, sequence++);
      if (isFatalFailure(result)) run.stopped = true;
      last = result;
      return run.stopped || !isFailure(result);
    };
    for (const model of inOrderOfTrial(family, options.preferFallbackEndpoint)) {
      if (run.stopped || requests >= most) break;
      if (await ask(model)) return last!;
      if (isTransientFailure(last!) && !classifyAiRequestFailure(last).cooldownActive) worthAnotherTry ??= model;
    }
    if (worthAnotherTry !== undefined && requests < most && !run.stopped) await ask(worthAnotherTry);
    return last!;
  });
}

function inOrderOfTrial<Model>(family: readonly Model[], isPreferred?: (model: Model) => boolean): readonly Model[] {
  if (!isPreferred) return family;
  const others = family.slice(1);
  return [...family.slice(0, 1), ...others.filter(isPreferred), ...others.filter((model) => !isPreferred(model))];
}

interface Run {
  /** Nothing further is begun. */
  stopped: boolean;
}

async function runInTurn<Item, Result>(
  items: readonly Item[],
  concurrency = MOST_AT_ONCE,
  onProgress: ModelRequestOptions<Item, Result>["onProgress"],
  work: (item: Item, index: number, run: Run) => Promise<Result>,
): Promise<Result[]> {
  const run: Run = { stopped: false };
  const results = new Map<number, Result>();
  let next = 0;
  const worker = async () => {
    while (!run.stopped && next < items.length) {
      const index = next++;
      try {
        results.set(index, await work(items[index]!, index, run));
      } catch (error) {
        run.stopped = true;
        throw error;
      }
      onProgress?.(
        items.map((_, at) => results.get(at)),
        results.size,
      );
    }
  };
  const workers = Math.min(Math.max(Math.floor(concurrency), 1), MOST_AT_ONCE);
  await Promise.all(Array.from({ length: workers }, worker));
  return items.flatMap((_, index) => (results.has(index) ? [results.get(index)!] : []));
}
