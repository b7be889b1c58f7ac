import { type ComponentProps, useLayoutEffect, useState } from "react";
import type { Picture } from "../vault/vaultObject";

type StoredPictureProps = Omit<ComponentProps<"img">, "src"> & { picture: Picture; alt: string };

export function StoredPicture({ picture, alt, ...image }: StoredPictureProps) {
  return <img src={usePictureAddress(picture)} alt={alt} {...image} />;
}

/** The address of a picture, for as long as whoever asks is drawn. */
export function usePictureAddress(picture: Picture): string | undefined {
  const [address, setAddress] = useState<string>();
  useLayoutEffect(() => {
    if (typeof picture === "string") return setAddress(picture);
    const own = URL.createObjectURL(picture);
    setAddress(own);
    return () => URL.revokeObjectURL(own);
  }, [picture]);
  return address;
}
