import "fake-indexeddb/auto";
import { beforeEach, expect, test, vi } from "vitest";
import { classifyOpenRouterError, OpenRouterRequestError } from "../../../../ai/connections/openRouterError";
import type { OpenRouterModel } from "../../../../ai/connections/openRouterModel";
import { readTillSlipWithAi } from "../../../../ai/reading/receipts/readSlipWithModel";
import { readDataEpoch } from "../../../../storage/dataEpoch";
import { installDeviceStore } from "../../../../testing/deviceStore";
import { readLine, readSlip, slipAnswer } from "../testing";
import { keepSlipAnswer, readSlipAnswers } from "./answerStore";
import { askModels } from "./askModels";

vi.mock("../../../../ai/reading/receipts/readSlipWithModel", () => ({ readTillSlipWithAi: vi.fn() }));
vi.stubGlobal("window", new EventTarget());
beforeEach(() => void installDeviceStore());

const ID = { reviewKey: "slip", evidenceFingerprint: "sha256-1" };
const models = ["a", "b", "c", "d"].map((id) => ({ id, name: id, family: id }) as OpenRouterModel);
const ask = (signal = new AbortController().signal) =>
  askModels({ ...ID, models, evidence: { photos: ["photo"], text: "" }, signal, onProgress: () => {} });
const listKept = async () => (await readSlipAnswers(ID)).map(({ id, status }) => `${id.split(":").at(-1)} ${status}`);

test("an account without credit ends the run: who is at work finishes, nobody else is asked, and pasted answers stay", async () => {
  await keepSlipAnswer(slipAnswer({ ...ID, id: "pasted", source: "manual-website" }), readDataEpoch());
  const refusal = classifyOpenRouterError({ error: { code: 402, message: "Refused" } }, { responseStatus: 402 });
  vi.mocked(readTillSlipWithAi).mockImplementation(async ({ id }) => {
    if (id === "a") throw new OpenRouterRequestError(refusal);
    await expect.poll(listKept).toContain("a failure");
    return { actualModelId: id, rawResponse: "{}", recognition: readSlip([readLine("Tea", 20)]) };
  });
  const answers = await ask();
  expect(answers.map(({ status, fatal }) => [status, fatal])).toEqual([
    ["failure", true],
    ["success", undefined],
  ]);
  expect((await listKept()).toSorted()).toEqual(["a failure", "b success", "pasted failure"]);
});

test("a request that closing has cut off is no answer", async () => {
  const closing = new AbortController();
  vi.mocked(readTillSlipWithAi).mockImplementation(() => {
    closing.abort();
    return new Promise(() => {});
  });
  await expect(ask(closing.signal)).rejects.toThrow();
  expect(await listKept()).toEqual(["pasted failure"]);
});
