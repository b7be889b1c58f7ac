/** Every screen of the page. The ids stand in addresses, history entries and device profiles. */
const SCREEN_IDS = [
  "dashboard",
  "pantry",
  "recipes",
  "cook",
  "shop",
  "settings",
  "prices-costs",
  "data-backup",
  "help",
  "feedback",
  "about",
  "account-connections",
  "devices-sync",
  "import-review",
] as const;

export type ScreenId = (typeof SCREEN_IDS)[number];
export type PrimaryScreenId = "dashboard" | "pantry" | "recipes" | "cook" | "shop";

export interface ScreenDescriptor<Id extends ScreenId = ScreenId> {
  readonly id: Id;
  readonly label: string;
  readonly question: string;
}

/** The screens of the bottom navigation. */
export const PRIMARY_SCREENS: readonly ScreenDescriptor<PrimaryScreenId>[] = [
  { id: "dashboard", label: "Dashboard", question: "What should I make?" },
  { id: "pantry", label: "Pantry", question: "What do I have?" },
  { id: "recipes", label: "Recipes", question: "What can I make?" },
  { id: "cook", label: "Cook", question: "How do I make it?" },
  { id: "shop", label: "Shop", question: "What do I need to buy?" },
];

/** The screens of the menu. Two are in neither list: an import leads to its review, and Account & Connections to the devices. */
export const SECONDARY_SCREENS: readonly ScreenDescriptor[] = [
  { id: "account-connections", label: "Account & Connections", question: "What is connected?" },
  { id: "settings", label: "Settings", question: "Settings" },
  { id: "prices-costs", label: "Prices & Costs", question: "What am I spending?" },
  { id: "data-backup", label: "Data & Backup", question: "How do I protect my data?" },
  { id: "help", label: "Help & User Guide", question: "How do I use Provendi?" },
  { id: "feedback", label: "Feedback / Report a Problem", question: "What needs attention?" },
  { id: "about", label: "About Provendi", question: "What is Provendi?" },
];

export const DEFAULT_SCREEN: PrimaryScreenId = "dashboard";

const screenIds: ReadonlySet<unknown> = new Set(SCREEN_IDS);
const primaryIds: ReadonlySet<unknown> = new Set(PRIMARY_SCREENS.map((screen) => screen.id));

export function isScreenId(value: unknown): value is ScreenId {
  return screenIds.has(value);
}

export function isPrimaryScreen(value: unknown): value is PrimaryScreenId {
  return primaryIds.has(value);
}

/** Where a screen's own return leads: the screen it was entered from, if that is a primary one. */
export function resolveReturnScreen(current: ScreenId, lastPrimary: ScreenId, excluded: ScreenId): ScreenId {
  if (isPrimaryScreen(current) && current !== excluded) return current;
  return lastPrimary === excluded ? DEFAULT_SCREEN : lastPrimary;
}
