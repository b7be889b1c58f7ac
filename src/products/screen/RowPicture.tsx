import { type ReactNode, useEffect, useRef, useState } from "react";

type RowPictureProps = {
  /** Reads the small picture. The same function reads the same one. */
  read: (() => Promise<string | undefined>) | undefined;
  /** Stands there until it is read, and where there is none. */
  placeholder: ReactNode;
};

/** The small picture of a row, read once the row comes into view: a list may be long. */
export function RowPicture({ read, placeholder }: RowPictureProps) {
  const place = useRef<HTMLSpanElement>(null);
  const [picture, setPicture] = useState<string>();
  useEffect(() => {
    setPicture(undefined);
    if (!read) return;
    let isCurrent = true;
    const observer = new IntersectionObserver((seen) => {
      if (!seen.some(({ isIntersecting }) => isIntersecting)) return;
      observer.disconnect();
      read().then(
        (found) => isCurrent && setPicture(found),
        () => undefined,
      );
    });
    observer.observe(place.current!);
    return () => {
      isCurrent = false;
      observer.disconnect();
    };
  }, [read]);
  return (
    <span ref={place} className={picture ? "pv-thumb" : "pv-thumb pv-thumb-food"}>
      {picture ? <img src={picture} alt="" /> : <span className="pv-visual-card-placeholder">{placeholder}</span>}
    </span>
  );
}
