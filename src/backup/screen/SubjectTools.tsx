import { FileSpreadsheet } from "lucide-react";
import type { DataTool, ToolProps } from "../../shell/dataTools/dataTool";
import { useCode } from "../../shell/frame/useCode";
import type { Page } from "../../shell/pagePart";
import { ToolSection } from "./ToolSection";

type SubjectToolsProps = ToolProps & { page: Page; openedTool: DataTool["id"] | null };

/** The tools that subjects bring, by their titles. */
export function SubjectTools({ page, openedTool, onOutcome }: SubjectToolsProps) {
  const { code: tools = [] } = useCode(page.dataTools);
  return [...tools]
    .sort((a, b) => (a.title < b.title ? -1 : 1))
    .map(({ id, title, subtitle, Tool }) => (
      <ToolSection key={id} icon={<FileSpreadsheet />} title={title} subtitle={subtitle} startsOpen={id === openedTool}>
        <Tool page={page} onOutcome={onOutcome} />
      </ToolSection>
    ));
}
