import { BookCopy } from "lucide-react";
import type { ToolProps } from "../../shell/dataTools/dataTool";
import { RecipesExport } from "./RecipesExport";
import { RecipesImport } from "./RecipesImport";
import { ToolSection } from "./ToolSection";

export function RecipesSection({ onOutcome, onImported }: ToolProps & { onImported: () => void }) {
  return (
    <ToolSection
      icon={<BookCopy />}
      title="Recipes & Recipe Books"
      subtitle="Move only recipes, books, chapters, categories, tags, source links, and recipe images to another Provendi installation. Existing recipes are never overwritten."
    >
      <h3 className="pv-group-title">Export recipes and recipe books</h3>
      <RecipesExport onOutcome={onOutcome} />
      <div className="pv-part">
        <h3 className="pv-group-title">Import recipes and recipe books</h3>
        <RecipesImport onOutcome={onOutcome} onImported={onImported} />
      </div>
    </ToolSection>
  );
}
