import { GOOGLE_PAGES } from "../screen/gemini/googlePages";

/** The walk through the connections. Those between the first and the last step are services. */
export const CONNECTION_WIZARD_STEPS = [
  { id: "welcome", title: "Welcome" },
  { id: "google-drive", title: "Google photo reading" },
  { id: "gemini", title: "Gemini" },
  { id: "openrouter", title: "OpenRouter" },
  { id: "household", title: "Household and devices" },
  { id: "clipwell", title: "Clipwell" },
  { id: "manual-ai", title: "Other AI options" },
  { id: "review", title: "Review" },
] as const;

export type ConnectionWizardStep = (typeof CONNECTION_WIZARD_STEPS)[number]["id"];
export type ConnectedService = Exclude<ConnectionWizardStep, "welcome" | "review">;

export function isService(step: ConnectionWizardStep): step is ConnectedService {
  return step !== "welcome" && step !== "review";
}

interface StepGuide {
  readonly purpose: string;
  readonly instructions: readonly string[];
  /** The addresses of its pictures. */
  readonly figures: readonly string[];
  readonly links: readonly { readonly label: string; readonly href: string }[];
}

const own = (name: string) => `/help/connections/${name}`;
const google = (name: string) => `/guides/google/${name}`;

/** Inside the apps that find each other on the home Wi-Fi. */
const HOUSEHOLD_BY_WIFI = {
  instructions: [
    "Connect both devices to the same home Wi-Fi, and open the Provendi app on each. Leave the Windows app open.",
    "Select Manage Devices & Sync below.",
    "Select Connect phone on Windows, or Connect to Windows on Android.",
    "Compare the device name and the four matching words, and confirm only a device that you mean.",
    "Leave both apps open until the household is shared, then look for the same recipe on both.",
    "If a change doesn't arrive, select Sync now. Changes made offline wait; don't unlink a device for that.",
  ],
  figures: [own("household-device-card.jpg"), own("household-wifi-confirm.jpg")],
};

export function getStepGuide(step: ConnectionWizardStep, isByWifi: boolean): StepGuide {
  const guide = CONNECTION_WIZARD_STEP_GUIDES[step];
  return step === "household" && isByWifi ? { ...guide, ...HOUSEHOLD_BY_WIFI } : guide;
}

const CONNECTION_WIZARD_STEP_GUIDES: Readonly<Record<ConnectionWizardStep, StepGuide>> = {
  welcome: {
    purpose: "Set up the connections you need, one at a time, on this device.",
    instructions: [
      "Choose only what you want to use: reading photos, sharing a household and saving recipe websites are separate connections.",
      "In each step, use the service's own controls below, and read each permission before you agree. Continue only notes that you have seen the step.",
      "Connect private AI accounts on each device. A household shares its kitchen, never these accounts.",
      "Look at the numbered pictures if you can't find something. They are examples, and your screen may differ.",
    ],
    figures: [own("account-overview.jpg")],
    links: [],
  },
  "google-drive": {
    purpose:
      "An optional Google reader for recipe and till-slip text. It uses Google Drive, separately from Gemini, and does not read product labels.",
    instructions: [
      "Read the Google photo reader card below. If it says that this copy of Provendi doesn't offer the reader, choose Later / not needed.",
      "If its card offers it, tick the permission if you agree.",
      "Select Connect Google, or Use Google for photo reading if you are connected already.",
      "On Google's page choose the right account, and read what it asks before you allow it.",
      "Come back to Provendi and wait for the card's message. Only that message tells whether photos can be read.",
    ],
    figures: [own("google-reader-connect.jpg")],
    links: [],
  },
  gemini: {
    purpose:
      "An optional direct AI connection for recipe photos. It currently needs a private Gemini API key from your Google account.",
    instructions: [
      "Choose Gemini under Connect to AI, and select Open Gemini guide.",
      "Select Open Google, and check which Google account its page shows.",
      "If Google asks what brings you there, choose Develop with Gemini API, then Continue. Accept its terms only if you agree.",
      "Select Copy key, or the copy icon beside a key that you have already. Create a key only if there is none.",
      "Return to Provendi without copying anything else, and tick the permission if you agree.",
      "Paste the code into Code from Google, select ENTER and wait for the check.",
      "Keep the key private. Devices that use one key share its allowance, and Google decides about allowances and charges.",
    ],
    figures: [
      own("gemini-open-google.jpg"),
      google("first-use-choose-api.svg"),
      google("first-use-copy-key.svg"),
      google("api-key-copy-control.svg"),
      own("gemini-paste-windows-current.png"),
      own("gemini-paste-android.jpg"),
    ],
    links: [
      { label: "Open Google AI Studio API Keys", href: GOOGLE_PAGES.keys },
      { label: "Google's API key and project instructions", href: GOOGLE_PAGES.instructions },
    ],
  },
  openrouter: {
    purpose:
      "An AI connection used by OpenRouter recipe, product-label and till-slip features. Connect it when you want those features.",
    instructions: [
      "Choose OpenRouter under Connect to AI. If it says Connected, nothing else is needed.",
      "Otherwise select Connect OpenRouter.",
      "Sign in on OpenRouter's own page, and approve only if you agree. There is no key to copy.",
      "Return to Provendi and wait until the connection is checked.",
      "Read what stands under Recipe photos, and select Use for recipe photos only if you want this reader.",
      "Leave paid AI as it is, unless you want to spend credit of your OpenRouter account.",
    ],
    figures: [own("openrouter-select.jpg")],
    links: [
      { label: "OpenRouter's connection authorization guide", href: "https://openrouter.ai/docs/use-cases/oauth-pkce" },
    ],
  },
  household: {
    purpose:
      "Share Pantry, Recipes and other household records between devices. An independent device does not need household pairing.",
    instructions: [
      "On a device with a kitchen of its own, make a full backup first: joining replaces its records with the household's.",
      "Select Manage Devices & Sync below. On the first device, choose Shared household and select Create household.",
      "Select New code there.",
      "On the other device open Devices & Sync, choose Shared household, type the code and select Join.",
      "Look for the same recipe on both devices.",
      "If a change doesn't arrive, select Sync now. Changes made offline wait; don't unlink a device for that.",
    ],
    figures: [own("household-device-card.jpg")],
    links: [],
  },
  clipwell: {
    purpose:
      "An optional way to bring recipe websites into Provendi for review. Desktop browsers use Clipwell; Android uses Share.",
    instructions: [
      "On a computer, open Provendi in Chrome, Brave or Edge and select Install Clipwell below.",
      "Add the extension on its official page, and return to Provendi in the same browser.",
      "Select Check Again.",
      "Open a recipe's web page, and choose Save to Provendi in the extension's menu.",
      "Check the recipe in Provendi before you save it. On Android, use the website's Share instead.",
    ],
    figures: [own("clipwell.jpg")],
    links: [
      {
        label: "Chrome: install and manage extensions",
        href: "https://support.google.com/chrome_webstore/answer/2664769",
      },
    ],
  },
  "manual-ai": {
    purpose: "Optional existing AI accounts and a manual website backup, when you need them.",
    instructions: [
      "If Connect to AI shows further accounts, such as ChatGPT, choose one to check it or to sign in again.",
      "For an AI that can't be connected, unfold Advanced manual AI website backup.",
      "Choose the website. For another one, enter its complete address, without a name or password.",
      "Select Open AI website, sign in there, and return to what you were reading. No photo is sent by this.",
    ],
    figures: [own("advanced-manual-backup.jpg")],
    links: [],
  },
  review: {
    purpose: "Review what is ready on this device and what you chose to leave for later.",
    instructions: [
      "Read what each service says of itself.",
      "Open a step again if its service needs attention. What is optional may stay as it is.",
      "Check the result the next time a photo is read, and look for a change on your other device.",
    ],
    figures: [],
    links: [],
  },
};
