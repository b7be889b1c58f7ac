/*
 * Lays out the cards for everything that can be connected on this device and, while the
 * walkthrough is active, narrows them to the current step. The screen holds the chosen AI service
 * and what the Clipwell card last reported, and takes OpenRouter's status from the shared
 * readiness store. From these it builds the status texts for the walkthrough, whose card can also
 * bring the controls of a step into view through the refs kept here. An opening for a named
 * service chooses that service and shows its section.
 */
import { type ReactNode, type Ref, useEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import { ReturnScreenSection } from "../../../shell/frame/ReturnScreenSection";
import {
  describeHousehold,
  HouseholdConnectionCard,
  type HouseholdConnectionCardProps,
} from "../../../sync/client/screen/HouseholdConnectionCard";
import type { ClipwellPresence } from "../clipwellPresence";
import { aiReadiness } from "../readinessStatus";
import { consumeRecipeConnectionResume } from "../signIn";
import type { ConnectedService, ConnectionWizardStep } from "../walk/connectionWizardSteps";
import { type AiService, AiServiceSection } from "./AiServiceSection";
import { ClipwellCard } from "./ClipwellCard";
import { normalizeConnectionService, OPENROUTER_COSTS } from "./ConnectionServiceIcon";
import { GooglePhotoReaderCard } from "./drive/GooglePhotoReaderCard";
import { ManualAiWebsiteCard } from "./ManualAiWebsiteCard";
import { OPENROUTER_STATUS_PRESENTATION } from "./OpenRouterPanel";
import { PrivacySecurityCard } from "./PrivacySecurityCard";
import { AdvancedReaderCard } from "./poe/AdvancedReaderCard";
import { ConnectionWizardCard, ConnectionWizardNavBar } from "./walk/ConnectionWizardCard";
import { showAtTop, useConnectionWizard } from "./walk/useConnectionWizard";

type AccountConnectionsScreenProps = {
  /** The service that the screen was opened for. Another record opens it again. */
  openedFor: { readonly service: string } | null;
  /**
   * Left out, the household card isn't rendered and its status text is empty.
   */
  household?: HouseholdConnectionCardProps;
  onClose: () => void;
};

export default function AccountConnectionsScreen({ openedFor, household, onClose }: AccountConnectionsScreenProps) {
  // Null until the user, a resumed sign-in or the opening record chooses a service.
  const [service, setService] = useState<AiService | null>(null);
  const services = useRef<HTMLElement>(null);
  const drive = useRef<HTMLElement>(null);
  const householdControls = useRef<HTMLDivElement>(null);
  const clipwellControls = useRef<HTMLDivElement>(null);
  const manualControls = useRef<HTMLDivElement>(null);
  // Undefined until the Clipwell card reports through onPresence. The card is therefore mounted
  // even when hidden, since the walkthrough's status text depends on its report.
  const [clipwell, setClipwell] = useState<ClipwellPresence>();
  const openRouter = useStore(aiReadiness, (readiness) => readiness.openrouter);
  // The argument is true only when the screen was opened for no particular service.
  const wizard = useConnectionWizard(openedFor === null);
  // Takes the steps during which a card is shown. At the step "gemini", isHidden("google-drive")
  // is true and isHidden("gemini", "openrouter") is false. Outside the walkthrough it is false for
  // every card.
  const isHidden = (...steps: ConnectionWizardStep[]) => wizard.isActive && !steps.includes(wizard.step);

  // Runs on mount only, and before the effect below: if both choose a service then, the one from
  // openedFor is set last and wins.
  useEffect(() => {
    if (consumeRecipeConnectionResume()) setService("openrouter");
  }, []);

  // Depends on the record itself and not on its text, so a new record with the same service
  // chooses and shows it again. Names that normalize to nothing leave the screen as it is.
  useEffect(() => {
    const wanted = normalizeConnectionService(openedFor?.service);
    if (!wanted) return;
    // Google Drive has a card of its own and is no choice in the AI service section, so the chosen
    // service stays.
    if (wanted !== "google-drive") setService(wanted);
    // The refs are read inside the frame callback, not now, so that the choice made above can be
    // rendered first.
    const frame = requestAnimationFrame(() => showAtTop(wanted === "google-drive" ? drive.current : services.current));
    // A newer opening or an unmount drops the scroll that is still waiting.
    return () => cancelAnimationFrame(frame);
  }, [openedFor]);

  // Gemini and OpenRouter share one section, so both steps lead to the same element. A ref may be
  // empty, as the household one is when there is no household.
  const controls: Readonly<Record<ConnectedService, { current: HTMLElement | null }>> = {
    "google-drive": drive,
    gemini: services,
    openrouter: services,
    household: householdControls,
    clipwell: clipwellControls,
    "manual-ai": manualControls,
  };
  // The texts for OpenRouter, the household and Clipwell follow the current state. The other three
  // are fixed and claim nothing about whether a connection works.
  const statuses: Readonly<Record<ConnectedService, string>> = {
    "google-drive": "Use the Google card's current ready/checking message; this walkthrough does not submit a photo.",
    gemini: "Choose Gemini in AI service below. A saved code alone does not prove a recipe photo can be read.",
    openrouter: OPENROUTER_STATUS_PRESENTATION[openRouter].message,
    household: household ? describeHousehold(household) : "",
    clipwell: clipwell ? `${clipwell.badge}. ${clipwell.message}` : "",
    "manual-ai": "Optional backup; opening a website does not create an automatic connection.",
  };

  // The walkthrough hides cards instead of unmounting them, so their state survives each step. The
  // advanced reader card is the exception: it is taken out and starts anew afterwards. Each column
  // lists the steps of its cards as well, so a column without a card for the current step is
  // hidden whole. A step added to a card must be added to its column too.
  return (
    <ReturnScreenSection
      title="Account & Connections"
      question="What is connected on this device?"
      onTitleClick={onClose}
    >
      <ConnectionWizardCard
        controller={wizard}
        statuses={statuses}
        onShowControls={(step) => showAtTop(controls[step].current)}
      />
      <div className={wizard.isActive ? "pv-stack" : "pv-columns"}>
        <div className="pv-stack" hidden={isHidden("google-drive", "gemini", "openrouter", "manual-ai")}>
          <Controls hidden={isHidden("gemini", "openrouter", "manual-ai")}>
            <AiServiceSection
              ref={services}
              service={service}
              showsCosts={openedFor?.service === OPENROUTER_COSTS}
              onChoose={setService}
            />
          </Controls>
          <Controls hidden={isHidden("google-drive")}>
            <GooglePhotoReaderCard ref={drive} />
          </Controls>
          {!wizard.isActive && <AdvancedReaderCard />}
          <Controls ref={manualControls} hidden={isHidden("manual-ai")}>
            <ManualAiWebsiteCard />
          </Controls>
        </div>
        <div className="pv-stack" hidden={isHidden("household", "clipwell")}>
          {household && (
            <Controls ref={householdControls} hidden={isHidden("household")}>
              <HouseholdConnectionCard {...household} />
            </Controls>
          )}
          <Controls ref={clipwellControls} hidden={isHidden("clipwell")}>
            <ClipwellCard onPresence={setClipwell} />
          </Controls>
          <Controls hidden={wizard.isActive}>
            <PrivacySecurityCard />
          </Controls>
        </div>
      </div>
      <ConnectionWizardNavBar controller={wizard} />
    </ReturnScreenSection>
  );
}

type ControlsProps = { ref?: Ref<HTMLDivElement>; hidden: boolean; children: ReactNode };

/** A card that the walk hides while it is about another: what was typed in it stays. */
function Controls({ ref, hidden, children }: ControlsProps) {
  // The negative tabIndex lets code focus the wrapper without adding a stop to the keyboard's tab
  // order.
  return (
    <div ref={ref} className="pv-connection-controls" hidden={hidden} tabIndex={-1}>
      {children}
    </div>
  );
}
