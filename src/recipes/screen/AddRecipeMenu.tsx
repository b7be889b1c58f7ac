import { Camera, Carrot, FileText, Globe, Image, Link, PencilLine, SquarePlay, X } from "lucide-react";
import { useEffect, useRef } from "react";
import type { ImportWay } from "../../import/importWays";
import { IconButton, SecondaryButton, SectionCard, SectionHeader } from "../../shell/ui";

const WAYS = [
  [FileText, "Upload recipe document", "recipe-document"],
  [Image, "Add photo-only recipe", "photo-only"],
  [Link, "Import recipe URL", "recipe-url"],
  [SquarePlay, "Import YouTube video", "youtube"],
] as const satisfies readonly (readonly [unknown, string, ImportWay])[];

type AddRecipeMenuProps = {
  /** Another screen led here, and the button that had the focus is out of sight. */
  takesFocus: boolean;
  /** Absent where recipes only come in by hand. */
  onImport: ((way: ImportWay) => void) | undefined;
  /** Absent where nothing can be photographed. */
  onScan?: (() => void) | undefined;
  onAddManually: () => void;
  /** Absent where no ingredients can be chosen. */
  onFindByIngredients?: (() => void) | undefined;
  onClose: () => void;
};

/** The ways in which a recipe comes into the library. */
export function AddRecipeMenu({ takesFocus, onImport, onScan, onAddManually, ...props }: AddRecipeMenuProps) {
  const { onFindByIngredients, onClose } = props;
  const card = useRef<HTMLElement>(null);
  useEffect(() => {
    if (takesFocus) card.current?.focus({ preventScroll: true });
  }, [takesFocus]);
  return (
    <SectionCard ref={card} className="pv-list-card" aria-label="Add Recipe" tabIndex={-1}>
      <SectionHeader
        title="Add Recipe"
        action={
          <IconButton aria-label="Close Add Recipe" title="Close" onClick={onClose}>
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
          {onScan && (
            <SecondaryButton onClick={onScan}>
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
        <button type="button" className="pv-row" onClick={onAddManually}>
          <PencilLine />
          <span className="pv-row-text">
            <strong>Add recipe manually</strong>
          </span>
        </button>
        {onFindByIngredients && (
          <button type="button" className="pv-row" onClick={onFindByIngredients}>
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
