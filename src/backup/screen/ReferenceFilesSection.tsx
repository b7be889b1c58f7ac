import { Download, FileSpreadsheet } from "lucide-react";
import ingredientForm from "../../../public/templates/Provendi_Add_New_Ingredient_Template_With_Liquid_Status.xlsx?url";
import type { ToolProps } from "../../shell/dataTools/dataTool";
import { downloadFile } from "../../shell/dataTools/downloadFile";
import { SecondaryButton, useSaving } from "../../shell/ui";
import { ToolSection } from "./ToolSection";

const FORM_NAME = "Provendi_Add_New_Ingredient_Template_With_Liquid_Status.xlsx";

export function ReferenceFilesSection({ onOutcome }: ToolProps) {
  const [isPreparing, prepare] = useSaving();
  const [isFetching, fetchForm] = useSaving();
  const fail = (text: string) => (error: unknown) => {
    console.error(error);
    onOutcome({ tone: "danger", text });
  };
  const downloadForm = async () => {
    const response = await fetch(ingredientForm);
    if (!response.ok) throw new Error(`The ingredient form was answered with ${response.status}.`);
    downloadFile(await response.blob(), FORM_NAME);
    onOutcome({ tone: "success", text: "Add New Ingredient template downloaded." });
  };
  const downloadList = async () => {
    onOutcome(null);
    const { buildMilReferenceCsv } = await import("../../catalogue/export/referenceSpreadsheet");
    const file = new Blob([buildMilReferenceCsv()], { type: "text/csv;charset=utf-8" });
    downloadFile(file, "provendi-master-ingredient-list.csv");
    onOutcome({ tone: "success", text: "All ingredients spreadsheet downloaded." });
  };
  return (
    <ToolSection
      icon={<FileSpreadsheet />}
      title="Ingredient Reference Files"
      subtitle="Reference spreadsheets for Provendi’s built-in ingredients."
    >
      <p>
        The template is a blank form for proposing a new ingredient; proposals are reviewed before they join the
        built-in list. The complete list has every built-in ingredient.
      </p>
      <div className="pv-cluster">
        <SecondaryButton
          disabled={isFetching}
          onClick={() =>
            fetchForm(downloadForm, fail("The Add New Ingredient template could not be downloaded. Try again."))
          }
        >
          <Download />
          Ingredient Template
        </SecondaryButton>
        <SecondaryButton
          loading={isPreparing}
          loadingLabel="Preparing ingredient list…"
          onClick={() =>
            prepare(downloadList, fail("The All ingredients spreadsheet could not be downloaded. Try again."))
          }
        >
          <Download />
          Complete Ingredient List
        </SecondaryButton>
      </div>
    </ToolSection>
  );
}
