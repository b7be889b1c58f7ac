import { beforeEach, expect, test, vi } from "vitest";
import { writeAutomaticRecipeJob } from "../import/queue/queueStore";
import { type AutomaticRecipeJob, NEVER } from "../import/queue/recipeJob";
import { prepareDevice } from "../import/queue/testing";
import { findTaskScan } from "../products/scans/claimedScans";
import { createSharedCaptureTask } from "../products/scans/nativeScans";
import { saveRecipeSourceMedia } from "../storage/media/records/sourceMedia";
import { settleSharedRecipes } from "./sharedRecipes";

// Photos are read with it.
const { fetch } = globalThis;
beforeEach(() => {
  prepareDevice();
  vi.stubGlobal("fetch", fetch);
});

const PAGE = `data:image/jpeg;base64,${btoa("page")}`;

function keepJob(changes: Partial<AutomaticRecipeJob>): Promise<unknown> {
  const time = new Date().toISOString();
  return writeAutomaticRecipeJob({
    id: "soup",
    bookId: "scanned-recipes",
    text: "",
    imageCount: 1,
    status: "waiting",
    message: "",
    attempts: 1,
    retryAfter: NEVER,
    createdAt: time,
    updatedAt: time,
    ...changes,
  });
}

const failed = (kind: "auth" | "payment" | "account-limit" | "rate-limit" | "timeout", retryNotBefore?: number) => ({
  aiFailure: { kind, technicalDetails: "", ...(retryNotBefore && { retryNotBefore }) },
});
const soon = Date.now() + 30_000;

test.each<[what: string, job: Partial<AutomaticRecipeJob>, isFreed: boolean, isOffered: boolean]>([
  ["no account", failed("auth"), true, true],
  ["no credit", failed("payment"), true, true],
  ["the account's limit", failed("account-limit"), true, true],
  ["no free requests until tomorrow", failed("rate-limit"), true, true],
  ["a busy service", failed("rate-limit", soon), true, false],
  ["a reader that took too long", failed("timeout"), true, false],
  ["a reading that goes on", { status: "processing" }, false, false],
  ["a reading that is due", { status: "queued", retryAfter: 0 }, false, false],
])("after %s a recipe is free for the household, where it should be", async (_what, job, isFreed, isOffered) => {
  await saveRecipeSourceMedia("soup", [PAGE]);
  await keepJob(job);
  await settleSharedRecipes(true);
  expect(findTaskScan("soup") !== undefined).toBe(isOffered);

  const photos = [new Blob(["page"], { type: "image/jpeg" })];
  await createSharedCaptureTask({ groupId: "stew", kind: "recipe", photos, photoRoles: ["page"], isClaimed: true });
  await keepJob({ ...job, id: "stew" });
  await settleSharedRecipes(true);
  expect(findTaskScan("stew")?.captureTask.processingDeviceId === undefined).toBe(isFreed);
});
