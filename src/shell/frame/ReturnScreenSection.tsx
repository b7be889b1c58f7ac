import type { ReactNode } from "react";
import { ScreenHeader, SectionCard } from "../ui";

type ReturnScreenSectionProps = {
  title: string;
  question?: string;
  description?: string;
  /** Leaves the screen: its title is then the way back. */
  onTitleClick?: () => void;
  children?: ReactNode;
};

/** The outer section of a screen that is opened and closed again. */
export function ReturnScreenSection({
  title,
  question,
  description,
  onTitleClick,
  children,
}: ReturnScreenSectionProps) {
  return (
    <section className="pv-screen">
      <SectionCard>
        <ScreenHeader
          title={title}
          eyebrow={question}
          description={description}
          onTitleClick={onTitleClick}
          titleActionLabel={onTitleClick && `Return from ${title}`}
          showTitleBackIcon={onTitleClick !== undefined}
        />
        {children}
      </SectionCard>
    </section>
  );
}
