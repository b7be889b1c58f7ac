import "fake-indexeddb/auto";
import { beforeEach, expect, test, vi } from "vitest";
import { beginDataReset, endDataReset, readDataEpoch } from "../../../../storage/dataEpoch";
import { STORAGE_KEYS } from "../../../../storage/keys";
import { installDeviceStore } from "../../../../testing/deviceStore";
import { takeOverEarlierPurchases } from "../../takeOver";
import { slipAnswer } from "../testing";
import { clearModelAnswers, fingerprintEvidence, keepSlipAnswer, readSlipAnswers } from "./answerStore";
import type { SlipAnswer } from "./slipAnswer";

vi.stubGlobal("window", new EventTarget());
let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const answer = (reviewKey: string, id: string, more: Partial<SlipAnswer> = {}) =>
  slipAnswer({ reviewKey, id, ...more });
const idsOf = async (reviewKey: string, evidenceFingerprint = "sha256-1") =>
  (await readSlipAnswers({ reviewKey, evidenceFingerprint })).map(({ id }) => id);

test("answers that come at once are all kept, and a new run leaves what was pasted", async () => {
  const epoch = readDataEpoch();
  const pasted = answer("slip", "pasted", { source: "manual-website" });
  await Promise.all([answer("slip", "a"), answer("slip", "b"), pasted].map((one) => keepSlipAnswer(one, epoch)));
  expect((await idsOf("slip")).toSorted()).toEqual(["a", "b", "pasted"]);
  await clearModelAnswers({ reviewKey: "slip", evidenceFingerprint: "sha256-1" });
  expect(await idsOf("slip")).toEqual(["pasted"]);
  // What was asked before the device was erased isn't kept after it.
  const late = keepSlipAnswer(answer("slip", "late"), epoch);
  beginDataReset(store);
  await expect(late).rejects.toThrow("data was reset");
  endDataReset(store, false);
  expect(await idsOf("slip")).toEqual(["pasted"]);
});

test("other photos are other evidence", async () => {
  const all = [["a"], ["a", "b"], ["b", "a"]].map((photos) => fingerprintEvidence(photos, ""));
  expect(new Set(await Promise.all([...all, fingerprintEvidence([], "a")])).size).toBe(4);
  expect(await fingerprintEvidence(["a"], "text")).toBe(await all[0]);
});

test("the answers of an earlier version move out of the device's store", async () => {
  const receipts = [{ reviewKey: "old", evidenceFingerprint: "sha256-1", results: [answer("old", "kept")] }];
  store.setItem(STORAGE_KEYS.earlierSlipAnswers, JSON.stringify({ receipts }));
  await takeOverEarlierPurchases();
  expect(await idsOf("old")).toEqual(["kept"]);
  expect(store.getItem(STORAGE_KEYS.earlierSlipAnswers)).toBeNull();
});
