import { useState } from "react";
import { useStore } from "zustand";
import { useCode } from "../../../shell/frame/useCode";
import type { Page } from "../../../shell/pagePart";
import { BrandMark } from "../../../shell/ui";
import { shownStatus } from "../status/shownStatus";

const loadPanel = () => import("./DeviceStatusPanel");

/** The brand's mark tells at a glance whether this device is up to date, and opens what there is to say about it. */
export function DeviceStatusMark({ page }: { page: Page }) {
  const { tone, heading, isBusy } = useStore(shownStatus);
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        className="pv-device-status"
        data-tone={tone}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        aria-busy={isBusy || undefined}
        aria-label={`${heading.replace(/…$/, "")}. Show device status.`}
        title={heading}
        onClick={() => setOpen(!isOpen)}
      >
        <BrandMark />
      </button>
      {isOpen && <Panel page={page} onClose={() => setOpen(false)} />}
    </>
  );
}

function Panel(props: { page: Page; onClose: () => void }) {
  const { code: Content } = useCode(loadPanel);
  return Content ? <Content {...props} /> : null;
}
