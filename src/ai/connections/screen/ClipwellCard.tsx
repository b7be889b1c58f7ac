import { ExternalLink, Puzzle, RefreshCw } from "lucide-react";
import { useEffect, useState } from "react";
import { openOutsidePage } from "../../../shell/openOutsidePage";
import {
  AvailabilityChip,
  type ChipTone,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SectionHeader,
} from "../../../shell/ui";
import { CLIPWELL_INSTALL_ADDRESS } from "../clipwellAddress";
import { type ClipwellPresence, checkClipwellPresence } from "../clipwellPresence";

const TONES: Readonly<Partial<Record<ClipwellPresence["badge"], ChipTone>>> = {
  Installed: "success",
  Checking: "info",
  "Not confirmed": "warning",
};

type ClipwellCardProps = {
  address?: string;
  /** Hears what the card says. */
  onPresence?: (presence: ClipwellPresence) => void;
};

/** The companion of desktop browsers, which sends recipe pages here. */
export function ClipwellCard({ address = CLIPWELL_INSTALL_ADDRESS, onPresence }: ClipwellCardProps) {
  const [presence, setPresence] = useState<ClipwellPresence>();
  const [checks, setChecks] = useState(0);
  const [isBlocked, setBlocked] = useState(false);
  useEffect(() => {
    if (presence) onPresence?.(presence);
  }, [presence, onPresence]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each press of "Check Again" begins anew
  useEffect(() => (address ? checkClipwellPresence(setPresence) : undefined), [address, checks]);
  if (!address || !presence) return null;
  const { badge, message, version } = presence;
  const isSupported = badge !== "Use in browser" && badge !== "Not used here";
  return (
    <SectionCard aria-label="clipwell connection controls">
      <SectionHeader
        icon={<Puzzle />}
        title="Clipwell"
        subtitle="Brave, Chrome or Edge extension for saving recipe websites"
        action={<AvailabilityChip label={badge} tone={TONES[badge]} />}
      />
      <p role="status">
        {isBlocked ? "The browser blocked the Clipwell page. Allow this pop-up and try again." : message}
      </p>
      {version && <p className="pv-card-subtitle">Installed version: {version}</p>}
      {isSupported && (
        <div className="pv-toolbar">
          {!version && (
            <PrimaryButton className="pv-grow" onClick={() => setBlocked(!openOutsidePage(address))}>
              <ExternalLink />
              Install Clipwell
            </PrimaryButton>
          )}
          <SecondaryButton
            className="pv-grow"
            onClick={() => {
              setBlocked(false);
              setChecks(checks + 1);
            }}
          >
            <RefreshCw />
            Check Again
          </SecondaryButton>
        </div>
      )}
    </SectionCard>
  );
}
