import type { SettingsGroupId } from "../../settings/screen/settingsGroups";
import type { PrimaryScreenId, ScreenId } from "./screens";

/** Where the page is, what it keeps for the way back, and what Import Review is working on. */
export interface RoutingState {
  readonly activeScreen: ScreenId;
  /** The bottom navigation marks it while a screen of the menu is shown. */
  readonly lastPrimaryScreen: PrimaryScreenId;
  /** Grows when the shown screen has to be drawn afresh. */
  readonly visit: number;
  /** Grows with every move, so that work that waited can tell that the user has gone on. */
  readonly moves: number;
  /** The active screen was reached by the browser's Back or Forward. */
  readonly cameThroughHistory: boolean;
  /** The last choice of a screen as a destination: a new record for each choice. */
  readonly destination: { readonly screen: ScreenId; readonly reselected: boolean } | null;
  /** Where Shop's own return leads. */
  readonly shopReturnScreen: ScreenId;
  readonly cookReturnContext: CookReturnContext | null;
  readonly settingsTarget: SettingsTarget;
  readonly settingsReturnToConnections: boolean;
  readonly settingsReturnToCameraScreen: ScreenId | null;
  /** The service that Account & Connections was opened for. Each opening is a new record. */
  readonly initialConnectionService: { readonly service: string } | null;
  readonly cameraSetupOpen: boolean;
  readonly drawerOpen: boolean;
  readonly setupOpen: boolean;
  readonly review: ImportReview;
  readonly leaving: Leaving | null;
  /** The first screen has been chosen. */
  readonly started: boolean;
  /** The first entry has been stamped: from now on screen changes write history. */
  readonly historyReady: boolean;
  readonly historyIndex: number;
  /** The index of the Import Review entry that the browser is on its way back to. */
  readonly restoringTo: number | null;
}

/** Where Cook's own return leads. */
type CookReturnContext =
  | { readonly returnTo: "screen"; readonly screen: ScreenId }
  | { readonly returnTo: "occasion"; readonly occasionId: string };

/** Where Settings opens. Each opening is a new record, so that the same place can be shown again. */
export interface SettingsTarget {
  readonly sectionId: SettingsGroupId | null;
  readonly itemId: string | null;
}

export interface ImportReview {
  readonly importRecipeId: string | null;
  readonly importPending: boolean;
  readonly importHandoffError: string;
  readonly importSourceTitle: string;
  /** It holds changes that were not saved. */
  readonly dirty: boolean;
  /** Nothing else has the recipe: whoever leaves loses it. */
  readonly unsaved: boolean;
  /** It is saving: nothing may leave it now. */
  readonly busy: boolean;
}

/** What the review tells the page of itself. */
export type ReviewReport = Partial<Pick<ImportReview, "dirty" | "unsaved" | "busy">>;

/** A move away from a review that isn't finished, held back until the user has decided. */
export interface Leaving {
  readonly request:
    | { readonly kind: "screen"; readonly screen: ScreenId; readonly options: NavigationOptions }
    | { readonly kind: "history"; readonly delta: number; readonly screen: ScreenId }
    | { readonly kind: "import"; readonly importRecipeId: string };
  /** "settling": the draft is gone, and the browser is still on its way back to the review. */
  readonly phase: "asking" | "discarding" | "settling";
  readonly error: string;
}

export interface NavigationOptions {
  /** "destination" shows the screen afresh, as a choice in the bottom navigation does. */
  readonly mode?: "destination";
  /** Leaves Import Review without a question: the review was saved, cancelled or discarded. */
  readonly bypassImportReviewGuard?: boolean;
  /** Where Settings opens; without it, at its top. */
  readonly settingsTarget?: SettingsTarget;
  readonly settingsReturnToConnections?: boolean;
  /** The screen whose camera setup opens Settings. */
  readonly settingsReturnToCameraScreen?: ScreenId;
  readonly cookReturnContext?: CookReturnContext;
  /** The service that Account & Connections shows at once. */
  readonly connectionService?: string;
}

export const NO_REVIEW: ImportReview = {
  importRecipeId: null,
  importPending: false,
  importHandoffError: "",
  importSourceTitle: "",
  dirty: false,
  unsaved: false,
  busy: false,
};

export const INITIAL_ROUTING: RoutingState = {
  activeScreen: "dashboard",
  lastPrimaryScreen: "dashboard",
  visit: 0,
  moves: 0,
  cameThroughHistory: false,
  destination: null,
  shopReturnScreen: "dashboard",
  cookReturnContext: null,
  settingsTarget: { sectionId: null, itemId: null },
  settingsReturnToConnections: false,
  settingsReturnToCameraScreen: null,
  initialConnectionService: null,
  cameraSetupOpen: false,
  drawerOpen: false,
  setupOpen: false,
  review: NO_REVIEW,
  leaving: null,
  started: false,
  historyReady: false,
  historyIndex: 0,
  restoringTo: null,
};

/** Nothing may leave the review now: it is saving, or its draft is being discarded. */
export function isReviewBusy(state: RoutingState): boolean {
  return state.review.busy || (state.leaving !== null && state.leaving.phase !== "asking");
}
