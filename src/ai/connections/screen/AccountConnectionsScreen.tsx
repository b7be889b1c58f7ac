import { useEffect, useRef, useState } from "react";
import { ReturnScreenSection } from "../../../shell/frame/ReturnScreenSection";
import {
  HouseholdConnectionCard,
  type HouseholdConnectionCardProps,
} from "../../../sync/client/screen/HouseholdConnectionCard";
import { consumeRecipeConnectionResume } from "../signIn";
import { type AiService, AiServiceSection } from "./AiServiceSection";
import { ClipwellCard } from "./ClipwellCard";
import { normalizeConnectionService, OPENROUTER_COSTS } from "./ConnectionServiceIcon";
import { GooglePhotoReaderCard } from "./drive/GooglePhotoReaderCard";
import { ManualAiWebsiteCard } from "./ManualAiWebsiteCard";
import { PrivacySecurityCard } from "./PrivacySecurityCard";
import { AdvancedReaderCard } from "./poe/AdvancedReaderCard";

type AccountConnectionsScreenProps = {
  /** The service that the screen was opened for. Another record opens it again. */
  openedFor: { readonly service: string } | null;
  household?: HouseholdConnectionCardProps;
  onClose: () => void;
};

export default function AccountConnectionsScreen({ openedFor, household, onClose }: AccountConnectionsScreenProps) {
  const [service, setService] = useState<AiService | null>(null);
  const services = useRef<HTMLElement>(null);
  const drive = useRef<HTMLElement>(null);

  useEffect(() => {
    if (consumeRecipeConnectionResume()) setService("openrouter");
  }, []);

  useEffect(() => {
    const wanted = normalizeConnectionService(openedFor?.service);
    if (!wanted) return;
    if (wanted !== "google-drive") setService(wanted);
    const frame = requestAnimationFrame(() => {
      const card = wanted === "google-drive" ? drive.current : services.current;
      card?.scrollIntoView({ block: "start", behavior: "instant" });
      card?.focus({ preventScroll: true });
    });
    return () => cancelAnimationFrame(frame);
  }, [openedFor]);

  return (
    <ReturnScreenSection
      title="Account & Connections"
      question="What is connected on this device?"
      onTitleClick={onClose}
    >
      <div className="pv-columns">
        <div className="pv-stack">
          <AiServiceSection
            ref={services}
            service={service}
            showsCosts={openedFor?.service === OPENROUTER_COSTS}
            onChoose={setService}
          />
          <GooglePhotoReaderCard ref={drive} />
          <AdvancedReaderCard />
          <ManualAiWebsiteCard />
        </div>
        <div className="pv-stack">
          {household && <HouseholdConnectionCard {...household} />}
          <ClipwellCard />
          <PrivacySecurityCard />
        </div>
      </div>
    </ReturnScreenSection>
  );
}
