import type { ReactNode } from "react";
import { type DragType, useDropTarget } from "./dragging";

type DestinationAreaProps = {
  label: string;
  title: string;
  hint: string;
  /** The destination is in view: its cards can be taken out of it. */
  isRemoving?: boolean;
  dragType: DragType;
  /** What is dropped here goes to the destination. Without it nothing can be dropped. */
  onDrop?: ((id: string) => void) | undefined;
  /** Without it the area always stands there. */
  onClose?: () => void;
  /** The choice of a destination, and what else belongs to it. */
  children: ReactNode;
};

/** Where things go that are dragged or added by their shortcuts. It stands in `.pv-with-destination`, before the cards. */
export function DestinationArea(props: DestinationAreaProps) {
  const { label, title, hint, isRemoving, dragType, onDrop, onClose, children } = props;
  const dropTarget = useDropTarget(dragType, onDrop);
  return (
    <section
      {...dropTarget}
      className="pv-destination"
      aria-label={label}
      data-mode={isRemoving ? "remove" : undefined}
    >
      <div className="pv-destination-about">
        {onClose ? (
          <button type="button" className="pv-title-return" aria-expanded="true" onClick={onClose}>
            <h2>{title}</h2>
          </button>
        ) : (
          <h2 className="pv-overline">{title}</h2>
        )}
        <p>{hint}</p>
      </div>
      {children}
    </section>
  );
}
