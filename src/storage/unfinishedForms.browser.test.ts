import { openDB } from "idb";
import { beforeEach, expect, test } from "vitest";
import { isText } from "../base/guards";
import { keepForm, takeUpForm } from "./unfinishedForms";

const open = () => openDB("provendi-ai-unfinished-forms");
const takeUp = () => takeUpForm("stew", isText);

async function listKept(): Promise<{ id: string; content: unknown }[]> {
  const database = await open();
  const kept = database.objectStoreNames.length > 0 ? await database.getAll("forms") : [];
  database.close();
  return kept;
}

/** As a window leaves it that was ended by its device. */
async function leave(content: unknown, changedAt = 1): Promise<void> {
  const database = await open();
  await database.put("forms", { id: `left-${changedAt}`, kind: "stew", content, windowId: "ended", changedAt });
  database.close();
}

beforeEach(async () => {
  const form = keepForm("stew", "any");
  form.change("typed");
  form.hurry();
  await expect.poll(listKept).not.toEqual([]);
  const database = await open();
  await database.clear("forms");
  database.close();
});

test("what is typed is kept until the form is closed, and no other window takes it meanwhile", async () => {
  const form = keepForm("stew", "mine");
  form.change("Onio");
  form.change("Onions");
  await expect.poll(listKept).toMatchObject([{ id: "mine", content: "Onions" }]);
  expect(await takeUp()).toBeUndefined();
  form.change("Onions, ca");
  form.change(undefined);
  await expect.poll(listKept).toEqual([]);
});

test("of windows that open together one takes up what another has left, and what makes no sense is dropped", async () => {
  await leave("Onions");
  await leave({ odd: true }, 2);
  expect(await takeUp()).toBeUndefined();
  const taken = await Promise.all([takeUp(), takeUp()]);
  expect(taken.filter(Boolean)).toEqual([{ id: "left-1", content: "Onions" }]);
  expect(await listKept()).toHaveLength(1);

  keepForm("stew", "left-1", true).change(undefined);
  await expect.poll(listKept).toEqual([]);
});
