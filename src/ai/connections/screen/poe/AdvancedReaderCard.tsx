/*
 * Draws a collapsible card with the Poe reader section, the help request by email, or both. The
 * Poe status is read once on mounting and handed down as the section's first value; the section
 * itself is mounted only while the details are open, so its own polling doesn't run behind a
 * closed card.
 */
import { useEffect, useState } from "react";
import { SUPPORT_EMAIL_ADDRESS } from "../../../../settings/feedback/supportAddress";
import { SectionCard } from "../../../../shell/ui";
import {
  isPoeReaderEnabled,
  POE_READER_KINDS,
  type PoeReaderStatus,
  readPoeReaderStatus,
} from "../../../accounts/poe/poeReader";
import { PoeReaderSection } from "./PoeReaderSection";
import { ReaderRequest } from "./ReaderRequest";

/** Readers that few have: the user's Poe account, and help with others by email. Where there is neither, no card. */
export function AdvancedReaderCard() {
  const [isOpen, setOpen] = useState(false);
  const [poe, setPoe] = useState<PoeReaderStatus>();
  useEffect(() => {
    const reading = new AbortController();
    // A failed read leaves the status undefined, and the card then rests on the kinds enabled here
    // and on the address.
    readPoeReaderStatus(reading.signal).then(setPoe, () => undefined);
    return () => reading.abort();
  }, []);
  const hasPoe = poe?.supported || POE_READER_KINDS.some(isPoeReaderEnabled);
  if (!hasPoe && !SUPPORT_EMAIL_ADDRESS) return null;
  return (
    <SectionCard className="pv-list-card">
      <details className="pv-details" onToggle={(event) => setOpen(event.currentTarget.open)}>
        <summary>Advanced reader connections</summary>
        <div className="pv-details-body">
          {isOpen && hasPoe && <PoeReaderSection first={poe} />}
          {SUPPORT_EMAIL_ADDRESS && <ReaderRequest address={SUPPORT_EMAIL_ADDRESS} />}
        </div>
      </details>
    </SectionCard>
  );
}
