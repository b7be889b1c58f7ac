import { drawnFigure, takenFigure } from "./figures";
import type { HelpFigure } from "./helpContent";

const OWN = "An example of Provendi's own screen with no account connected. Yours may look a little different.";
const GOOGLE = "A drawing of Google's page. Google may have changed its layout and names.";

const PASTING = ["Read and tick the permission if you agree", "Paste the code here", "Then save and check it"];

/** The pictures that go with the connections. */
export const CONNECTION_HELP_FIGURES: readonly HelpFigure[] = [
  take("account-overview.jpg", "Account & Connections with the wizard, the AI services and the household", [
    "Start the wizard",
    "Choose an AI service",
    "Manage the household's devices",
  ]),
  take("google-reader-connect.jpg", "The Google photo reader before it is connected", [
    "Tick this if you agree",
    "Then connect your Google account",
  ]),
  take("gemini-open-google.jpg", "The Gemini guide on a phone, at its first step", [
    "Open Google's page for a code",
    "Or paste a code that you have copied already",
  ]),
  take("gemini-paste-android.jpg", "Where the code from Google goes, on a phone", PASTING),
  take("openrouter-select.jpg", "OpenRouter chosen as the AI service", [
    "Choose OpenRouter",
    "Sign in with your own account",
    "Here it says whether recipe photos can be read",
  ]),
  take("household-device-card.jpg", "The card of this device and its household", [
    "Manage the household's devices",
    "Go through this device's setup again",
    "Choose when changes are shared",
  ]),
  take("household-sync-settings.png", "When this device shares its changes with the household", [
    "Choose whether it happens by itself",
    "Choose how often",
    "Save both",
    "Choose how long to pause",
    "Begin the pause",
  ]),
  {
    ...take("household-wifi-confirm.jpg", "The home Wi-Fi connection in the Android app", [
      "Connect to the computer in the same home",
    ]),
    onlyWith: "home-wifi",
  },
  {
    ...take("clipwell.jpg", "The card of the browser extension Clipwell", [
      "Install it from its official page",
      "Check again once it is installed",
    ]),
    onlyWith: "clipwell",
  },
  take("advanced-manual-backup.jpg", "The manual AI website, unfolded", [
    "Unfold this part",
    "Choose a website",
    "Open it in a tab of its own",
  ]),
  draw("empty-keys.svg", "Google's list of keys, still empty", [["Create a key", 95, 67]]),
  draw("first-use-welcome.svg", "Google's question about what brings you there, answered", [
    ["Develop with Gemini API is chosen", 94, 45],
    ["Now choose Continue", 93, 84],
  ]),
  draw("first-use-create.svg", "Google's first setup, with the button for a key", [["Create a key", 45, 67]]),
  draw("api-project-import.svg", "Google's list of projects to import", [["Search for your project", 92, 28]]),
  draw("api-key-copy-control.svg", "The tools beside a key in Google's list", [["Copy this key", 15, 25]]),
  draw("first-use-choose-api.svg", "Google's question about what brings you to Google AI Studio", [
    ["Choose Develop with Gemini API", 92, 45],
    ["Then choose Continue", 72, 87],
  ]),
  draw("first-use-copy-key.svg", "Google's welcome page with your API key", [["Copy the key", 80, 30]]),
  take("gemini-paste-windows-current.png", "Where the code from Google goes, on a computer", PASTING),
  take("wizard-google-step.jpg", "The Connection Wizard at Google photo reading", [
    "Go to any step",
    "Leave the wizard and choose for yourself",
    "Go to the card that this step is about",
  ]),
  take("wizard-review.jpg", "The Connection Wizard's last step", [
    "The step you are at",
    "Go through a step again",
    "Close the wizard",
  ]),
];

function take(name: string, alt: string, labels: readonly string[]): HelpFigure {
  return takenFigure(`/help/connections/${name}`, { alt, caption: OWN, labels });
}

function draw(name: string, alt: string, callouts: Parameters<typeof drawnFigure>[1]): HelpFigure {
  return drawnFigure(`/guides/google/${name}`, callouts, { alt, caption: GOOGLE });
}
