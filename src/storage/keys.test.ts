import { expect, test } from "vitest";
import { pageParts } from "../shell/pageParts";
import { SHARED_STORES } from "../sync/service/sharedStores";
import { STORED_KEYS } from "./keys";

test("a backup carries every key that says so, and no other", async () => {
  const subjects = await Promise.all(pageParts.flatMap(({ backup }) => backup?.() ?? []));
  const carried = subjects.flatMap((subject) => (subject.default.stores ?? []).map(({ key }) => key));
  const expected = STORED_KEYS.filter(({ restore }) => restore === "carried").map(({ key }) => key);
  expect(carried.toSorted()).toEqual(expected.toSorted());
});

test("the household shares every key that says so, and no other", () => {
  const expected = STORED_KEYS.filter(({ shared }) => shared).map(({ key }) => key);
  expect(SHARED_STORES.map(({ key }) => key).toSorted()).toEqual(expected.toSorted());
});
