import { SETTINGS_GROUPS, type SettingsGroupId, type SettingsItem } from "../../settings/screen/settingsGroups";
import type { HelpField, HelpFieldGroup } from "../helpContent";

/** What Settings itself says of its rows. A row that says nothing there is explained here. */
export const settingsFields: HelpFieldGroup = {
  title: "Settings fields",
  purpose: "Each line of “Settings”, and what it changes.",
  where: "Menu, “Settings”.",
  fields: [
    rows("global", "provendi-mode"),
    rows("global", "appearance", "“Fresh” is light. “High Contrast” is the easiest to read."),
    {
      label: "Device-only settings",
      explanation:
        "Appearance, mode, camera, voice, alarm, and what the pages and cards show belong to this device. Servings, units, prices, startup books and cleanup belong to the whole household.",
    },
    {
      label: "Camera setup",
      explanation: "In the menu itself. Choose the camera that scans, and try it with a photo.",
    },
    rows("global", "units"),
    rows("global", "default-servings", "It is the same number as “Cooking for” on “Home”."),
    {
      label: "Home visible sections",
      explanation: "A tick for each part of “Home”: the pantry overview, the groups of recipes, the search and more.",
    },
    {
      label: nameOf("home", "show-all"),
      explanation:
        "Ticks all parts of “Home” at once. Taking the tick away hides them all, and “Reset Home Screen” brings the usual ones back.",
    },
    {
      label: nameOf("pantry", "page-search"),
      explanation: "Shows the search at the top. Pantry, Recipes and Shop each have a tick of their own.",
    },
    rows("pantry", "page-enough"),
    {
      label: nameOf("pantry", "page-low-stock"),
      explanation: "Shows “Low Stock” at the top. Pantry and Shop each have a tick of their own.",
    },
    rows("pantry", "page-empty"),
    rows("pantry", "page-categories"),
    {
      label: nameOf("pantry", "readiness-status"),
      explanation:
        "Shows the row with the numbers at the top: how much food is enough, low or empty in Pantry, and which recipes are ready in Recipes.",
    },
    rows("pantry", "card-name"),
    rows("pantry", "card-photo"),
    rows("pantry", "card-stock-status"),
    rows("pantry", "card-current-stock"),
    rows("recipes", "page-add-recipe"),
    rows("recipes", "page-exclude"),
    rows("recipes", "page-needs-review"),
    rows("recipes", "card-name"),
    rows("recipes", "card-photo"),
    rows("recipes", "card-availability"),
    rows("recipes", "card-cooking-time"),
    rows("recipes", "card-servings", "Planned recipes show it. The cards in “Home” and “Recipes” don't."),
    rows("recipes", "card-favourite"),
    rows("recipes", "card-estimated-cost"),
    rows("shop", "page-supplies"),
    rows("shop", "page-add-item"),
    { label: nameOf("home", "reset-home"), explanation: "Shows the parts of “Home” that a new kitchen has." },
    rows("pantry", "startup-pantries"),
    {
      label: "Pantry View Mode / card fields",
      explanation:
        "“View Mode” shows Pantry as cards with pictures or as a plain list. The ticks for cards say what stands on each.",
    },
    {
      label: `${nameOf("pantry", "date-tracking")} / Options`,
      explanation:
        "The tick gives your packages dates, which you type yourself. “Options” says how early you are reminded: 1 week, 2 weeks or 1 month before. Without the tick, dates that you typed are kept.",
    },
    rows("recipes", "startup-recipe-books"),
    {
      label: "Recipe Sort By / Recipe View Mode / card fields",
      explanation:
        "“Recipe Sort By” gives the order, such as “Ready first”. “View Mode” shows cards with pictures or a plain list.",
    },
    rows("cook", ["voice-commands", "voice-command-phrases"]),
    rows("cook", ["spoken-voice", "test-voice"], "“Test” lets you hear it."),
    rows("cook", ["timer-alarm", "timer-alarm-sound"]),
    rows("cook", "custom-alarm-file"),
    rows(
      "cook",
      ["timer-alarm-repeat-count", "timer-alarm-interval", "test-timer-alarm"],
      "“Preview” rings once, as a finished timer would.",
    ),
    rows("shop", "barcode-capture-mode"),
    rows("shop", "delivery-services"),
    rows("shop", "shopping-history-limit"),
    rows("shop", "shopping-trip-cleanup"),
    rows("shop", "shopping-trip-keep-days"),
    rows("shop", "shopping-trip-keep-count"),
    rows("shop", ["costing", "costing-currency"]),
    rows("shop", "costing-checkers-reference", "There are estimates in NAD and ZAR only."),
  ],
};

/** Rows as Settings explains them, with what else is good to know. */
function rows(groupId: SettingsGroupId, ids: string | readonly string[], more?: string): HelpField {
  const items = [ids].flat().map((id) => find(groupId, id));
  return {
    label: items.map(({ label }) => label).join(" / "),
    explanation: [...items.map(({ description }) => description), more].filter(Boolean).join(" "),
  };
}

function nameOf(groupId: SettingsGroupId, id: string): string {
  return find(groupId, id).label;
}

function find(groupId: SettingsGroupId, id: string): SettingsItem {
  const all: readonly SettingsItem[] = SETTINGS_GROUPS.find((group) => group.id === groupId)?.items ?? [];
  const item = all.find((row) => row.id === id);
  if (!item) throw new Error(`Settings has no row ${groupId} ${id}.`);
  return item;
}
