import type { BrowserContext, Locator, Page } from "playwright-core";
import type { createAccounts } from "../../journeys/support/accounts";
import type { Device, RunningApp } from "../../journeys/support/app";
import type { AppPlatform } from "../../journeys/support/apps";

export type Accounts = ReturnType<typeof createAccounts>;

/** A picture of the guide: where it is taken, and what its numbers point at. */
export interface HelpPicture {
  /** Its address in the app, such as "/help/02-pantry.png". The file lies in `public/`. */
  readonly src: string;
  readonly device?: Device;
  /** A new device without anything, in place of the full kitchen, or what fills it. */
  readonly kitchen?: "new" | (() => void);
  /** The installed app around the page. `tellPage` speaks for it. */
  readonly app?: AppPlatform;
  /** What the user's AI accounts answer. */
  readonly accounts?: (accounts: Accounts) => void;
  /** What happens before its page opens, such as `shareKitchen`, which connects a second device. */
  readonly prepare?: (context: BrowserContext, app: RunningApp) => Promise<unknown>;
  /** What its build names and others don't, such as the address of Clipwell. */
  readonly variables?: Readonly<Record<string, string>>;
  /**
   * Shows what the picture is about, beginning at Home, and gives the section to cut out: one control, or several with
   * all that lies between them. Without one, the picture is the whole window.
   */
  readonly open: (page: Page) => Section | Promise<Section>;
  /** What the numbers point at, in the order of the labels in the figure's chapter. */
  readonly controls?: (page: Page) => readonly Locator[];
  /** Points of the picture for each of the screen's. Two, unless it is a small preview. */
  readonly scale?: 1;
}

// biome-ignore lint/suspicious/noConfusingVoidType: most ways end with a press, which gives nothing
export type Section = Locator | readonly Locator[] | void;

/** A control by the whole name that stands on it. */
export function button(place: Page | Locator, name: string): Locator {
  return place.getByRole("button", { name, exact: true });
}

/** A screen by its name in the navigation or, if it isn't there, in the menu. */
export async function openScreen(page: Page, name: string): Promise<void> {
  if (["Home", "Pantry", "Recipes", "Cook", "Shop"].includes(name)) return button(page, name).click();
  await button(page, "Open menu").click();
  await button(page.getByRole("dialog", { name: "Provendi Menu" }), name).click();
}
