import { type RefObject, useEffect, useState } from "react";
import { followPictures } from "../../storage/media/arrivals";
import type { RecipeDisplayImage } from "../pictures/displayImage";

/** The address of a recipe's picture. A stored one is read when its card comes near the view; empty without any. */
export function useCardPicture(
  card: RefObject<HTMLElement | null>,
  { imageUrl, imageMediaId, imageFallbackUrl, imageFallbackMediaId }: RecipeDisplayImage,
): string {
  const [stored, setStored] = useState("");

  useEffect(() => {
    if (imageUrl || !card.current || !(imageMediaId || imageFallbackUrl || imageFallbackMediaId)) return;
    let isWanted = true;
    let unfollow = () => {};
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        observer.disconnect();
        const show = (picture: string) => isWanted && setStored(picture);
        // A picture that can't be read leaves the placeholder.
        const read = () =>
          import("./readThumbnail")
            .then(({ readThumbnail }) => readThumbnail({ imageMediaId, imageFallbackUrl, imageFallbackMediaId }))
            .then(show, () => show(""));
        read();
        unfollow = followPictures((id) => (id === imageMediaId || id === imageFallbackMediaId) && read());
      },
      { rootMargin: "240px" },
    );
    observer.observe(card.current);
    return () => {
      isWanted = false;
      observer.disconnect();
      unfollow();
      setStored("");
    };
  }, [card, imageUrl, imageMediaId, imageFallbackUrl, imageFallbackMediaId]);

  return imageUrl || stored;
}
