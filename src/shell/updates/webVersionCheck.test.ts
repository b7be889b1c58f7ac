import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createKeptValues } from "../kept";
import type { Page } from "../pagePart";
import { APP_RELEASE } from "../release";
import { checkNow, reloadNow, webVersionStatus } from "./webVersionCheck";

const device = { onLine: true };
const newer = { ...APP_RELEASE, buildId: "another" };
const ask = vi.fn<typeof fetch>();
const answer =
  (release: unknown, status = 200) =>
  async () =>
    new Response(JSON.stringify(release), { status });

let page: Page;
beforeEach(() => {
  device.onLine = true;
  ask.mockReset();
  vi.stubGlobal("fetch", ask);
  vi.stubGlobal("navigator", device);
  page = { kept: createKeptValues() } as unknown as Page;
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test("a newer build stays known through failed checks, until the server has this one again", async () => {
  ask.mockImplementation(answer(newer));
  expect(await checkNow(page)).toMatchObject({ state: "update-available", live: newer });
  for (const failure of [answer(newer, 500), answer({ buildId: " " }), () => Promise.reject(new TypeError())]) {
    ask.mockImplementation(failure);
    expect(await checkNow(page)).toMatchObject({ state: "update-available", live: newer });
  }
  device.onLine = false;
  ask.mockClear();
  const before = page.kept.get(webVersionStatus);
  expect(await checkNow(page)).toBe(before);
  expect(ask).not.toHaveBeenCalled();

  device.onLine = true;
  ask.mockImplementation(answer(APP_RELEASE));
  expect(await checkNow(page)).toMatchObject({ state: "current", live: APP_RELEASE });
});

test("a check that fails says whether the device or the server is to blame", async () => {
  ask.mockRejectedValue(new TypeError());
  expect(await checkNow(page)).toMatchObject({ state: "unavailable", live: null });
  ask.mockImplementation(() => {
    device.onLine = false;
    return Promise.reject(new TypeError());
  });
  expect(await checkNow(page)).toMatchObject({ state: "offline" });
  expect(await checkNow(page)).toMatchObject({ state: "offline" });
  expect(ask).toHaveBeenCalledTimes(2);
});

test("checks asked for at the same moment are one", async () => {
  ask.mockImplementation(answer(newer));
  const [first, second] = await Promise.all([checkNow(page), checkNow(page)]);
  expect(first).toBe(second);
  expect(ask).toHaveBeenCalledOnce();
});

test("a worker that never makes way is taken off the way to the next build", async () => {
  vi.useFakeTimers();
  const steps: string[] = [];
  const worker = { postMessage: () => steps.push("asked") };
  const registration = { waiting: worker, update: async () => {}, unregister: async () => steps.push("removed") };
  vi.stubGlobal("navigator", {
    onLine: true,
    serviceWorker: { getRegistrations: async () => [registration], addEventListener() {} },
  });
  vi.stubGlobal("window", {});
  vi.stubGlobal("location", {
    href: "http://provendi.localhost/framework/?screen=shop",
    replace: ({ search }: URL) => steps.push(search),
  });
  ask.mockImplementation(answer(newer));
  await checkNow(page);
  const reloading = reloadNow(page);
  await vi.advanceTimersByTimeAsync(8000);
  await reloading;
  expect(steps).toEqual(["asked", "removed", "?screen=shop&appBuild=another"]);
});
