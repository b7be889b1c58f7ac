import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page } from "playwright-core";
import { bundleScript, bundleWithWorkers } from "../scripts/bundle";
import { findChromium } from "../scripts/chromium";
import { groupBy } from "../src/base/groups";
import { median } from "./measure";
import { PLAIN_LIST } from "./spans";

/** Calls functions of a module of this folder in a real browser, each in a page of its own, and gives their answers. */
export async function runInBrowser(file: string, functions: readonly string[]): Promise<unknown[]> {
  return withPages(file, async (openPage) => {
    const answers: unknown[] = [];
    for (const name of functions) answers.push(await (await openPage()).evaluate(`measured.${name}()`));
    return answers;
  });
}

/** Calls one function of such a module, and compares the spans that it marks with a plain list drawn beside them. */
export function compareInBrowser(file: string, name: string, measure?: SpanMeasure): Promise<number> {
  return withPages(file, async (openPage) => {
    const page = await openPage();
    return compareWithPlainList(page, () => page.evaluate(`measured.${name}()`), measure);
  });
}

/** The same for one page alone: the longest task of its spans in milliseconds, as far as the page's thread was at work. */
export function findLongestTask(file: string, name: string): Promise<number> {
  return withPages(file, async (openPage) => {
    const page = await openPage();
    const spans = await traceSpans(page, () => page.evaluate(`measured.${name}()`));
    return Math.max(...spans.map(({ longestTask }) => longestTask)) / 1000;
  });
}

async function withPages<Result>(
  file: string,
  use: (openPage: () => Promise<Page>) => Promise<Result>,
): Promise<Result> {
  // A script that stands in the page itself has no address for its workers to start from.
  const define = { "import.meta.url": "document.baseURI" };
  const entry = fileURLToPath(new URL(file, import.meta.url));
  const { script: content, files } = await bundleWithWorkers(entry, "measured", define);
  // Measurements of memory call the garbage collection themselves.
  const args = ["--js-flags=--expose-gc", "--enable-precise-memory-info"];
  const browser = await chromium.launch({ executablePath: findChromium() ?? undefined, args });
  try {
    const context = await browser.newContext();
    // Any origin will do, as long as it has a store.
    await context.route("**/*", (route) => {
      const worker = files.get(new URL(route.request().url()).pathname);
      if (worker === undefined) return route.fulfill({ contentType: "text/html", body: "<!doctype html>" });
      return route.fulfill({ contentType: "text/javascript", body: Buffer.from(worker) });
    });
    return await use(async () => {
      const page = await context.newPage();
      await page.goto("http://bench.localhost/");
      await page.addScriptTag({ content });
      return page;
    });
  } finally {
    await browser.close();
  }
}

/**
 * The processor time of one function in milliseconds, after another one has prepared its page: all that the browser works
 * for it, also beside the page, as when it writes to the disk. What else the machine does hardly matters.
 */
export function measureWork(file: string, prepare: string, work: string): Promise<number> {
  return withPages(file, async (openPage) => {
    const page = await openPage();
    await page.evaluate(`measured.${prepare}()`);
    const session = await (page.context().browser() as Browser).newBrowserCDPSession();
    const readTime = async () => {
      const { processInfo } = await session.send("SystemInfo.getProcessInfo");
      return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime * 1000, 0);
    };
    const before = await readTime();
    await page.evaluate(`measured.${work}()`);
    return (await readTime()) - before;
  });
}

/** What a comparison with a plain list answers in. */
export const PLAIN_LIST_UNIT = "× a plain list";

/** All that the page's thread worked in a span, or its longest task, without the time for collecting garbage. */
type SpanMeasure = "work" | "longestTask";

interface Span {
  readonly name: string;
  readonly work: number;
  readonly longestTask: number;
}

/**
 * How many times the work of a plain list the costliest of the spans takes that a page marks meanwhile. Only the time in
 * which the page's thread is at work counts, so that it doesn't matter what else the machine does.
 */
export async function compareWithPlainList(
  page: Page,
  run: () => Promise<unknown>,
  measure: SpanMeasure = "work",
): Promise<number> {
  const content = await bundleScript(fileURLToPath(new URL("spans.ts", import.meta.url)), "spans");
  // A page beside another one gets its frames late, so this one goes each time.
  const drawPlainLists = async () => {
    const empty = await page.context().newPage();
    await empty.addScriptTag({ content });
    await empty.evaluate("spans.drawPlainLists()");
    await empty.close();
    // In front again, the page is painted as a whole. That isn't work of what is measured.
    await page.bringToFront();
    await page.waitForTimeout(500);
  };
  const spans = await traceSpans(page, async () => {
    // Before and after, since other programs slow a processor down as well.
    await drawPlainLists();
    await run();
    await drawPlainLists();
  });
  const { [PLAIN_LIST]: plain = [], ...others } = Object.fromEntries(groupBy(spans, ({ name }) => name));
  const costs = Object.values(others).map((same) => median(same.map((span) => span[measure])));
  return Math.max(...costs) / median(plain.map(({ work }) => work));
}

async function traceSpans(page: Page, run: () => Promise<unknown>): Promise<Span[]> {
  const browser = page.context().browser() as Browser;
  await browser.startTracing(page, { categories: ["toplevel", "blink.user_timing", "v8"] });
  await run();
  return readSpans(JSON.parse((await browser.stopTracing()).toString()).traceEvents);
}

/** Times are in microseconds: `ts` and `dur` on the clock, `tts` and `tdur` as far as the thread was at work. */
interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  readonly ts: number;
  readonly dur?: number;
  readonly tts?: number;
  readonly tdur?: number;
}

function readSpans(events: readonly TraceEvent[]): Span[] {
  const tasks = events.filter(({ name }) => name === "ThreadControllerImpl::RunTask");
  const collections = events.filter(({ name }) => name === "MajorGC" || name === "MinorGC");
  const marks = events.filter(({ name }) => / (?:starts|ends)$/.test(name)).sort((a, b) => a.ts - b.ts);
  return marks.flatMap((start, at) => {
    const [, name] = /^(.+) starts$/.exec(start.name) ?? [];
    const end = name && marks.slice(at).find((mark) => mark.name === `${name} ends`);
    if (!name || !end) return [];
    const isWithin = ({ pid, tid, ts }: TraceEvent, from: number, to: number) =>
      pid === start.pid && tid === start.tid && ts > from && ts < to;
    // When the browser collects garbage, and how much of it at once, is its own affair.
    const collected = collections.filter((event) => isWithin(event, start.ts, end.ts));
    const during = tasks.flatMap((task) => {
      if (!isWithin(task, start.ts, end.ts)) return [];
      const inside = collected.filter((event) => isWithin(event, task.ts, task.ts + (task.dur ?? 0)));
      return (task.tdur ?? 0) - inside.reduce((sum, { tdur = 0 }) => sum + tdur, 0);
    });
    const longestTask = Math.max(0, ...during);
    return { name, work: (end.tts ?? Number.NaN) - (start.tts ?? Number.NaN), longestTask };
  });
}
