import { ChevronRight, PencilLine, X } from "lucide-react";
import { IconButton, SectionCard, SectionHeader } from "../../shell/ui";

type AddRecipeMenuProps = { onAddManually: () => void; onClose: () => void };

/** The ways in which a recipe comes into the library. */
export function AddRecipeMenu({ onAddManually, onClose }: AddRecipeMenuProps) {
  return (
    <SectionCard className="pv-list-card">
      <SectionHeader
        title="Add Recipe"
        action={
          <IconButton aria-label="Close Add Recipe" title="Close" onClick={onClose}>
            <X />
          </IconButton>
        }
      />
      <div className="pv-list">
        <button type="button" className="pv-row" onClick={onAddManually}>
          <PencilLine />
          <span className="pv-row-text">
            <strong>Add recipe manually</strong>
            <small>Type in a family recipe or one from a cookbook.</small>
          </span>
          <ChevronRight />
        </button>
      </div>
    </SectionCard>
  );
}
