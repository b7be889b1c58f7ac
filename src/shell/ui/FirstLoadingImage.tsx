import { type ReactNode, useState } from "react";

type FirstLoadingImageProps = {
  /** Pictures to try in turn; the next one is shown when one can't be loaded. */
  candidates: readonly string[];
  placeholder: ReactNode;
  lazy?: boolean;
};

export function FirstLoadingImage(props: FirstLoadingImageProps) {
  return <Attempts key={props.candidates.join("|")} {...props} />;
}

function Attempts({ candidates, placeholder, lazy = false }: FirstLoadingImageProps) {
  const [failed, setFailed] = useState(0);
  const current = candidates[failed];
  if (current === undefined) return placeholder;
  return (
    <img
      src={current}
      alt=""
      loading={lazy ? "lazy" : undefined}
      decoding="async"
      // Many websites refuse their pictures to other pages.
      referrerPolicy="no-referrer"
      onError={() => setFailed((count) => count + 1)}
    />
  );
}
