import { expect, test } from "vitest";
import {
  addDateGroup,
  createDateGroupEntries,
  type DateGroupEntry,
  formatPackageDatesLabel,
  haveMatchingCounts,
  haveReadableDates,
  removeDateGroup,
  toPackageDateGroups,
} from "./packageDateGroups";

const counts = (entries: readonly DateGroupEntry[]) => entries.map(({ count }) => count);

test("packages are divided one by one, and none is lost when a group goes", () => {
  const three = addDateGroup(addDateGroup(createDateGroupEntries(undefined, 3)));
  expect(counts(three)).toEqual(["1", "1", "1"]);
  const two = removeDateGroup(three, 0, 3);
  expect(counts(two)).toEqual(["2", "1"]);
  expect(counts(addDateGroup(two))).toEqual(["1", "1", "1"]);
  expect(new Set(addDateGroup(two).map(({ id }) => id)).size).toBe(3);
  expect(
    counts(
      removeDateGroup(
        two.map((entry) => ({ ...entry, count: "7" })),
        1,
        3,
      ),
    ),
  ).toEqual(["3"]);
});

test.each([
  [["2", "1"], true],
  [["2", "2"], false],
  [["3", "0"], false],
  [["1.5", "1.5"], false],
  [["3", ""], false],
])("of three packages, groups of %j make up all: %j", (texts, isWhole) => {
  const [entry] = createDateGroupEntries(undefined, 3);
  expect(
    haveMatchingCounts(
      texts.map((count) => ({ ...entry!, count })),
      3,
    ),
  ).toBe(isWhole);
});

test("dates are saved where there are any, and a date that is none is not taken for a missing one", () => {
  const groups = [{ packageCount: 2, expiryDate: "2027-03-05" }, { packageCount: 1 }];
  const entries = createDateGroupEntries(groups, 3);
  expect(toPackageDateGroups(entries)).toEqual(groups);
  expect(haveReadableDates(entries)).toBe(true);
  for (const date of [
    { text: "1999-12-31", isUnreadable: false },
    { text: "", isUnreadable: true },
  ]) {
    expect(haveReadableDates([{ ...entries[0]!, bestBeforeDate: date }])).toBe(false);
  }
});

test("a package's dates read as the day printed on it", () => {
  const day = new Date(2027, 2, 5).toLocaleDateString(undefined, { dateStyle: "medium" });
  expect(formatPackageDatesLabel({ expiryDate: "2027-03-05" })).toBe(`Use by ${day}`);
  expect(formatPackageDatesLabel({ bestBeforeDate: "2027-03-05", expiryDate: "2027-03-05" })).toBe(
    `Best before ${day} · Use by ${day}`,
  );
  expect(formatPackageDatesLabel({ bestBeforeDate: "2027-02-30" })).toBe("Not recorded");
});
