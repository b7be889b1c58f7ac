import { ExternalLink, ShieldCheck } from "lucide-react";
import { SectionCard, SectionHeader } from "../../../shell/ui";
import { CLIPWELL_INSTALL_ADDRESS } from "../clipwellAddress";

const PROMISES = [
  "Provendi remains usable without a mandatory online account.",
  "OpenRouter authorization stays on the device where it was approved.",
  ...(CLIPWELL_INSTALL_ADDRESS ? ["Clipwell receives a page only after you choose Save to Provendi."] : []),
  "Household pairing controls access to synchronized household records.",
];

export function PrivacySecurityCard() {
  return (
    <SectionCard>
      <SectionHeader
        icon={<ShieldCheck />}
        title="Privacy & Security"
        subtitle="Connections remain separate and revocable"
      />
      <ul className="pv-bullets">
        {PROMISES.map((promise) => (
          <li key={promise}>{promise}</li>
        ))}
      </ul>
      <a
        className="pv-action-button pv-action-button-secondary"
        href="/privacy"
        target="_blank"
        rel="noopener noreferrer"
      >
        <ExternalLink />
        Open Privacy & Security Policy
      </a>
    </SectionCard>
  );
}
