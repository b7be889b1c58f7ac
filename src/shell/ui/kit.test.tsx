import type { ReactElement } from "react";
import { renderToStaticMarkup as html } from "react-dom/server";
import { expect, test } from "vitest";
import {
  AvailabilityBadge,
  BrandHeader,
  IngredientCard,
  MobileAppShell,
  PrimaryButton,
  RecipeCard,
  ScreenHeader,
  ScreenSection,
  ShoppingListRow,
  TextWithFractions,
} from ".";

const nothing = () => {};

type Case = { name: string; shown: ReactElement; has: string[]; lacks?: string[] };

test.each<Case>([
  {
    name: "a page in use has no start-up screen",
    shown: <MobileAppShell startupExperience="animated">Kitchen</MobileAppShell>,
    has: ['data-provendi-client-mounted="true"', 'data-provendi-hydrated="true"'],
    lacks: ["aria-busy", 'role="status"'],
  },
  {
    name: "a page being prepared is busy behind its start-up card",
    shown: <MobileAppShell interactive={false} clientMounted={false} startupMessage="Opening pantries" />,
    has: [
      'data-provendi-client-mounted="false"',
      'data-provendi-hydrated="false"',
      'aria-busy="true"',
      "Opening pantries",
    ],
    lacks: ["pv-android-startup"],
  },
  {
    name: "the animated start speaks of opening until its welcome",
    shown: <MobileAppShell interactive={false} startupExperience="animated" startupReady />,
    has: ["pv-android-startup--sequence", 'data-ready="true"', 'data-playing="false"', "Opening Provendi."],
    lacks: ["Your kitchen is ready."],
  },
  {
    name: "the welcome says when the kitchen is ready",
    shown: <MobileAppShell interactive={false} startupExperience="animated" startupPhase="welcome" startupReady />,
    has: ["pv-android-startup--welcome", "Your kitchen is ready."],
  },
  {
    name: "a menu button that tells nothing of its menu announces none",
    shown: <BrandHeader onOpenMenu={nothing} />,
    has: ['aria-label="Provendi, Cook what you have"'],
    lacks: ["aria-haspopup", "aria-expanded"],
  },
  {
    name: "a closed menu is announced as a dialog to open",
    shown: <BrandHeader onOpenMenu={nothing} menuOpen={false} status="Online" statusPlacement="beside" />,
    has: ['aria-haspopup="dialog"', 'aria-expanded="false"', 'data-status-placement="beside"'],
  },
  {
    name: "a page's title leads back",
    shown: <ScreenHeader title="Settings" onTitleClick={nothing} meta="3" fitTitleMeta />,
    has: ['aria-label="Return from Settings"'],
    lacks: ["pv-fit-title-meta"],
  },
  {
    name: "a screen's title shows all of it",
    shown: (
      <ScreenSection title="Pantry" titleActionLabel="" onTitleClick={nothing} titleMeta="3" fitTitleMeta actions="+" />
    ),
    has: ['aria-label="Show all Pantry"', "pv-fit-title-meta"],
  },
  {
    name: "a busy button can't be pressed and keeps its words",
    shown: <PrimaryButton loading>Save</PrimaryButton>,
    has: ['type="button"', 'aria-disabled="true"', 'aria-busy="true"', "pv-button-spinner", "Save"],
    lacks: ['disabled=""'],
  },
  {
    name: "a badge may say its state in other words",
    shown: <AvailabilityBadge state="low" label="Nearly out" />,
    has: ["pv-tone-warning", "Nearly out"],
  },
  {
    name: "a planned shopping row has nothing to tick and isn't struck out",
    shown: (
      <ShoppingListRow
        name="Rice"
        checked
        showPurchaseProgress={false}
        quantityLabel="600 g"
        packageRecommendationLabel="1 bag"
        onOpen={nothing}
        onCheckedChange={nothing}
      />
    ),
    has: ["pv-shopping-row-planning", "pv-tone-info", "pv-tone-success"],
    lacks: ["checkbox", "pv-shopping-title-checked", "pv-tone-neutral"],
  },
])("$name", ({ shown, has, lacks = [] }) => {
  const markup = html(shown);
  for (const part of has) expect(markup).toContain(part);
  for (const part of lacks) expect(markup).not.toContain(part);
});

test.each([
  ["Ready Now", "success"],
  ["ready now", "warning"],
  ["1 Ingredient Away", "warning"],
  ["4+ Ingredients Away", "danger"],
  ["Missing items", "danger"],
])("a recipe that is '%s' shows it as %s", (label, tone) => {
  expect(html(<RecipeCard title="Soup" availabilityLabel={label} />)).toContain(`pv-tone-${tone}`);
});

test.each([
  ["Enough", "success"],
  ["Low", "warning"],
  ["Empty", "danger"],
])("an ingredient that is '%s' shows it as %s", (label, tone) => {
  expect(html(<IngredientCard name="Rice" availabilityLabel={label} />)).toContain(`pv-tone-${tone}`);
});

test.each([
  ["Stir 1 1/2 cups into 500 ml, then 3/4 more.", ["1/2", "3/4"]],
  ["Open 24/7 since 1/2/2027, with 1.1/2 of 3/100.", []],
])("in %j the fractions are %j", (text, fractions) => {
  const drawn = html(<TextWithFractions text={text} />);
  expect([...drawn.matchAll(/<span class="pv-fraction">(.*?)<\/span>/g)].map(([, part]) => part)).toEqual(fractions);
  expect(drawn.replace(/<[^>]*>/g, "")).toBe(text);
});
