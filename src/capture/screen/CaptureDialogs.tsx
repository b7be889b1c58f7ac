import type { Page } from "../../shell/pagePart";
import type { OpenCapture } from "../captureView";
import { SavedCaptures } from "./SavedCaptures";
import { ScanDialog } from "./ScanDialog";

export interface CaptureDialogsProps {
  readonly page: Page;
  readonly view: OpenCapture;
  readonly onChange: (view: OpenCapture | null) => void;
  readonly onSaved: (recipeId: string) => void;
}

/**
 * Everything that scans, or shows what was scanned. All of its code comes at once: after a release the rest might be
 * gone, and with it the photos.
 */
export default function CaptureDialogs({ page, view, onChange, onSaved }: CaptureDialogsProps) {
  if (view.kind === "scan") {
    const { kind: _kind, ...scan } = view;
    return <ScanDialog page={page} {...scan} onClose={() => onChange(null)} onSaved={onSaved} />;
  }
  const review = (captureId: string) => {
    onChange(null);
    page.actions.reviewWithoutAi?.(captureId);
  };
  return <SavedCaptures view={view} onChange={onChange} onSaved={onSaved} onReviewWithoutAi={review} />;
}
