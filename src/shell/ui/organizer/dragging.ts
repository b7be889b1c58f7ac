import { type DragEvent, useState } from "react";

/** One kind of thing that is dragged, by the type under which its id travels. */
export type DragType = `application/x-provendi-${string}`;

/** Makes an element draggable while there is an id. */
export function useDragged(type: DragType, id: string | undefined) {
  const [isDragged, setDragged] = useState(false);
  return {
    draggable: id !== undefined,
    "data-dragged": isDragged ? "" : undefined,
    onDragStart({ dataTransfer }: DragEvent) {
      if (id === undefined) return;
      dataTransfer.effectAllowed = "copy";
      dataTransfer.setData(type, id);
      dataTransfer.setData("text/plain", id);
      setDragged(true);
    },
    onDragEnd: () => setDragged(false),
  };
}

/** Makes an element take what is dropped on it. Without `onDrop` it takes nothing. */
export function useDropTarget(type: DragType, onDrop: ((id: string) => void) | undefined) {
  const [isOver, setOver] = useState(false);
  const accept = (event: DragEvent) => {
    if (!onDrop) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = "copy";
    setOver(true);
  };
  return {
    "data-drop-active": isOver && onDrop ? "" : undefined,
    onDragEnter: accept,
    onDragOver: accept,
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setOver(false);
    },
    onDrop(event: DragEvent) {
      setOver(false);
      if (!onDrop) return;
      event.preventDefault();
      const id = event.dataTransfer.getData(type) || event.dataTransfer.getData("text/plain");
      if (id) onDrop(id);
    },
  };
}
