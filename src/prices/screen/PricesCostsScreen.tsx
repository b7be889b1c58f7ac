import { ReturnScreenSection } from "../../shell/frame/ReturnScreenSection";
import { CapturePreferencesTable } from "./CapturePreferencesTable";

type PricesCostsScreenProps = { dateTrackingEnabled: boolean; onReturn: () => void };

export default function PricesCostsScreen({ dateTrackingEnabled, onReturn }: PricesCostsScreenProps) {
  return (
    <ReturnScreenSection title="Prices & Costs" question="What am I spending?" onTitleClick={onReturn}>
      <CapturePreferencesTable dateTrackingEnabled={dateTrackingEnabled} />
    </ReturnScreenSection>
  );
}
