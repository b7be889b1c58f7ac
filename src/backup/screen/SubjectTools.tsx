import { FileSpreadsheet } from "lucide-react";
import { useCode } from "../../shell/frame/useCode";
import type { Page } from "../../shell/pagePart";
import { type ToolProps, ToolSection } from "./ToolSection";

type SubjectToolsProps = ToolProps & { page: Page; openedTool: string };

/** The tools that subjects bring, by their titles. */
export function SubjectTools({ page, openedTool, onOutcome }: SubjectToolsProps) {
  const { code: tools = [] } = useCode(page.dataTools);
  return [...tools]
    .sort((a, b) => (a.title < b.title ? -1 : 1))
    .map(({ title, subtitle, Tool }) => (
      <ToolSection
        key={title}
        icon={<FileSpreadsheet />}
        title={title}
        subtitle={subtitle}
        startsOpen={title === openedTool}
      >
        <Tool page={page} onOutcome={onOutcome} />
      </ToolSection>
    ));
}
