import { useState } from "react";
import type { ImportWay } from "../importWays";
import { FindRecipeOnWebDialog } from "./FindRecipeOnWebDialog";
import { ImportRecipeDocumentDialog } from "./ImportRecipeDocumentDialog";
import { ImportRecipeUrlDialog, ImportRecipeVideoDialog } from "./LinkImportDialog";
import { PhotoOnlyRecipeDialog } from "./PhotoOnlyRecipeDialog";
import { VideoOnlyRecipeDialog } from "./VideoOnlyRecipeDialog";

export interface ImportDialogsProps {
  readonly way: ImportWay;
  readonly onClose: () => void;
  /** What AI has read before, or still reads. */
  readonly onOpenHistory: (() => void) | undefined;
  /** A draft waits for its review. */
  readonly onImported: (draftId: string) => void;
  /** The recipe is saved already. */
  readonly onSaved: (recipeId: string) => void;
}

/** The dialog of the way by which a recipe comes in. */
export default function ImportDialogs({ way: first, onClose, onOpenHistory, onImported, onSaved }: ImportDialogsProps) {
  const [way, setWay] = useState(first);
  const toDraft = { onClose, onImported };
  const toRecipe = { onClose, onSaved };
  switch (way) {
    case "web-search":
      return <FindRecipeOnWebDialog onClose={onClose} onPasteLink={() => setWay("recipe-url")} />;
    case "recipe-url":
      return <ImportRecipeUrlDialog {...toDraft} />;
    case "youtube":
      return <ImportRecipeVideoDialog {...toDraft} />;
    case "recipe-document":
      return <ImportRecipeDocumentDialog {...toDraft} onOpenHistory={onOpenHistory} />;
    case "photo-only":
      return <PhotoOnlyRecipeDialog {...toRecipe} />;
    case "video-only":
      return <VideoOnlyRecipeDialog {...toRecipe} />;
  }
}
