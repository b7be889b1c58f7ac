import { expect, test } from "vitest";
import {
  asSharedProduct,
  buildSharedRecipeImportRequest,
  findSharedWebLink,
  findTypedWebLink,
  readSharedPage,
  withoutSharedPage,
} from "./sharedPage";

const page = (part: object) => ({ title: "", text: "", url: "", ...part });

test.each([
  [{ url: "https://a.example/soup" }, "https://a.example/soup"],
  [{ url: "soup", text: "See this (https://a.example/soup?x=1)." }, "https://a.example/soup?x=1"],
  [{ url: "javascript:alert(1)" }, ""],
  [{ title: "https://a.example/soup" }, ""],
])("the link of the shared page %j is %j", (part, link) => {
  expect(findSharedWebLink(page(part))).toBe(link);
});

test("a shared video is imported as one, any other page by its recipe", () => {
  expect(buildSharedRecipeImportRequest(page({ url: "https://youtu.be/abc" }))).toMatchObject({
    sourceType: "youtube",
  });
  expect(buildSharedRecipeImportRequest(page({ url: "https://tv.youtube.com/abc" }))).toMatchObject({
    sourceType: "website",
  });
  expect(buildSharedRecipeImportRequest(page({ title: "Soup" }))).toBeUndefined();
});

test("a share is read from the address, and leaves nothing there but what isn't its own", () => {
  const search = "?sharedCapture=1&title=Soup&url=https%3A%2F%2Fa.example&screen=help";
  expect(readSharedPage(search)).toEqual({ title: "Soup", text: "", url: "https://a.example" });
  expect(readSharedPage("?title=Soup")).toBeUndefined();
  expect(withoutSharedPage({ pathname: "/framework/", search })).toBe("/framework/?screen=help");
  expect(withoutSharedPage({ pathname: "/framework/", search: "?sharedCapture=1" })).toBe("/framework/");
});

test("a shared grocery product goes on with the link from its text, beside what isn't of the share", () => {
  const shared = page({ title: "Milk & cream", text: "Buy it (https://a.example/milk)." });
  const query = new URLSearchParams(asSharedProduct(shared, "?appBuild=7&sharedCapture=1&url=old"));
  expect(Object.fromEntries(query)).toEqual({
    ...{ appBuild: "7", sharedProduct: "1" },
    ...{ title: shared.title, text: shared.text, url: "https://a.example/milk" },
  });
  expect(asSharedProduct(page({ title: "Milk" }), "")).toBe("?sharedProduct=1&title=Milk");
});

test.each([
  ["https://soups.example/pea", "https://soups.example/pea"],
  ["soups.example/pea?size=2", "https://soups.example/pea?size=2"],
  ["www.soups.example", "https://www.soups.example/"],
  ["https://soups.example/Soup_(green).", "https://soups.example/Soup_(green)"],
  ["Pea soup | Soups https://soups.example/pea", "https://soups.example/pea"],
  ["Look at this: soups.example/pea. Yum!", "https://soups.example/pea"],
  ["2.5 cups of soup.jpg", ""],
  ["ann@soups.example", ""],
  ["javascript:alert(1)", ""],
  ["", ""],
])("of %j, the link is %j", (typed, link) => {
  expect(findTypedWebLink(typed)).toBe(link);
});
