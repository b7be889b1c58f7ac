import { useStore } from "zustand";
import { type KeptValue, useKept } from "../shell/kept";
import { layerPart, type Page, type PagePart, screenPart } from "../shell/pagePart";
import type { UnfinishedForm } from "../storage/unfinishedForms";
import type { ImportWay } from "./importWays";
import { queueTrouble } from "./queue/queueTrouble";
import type { UnfinishedReview } from "./review/unfinishedReview";
import type { FirstRecipeSavedDialogProps } from "./screen/FirstRecipeSavedDialog";
import type { ImportDialogsProps } from "./screen/ImportDialogs";
import type { ImportReviewScreenProps } from "./screen/ImportReviewScreen";
import type { SharedCaptureDialogProps } from "./screen/SharedCaptureDialog";
import { asSharedProduct, readSharedPage, type SharedPage, withoutSharedPage } from "./sharedPage";

/** A way by which the user adds a recipe, over the screen that asked for it. */
interface ImportRequest {
  readonly way: ImportWay;
  /** The recipe is in, or on its way to its review. */
  readonly onDone?: (() => void) | undefined;
}

declare module "../shell/pagePart" {
  interface PageActions {
    /** Opens the review that the browser's end left open. */
    resumeImportReview(form: UnfinishedForm<UnfinishedReview>): void;
    /** Opens an import that AI was to read in the form, as it was written. */
    reviewWithoutAi(captureId: string): void;
    /** Opens the dialog of one way to add a recipe. Closed without one, it leaves the page as it is. */
    importRecipe(way: ImportWay, onDone?: () => void): void;
  }
}

const request: KeptValue<ImportRequest | null> = { initial: null, resetBy: "any" };
const sharedPage: KeptValue<SharedPage | null> = { initial: null };
const unfinishedReview: KeptValue<UnfinishedForm<UnfinishedReview> | null> = { initial: null };
const reviewedWithoutAi: KeptValue<string | null> = { initial: null, resetBy: "any" };
const firstRecipe: KeptValue<string | null> = { initial: null };

export const importPart: PagePart = {
  screens: [
    screenPart({
      id: "import-review",
      load: () => import("./screen/ImportReviewScreen"),
      useProps: useImportReview,
      needs: ["recipes"],
    }),
  ],
  overlays: [
    layerPart({ id: "recipe-import", load: () => import("./screen/ImportDialogs"), useProps: useImportDialogs }),
    layerPart({ id: "shared-page", load: () => import("./screen/SharedCaptureDialog"), useProps: useSharedPage }),
    layerPart({
      id: "first-recipe-saved",
      load: () => import("./screen/FirstRecipeSavedDialog"),
      useProps: useFirstRecipeSaved,
    }),
  ],
  notices: [
    layerPart({
      id: "recipe-queue-trouble",
      load: () => import("./queue/screen/QueueTroubleNotice"),
      useProps(page) {
        const [message] = useKept(page, queueTrouble);
        return message ? { message } : null;
      },
    }),
  ],
  services: [
    { from: "interactive", load: async () => ({ default: takeUpSharedPage }) },
    { from: "interactive", load: () => import("./queue/resumeQueue") },
    { from: "interactive", load: () => import("./review/resumeReview") },
  ],
  actions: (page) => ({
    resumeImportReview(form) {
      page.kept.set(unfinishedReview, form);
      page.openImportReview(form.content.draft.id);
    },
    reviewWithoutAi(captureId) {
      page.openImportReview(captureId);
      page.kept.set(reviewedWithoutAi, captureId);
    },
    importRecipe: (way, onDone) => page.kept.set(request, { way, onDone }),
    discardImportDraft: async (id) => (await import("./drafts/importRoute")).deleteFrameworkImportDraft(id),
  }),
  backup: () => import("./backup"),
};

function useImportReview(page: Page): ImportReviewScreenProps {
  const { importRecipeId, importPending, importHandoffError, importSourceTitle } = useStore(
    page.route,
    (route) => route.review,
  );
  const [unfinished] = useKept(page, unfinishedReview);
  const [withoutAi, reviewWithoutAi] = useKept(page, reviewedWithoutAi);
  const experienceMode = useStore(page.data, (data) => data.settings.experienceMode);
  const firstRecipeJourney = useStore(page.data, (data) => data.recipes.length === 0) && experienceMode === "basic";
  return {
    importRecipeId,
    importPending,
    importHandoffError,
    importSourceTitle,
    unfinished: unfinished?.content.draft.id === importRecipeId ? unfinished : null,
    isWithoutAi: withoutAi !== null && withoutAi === importRecipeId,
    onReviewWithoutAi: () => reviewWithoutAi(importRecipeId),
    onReviewGivenUp() {
      reviewWithoutAi(null);
      page.kept.set(unfinishedReview, null);
    },
    experienceMode,
    firstRecipeJourney,
    ...reportsTo(page),
    onLeave: () => page.navigateToScreen("recipes"),
    onCancel: () => page.navigateToScreen("recipes", { bypassImportReviewGuard: true }),
    onSaved(recipeId) {
      page.reportReview({ dirty: false, unsaved: false, busy: false });
      if (firstRecipeJourney) page.kept.set(firstRecipe, recipeId);
      page.actions.openRecipes?.({ recipeId });
    },
  };
}

const reports = new WeakMap<
  Page,
  Pick<ImportReviewScreenProps, "onDirtyChange" | "onUnsavedChange" | "onBusyChange">
>();

/** The same functions for the page's whole life, so that the review reports changes only. */
function reportsTo(page: Page) {
  const known = reports.get(page) ?? {
    onDirtyChange: (dirty: boolean) => page.reportReview({ dirty }),
    onUnsavedChange: (unsaved: boolean) => page.reportReview({ unsaved }),
    onBusyChange: (busy: boolean) => page.reportReview({ busy }),
  };
  reports.set(page, known);
  return known;
}

function useImportDialogs(page: Page): ImportDialogsProps | null {
  const [asked, ask] = useKept(page, request);
  if (!asked) return null;
  const finish = () => {
    ask(null);
    asked.onDone?.();
  };
  return {
    way: asked.way,
    onClose: () => ask(null),
    onOpenHistory:
      page.actions.openScanHistory &&
      (() => {
        ask(null);
        page.actions.openScanHistory?.();
      }),
    onImported(draftId) {
      finish();
      page.openImportReview(draftId);
    },
    onSaved(recipeId) {
      finish();
      page.actions.openRecipes?.({ recipeId, isPlain: true });
    },
  };
}

function takeUpSharedPage(page: Page): undefined {
  const shared = readSharedPage(location.search);
  if (shared) page.kept.set(sharedPage, shared);
}

function useSharedPage(page: Page): SharedCaptureDialogProps | null {
  const [shared, keep] = useKept(page, sharedPage);
  if (!shared) return null;
  const close = () => {
    keep(null);
    history.replaceState(history.state, "", withoutSharedPage(location));
  };
  return {
    page: shared,
    onClose: close,
    onSaveProduct:
      page.actions.linkSharedProduct &&
      (() => {
        const query = asSharedProduct(shared, location.search);
        close();
        page.actions.linkSharedProduct?.(query);
      }),
    onImported(draftId) {
      close();
      page.openImportReview(draftId);
    },
  };
}

function useFirstRecipeSaved(page: Page): FirstRecipeSavedDialogProps | null {
  const [recipeId, keep] = useKept(page, firstRecipe);
  if (!recipeId) return null;
  return {
    onClose: () => keep(null),
    onGoHome() {
      keep(null);
      page.navigateToScreen("dashboard", { mode: "destination" });
    },
    onViewRecipe() {
      keep(null);
      page.actions.openRecipes?.({ recipeId });
    },
  };
}
