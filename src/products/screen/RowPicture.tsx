import { type ReactNode, useEffect, useRef, useState } from "react";
import { followPictures } from "../../storage/media/arrivals";

type RowPictureProps = {
  /** Reads the small picture. The same function reads the same one. */
  read: (() => Promise<string | undefined>) | undefined;
  /** It may come after what shows it. */
  mediaId: string | undefined;
  /** Stands there until it is read, and where there is none. */
  placeholder: ReactNode;
};

/** The small picture of a row, read once the row comes into view: a list may be long. */
export function RowPicture({ read, mediaId, placeholder }: RowPictureProps) {
  const place = useRef<HTMLSpanElement>(null);
  const [picture, setPicture] = useState<string>();
  useEffect(() => {
    setPicture(undefined);
    if (!read) return;
    let isCurrent = true;
    const show = () =>
      read().then(
        (found) => isCurrent && setPicture(found),
        () => undefined,
      );
    const observer = new IntersectionObserver((seen) => {
      if (!seen.some(({ isIntersecting }) => isIntersecting)) return;
      observer.disconnect();
      void show();
    });
    observer.observe(place.current!);
    const unfollow = followPictures((id) => id === mediaId && show());
    return () => {
      isCurrent = false;
      observer.disconnect();
      unfollow();
    };
  }, [read, mediaId]);
  return (
    <span ref={place} className={picture ? "pv-thumb" : "pv-thumb pv-thumb-food"}>
      {picture ? <img src={picture} alt="" /> : <span className="pv-visual-card-placeholder">{placeholder}</span>}
    </span>
  );
}
