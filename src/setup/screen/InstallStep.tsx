import { Download } from "lucide-react";
import { useStore } from "zustand";
import type { DeviceKind } from "../../device/deviceProfile";
import { BrandHat, SecondaryButton, useSaving } from "../../shell/ui";
import type { BrowserFacts } from "../browserFacts";
import { installOffer } from "../installOffer";
import { ContinueButton, SetupStatus, SetupStepFrame } from "./SetupStepFrame";

type InstallStepProps = {
  facts: BrowserFacts;
  deviceKind: DeviceKind;
  isInstalled: boolean;
  message: string;
  onMessage: (message: string) => void;
  onBack: () => void;
  onContinue: () => void;
};

export function InstallStep({
  facts,
  deviceKind,
  isInstalled,
  message,
  onMessage,
  onBack,
  onContinue,
}: InstallStepProps) {
  const { prompt } = useStore(installOffer);
  const [isAsking, ask] = useSaving();
  const install = () =>
    ask(
      async () => {
        if (!prompt) return;
        await prompt.prompt();
        const { outcome } = await prompt.userChoice;
        if (outcome === "accepted") installOffer.setState({ prompt: null, installed: true });
        onMessage(outcome === "accepted" ? "" : "Installation was skipped. You can run this wizard again later.");
      },
      () => onMessage(NOT_OFFERED),
    );
  const status = isInstalled ? "Installed on this device." : message || describeOffer(prompt !== null, facts);
  return (
    <SetupStepFrame
      title={isInstalled ? "Provendi is installed" : "Install the Provendi app"}
      text="An installed app opens from its own chef-hat icon. Your browser may offer the Install button directly; the steps below always remain available."
      onBack={onBack}
      next={<ContinueButton onClick={onContinue} />}
    >
      <div className="pv-setup-icon" aria-hidden="true">
        <span>
          <BrandHat />
        </span>
        Provendi
      </div>
      <div className="pv-stack">
        <SetupStatus tone={isInstalled && "success"}>{status}</SetupStatus>
        {!isInstalled && prompt && (
          <SecondaryButton fullWidth className="pv-large" loading={isAsking} onClick={install}>
            <Download /> Install
          </SecondaryButton>
        )}
      </div>
      <ol className="pv-list pv-steps">
        {listInstructions(facts, deviceKind).map((instruction, index) => (
          <li key={instruction} className="pv-row">
            <span className="pv-method-marker">{index + 1}</span>
            <span className="pv-row-text">{instruction}</span>
          </li>
        ))}
      </ol>
    </SetupStepFrame>
  );
}

const NOT_OFFERED =
  "This browser is not currently offering installation. You can continue and install later from its menu.";

function describeOffer(hasPrompt: boolean, { isDesktopChromium }: BrowserFacts): string {
  if (hasPrompt) return "Chrome is ready to install Provendi. Select Install below.";
  // Only these have such a button.
  if (!isDesktopChromium) return "";
  return "Use Chrome's Install button in the address bar. If Chrome does not open its confirmation, continue and use Provendi in the browser.";
}

function listInstructions({ isWindowsApp, isApple }: BrowserFacts, deviceKind: DeviceKind): readonly string[] {
  if (isWindowsApp) {
    return [
      "Provendi was installed for this Windows account.",
      "The chef-hat shortcut opens Provendi from the desktop and Start menu.",
      "Web content and the required browser runtime update automatically.",
      "When a newer Windows app is released, running its Provendi Setup upgrades this installed app.",
    ];
  }
  if (isApple) {
    return [
      "Open Provendi in Safari.",
      "Tap Share, then Add to Home Screen.",
      "Confirm Add, then open the chef-hat icon from the Home Screen.",
    ];
  }
  if (deviceKind === "phone" || deviceKind === "tablet") {
    return [
      "Open Provendi in Brave or Chrome.",
      "Tap the three-dot menu, then Install app or Add to Home screen.",
      "Confirm Install, then open the chef-hat icon from the Home screen.",
    ];
  }
  return [
    "In Brave or Chrome, select the install icon in the address bar when it is offered, or keep using Provendi in the browser.",
    "In Edge, open the menu, choose Apps, then Install Provendi.",
    "Confirm Install and pin the chef-hat icon to the taskbar or desktop if wanted.",
  ];
}
