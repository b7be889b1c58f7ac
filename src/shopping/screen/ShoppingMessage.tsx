import { X } from "lucide-react";
import { useCallback, useEffect, useState } from "react";
import { IconButton } from "../../shell/ui";

const SHOWN_MS = 4000;

export interface ShoppingNotice {
  readonly text: string;
  readonly tone: "success" | "danger";
}

/** One outcome at a time. Good news goes by itself; what went wrong stays until it is read. */
export function useShoppingMessage(): readonly [
  ShoppingNotice | undefined,
  (text: string, tone?: ShoppingNotice["tone"]) => void,
] {
  const [notice, setNotice] = useState<ShoppingNotice>();
  useEffect(() => {
    if (notice?.tone !== "success") return;
    const timer = setTimeout(() => setNotice(undefined), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [notice]);
  const say = useCallback(
    (text: string, tone: ShoppingNotice["tone"] = "success") => setNotice(text ? { text, tone } : undefined),
    [],
  );
  return [notice, say];
}

type ShoppingMessageProps = { notice: ShoppingNotice | undefined; onDismiss: () => void };

/** Stands above the navigation, so that it is seen from anywhere in a long list. */
export function ShoppingMessage({ notice, onDismiss }: ShoppingMessageProps) {
  if (!notice) return null;
  return (
    <div
      className={`pv-notice pv-tone-${notice.tone} pv-shop-message`}
      role={notice.tone === "success" ? "status" : "alert"}
    >
      <div>{notice.text}</div>
      <IconButton aria-label="Dismiss shopping message" title="Dismiss" onClick={onDismiss}>
        <X />
      </IconButton>
    </div>
  );
}
