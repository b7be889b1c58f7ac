import type { ScreenId } from "./screens";

/** Where the page is and what it keeps for the way back. */
export interface RoutingState {
  readonly activeScreen: ScreenId;
  /** The bottom navigation marks it while a screen of the menu is shown. */
  readonly lastPrimaryScreen: ScreenId;
  /** Where Shop's own return leads. */
  readonly shopReturnScreen: ScreenId;
  readonly cookReturnContext: CookReturnContext | null;
  /** The last choice of a screen as a destination: a new record for each choice. */
  readonly destination: { readonly screen: ScreenId; readonly reselected: boolean } | null;
}

/** Where Cook's own return leads. */
export type CookReturnContext =
  | { readonly returnTo: "screen"; readonly screen: ScreenId }
  | { readonly returnTo: "occasion"; readonly occasionId: string };

export interface NavigationOptions {
  /** "destination" shows the screen afresh, as a choice in the bottom navigation does. */
  readonly mode?: "destination";
  /** Leaves Import Review without a question: the review was saved, cancelled or discarded. */
  readonly bypassImportReviewGuard?: boolean;
  readonly settingsReturnToConnections?: boolean;
  /** The screen whose camera setup opens Settings. */
  readonly settingsReturnToCameraScreen?: ScreenId;
  readonly cookReturnContext?: CookReturnContext;
}
