import type { Locator, Page } from "playwright-core";
import type { Device } from "../../journeys/support/app";

/** A picture of the guide: where it is taken, and what its numbers point at. */
export interface HelpPicture {
  /** Its address in the app, such as "/help/02-pantry.png". The file lies in `public/`. */
  readonly src: string;
  readonly device?: Device;
  /** Shows what the picture is about, beginning at Home of a full kitchen, and gives the section to cut out. */
  readonly open: (page: Page) => Locator | Promise<Locator>;
  /** What the numbers point at, in the order of the labels in the figure's chapter. */
  readonly controls?: (page: Page) => readonly Locator[];
}
