import { ArrowLeft } from "lucide-react";
import { type ReactNode, type Ref, type RefObject, useLayoutEffect, useRef } from "react";
import { joinClasses } from "./classes";
import { SectionCard } from "./SectionCard";

type TitleProps = {
  title: string;
  /** Stands in the heading in place of the title's text, such as a choice between views. */
  titleControl?: ReactNode;
  onTitleClick?: () => void;
  titleActionLabel?: string;
  titleActionRef?: Ref<HTMLButtonElement>;
  titleActionExpanded?: boolean;
};

type ScreenHeaderProps = TitleProps & {
  eyebrow?: ReactNode;
  description?: ReactNode;
  meta?: ReactNode;
  /** Keep title, meta and actions in one row, and give the meta its own row only when they don't fit. */
  fitTitleMeta?: boolean;
  actions?: ReactNode;
  showTitleBackIcon?: boolean;
};

export function ScreenHeader({
  eyebrow,
  description,
  meta,
  fitTitleMeta = false,
  actions,
  showTitleBackIcon = false,
  ...title
}: ScreenHeaderProps) {
  const fitting = Boolean(fitTitleMeta && meta && actions);
  const header = useRef<HTMLElement>(null);
  useStackingWhenNarrow(header, fitting);
  const metaBlock = meta && <div className="pv-main-title-meta">{meta}</div>;
  return (
    <header ref={header} className={joinClasses("pv-main-screen-header", fitting && "pv-fit-title-meta")}>
      <div className={fitting ? "pv-main-title" : undefined}>
        {eyebrow && <p className="pv-main-screen-question">{eyebrow}</p>}
        <div className="pv-main-title-row">
          <ScreenTitle {...title} showBackIcon={showTitleBackIcon} />
          {!fitting && metaBlock}
        </div>
        {description && <p className="pv-main-screen-description">{description}</p>}
      </div>
      {fitting && metaBlock}
      {actions && <div className="pv-main-screen-actions">{actions}</div>}
    </header>
  );
}

function ScreenTitle({
  title,
  titleControl,
  onTitleClick,
  titleActionLabel,
  titleActionRef,
  titleActionExpanded,
  showBackIcon,
}: TitleProps & { showBackIcon: boolean }) {
  if (titleControl)
    return (
      <h1 className="pv-main-title-control" aria-label={title}>
        {titleControl}
      </h1>
    );
  if (!onTitleClick) return <h1>{title}</h1>;
  return (
    <h1 className="pv-title-around" aria-label={title}>
      <button
        ref={titleActionRef}
        type="button"
        className="pv-title-return"
        aria-label={titleActionLabel || `Return from ${title}`}
        aria-expanded={titleActionExpanded}
        onClick={onTitleClick}
      >
        {showBackIcon && <ArrowLeft />}
        {title}
      </button>
    </h1>
  );
}

const STACKED = "data-title-meta-stacked";
const MEASURED_PARTS = [".pv-main-title-row", ".pv-loaded-tab-track", ".pv-main-screen-actions"];

/**
 * Marks the header as stacked while its title, tabs and actions together are wider than itself. It is measured when other
 * parts stand in it, and when one of them changes its size.
 */
function useStackingWhenNarrow(header: RefObject<HTMLElement | null>, fitting: boolean): void {
  const measured = useRef<Element[]>([]);
  const stop = useRef<() => void>(undefined);
  useLayoutEffect(() => {
    const element = header.current;
    if (!element) return;
    const found = fitting ? MEASURED_PARTS.flatMap((part) => element.querySelector(part) ?? []) : [];
    const parts = found.length === MEASURED_PARTS.length ? found : [];
    if (parts.length === measured.current.length && parts.every((part, at) => part === measured.current[at])) return;
    stop.current?.();
    measured.current = parts;
    stop.current = parts.length > 0 ? stackWhenNarrow(element, parts) : undefined;
  });
  useLayoutEffect(
    () => () => {
      stop.current?.();
      measured.current = [];
    },
    [],
  );
}

function stackWhenNarrow(header: Element, parts: readonly Element[]): () => void {
  const measure = () => {
    const gap = Number.parseFloat(getComputedStyle(header).columnGap) || 0;
    const needed = parts.reduce((width, part) => width + part.getBoundingClientRect().width, 2 * gap);
    header.toggleAttribute(STACKED, needed > header.getBoundingClientRect().width + 0.01);
  };
  measure();
  // Measured a frame later, since stacking itself changes the sizes observed.
  let frame = 0;
  const observer = new ResizeObserver(() => {
    frame = requestAnimationFrame(measure);
  });
  for (const part of [header, ...parts]) observer.observe(part);
  return () => {
    observer.disconnect();
    cancelAnimationFrame(frame);
    header.removeAttribute(STACKED);
  };
}

type ScreenSectionProps = TitleProps & {
  question?: ReactNode;
  titleMeta?: ReactNode;
  fitTitleMeta?: boolean;
  showTitleBackIcon?: boolean;
  actions?: ReactNode;
  className?: string;
  children?: ReactNode;
};

/** The outer section of a primary screen: its header, then its cards. */
export function ScreenSection({
  question,
  titleMeta,
  titleActionLabel,
  className,
  children,
  ...header
}: ScreenSectionProps) {
  return (
    <section className={joinClasses("pv-screen", className)}>
      <SectionCard>
        <ScreenHeader
          {...header}
          eyebrow={question}
          meta={titleMeta}
          titleActionLabel={titleActionLabel || `Show all ${header.title}`}
        />
        {children}
      </SectionCard>
    </section>
  );
}
