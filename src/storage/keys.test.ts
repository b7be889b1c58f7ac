import { expect, test } from "vitest";
import { pageParts } from "../shell/pageParts";
import { STORED_KEYS } from "./keys";

test("a backup carries every key that says so, and no other", async () => {
  const subjects = await Promise.all(pageParts.flatMap(({ backup }) => backup?.() ?? []));
  const carried = subjects.flatMap((subject) => (subject.default.stores ?? []).map(({ key }) => key));
  const expected = STORED_KEYS.filter(({ restore }) => restore === "carried").map(({ key }) => key);
  expect(carried.toSorted()).toEqual(expected.toSorted());
});
