import { takenFigure } from "./figures";
import type { HelpFigure } from "./helpContent";

const OWN = "An example of Provendi's own screen with no account connected. Yours may look a little different.";
const GOOGLE = "A drawing of Google's page. Google may have changed its layout and names.";

const PASTING = ["Read and tick the permission if you agree", "Paste the code here", "Then save and check it"];

/** The pictures that go with the connections. */
export const CONNECTION_HELP_FIGURES: readonly HelpFigure[] = [
  take("account-overview.jpg", "Account & Connections with the walk, the AI services and the household", [
    "Start the walk through all connections",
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
  draw("first-use-choose-api.svg", [650, 540], "Google's question about what brings you to Google AI Studio", [
    ["Choose Develop with Gemini API", 92, 45],
    ["Then choose Continue", 72, 87],
  ]),
  draw("first-use-copy-key.svg", [600, 120], "Google's welcome page with your API key", [["Copy the key", 80, 30]]),
  draw("api-key-copy-control.svg", [400, 100], "The tools beside a key in Google's list", [["Copy this key", 15, 25]]),
  take("gemini-paste-windows-current.png", "Where the code from Google goes, on a computer", PASTING),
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
  take("household-wifi-confirm.jpg", "The home Wi-Fi connection in the Windows app", ["Connect the phone"]),
  take("clipwell.jpg", "The card of the browser extension Clipwell", [
    "Install it from its official page",
    "Check again once it is installed",
  ]),
  take("advanced-manual-backup.jpg", "The manual AI website, unfolded", [
    "Unfold this part",
    "Choose a website",
    "Open it in a tab of its own",
  ]),
];

function take(name: string, alt: string, labels: readonly string[]): HelpFigure {
  return takenFigure(`/help/connections/${name}`, { alt, caption: OWN, labels });
}

function draw(
  name: string,
  [width, height]: readonly [number, number],
  alt: string,
  callouts: readonly (readonly [label: string, x: number, y: number])[],
): HelpFigure {
  return {
    src: `/guides/google/${name}`,
    alt,
    caption: GOOGLE,
    width,
    height,
    callouts: callouts.map(([label, x, y], index) => ({ number: index + 1, label, x, y })),
  };
}
