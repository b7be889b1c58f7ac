import { ZoomIn } from "lucide-react";
import { useState } from "react";
import { ModalDialog, SecondaryButton } from "../../shell/ui";
import type { HelpFigure } from "../helpContent";
import { HelpFigureKey, HelpPicture } from "./HelpFigureView";

/** A picture as large as the window allows, or at its own size. */
export function EnlargedFigure({ figure, onClose }: { figure: HelpFigure; onClose: () => void }) {
  const [isActualSize, setActualSize] = useState(false);
  return (
    <ModalDialog open title={figure.alt} onClose={onClose}>
      <div className="pv-help-view">
        <div
          className="pv-help-large"
          data-theme="fresh"
          style={isActualSize ? { inlineSize: figure.width } : undefined}
        >
          <HelpPicture figure={figure} />
        </div>
      </div>
      <div className="pv-toolbar">
        <p className="pv-row-text pv-body-muted">{figure.caption}</p>
        <SecondaryButton
          className="pv-compact"
          aria-pressed={isActualSize}
          onClick={() => setActualSize(!isActualSize)}
        >
          <ZoomIn /> Actual size
        </SecondaryButton>
      </div>
      <HelpFigureKey figure={figure} />
    </ModalDialog>
  );
}
