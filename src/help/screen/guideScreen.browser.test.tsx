import "../../shell/ui/styles/kit.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { type PagePart, screenPart } from "../../shell/pagePart";
import { findLayoutFaults, showAt } from "../../testing/layout";
import { choose, openApp } from "../../testing/openApp";
import type { HelpChapter, HelpFigure, HelpProcess } from "../helpContent";
import { createHelpSearch } from "../search/searchHelp";
import { indexChapters } from "../search/searchIndex";
import { helpTargetId } from "../targets";
import { GuideScreen } from "./HelpScreen";

const draw = (src: string, alt: string): HelpFigure => ({
  src,
  alt,
  caption: `Here is ${alt}.`,
  width: 390,
  height: 844,
  callouts: [
    { number: 1, label: `Press ${alt}`, x: 50, y: 25 },
    { number: 2, label: "Mind the edge", x: 99, y: 99 },
  ],
});
const SHELF = draw("/help/02-pantry.png", "the shelf");
const LOST = draw("/help/lost.png", "the lost shelf");

const makeChapter = (id: string, title: string, more: Partial<HelpChapter>): HelpChapter => ({
  id,
  navLabel: title,
  title,
  eyebrow: "Food",
  summary: `All on ${title}.`,
  processes: [],
  controls: [],
  figures: [],
  remember: [],
  ...more,
});
const makeProcess = (title: string, more: Partial<HelpProcess> = {}): HelpProcess => ({
  title,
  outcome: "You know where it is.",
  steps: ["Open the door.", "Look inside."],
  ...more,
});

const CHAPTERS = [
  makeChapter("start", "Start", { processes: [makeProcess("Come in")] }),
  makeChapter("shelves", "Shelves", {
    processes: [
      ...Array.from({ length: 9 }, (_, at) => makeProcess(`Build shelf ${at + 1}`)),
      makeProcess("Fill a shelf", { stepFigureSources: { 1: [SHELF.src], 2: [LOST.src, "/help/unknown.png"] } }),
    ],
    fieldGroups: [
      {
        title: "Shelf fields",
        purpose: "Shelves differ.",
        where: "On the door.",
        fields: [
          { label: "Depth", explanation: "How far back it goes." },
          { label: "Height", explanation: "How far up." },
        ],
      },
    ],
    figures: [SHELF, LOST],
    remember: ["Shelves are flat."],
  }),
  makeChapter("voice", "Voice", {
    processes: [makeProcess("Speak up")],
    commandGroups: [
      {
        title: "Timer commands",
        summary: "For the oven.",
        commands: [
          { phrase: "timer 5 minutes", action: "Starts it." },
          { phrase: "timer off", action: "Ends it." },
        ],
      },
    ],
  }),
];
const GUIDE = {
  chapters: CHAPTERS,
  figures: new Map([SHELF, LOST].map((figure) => [figure.src, figure])),
  topics: [],
  search: createHelpSearch(indexChapters(CHAPTERS)),
};
const guidePart: PagePart = {
  screens: [
    screenPart({
      id: "help",
      load: async () => ({
        default: ({ onClose }: { onClose: (steps: number) => void }) => <GuideScreen guide={GUIDE} onClose={onClose} />,
      }),
      useProps: ({ goBack }) => ({ onClose: (steps: number) => goBack(undefined, steps) }),
    }),
  ],
};

const field = () => page.getByRole("combobox", { name: "Search help" });
const chapterTab = (name: string) =>
  page.getByRole("navigation", { name: "Help chapters" }).getByRole("button", { name });
const guide = (title: string) =>
  document.getElementById(helpTargetId("shelves", "process", title)) as HTMLDetailsElement;
const heading = (name: string) => page.getByRole("heading", { level: 2, name, exact: true });

async function openGuide() {
  await page.viewport(390, 800);
  const frame = await openApp(guidePart);
  frame.page.navigateToScreen("shop");
  frame.page.navigateToScreen("help");
  await expect.element(heading("Start")).toBeVisible();
  return frame;
}

async function ask(words: string, answer: string) {
  await field().fill(words);
  await page.getByRole("option", { name: answer }).first().click();
}

/** How far below the bar something begins. */
const clearance = (element: Element) =>
  element.getBoundingClientRect().top - document.querySelector(".pv-help-bar")!.getBoundingClientRect().bottom;

test("an answer opens its chapter with the guide right under the search bar, again and again, and pictures move nothing", async () => {
  await openGuide();
  await ask("fill", "Fill a shelf");
  await expect.poll(() => document.querySelectorAll("details[open]").length).toBe(1);
  const opened = guide("Fill a shelf");
  expect(document.activeElement).toBe(opened);
  const top = clearance(opened);
  expect(top).toBeGreaterThan(-1);
  expect(top).toBeLessThan(24);
  await expect.element(page.getByText("the lost shelf", { exact: true }).first()).toBeVisible();
  expect(Math.abs(clearance(opened) - top)).toBeLessThan(1);

  // Closed by hand, it stays closed while one types; asked for again, it opens again.
  await userEvent.click(opened.querySelector("summary")!);
  window.scrollTo(0, 0);
  await field().fill("fill a");
  await expect.element(page.getByRole("option").first()).toBeVisible();
  expect(opened.open).toBe(false);
  await page.getByRole("option", { name: "Fill a shelf" }).click();
  await expect.poll(() => guide("Fill a shelf").open).toBe(true);
  expect(Math.abs(clearance(guide("Fill a shelf")) - top)).toBeLessThan(1);
});

test("a field opens its group, all commands of a group are listed, and a question without an answer says so", async () => {
  await openGuide();
  await ask("height", "Height");
  await expect.element(page.getByText("How far up.")).toBeVisible();
  expect(document.activeElement?.id).toBe("help-shelves-field-shelf-fields-height");
  await field().fill("timer");
  await expect.poll(() => page.getByRole("option").elements().length).toBe(2);
  await page.getByRole("option", { name: "timer off" }).click();
  await expect.element(heading("Timer commands")).toBeVisible();
  await field().fill("constructor");
  await expect.element(page.getByText("No answer for “constructor”").first()).toBeVisible();
});

test("Back goes place by place, each as it was left, and closing leaves the guide at once from anywhere", async () => {
  const frame = await openGuide();
  const active = () => frame.page.route.getState().activeScreen;
  await chapterTab("Shelves").click();
  await expect.element(heading("Shelves")).toBeVisible();
  await userEvent.click(guide("Build shelf 9").querySelector("summary")!);
  window.scrollTo(0, 300);
  await ask("speak", "Speak up");
  await expect.element(heading("Voice")).toBeVisible();
  await choose("Pantry");
  await expect.poll(active).toBe("pantry");

  history.back();
  await expect.element(heading("Voice")).toBeVisible();
  history.back();
  await expect.element(heading("Shelves")).toBeVisible();
  expect([...document.querySelectorAll("details[open]")]).toEqual([guide("Build shelf 9")]);
  await expect.poll(() => Math.round(window.scrollY)).toBe(300);
  history.forward();
  await expect.element(heading("Voice")).toBeVisible();

  await page.getByRole("button", { name: "Return from Help & User Guide" }).click();
  await expect.poll(active).toBe("shop");
  // Opened anew it begins anew, though the page hands its entries' members on.
  frame.page.navigateToScreen("pantry");
  frame.page.navigateToScreen("help");
  await expect.element(heading("Start")).toBeVisible();
  await page.getByRole("button", { name: "Return from Help & User Guide" }).click();
  await expect.poll(active).toBe("pantry");
});

test("a picture opens large with its numbers on it and closes to the same place; a lost one says what it would show", async () => {
  await openGuide();
  await ask("fill", "Fill a shelf");
  const button = page.getByRole("button", { name: "Enlarge screenshot: the shelf" });
  await button.click();
  const dialog = page.getByRole("dialog", { name: "the shelf" });
  const before = window.scrollY;
  for (const size of ["fitted", "actual"]) {
    if (size === "actual") await dialog.getByRole("button", { name: "Actual size" }).click();
    await expect.poll(() => dialog.element().querySelector(".pv-help-marker")).not.toBeNull();
    const image = dialog.getByRole("img").element().getBoundingClientRect();
    const marker = dialog.element().querySelector(".pv-help-marker")!.getBoundingClientRect();
    expect((marker.x + marker.width / 2 - image.x) / image.width, size).toBeCloseTo(0.5, 1);
    expect((marker.y + marker.height / 2 - image.y) / image.height, size).toBeCloseTo(0.25, 1);
    expect(image.height / image.width, size).toBeCloseTo(844 / 390, 1);
    const edge = dialog.element().querySelector(".pv-help-marker:last-of-type")!.getBoundingClientRect();
    expect([edge.right > image.right, edge.bottom > image.bottom], size).toEqual([false, false]);
  }
  await userEvent.keyboard("{Escape}");
  await expect.element(dialog).not.toBeInTheDocument();
  expect([document.activeElement, window.scrollY]).toEqual([button.element(), before]);

  const lost = page.getByRole("button", { name: "Enlarge screenshot: the lost shelf" });
  await expect.element(lost).toHaveTextContent("the lost shelf");
  expect(lost.element().querySelector(".pv-help-marker")).toBeNull();
  await expect.element(page.getByText("Press the lost shelf")).toBeVisible();
});

test.each([
  { width: 360, text: 100 },
  { width: 360, text: 200 },
  { width: 1280, text: 100 },
])("all of a chapter fits at $width pixels with text of $text %", async (size) => {
  await openGuide();
  await showAt(size);
  for (const name of ["Shelves", "Voice"]) {
    await chapterTab(name).click();
    await expect.element(heading(name)).toBeVisible();
    for (const summary of document.querySelectorAll("summary")) summary.click();
    expect(findLayoutFaults(), name).toEqual([]);
  }
});
