import type { Costing } from "../../prices/costing";
import type { PantryCardDisplay } from "../../settings/deviceSettings";
import type { Held } from "../../shell/kept";
import type { PageActions } from "../../shell/pagePart";
import type { ListLayout } from "../../shell/ui";
import type { UseSoonDialogProps } from "../../useSoon/useSoonProps";
import type { IngredientFilters } from "../ingredientList";
import type { PantryItem, PantryProfile } from "../pantryRecords";
import type { UnfinishedIngredients } from "../unfinishedIngredient";

/** What Pantry can be opened for. */
export type PantryEntryAction = "review-my-pantry" | "custom-ingredient" | "first-stock";

/** What the page keeps of the organiser: whether it is open, and the pantry that ingredients go to. */
export interface OrganizerSelection {
  readonly isOpen: Held<boolean>;
  readonly destinationId: Held<string>;
}

export interface PantryScreenProps {
  /** Then nothing is shown of it, rather than an empty one. */
  readonly pantryUnreadable: boolean;
  readonly pantryItems: readonly PantryItem[];
  readonly pantryProfiles: readonly PantryProfile[];
  readonly stockedIngredients: readonly PantryItem[];
  readonly activePantryId: string;
  readonly initialAvailabilityFilter: IngredientFilters["availability"];
  readonly initialSearchText: string;
  readonly initialSelectedIngredientId: string;
  readonly initialCaptureAction: PantryEntryAction | null;
  /** What was typed here before the browser ended. */
  readonly unfinished: UnfinishedIngredients | null;
  readonly onUnfinishedOpened: () => void;
  readonly viewSelection: {
    readonly focusedPantry: Held<string | null>;
    readonly layout: Held<ListLayout | null>;
  };
  readonly organizerSelection: OrganizerSelection;
  readonly viewMode: string;
  readonly hiddenPantryIds: readonly string[];
  readonly defaultStockPantryId: string;
  readonly cardDisplay: PantryCardDisplay;
  readonly showReadinessStatus: boolean;
  readonly showSearch: boolean;
  readonly showEnough: boolean;
  readonly showLowStock: boolean;
  readonly showEmpty: boolean;
  readonly showCategoryFilters: boolean;
  readonly useSoon: Omit<UseSoonDialogProps, "onOpenIngredient">;
  readonly costing: Costing;
  /** Photographs a package. */
  readonly onScan?: (() => void) | undefined;
  /** Shows the packages that are saved of an ingredient. */
  readonly onOpenProducts?: ((ingredientId: string) => void) | undefined;
  readonly onOpenKitchenManager: PageActions["openKitchenManager"];
  readonly onCostingPantryChange: (pantryId: string, included: boolean) => Promise<void>;
  /** The ingredient asked for was closed: neither it nor its search is asked for any longer. */
  readonly onClearSelectionContext: () => void;
  readonly onInitialCaptureActionHandled: () => void;
  readonly onInitialCaptureCancelled: () => void;
}
