import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import fastify, { type FastifyInstance } from "fastify";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { openPublicPage } from "../publicPage";
import { readHere } from "../reading/testing";
import { devRoutes } from "./devRoutes";

const LINKS = "/api/dev/link-tester";
const TIMES = "/api/dev/recipe-timing-maintenance";
const KITCHEN = "/api/dev/help-capture-state";

let dataFolder: string;
let app: FastifyInstance;
let openPages = 0;
let mostPages = 0;
const openPage: typeof openPublicPage = async () => {
  mostPages = Math.max(mostPages, ++openPages);
  await new Promise((resolve) => setTimeout(resolve, 5));
  openPages -= 1;
  return "missing";
};

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), "provendi-dev-"));
  app = fastify();
  await app.register(devRoutes, { dataFolder, openPage, readAside: readHere });
});
afterEach(() => app.close());

async function post(url: string, payload: string | object, type = "application/json") {
  const answer = await app.inject({ method: "POST", url, payload, headers: { "content-type": type } });
  return { status: answer.statusCode, ...answer.json() };
}

test("foreign pages can't send anything: plain text is refused", async () => {
  for (const url of [LINKS, TIMES, KITCHEN]) {
    expect(await post(url, '{"urls":[]}', "text/plain")).toMatchObject({ status: 400, ok: false });
  }
  expect(readdirSync(dataFolder)).toEqual([]);
});

test("twenty links are read four at a time, and each has its result in its place", async () => {
  const urls = Array.from({ length: 20 }, (_, index) => `https://soups.example/${index}`);
  const { report } = await post(LINKS, { urls, notes: "" });
  expect(report.results.map(({ url }: { url: string }) => url)).toEqual(urls);
  expect(report.summary).toMatchObject({ totalUrls: 20, failures: 20, needsManualReview: 20 });
  expect(mostPages).toBe(4);
});

test("the recipes of the kitchen captured last are there, in both forms of a backup", async () => {
  const read = async () => (await app.inject(TIMES)).json();
  expect(await read()).toEqual({ ok: true, updates: [], baselineRecipes: [] });
  const backup = { data: { recipes: [{ id: "soup" }], recipeSourceMedia: { soup: { imageDataUrls: ["photo"] } } } };
  const whole = await post(KITCHEN, backup);
  expect(JSON.parse(readFileSync(whole.path, "utf8"))).toEqual(backup);
  expect((await read()).baselineRecipes).toEqual([{ id: "soup" }]);

  const lines = [{ backup: { data: { recipes: [{ id: "bread" }] } } }, { kind: "provendi-backup-complete" }];
  await post(KITCHEN, lines.map((line) => JSON.stringify(line)).join("\n"), "application/x-provendi-backup");
  writeFileSync(join(dataFolder, "dev/recipe-timing-updates.json"), '[{"recipeId":"bread"}]');
  expect(await read()).toEqual({ ok: true, updates: [{ recipeId: "bread" }], baselineRecipes: [{ id: "bread" }] });
});

test("a kitchen whose page closes halfway leaves no file", async () => {
  await app.listen({ port: 0 });
  const { port } = app.server.address() as AddressInfo;
  const headers = { "content-type": "application/json", "content-length": 1_000_000 };
  const sending = request({ port, method: "POST", path: KITCHEN, headers }).on("error", () => undefined);
  sending.write("{".repeat(100_000));
  await expect.poll(() => readdirSync(dataFolder, { recursive: true }).length).toBe(2);
  sending.destroy();
  await expect.poll(() => readdirSync(dataFolder, { recursive: true })).toEqual(["dev"]);
});
