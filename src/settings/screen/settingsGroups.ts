/*
 * Holds the table of all settings texts and the types that tie components to it. The table knows
 * no values and no behaviour: the subjects of the app bring components under the same group and
 * row ids, and the Settings screen joins the two and gives each component its `SettingProps`. A
 * component reads `settings` and calls `save`, and the result comes back to it as new `settings`
 * and a new `outcome`. Since the types are derived from the table, a row has to be entered here
 * before a subject can bring it.
 */
import type { ComponentType } from "react";
import type { Page } from "../../shell/pagePart";
import type { Say } from "../../shell/ui";
import type { FrameworkSettings } from "../settings";

/** A line of Settings: its texts, in the order of the table. */
export interface SettingsItem {
  /**
   * Unique within its group only: `page-search` stands under Pantry, Recipes and Shop, so a row is
   * found by group first and then by id. `SettingRow` also writes it into the page as
   * `data-setting-id`, by which Settings scrolls to the row it was opened for. Who renames one
   * must rename the key in the subject's rows and any target that names it.
   */
  readonly id: string;
  /**
   * Serves twice: as the visible text of the row and, for the common fields, as the accessible
   * name of the control. It is no key, since two rows under Devices are both called "Household
   * Connection". The browser tests find rows by this text, so a new wording has to be carried over
   * there.
   */
  readonly label: string;
  /**
   * May be left out, as for "Ready Now" under Home. `SettingRow` then draws the label alone,
   * without an empty line below it.
   */
  readonly description?: string;
}

/**
 * All that can be set, in the order in which it is shown. What a row does comes from the subject that obeys it: see
 * `SettingRows`.
 */
export const SETTINGS_GROUPS = [
  {
    id: "setup",
    label: "Setup & Permissions",
    description: "Install Provendi and test the optional microphone used by Cook voice commands.",
    items: [
      {
        id: "setup-status",
        label: "Device Setup",
        description: "Shows whether the guided setup has been completed on this device.",
      },
      {
        id: "run-setup-wizard",
        label: "Setup Wizard",
        description: "Repeat installation, device-use, connection, and Cook microphone checks.",
      },
    ],
  },
  {
    id: "global",
    label: "Global",
    description: "General preferences. Each setting explains whether it applies to this device or the household.",
    items: [
      {
        id: "provendi-mode",
        label: "Provendi Mode",
        description:
          "Basic is for fewer routine decisions as safe automation is added; Advanced keeps full review and control. This applies only on this device, and your data stays the same.",
      },
      { id: "appearance", label: "Appearance", description: "Choose the app's visual theme." },
      {
        id: "units",
        label: "Units",
        description: "Choose how recipes show amounts. Pantry and Shop use grams and millilitres.",
      },
      {
        id: "default-servings",
        label: "Default Recipe Servings",
        description: "Choose a whole number from 1 to 1000.",
      },
    ],
  },
  {
    id: "devices",
    label: "Devices & Sync",
    description: "Choose how this device connects, what it is used for, and where it opens.",
    items: [
      {
        id: "deployment-mode",
        label: "Provendi Setup",
        description: "Use this device independently or connect it to a shared household.",
      },
      {
        id: "sync-transport",
        label: "Household Connection",
        description:
          "Use the authenticated household service for real devices, or the local protocol simulator for isolated testing.",
      },
      {
        id: "sync-service-url",
        label: "Household Service Address",
        description:
          "Leave blank when this app and the service share an address. A satellite app can use the HTTPS address of its household service.",
      },
      {
        id: "device-role",
        label: "Household Position",
        description:
          "Choose whether this device manages the household or joins it. This does not limit what the device can do.",
      },
      {
        id: "device-uses",
        label: "Used For",
        description: "Choose one or more uses, including separate ingredient and recipe scanning roles.",
      },
      {
        id: "device-name",
        label: "Device Name",
        description: "Use a clear household name, such as Home PC, Kitchen Tablet, or Anna's Phone.",
      },
      {
        id: "app-release",
        label: "App Version & Updates",
        description: "Confirms that this device is running the same Provendi build as the live server.",
      },
      { id: "device-kind", label: "Detected Device" },
      {
        id: "opens-on",
        label: "Opens On",
        description: "Choose the first page shown on this device. Every main page remains available.",
      },
      {
        id: "connection",
        label: "Household Connection",
        description: "Shows when this device is sharing changes, waiting for a connection, or up to date.",
      },
      {
        id: "household-actions",
        label: "Household Pairing",
        description: "Create a household or join one with a one-use pairing code.",
      },
      {
        id: "pairing-code",
        label: "Pair Another Device",
        description:
          "Generate a one-use code and QR. The installed Windows app can also guide a USB-connected Android device through the same secure pairing.",
      },
      {
        id: "sync-now",
        label: "Sync Now",
        description:
          "Provendi syncs automatically while this app is open in the foreground and online. It checks again as soon as you reopen or return to the app, or reconnect. A closed or backgrounded device catches up when Provendi is next opened. Use this button to check now.",
      },
      {
        id: "local-changes",
        label: "Changes Waiting to Sync",
        description:
          "See saved changes waiting to be shared. Provendi combines them automatically while you keep using the app.",
      },
      {
        id: "sync-boundary",
        label: "Household Data Boundary",
        description:
          "Pantry transactions, recipes, books, occasions, shopping, saved shops, pricing, and household preferences can sync. The current shop selection, device identity, appearance, voice, and opening-screen preferences stay local.",
      },
      {
        id: "linked-devices",
        label: "Household Devices",
        description: "See linked devices and revoke a device that should no longer have household access.",
      },
      {
        id: "sync-conflicts",
        label: "Automatic Sharing",
        description:
          "Changes save on the device you are using, then automatically bring your connected devices up to date.",
      },
    ],
  },
  {
    id: "home",
    label: "Home",
    description: "Dashboard visibility preferences.",
    items: [
      { id: "show-all", label: "Show All Dashboard Sections" },
      { id: "pantry-overview", label: "Pantry Overview" },
      { id: "cook-tonight", label: "Cook Now" },
      { id: "ready-now", label: "Ready Now" },
      { id: "needs-one", label: "Needs 1 Item" },
      { id: "needs-two", label: "Needs 2 Items" },
      { id: "needs-more-than-two", label: "More than 2 Ingredients" },
      {
        id: "shopping-list-count",
        label: "Shopping List Count",
        description: "Show the number of open shopping items beside Cook Now.",
      },
      { id: "availability-labels", label: "Recipe Availability Labels" },
      { id: "search-bar", label: "Search Bar" },
      { id: "reset-home", label: "Reset Home Screen" },
    ],
  },
  {
    id: "pantry",
    label: "Pantry",
    description: "Pantry list and display preferences.",
    items: [
      {
        id: "startup-pantries",
        label: "Pantries shown on pantry list",
        description: "Choose which pantries appear on the Pantry page and where items are saved by default.",
      },
      { id: "view-mode", label: "View Mode", description: "Choose card images or a clickable list." },
      {
        id: "page-search",
        label: "Page: Search bar",
        description: "Show the search bar at the top of Pantry on this device.",
      },
      {
        id: "page-enough",
        label: "Page: Enough",
        description: "Show the Enough button in the top Pantry status row on this device.",
      },
      {
        id: "page-low-stock",
        label: "Page: Low stock",
        description: "Show the Low Stock button in the top Pantry status row on this device.",
      },
      {
        id: "page-empty",
        label: "Page: Empty",
        description: "Show the Empty button in the top Pantry status row on this device.",
      },
      {
        id: "page-categories",
        label: "Page: Categories and subcategories",
        description: "Show both category filters at the top of Pantry on this device.",
      },
      {
        id: "readiness-status",
        label: "Page: Readiness status",
        description:
          "Show the Enough, Low Stock, and Empty row at the top of Pantry on this device. Card: Stock Status is separate.",
      },
      {
        id: "date-tracking",
        label: "Track Best-Before & Expiry Dates",
        description: "Enter package dates manually while tracking is on. Open Options to choose reminders.",
      },
      { id: "card-name", label: "Card: Ingredient Name", description: "Always shown in Card view." },
      { id: "card-photo", label: "Card: Ingredient Photo", description: "Always shown in Card view." },
      {
        id: "card-stock-status",
        label: "Card: Stock Status",
        description: "Show Enough, Low, or Empty on Pantry cards.",
      },
      {
        id: "card-current-stock",
        label: "Card: Current Stock",
        description: "Show the saved stock amount and unit.",
      },
    ],
  },
  {
    id: "recipes",
    label: "Recipes",
    description: "Recipe-book startup, list, and view preferences.",
    items: [
      {
        id: "startup-recipe-books",
        label: "Recipe Books Loaded at Startup",
        description: "Choose one or more recipe books to load whenever Provendi starts.",
      },
      { id: "sort", label: "Recipe Sort By", description: "Choose how recipes should be ordered." },
      { id: "view", label: "View Mode", description: "Choose card images or a clickable list." },
      {
        id: "page-search",
        label: "Page: Search bar",
        description: "Show the search bar at the top of Recipes on this device.",
      },
      {
        id: "page-add-recipe",
        label: "Page: Add recipe",
        description: "Show Add Recipe at the top of Recipes on this device.",
      },
      {
        id: "page-exclude",
        label: "Page: Exclude",
        description: "Show Exclude at the top of Recipes on this device. Saved exclusions remain in effect.",
      },
      {
        id: "page-needs-review",
        label: "Page: Needs review",
        description: "Show Needs Review at the top of Recipes on this device.",
      },
      {
        id: "readiness-status",
        label: "Page: Readiness status",
        description:
          "Show the Ready Now, 1 away, 2 away, and 3+ away row at the top of Recipes on this device. Card: Availability is separate.",
      },
      { id: "card-name", label: "Card: Recipe Name", description: "Always shown in Card view." },
      { id: "card-photo", label: "Card: Recipe Photo", description: "Always shown in Card view." },
      {
        id: "card-availability",
        label: "Card: Availability",
        description: "Show Ready Now or how many ingredients are missing.",
      },
      { id: "card-cooking-time", label: "Card: Cooking Time", description: "Show the recipe cooking time." },
      { id: "card-servings", label: "Card: Servings", description: "Show the recipe serving count." },
      {
        id: "card-favourite",
        label: "Card: Favourite Marker",
        description: "Show the heart marker on Recipe cards.",
      },
      {
        id: "card-estimated-cost",
        label: "Card: Estimated Meal Cost",
        description: "Show the estimated cost for the recipe when price tracking is enabled.",
      },
    ],
  },
  {
    id: "cook",
    label: "Cook",
    description: "Hands-free cooking and timer preferences.",
    items: [
      {
        id: "voice-commands",
        label: "Hands-Free Voice Commands",
        description: "Enable voice controls while a recipe is open in Cook.",
      },
      {
        id: "voice-command-phrases",
        label: "Voice Command Phrases",
        description: "Choose the words that trigger each Cook action.",
      },
      {
        id: "spoken-voice",
        label: "Spoken Recipe Voice",
        description: "Choose the installed device voice used to read recipe steps.",
      },
      { id: "test-voice", label: "Test Spoken Voice" },
      {
        id: "timer-alarm",
        label: "Audible Timer Alarm",
        description: "Sound an alarm and vibrate when a Cook timer finishes.",
      },
      {
        id: "timer-alarm-sound",
        label: "Alarm Sound",
        description: "Choose the sound played by finished Cook timers.",
      },
      {
        id: "custom-alarm-file",
        label: "Custom Alarm File",
        description: "Use a WAV or MP3 up to 10 MB and 60 seconds.",
      },
      {
        id: "timer-alarm-repeat-count",
        label: "Alarm Repetitions",
        description: "Choose how many times the alarm sounds, from 1 to 20.",
      },
      {
        id: "timer-alarm-interval",
        label: "Seconds Between Alarms",
        description: "Choose how often the alarm repeats, from 1 to 60 seconds.",
      },
      { id: "test-timer-alarm", label: "Preview Alarm Sound" },
    ],
  },
  {
    id: "shop",
    label: "Shop",
    description: "Shopping list preferences.",
    items: [
      {
        id: "page-low-stock",
        label: "Page: Low stock",
        description: "Show Low Stock at the top of Shop on this device.",
      },
      {
        id: "page-supplies",
        label: "Page: Supplies",
        description: "Show Supplies at the top of Shop on this device.",
      },
      {
        id: "page-add-item",
        label: "Page: Add item",
        description: "Show Add Item at the top of Shop on this device.",
      },
      {
        id: "page-search",
        label: "Page: Search bar",
        description: "Show the search bar at the top of Shop on this device.",
      },
      {
        id: "barcode-capture-mode",
        label: "Barcode Capture",
        description:
          "Keep the camera steady. Automatic capture takes the photo on the third flash; movement or an unreadable barcode restarts the sequence.",
      },
      {
        id: "delivery-services",
        label: "Grocery Delivery Services",
        description: "Connect local delivery shops and manage product links.",
      },
      { id: "unlock", label: "Show Unlock Recipe Suggestions" },
      {
        id: "shopping-history-limit",
        label: "Shopping Trips Initially Shown",
        description:
          "Choose how many recent trips Shopping shows first. Older trips remain saved and can be shown when needed.",
      },
      {
        id: "shopping-trip-cleanup",
        label: "Automatic Shopping Trip Cleanup",
        description:
          "Off by default. Saved cleanup rules and resulting removals sync with your household. Only fully stocked trips outside either limit are removed; stock and prices are kept.",
      },
      {
        id: "shopping-trip-keep-days",
        label: "Keep Completed Trips for Days",
        description:
          "A positive whole number of days after stocking is complete. Leave blank for no age limit. Saved rules sync with your household.",
      },
      {
        id: "shopping-trip-keep-count",
        label: "Maximum Completed Trips to Keep",
        description:
          "Keep the newest completed trips. Leave blank for no count limit. Choose at least one limit before enabling cleanup.",
      },
      {
        id: "costing",
        label: "Track Prices & Meal Costs",
        description:
          "Remember purchase prices and show shopping, recipe, and Occasion estimates. Off hides estimates while recorded Price History and saved-trip totals remain available.",
      },
      {
        id: "costing-currency",
        label: "Currency",
        description: "Currency used for new prices and estimates.",
      },
      {
        id: "costing-checkers-reference",
        label: "Use Reference Estimates",
        description:
          "Fill gaps with dated reference estimates when no recorded purchase price exists. Recorded prices always take priority.",
      },
    ],
  },
] as const satisfies readonly {
  /**
   * `as const` keeps every id as a literal type, and `satisfies` checks the shape without widening
   * it. With a plain type annotation instead, ids would be just `string`, `SettingRows` would
   * accept any key, and a misspelt row would silently not be shown instead of failing to compile.
   */
  id: string;
  /**
   * Names the button in the menu and is the title of the dialog that the button opens.
   */
  label: string;
  /**
   * Required here, unlike on a row, because it is shown in two places: below the label in the menu
   * and as the first paragraph of the open dialog.
   */
  description: string;
  /**
   * Drawn from first to last, whichever subject brings the component. Items without a component
   * are passed over, and a group left with none disappears from the menu unless a subject brings
   * the whole group. An entry alone therefore shows nothing yet. The list isn't used at all for
   * drawing a group that is brought as a whole.
   */
  items: readonly SettingsItem[];
}[];

/**
 * A union with one member for each entry of the table, each still tied to its own items. Merging
 * them into one common shape would lose which row belongs to which group.
 */
type SettingsGroup = (typeof SETTINGS_GROUPS)[number];
/**
 * Grows by itself with the table. The Settings screen treats one of these ids specially: closing
 * `devices` leads back to the camera when the user came from there. Renaming that id has to
 * include the comparison there.
 */
export type SettingsGroupId = SettingsGroup["id"];

/**
 * What a subject does for the rows that it obeys, each by its group and its id: a row that no subject brings isn't
 * shown. `fields.tsx` has the rows that are a single field.
 */
export type SettingRows = {
  /**
   * Walks over the whole entries and only then takes the id as the key, so the line below can
   * still reach the items of that very group. `global` therefore accepts `units` but not `sort`,
   * which belongs to `recipes`. Each group is optional, because a subject brings rows just for
   * those that concern it.
   */
  readonly [Group in SettingsGroup as Group["id"]]?: {
    /**
     * Optional as well, so several subjects can share a group, each with its part of the rows. If
     * two bring the same id, the first in the list of subjects is taken and the other is ignored
     * without a message. The order of the keys has no effect on what is shown; that is up to the
     * table.
     */
    readonly [Id in Group["items"][number]["id"]]?: ComponentType<SettingProps>;
  };
} & {
  /** What stands in the place of all rows of a group. */
  readonly wholeGroups?: { readonly [Id in SettingsGroup["id"]]?: ComponentType<{ page: Page }> };
};

/**
 * Names only what is to change. The Settings screen lays it over the settings one level deep, so a
 * nested set such as `recipeCardDisplay` must come complete: with a single switch in it, the other
 * switches of that set would be gone from what is shown. `switchSetting` therefore spreads the
 * latest set first.
 */
export type SettingsChange = Partial<FrameworkSettings>;

/**
 * What each row component receives, the same for all rows of the open group except for `item`. A
 * component should draw its value from `settings` and keep no copy, because a refused save is
 * undone there: with "fresh" saved and "dark-kitchen" chosen, it holds "dark-kitchen" during the
 * save and "fresh" again after a failure. A component for a whole group gets none of this but
 * `page`.
 */
export interface SettingProps {
  /** Goes into the `SettingRow` that the component draws. */
  readonly item: SettingsItem;
  /**
   * For what goes beyond a single setting, such as other data of the app or moving to another
   * screen. Changes to settings are better made through `save`: calling `page.updateSettings`
   * directly skips both the early display and the message.
   */
  readonly page: Page;
  /** As they will be once what was just chosen is saved. */
  readonly settings: FrameworkSettings;
  /** Saves this change alone and says so, or why it failed. Answers whether it was saved. */
  readonly save: (
    change: SettingsChange | ((settings: FrameworkSettings) => SettingsChange),
    message: string,
  ) => Promise<boolean>;
  /**
   * For news that doesn't come from `save`, which already speaks for itself. There is one message
   * for the whole screen, so a new one replaces the last, an empty text takes it away, and opening
   * or closing a group clears it. Calling this right after a `save` that succeeded would cover its
   * message.
   */
  readonly say: Say;
  /** What Settings was opened for: a row, or something that a row leads to. */
  readonly target: string | null;
  /** What was said last, for dialogs that lie over it. */
  readonly outcome: { readonly text: string; readonly tone: "success" | "danger" } | undefined;
}
