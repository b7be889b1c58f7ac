import { expect, test } from "vitest";
import items from "../../public/show-me-how-items.json";
import {
  countAddedLinks,
  exportShowMeHowLinks,
  importShowMeHowLinks,
  isVideoLink,
  updateShowMeHowLink,
} from "./showMeHow";

const URL = "https://videos.example/1";

test("a link is checked only while it stands as it was checked", () => {
  expect(updateShowMeHowLink(undefined, { status: "checked" }).status).toBe("not-added");
  const added = updateShowMeHowLink(undefined, { videoUrl: URL });
  expect(added.status).toBe("needs-checking");
  const checked = updateShowMeHowLink(added, { status: "checked" });
  expect(updateShowMeHowLink(checked, { notes: "Good light" }).status).toBe("checked");
  expect(updateShowMeHowLink(checked, { videoUrl: " " }).status).toBe("not-added");
});

test("an exported file brings every link back, and other texts none", () => {
  const link = { videoUrl: URL, status: "checked", notes: "Short", updatedAt: "2027-01-01T08:00:00.000Z" };
  const imported = importShowMeHowLinks(exportShowMeHowLinks(items, new Map([[items[7]!.id, link]])))!;
  expect(imported.get(items[7]!.id)).toEqual(link);
  expect(imported.size).toBe(items.length);
  expect(countAddedLinks(items, imported)).toBe(1);
  expect(importShowMeHowLinks(`[{"id":"x","videoUrl":"${URL}"}]`)?.get("x")?.status).toBe("needs-checking");
  for (const text of ["", "{}", "[1"]) expect(importShowMeHowLinks(text)).toBeUndefined();
});

test("only web addresses can be tried", () => {
  expect([URL, "ftp://videos.example/1", "braising", " "].map(isVideoLink)).toEqual([true, false, false, false]);
});

test("no two items share a link", () => {
  expect(new Set(items.map(({ id }) => id)).size).toBe(items.length);
});
