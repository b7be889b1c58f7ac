import { describe, expect, test } from "vitest";
import type { HelpChapter } from "../helpContent";
import { helpTargetId } from "../targets";
import { scoreHelpSearchItem } from "./scoreItem";
import { createHelpSearch } from "./searchHelp";
import { indexChapters } from "./searchIndex";

const guide = (title: string, outcome: string, ...steps: readonly string[]) => ({ title, outcome, steps });
const control = (label: string, purpose: string) => ({ icon: "info", label, purpose, effect: "" }) as const;

const CHAPTER: HelpChapter = {
  id: "kitchen",
  navLabel: "Kitchen",
  title: "Kitchen",
  eyebrow: "",
  summary: "All about food.",
  processes: [
    guide("Compare prices", "See where ricotta and rice cost less."),
    guide("Finish an interrupted receipt purchase", "Go on where you stopped."),
    guide("Scan a till slip", "One photo of the till slip puts your shopping away."),
    guide("Work without a network", "Provendi goes on when it is offline.", "Switch Wi-Fi off."),
    guide("Take food out of stock", "Milk has gone off, or somebody ate the cake."),
    guide("Cook for a party", "There is enough for everybody.", "Set the number of guests."),
    guide("Change the servings of a recipe", "More guests come than the recipe is for."),
  ],
  controls: [control("Recipe card", "A recipe at a glance"), control("Timer", "Counts down")],
  commandGroups: [
    {
      title: "Timer commands",
      summary: "",
      commands: ["45 seconds", "pause", "reset", "alarm off"].map((phrase) => ({ phrase, action: "Does it." })),
    },
  ],
  figures: [],
  remember: [],
};

const search = createHelpSearch(indexChapters([CHAPTER]));
const answersTo = (typed: string) => search(typed).map(({ title }) => title);

describe("the search of the guide", () => {
  test.each([
    ["ric", "Recipe card"],
    ["receipt", "Scan a till slip"],
    ["milk went off", "Take food out of stock"],
    ["How do I change my servings?", "Change the servings of a recipe"],
    ["more guests", "Change the servings of a recipe"],
    ["recipes", "Change the servings of a recipe"],
    ["wifi", "Work without a network"],
    ["reciept", "Scan a till slip"],
    ["which food has ricotta", "Compare prices"],
  ])("%s", (typed, best) => {
    expect(answersTo(typed)[0]).toBe(best);
  });

  test("lists each spoken command, though they share one place", () => {
    expect(answersTo("timer")).toEqual(["Timer", "45 seconds", "pause", "reset", "alarm off"]);
  });

  test("small words count only when nothing else was typed", () => {
    expect(answersTo("how do I cook")).toEqual(answersTo("cook"));
    expect(answersTo("without")).toEqual(["Work without a network"]);
    expect(answersTo("when")).toEqual(["Work without a network"]);
  });

  test("lists the nearest first when no entry has all words", () => {
    expect(answersTo("party guests zebra")).toEqual(["Cook for a party", "Change the servings of a recipe"]);
  });

  test.each(["constructor", "toString", "__proto__", "", "  ?! ", "молоко"])("has no answer to “%s”", (typed) => {
    expect(answersTo(typed)).toEqual([]);
  });

  test("bears a question that could be worded in a million ways", () => {
    expect(answersTo("receipt ric pic scanner satellite ".repeat(50))).not.toEqual([]);
  });
});

test.each([
  ["Chapter", "Cook", 8],
  ["Step by step", "Start a Cook session", 6],
  ["Control", "Cook", 4],
  ["Step by step", "Cook", -4],
  ["Learn this first", "Cook: quick start", 1],
  ["Flow diagram", "From stock to plate", 52],
  ["Field · Cook screen fields", "Cook mode", 10],
])("“cook” and the %s “%s”: %i", (section, title, score) => {
  expect(scoreHelpSearchItem({ section, title }, "cook", ["cook"])).toBe(score);
});

test.each([
  ["Configure optional Prices & Meal Costs", "configure-optional-prices-meal-costs"],
  ["“Über” · café!", "ber-caf"],
  ["?!", ""],
  [`${"a".repeat(111)} b`, `${"a".repeat(111)}-`],
])("the place of “%s”", (name, slug) => {
  expect(helpTargetId("cook", "process", name)).toBe(`help-cook-process-${slug}`);
});
