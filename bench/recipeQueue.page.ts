/*
 * Times a pass of the recipe queue with one capture due, first among 1,000 finished ones and then
 * alone, and returns the first time divided by the second. The queue is stored anew before every
 * pass, since a pass leaves its mark on the due capture.
 */
import { processAutomaticRecipeQueue } from "../src/import/queue/processQueue";
import { replaceAutomaticRecipeQueue } from "../src/import/queue/queueStore";
import type { AutomaticRecipeJob } from "../src/import/queue/recipeJob";
import type { SavedRecipe } from "../src/recipes/recipeRecords";
import { completeSavedRecipe } from "../src/recipes/vault/recipeGuards";
import { createHousehold } from "./household";

const time = "2027-01-01T08:00:00.000Z";

/** A pass with one capture due beside 1,000 finished ones, as a multiple of the same pass without them. */
export async function measurePass(): Promise<number> {
  const recipe = completeSavedRecipe(createHousehold().recipes(1)[0] as unknown as SavedRecipe);
  // All share the content of one recipe and differ in their ids, so a single recipe has to be
  // completed for the thousand.
  const finished = Array.from({ length: 1000 }, (_, at): AutomaticRecipeJob => {
    const id = `finished-${at}`;
    return { ...createJob(id), status: "completed", savedRecipeId: id, sourceDraft: { ...recipe, id } };
  });
  const beside = await measure(finished);
  const alone = await measure([]);
  return beside / alone;
}

async function measure(others: readonly AutomaticRecipeJob[]): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < 15; round += 1) {
    await replaceAutomaticRecipeQueue([...others, createJob("due")]);
    // The browser is still busy with writing them.
    await new Promise((resolve) => setTimeout(resolve, 200));
    const start = performance.now();
    // The reader refuses at once, so the time is that of the queue's own work and not of any
    // reading.
    await processAutomaticRecipeQueue(() => Promise.reject(new Error("Nobody reads here.")));
    times.push(performance.now() - start);
  }
  // Place 7 of 15 sorted times is the median, which a few disturbed rounds don't move.
  return times.sort((a, b) => a - b)[7]!;
}

function createJob(id: string): AutomaticRecipeJob {
  return {
    id,
    bookId: "imported-recipes",
    text: "Soup",
    imageCount: 0,
    status: "queued",
    message: "",
    attempts: 0,
    retryAfter: 0,
    createdAt: time,
    updatedAt: time,
  };
}
