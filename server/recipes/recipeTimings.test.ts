import fastify from "fastify";
import { expect, test } from "vitest";
import { readHere } from "../reading/testing";
import { findRecipeTiming } from "./findRecipeTiming";
import { recipeTimings } from "./recipeTimings";

const page = (...scripts: unknown[]) =>
  scripts
    .map(
      (data) =>
        `<script async type="application/ld+json">${typeof data === "string" ? data : JSON.stringify(data)}</script>`,
    )
    .join("<script>let a = '<b>';</script>");

test.each([
  [page({ "@type": "Recipe", prepTime: "PT10M", cookTime: "PT1H5M" }), { prepMinutes: 10, cookMinutes: 65 }],
  [
    page("{", { "@graph": [{ "@type": "WebPage" }, { "@type": ["Recipe"], totalTime: "PT30M" }] }),
    { totalMinutes: 30 },
  ],
  [
    page([
      { "@type": "Recipe", cookTime: "" },
      { "@type": "Recipe", cookTime: "PT20M" },
    ]),
    { cookMinutes: 20 },
  ],
  [page({ "@type": "VideoObject", totalTime: "PT30M" }), undefined],
  ["<p>Cook time: 20 min</p>", undefined],
  ["<script ".repeat(300_000), undefined],
])("the times of page %#", (html, timing) => {
  expect(findRecipeTiming(html)).toEqual(timing);
});

test("the endpoint answers for the page that states the recipe", async () => {
  const asked: string[] = [];
  const app = fastify();
  await app.register(recipeTimings, {
    readTextFor: () => readHere,
    async readPage(address) {
      asked.push(address);
      if (address.endsWith("/down")) throw new Error("down");
      return address === "" ? undefined : page({ "@type": "Recipe", cookTime: "PT20M" });
    },
  });
  const ask = async (payload: object | string) => {
    const answer = await app.inject({ method: "POST", url: "/api/import/recipe-timing-refresh", payload });
    return [answer.statusCode, answer.json()];
  };
  const found = { ok: true, timing: { cookMinutes: 20 }, timingSource: "structured-data", sourceStatus: "resolved" };
  const link = "https://soups.example/leek";
  expect(await ask({ sourceType: "website", sourceUrl: link })).toEqual([200, found]);
  expect(await ask({ sourceType: "youtube", videoUrl: "https://video.example", linkedRecipeUrls: [link] })).toEqual([
    200,
    found,
  ]);
  expect(await ask({ sourceType: "youtube" })).toEqual([200, { ok: true, sourceStatus: "unresolved" }]);
  expect(await ask({ sourceType: "website", sourceUrl: `${link}/down` })).toEqual([502, { ok: false }]);
  expect((await ask({ sourceType: "website" }))[0]).toBe(400);
  expect(asked).toEqual([link, link, "", `${link}/down`]);
});
