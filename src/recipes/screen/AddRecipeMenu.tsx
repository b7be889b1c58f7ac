/*
 * Draws the card of buttons from which a new recipe is started: by import, by scanning, by hand or
 * by ingredient. It keeps no state of its own beyond a ref to the card; what the buttons do comes
 * from work and its screen. Import buttons hand a way to importRecipe, scanning closes the panel
 * first, and typing in sets the panel anew before the editor starts. isAsked decides whether the
 * card takes the focus and whether closing it reports a cancelled capture.
 */
import { Camera, Carrot, FileText, Globe, Image, Link, PencilLine, SquarePlay, X } from "lucide-react";
import { useEffect, useRef } from "react";
import type { ImportWay } from "../../import/importWays";
import { IconButton, SecondaryButton, SectionCard, SectionHeader } from "../../shell/ui";
import type { RecipesWork } from "./useRecipesWork";

/**
 * Icon, label and way of each import row. The satisfies clause makes the compiler reject a way
 * that ImportWay doesn't know, and the way is also the row's React key, so none may stand here
 * twice.
 */
const WAYS = [
  [FileText, "Upload recipe document", "recipe-document"],
  [Image, "Add photo-only recipe", "photo-only"],
  [Link, "Import recipe URL", "recipe-url"],
  [SquarePlay, "Import YouTube video", "youtube"],
] as const satisfies readonly (readonly [unknown, string, ImportWay])[];

type AddRecipeMenuProps = {
  work: RecipesWork;
  /** Another screen led here, and leads back: the button that had the focus is out of sight. */
  isAsked: boolean;
};

/** The ways in which a recipe comes into the library. */
export function AddRecipeMenu({ work, isAsked }: AddRecipeMenuProps) {
  // Without importRecipe the whole lead block is left out, so the scan button needs both
  // importRecipe and onScanRecipe.
  const { screen, list, organizer, editor, importRecipe: onImport, closePanel, closeKeepingFocus } = work;
  const { onScanRecipe, onOpenKitchenManager } = screen;
  const card = useRef<HTMLElement>(null);
  // The card can take the focus by script because of its tabIndex of -1, which keeps it out of the
  // tab order.
  useEffect(() => {
    if (isAsked) card.current?.focus({ preventScroll: true });
  }, [isAsked]);
  return (
    <SectionCard ref={card} className="pv-list-card" aria-label="Add Recipe" tabIndex={-1}>
      <SectionHeader
        title="Add Recipe"
        action={
          <IconButton
            aria-label="Close Add Recipe"
            title="Close"
            onClick={() => {
              closeKeepingFocus(closePanel);
              // Only a menu that another screen asked for has somebody waiting to hear that
              // nothing was captured.
              if (isAsked) screen.onInitialCaptureCancelled();
            }}
          >
            <X />
          </IconButton>
        }
      />
      {onImport && (
        <div className="pv-tools pv-tools-lead">
          <SecondaryButton onClick={() => onImport("web-search")}>
            <Globe />
            Find a recipe on the web
          </SecondaryButton>
          {onScanRecipe && (
            <SecondaryButton
              onClick={() => {
                closeKeepingFocus(closePanel);
                // The book on view wins over the organizer's destination; with neither, the scan
                // starts with an undefined book.
                onScanRecipe(list.viewedBook?.id ?? organizer.destination?.bookId);
              }}
            >
              <Camera />
              Photograph or upload recipe with AI
            </SecondaryButton>
          )}
        </div>
      )}
      <div className="pv-list pv-list-split">
        {onImport &&
          WAYS.map(([Icon, label, way]) => (
            <button key={way} type="button" className="pv-row" onClick={() => onImport(way)}>
              <Icon />
              <span className="pv-row-text">
                <strong>{label}</strong>
              </span>
            </button>
          ))}
        <button
          type="button"
          className="pv-row"
          onClick={() => {
            // Recorded before the editor starts: a menu drawn with isAsked false neither takes the
            // focus nor reports a cancelled capture when closed.
            work.openPanel({ kind: "add", isAsked: false });
            editor.add();
          }}
        >
          <PencilLine />
          <span className="pv-row-text">
            <strong>Add recipe manually</strong>
          </span>
        </button>
        {onOpenKitchenManager && (
          <button type="button" className="pv-row" onClick={() => onOpenKitchenManager({ task: "recipe-search" })}>
            <Carrot />
            <span className="pv-row-text">
              <strong>Add new recipe by ingredient</strong>
            </span>
          </button>
        )}
      </div>
    </SectionCard>
  );
}
