import { ReturnScreenSection } from "../../../shell/frame/ReturnScreenSection";
import { DevicesAndSync, type DevicesAndSyncProps } from "./DevicesAndSync";
import "./household.css";

export default function DevicesAndSyncScreen({ onClose, ...section }: DevicesAndSyncProps & { onClose: () => void }) {
  return (
    <ReturnScreenSection
      title="Devices & Sync"
      description="Choose how this device connects, what it is used for, and where it opens."
      onTitleClick={onClose}
    >
      <DevicesAndSync {...section} />
    </ReturnScreenSection>
  );
}
