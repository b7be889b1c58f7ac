import { HardDrive, UserRound } from "lucide-react";
import { ReturnScreenSection } from "../frame/ReturnScreenSection";
import type { AppRelease } from "../release";
import { BrandMark, PRODUCT_TAGLINE, SectionCard, SectionHeader } from "../ui";
import { CheckForUpdatesButton } from "../updates/CheckForUpdatesButton";
import type { UpdateCheck } from "../updates/updateCheck";

const PROMISES = [
  { icon: HardDrive, text: "Your recipes, pantry and shopping list are kept on this device." },
  { icon: UserRound, text: "There is no account to create, and nobody else can look into your kitchen." },
];

type AboutScreenProps = {
  release: AppRelease;
  updates: UpdateCheck;
  onClose: () => void;
};

export default function AboutScreen({ release, updates, onClose }: AboutScreenProps) {
  const facts = [
    { label: "Version", value: release.releaseVersion },
    { label: "Build", value: release.buildId },
    ...(release.builtAt ? [{ label: "Built", value: formatDay(release.builtAt) }] : []),
  ];
  return (
    <ReturnScreenSection title="About Provendi" question="What is Provendi?" onTitleClick={onClose}>
      <SectionCard>
        <SectionHeader icon={<BrandMark />} title="Provendi AI" subtitle={PRODUCT_TAGLINE} />
        <p>Provendi connects your saved recipes with the ingredients you have, then helps you shop, scale, and cook.</p>
        <ul className="pv-list">
          {PROMISES.map(({ icon: Icon, text }) => (
            <li key={text} className="pv-row">
              <Icon />
              <span className="pv-row-text">{text}</span>
            </li>
          ))}
        </ul>
        <p>
          <a href="/privacy" target="_blank" rel="noopener noreferrer">
            Privacy & Security Policy
          </a>
        </p>
        <p>
          <small>
            Ingredient pictures are drawn with Fluent Emoji by Microsoft under the{" "}
            <a href="/picture-licence.txt" target="_blank" rel="noopener noreferrer">
              MIT Licence
            </a>
            .
          </small>
        </p>
      </SectionCard>
      <dl className="pv-section-card pv-list">
        {facts.map(({ label, value }) => (
          <div key={label} className="pv-row">
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <CheckForUpdatesButton {...updates} />
    </ReturnScreenSection>
  );
}

function formatDay(time: string): string {
  return new Date(time).toLocaleDateString(undefined, { dateStyle: "long" });
}
