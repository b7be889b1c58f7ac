import { GOOGLE_PAGES } from "../../ai/connections/screen/gemini/googlePages";
import { getStepGuide } from "../../ai/connections/walk/connectionWizardSteps";
import { describeSyncDuration } from "../../device/syncDuration";
import {
  DEFAULT_HOUSEHOLD_SYNC_INTERVAL_SECONDS,
  HOUSEHOLD_SYNC_MAX_INTERVAL_SECONDS,
  HOUSEHOLD_SYNC_MIN_INTERVAL_SECONDS,
} from "../../device/syncPreference";
import { CONNECTION_HELP_FIGURES } from "../connectionFigures";
import type { HelpChapter } from "../helpContent";

const OPEN = "Open the menu, and press “Account & Connections”.";

const OVERVIEW = "/help/connections/account-overview.jpg";
const GOOGLE_READER = "/help/connections/google-reader-connect.jpg";
const WIZARD_REVIEW = "/help/connections/wizard-review.jpg";
const GEMINI_GUIDE = "/help/connections/gemini-open-google.jpg";
const PASTE_ON_PHONE = "/help/connections/gemini-paste-android.jpg";
const PASTE_ON_COMPUTER = "/help/connections/gemini-paste-windows-current.png";
const OPENROUTER = "/help/connections/openrouter-select.jpg";
const HOUSEHOLD = "/help/connections/household-device-card.jpg";
const SYNC_SETTINGS = "/help/connections/household-sync-settings.png";
const HOME_WIFI = "/help/connections/household-wifi-confirm.jpg";
const CLIPWELL = "/help/connections/clipwell.jpg";
const MANUAL_WEBSITE = "/help/connections/advanced-manual-backup.jpg";
const GOOGLE_CHOICE = "/guides/google/first-use-choose-api.svg";
const GOOGLE_KEY = "/guides/google/first-use-copy-key.svg";
const GOOGLE_KEY_LIST = "/guides/google/api-key-copy-control.svg";
const GOOGLE_CREATE = "/guides/google/first-use-create.svg";
const GOOGLE_IMPORT = "/guides/google/api-project-import.svg";

/** Google's page with the keys, and its instructions. */
const GEMINI_LINKS = getStepGuide("gemini", false).links;
const KEY_PAGE = GEMINI_LINKS.slice(0, 1);

const SHORTEST = describeSyncDuration(HOUSEHOLD_SYNC_MIN_INTERVAL_SECONDS);
const LONGEST = describeSyncDuration(HOUSEHOLD_SYNC_MAX_INTERVAL_SECONDS);
const USUAL = describeSyncDuration(DEFAULT_HOUSEHOLD_SYNC_INTERVAL_SECONDS);

export const connectionsChapter: HelpChapter = {
  id: "connections",
  navLabel: "Connections",
  title: "Connections & accounts",
  eyebrow: "Set up once on each device",
  summary:
    "Choose the services you want, and connect them on this device. From then on they are checked by themselves, and you need none of them to cook, shop or plan.",
  quickStart: {
    title: "Connections: quick start",
    outcome:
      "Let AI read your photos of recipes and till slips, look after it when AI stopped working, or share the kitchen with your phone and other devices.",
    steps: [
      OPEN,
      "Press “Start wizard” to be led through all connections. Or go straight to the card of the one you want.",
      "Follow its guide until the card says that it is ready. Next time you needn't do anything, unless the card asks you to sign in again.",
    ],
    note: "“Gemini” and “OpenRouter” under “Connect to AI” only show their settings. Choosing one there doesn't change who reads your photos.",
    stepFigureSources: { 2: [OVERVIEW] },
  },
  processes: [
    {
      title: "Connection Wizard: quick start",
      outcome: "Set up accounts and AI one by one, and leave out what you don't need.",
      steps: [
        `${OPEN} Press “Start wizard”, then “Begin”.`,
        "Connect the service with its own card below the guide, and press “Continue”. Not for you? Press “Later / not needed”.",
        "At the end, read how each service is, and press “Finish walkthrough”.",
      ],
      note: "“Continue” only notes that you have seen a step. It connects nothing and costs nothing.",
      stepFigureSources: {
        1: [OVERVIEW],
        2: ["/help/connections/wizard-google-step.jpg"],
        3: [WIZARD_REVIEW],
      },
    },
    {
      title: "Connection Wizard: full guide",
      outcome: "Go through every connection in order, stop halfway, and go on another day.",
      steps: [
        `${OPEN} The wizard is the first card.`,
        "Press “Start wizard”, read the welcome, and press “Begin”.",
        "Each step is about one service. To go to another, choose it in “Connection step”, or press “Back”.",
        "Unfold “Pictures: where to click” if you can't find something. Press a picture to see it large, and × to close it.",
        "Press “Show connection controls below”. Read what the service asks, tick it if you agree, and connect.",
        "Press “Continue”, or “Later / not needed”. “Back to guide” takes you up to the instructions again.",
        "The last step lists all services with what each says of itself. Press “Review” beside one to go back to it.",
        "Press “Finish walkthrough”. “Continue wizard” opens it again where you were.",
      ],
      note: "“Individual connections” leaves the wizard at any time. What you connected stays. If this browser can't remember your place, the wizard still works while the page is open.",
      stepFigureSources: {
        1: [OVERVIEW],
        3: ["/help/connections/wizard-google-step.jpg"],
        5: [GOOGLE_READER],
        7: [WIZARD_REVIEW],
      },
    },
    {
      title: "Google photo reader: quick start",
      outcome: "Have Google read recipes and till slips from your photos, without any code.",
      steps: [
        `${OPEN} Find the card “Google photo reader”. If it says “Not offered”, your Provendi can't use it.`,
        "Tick the box if you agree, and press “Connect Google”.",
        "Choose your account on Google's page, and allow what it asks. Back in Provendi, wait until the card says “Selected”.",
      ],
      note: "Already connected? Then the button is called “Use Google for photo reading”. The reader works through Google Drive and takes nothing from what you may use of Gemini.",
      stepFigureSources: { 2: [GOOGLE_READER] },
    },
    {
      title: "Google photo reader: full guide",
      outcome: "Connect Google, go back to another reader, or log out of Google on this device.",
      steps: [
        `${OPEN} Find the card “Google photo reader”. The steps below are for you if the card offers it.`,
        "Read the box and tick it if you agree: Google reads new photos of recipes and till slips, and the documents made for it are deleted afterwards.",
        "Press “Connect Google”.",
        "Choose your account on Google's own page. Your password stays there.",
        "Come back to Provendi, and wait until the card says “Selected”. New photos are now read by Google.",
        "Later the connection is checked by itself. Only if the card still asks for it, press “Sign in to Google”.",
        "For another reader, unfold “Manage Google reading”, and press “Use my existing AI reader”.",
        "To remove Google, press “Disconnect Google reader” there, then “Disconnect”.",
      ],
      note: "Google may keep its permission after that: you can take it back in your Google account. If the card says “Remove this temporary Google document”, delete just that document in Google Drive, also from its bin, and press the button below the notice. Don't read the photo again for that.",
      stepFigureSources: { 1: [OVERVIEW], 2: [GOOGLE_READER] },
    },
    {
      title: "Gemini on Android: quick start",
      outcome: "Let Gemini read recipe photos on your phone or tablet.",
      steps: [
        `${OPEN} Press “Gemini”, “Open Gemini guide” and “Open Google”.`,
        "On Google's page choose “Develop with Gemini API” if it asks, and press “Copy key”. Have you a key already? Copy that one.",
        "Back in Provendi, tick the box. Touch and hold “Code from Google”, choose “Paste”, and press “ENTER”.",
      ],
      stepFigureSources: {
        1: [GEMINI_GUIDE],
        2: [GOOGLE_CHOICE, GOOGLE_KEY, GOOGLE_KEY_LIST],
        3: [PASTE_ON_PHONE],
      },
      note: "Google decides what is free. Keep the code to yourself: it works like a password.",
      links: KEY_PAGE,
    },
    {
      title: "Gemini on Android: full guide",
      outcome: "Get your code from Google on a phone or tablet, and paste it, one touch after the other.",
      steps: [
        `${OPEN} Press “Gemini”, then “Open Gemini guide”.`,
        "Press “Open Google”. Meanwhile Provendi gets ready for your code.",
        "Look whether Google shows the account that you want. If it asks what brings you there, choose “Develop with Gemini API”, then “Continue”.",
        "Google may make your first project and code by itself. Press “Copy key”.",
        "You see a list of keys instead? Press the copy button beside yours. Don't create a second one.",
        "Return to Provendi with your phone's button for recent apps. Copy nothing else on the way.",
        "Read the box, and tick it if you agree. Only then the field for the code opens.",
        "Touch and hold “Code from Google”, and choose “Paste”. The code stays hidden.",
        "Press “ENTER” once, and wait for the check. Gemini then says “Connected”.",
      ],
      note: "“ENTER” is grey, or isn't there? Then the box isn't ticked, or something else was copied: copy the code again. In a browser, “Paste code” fills the field for you. You needn't set up payments at Google for this. The connection is checked by itself from now on.",
      stepFigureSources: {
        2: [GEMINI_GUIDE],
        3: [GOOGLE_CHOICE],
        4: [GOOGLE_KEY],
        5: [GOOGLE_KEY_LIST],
        8: [PASTE_ON_PHONE],
      },
      links: GEMINI_LINKS,
    },
    {
      title: "Gemini on Windows: quick start",
      outcome: "Let Gemini read recipe photos on your computer.",
      steps: [
        `${OPEN} Press “Gemini”, “Open Gemini guide” and “Open Google”.`,
        "On Google's page choose “Develop with Gemini API” if it asks, and press “Copy key”. Have you a key already? Copy that one.",
        "Back in Provendi, tick the box. Press “Paste code”, then “ENTER”.",
      ],
      note: "You can also right-click “Code from Google”, and choose “Paste”.",
      stepFigureSources: { 2: [GOOGLE_CHOICE, GOOGLE_KEY, GOOGLE_KEY_LIST], 3: [PASTE_ON_COMPUTER] },
      links: KEY_PAGE,
    },
    {
      title: "Gemini on Windows: full guide",
      outcome: "Get your code from Google on a computer, paste it, and know what to do if it isn't taken.",
      steps: [
        `${OPEN} Press “Gemini”, then “Open Gemini guide”.`,
        "Press “Open Google”. Have you copied your code already? Press “I already copied my code”, and go on with the box to tick.",
        "Look whether Google shows the account that you want. If it asks what brings you there, choose “Develop with Gemini API”, then “Continue”.",
        "Google may make your first project and code by itself. Press “Copy key”.",
        "You see a list of keys instead? Press the copy button beside yours. Don't create a second one.",
        "Return to Provendi, read the box, and tick it if you agree.",
        "Press “Paste code”. If the browser asks about the clipboard, choose “Allow”. Or right-click the field, and choose “Paste”.",
        "The button is now called “ENTER”. Press it once, and wait until Gemini says “Connected”.",
        "Is it still working, weeks later? Press “Check connection”. You needn't set it up again.",
      ],
      note: "If the code is refused, copy it once more on Google's page. If Google asks you to wait, wait: a new code doesn't help.",
      stepFigureSources: {
        3: [GOOGLE_CHOICE],
        4: [GOOGLE_KEY],
        5: [GOOGLE_KEY_LIST],
        7: [PASTE_ON_COMPUTER],
      },
      links: GEMINI_LINKS,
    },
    {
      title: "Gemini API keys and projects: quick start",
      outcome: "Find the API key, the code that Gemini asks for.",
      steps: [
        "Open Google's page with the first link below. If it asks what brings you there, choose “Develop with Gemini API”, then “Continue”.",
        "Google makes your first project and key by itself. Press “Copy key”, or the copy button beside a key that you have.",
        "Paste it in Provendi: “Gemini on Android: full guide” and “Gemini on Windows: full guide” show where.",
      ],
      stepFigureSources: {
        1: [GOOGLE_CHOICE],
        2: [GOOGLE_KEY, GOOGLE_KEY_LIST],
        3: [PASTE_ON_PHONE, PASTE_ON_COMPUTER],
      },
      links: GEMINI_LINKS,
    },
    {
      title: "Gemini API keys and projects: full guide",
      outcome: "No key is shown at Google, or your project is missing: find it, or make a key.",
      steps: [
        "Open Google's page with the first link below. If it asks what brings you there, choose “Develop with Gemini API”, then “Continue”.",
        "Is there a key? Copy it, and go to the last step.",
        "No key? Look at the account first. An empty list often means that Google chose another of your accounts.",
        "Do you use Google Cloud already? Open the projects with the link below.",
        "Choose “Import projects”, look for yours by its name, and choose “Import”.",
        "Only if there still is no key, choose “Create API key”. Give it a name, choose the project, and press “Create key”.",
        "Press the copy button beside the key.",
        "Paste it in Provendi, and press “ENTER”. Only when Gemini says “Connected” the key works.",
      ],
      note: "You can use one key on two devices. Paste it on each, since it doesn't travel with your household. Both then share what Google allows.",
      stepFigureSources: {
        1: [GOOGLE_CHOICE],
        2: [GOOGLE_KEY, GOOGLE_KEY_LIST],
        5: [GOOGLE_IMPORT],
        6: [GOOGLE_CREATE],
        7: [GOOGLE_KEY_LIST],
        8: [PASTE_ON_PHONE, PASTE_ON_COMPUTER],
      },
      links: [...GEMINI_LINKS, { label: "Google's projects", href: GOOGLE_PAGES.projects }],
    },
    {
      title: "OpenRouter: quick start",
      outcome: "Read recipes, food packages and till slips with one account, without copying a code.",
      steps: [
        `${OPEN} Press “OpenRouter”.`,
        "Press “Connect OpenRouter”. Sign in on OpenRouter's page, and allow the connection.",
        "Back in Provendi, wait for “Connected”. For recipe photos you can also press “Use for recipe photos”.",
      ],
      note: "Nothing is paid unless you allow it.",
      stepFigureSources: { 2: [OPENROUTER] },
    },
    {
      title: "OpenRouter: full guide",
      outcome:
        "AI stopped working, or you want to log out: connect OpenRouter again, choose its free reader for recipes, or end the connection.",
      steps: [
        `${OPEN} Press “OpenRouter”.`,
        "Press “Connect OpenRouter”. Sign in on OpenRouter's page, and allow the connection.",
        "Wait for “Connected”. Products and till slips can now be read.",
        "For recipe photos, wait for “Free recipe reading ready”, and read what happens to your photos. Then press “Use for recipe photos”. Does “Usual reader in use” stand there? Your recipes are read without it.",
        "“Use usual recipe reader” ends that again. The connection stays.",
        "If it says “Sign-in required”, press “Reconnect OpenRouter”.",
        "If it says “Unavailable”, press “Retry connection”. For the free reader, press “Try again”.",
        "To end the connection, unfold “Manage connection”. Press “Disconnect OpenRouter”, then “Disconnect”.",
      ],
      note: "The free reader sends recipe photos through OpenRouter to MiniMax, which may keep them. Whether AI may cost money is asked separately: “Decide whether AI may cost money” tells how.",
      stepFigureSources: { 2: [OPENROUTER] },
      links: getStepGuide("openrouter", false).links,
    },
    {
      title: "Household Home Wi-Fi: quick start",
      onlyWith: "home-wifi",
      outcome: "Share one kitchen between your phone and your computer, without a code.",
      steps: [
        "Open the Provendi app on both. Both need to be on the same home Wi-Fi.",
        `${OPEN} Press “Manage Devices & Sync”. On the phone press “Connect to Windows”, or on the computer “Connect phone”.`,
        "Compare the name and the four words on both screens, and confirm. Keep both apps open until it says “Connected”.",
      ],
      note: "Both then have the food and recipes of both. To be safe, make a backup first.",
      stepFigureSources: { 2: [HOME_WIFI] },
    },
    {
      title: "Household Home Wi-Fi: full guide",
      onlyWith: "home-wifi",
      outcome: "Connect a new phone or tablet to the computer at home, and see that both share.",
      steps: [
        "Decide whether you want to share. Each device works alone, too. If you do, make a backup on both first.",
        "Open the Provendi app on both devices, on the same home Wi-Fi. Leave the computer on.",
        `${OPEN} Press “Manage Devices & Sync”.`,
        "On the phone press “Connect to Windows”, or on the computer “Connect phone”. The apps look for each other. You need no account for this.",
        "Compare the name and the four words on both screens. Confirm only if they are the same.",
        "Keep both apps open until it says “Connected”.",
        "Look for the same recipe on both devices.",
        `From now on, each device shares every ${USUAL} while the app is open, and when you leave it. Press “Sync now” if you don't want to wait.`,
      ],
      note: "Not found? Press “Retry connection”. What you change without a network waits, and is sent later: don't unlink a device for that. AI accounts aren't shared, so connect them on each device.",
      stepFigureSources: { 3: [HOUSEHOLD], 4: [HOME_WIFI] },
    },
    {
      title: "Choose when household sync runs",
      outcome: "Sync more often, save battery, or have peace for an evening.",
      steps: [
        `${OPEN} Unfold “Household Sync settings”.`,
        `Choose “Automatic” in “Sync method”, and set “Sync every” to anything from ${SHORTEST} to ${LONGEST}. Press “Save sync settings”.`,
        "Or choose “Manual only”, and save. To share then, press “Manage Devices & Sync” and “Sync now”.",
        "For a pause, set “Pause for”, and press “Start Do not disturb”. “End Do not disturb” ends it early.",
      ],
      note: `Each device has times of its own. Without a choice it is every ${USUAL}, and so it is again after a pause. Changes wait safely meanwhile. To share, the app has to be open and online. With “Automatic”, it also sends what is new when you leave it.`,
      stepFigureSources: { 1: [HOUSEHOLD], 2: [SYNC_SETTINGS], 4: [SYNC_SETTINGS] },
    },
    {
      title: "Clipwell: quick start",
      onlyWith: "clipwell",
      outcome: "Save a recipe from a website with one click, on your computer.",
      steps: [
        `Open Provendi in Chrome, Brave or Edge. ${OPEN} Press “Install Clipwell”.`,
        "Add Clipwell on the page that opens. Return to Provendi, and press “Check Again”.",
        "Open a recipe's page, right-click it, and choose “Save to Provendi”. Check the recipe before you save it.",
      ],
      note: "On a phone, use the website's own button for sharing instead. Clipwell is no AI, and needs no account.",
      stepFigureSources: { 1: [CLIPWELL] },
    },
    {
      title: "Clipwell: full guide",
      onlyWith: "clipwell",
      outcome: "Install the browser extension, see whether it works, and bring recipes from websites into your books.",
      steps: [
        "Open Provendi in the browser in which you read recipes: Chrome, Brave or Edge on a computer.",
        `${OPEN} Press “Install Clipwell”, and add it on the page that opens.`,
        "Return to Provendi, and press “Check Again”. “Installed” means that it works. “Not confirmed” means only that it didn't answer here.",
        "Open the page of the recipe itself, not a list of recipes.",
        "Right-click the page, and choose “Save to Provendi”. Clipwell's button beside the address works as well.",
        "If it asks, choose the Provendi that should get the recipe.",
        "The recipe opens in Provendi. Check it, and save it.",
      ],
      note: "Nothing seems to come? Look in Provendi first, before you send the page again. Clipwell belongs to one browser and one profile there. It sends a page only when you ask it to. The Windows app gets its recipes from your browser, too.",
      stepFigureSources: { 2: [CLIPWELL] },
    },
    {
      title: "Manual AI website backup: quick start",
      outcome: "Use ChatGPT, Claude or another AI by hand instead, if it can't be connected.",
      steps: [
        `${OPEN} Unfold “Advanced manual AI website backup”.`,
        "Choose your website in “AI website”, and press “Open AI website”.",
        "Sign in there. Then go back to what you were reading, and follow what it says.",
      ],
      note: "This remembers a website. It connects nothing.",
      stepFigureSources: { 2: [MANUAL_WEBSITE] },
    },
    {
      title: "Manual AI website backup: full guide",
      outcome: "Choose the AI website that is offered first when you copy a question by hand.",
      steps: [
        `${OPEN} Unfold “Advanced manual AI website backup”.`,
        "Choose your website in “AI website”. This device remembers it.",
        "Yours isn't in the list? Choose “Other AI website”, and type its whole address, beginning with https. No name or password may be in it.",
        "Press “Open AI website”. No photo is sent by this.",
        "Sign in on the website itself. Provendi never sees your password.",
        "Go back to what you were reading. The next time it is done by hand, this website comes first.",
      ],
      note: "If no page opens, allow the browser to open it, and press the button again. Signing in there changes nothing in who reads your photos.",
      stepFigureSources: { 2: [MANUAL_WEBSITE] },
    },
  ],
  remember: [
    "Connect only what you need. Each connection is for something else.",
    "Gemini asks for a private code from Google. Having one doesn't mean that it is free.",
    "Saved connections are used again by themselves. Read the card before you set one up anew: being offline, or being checked, isn't a lost connection.",
    "Keep codes out of chats, pictures and reports. They are in no backup, and your household doesn't get them.",
    "Each provider decides who may use it, how much, and what it costs.",
    "ChatGPT and Claude stand under “Connect to AI” only if they were connected before.",
    "Read each permission before you tick it. “Open Privacy & Security Policy” tells what leaves this device.",
  ],
  primer: [
    {
      icon: "info",
      title: "Who reads what?",
      explanation:
        "Gemini reads recipe photos. The Google photo reader reads recipes and till slips, but no food packages. OpenRouter reads all three, with AI from several makers. ChatGPT or Claude, if they were connected before, stand beside them.",
    },
    {
      icon: "camera",
      title: "The Google photo reader isn't Gemini",
      explanation:
        "The Google photo reader needs only your Google account, and works through Google Drive. Gemini needs a private code as well, which its guide helps you to get. You can have both, or none.",
    },
    {
      icon: "save",
      title: "Connected once, on this device",
      explanation:
        "A connection stays on the device on which you made it, and is used again by itself. It is in no backup, and your other devices don't get it. So connect each of them. What happens to your private data is told under “Open Privacy & Security Policy”, at the end of the page.",
    },
    {
      icon: "info",
      title: "The signs at the top right",
      explanation:
        "The star is Gemini, the arrows are OpenRouter. Google has a sign while it reads your photos. Green is ready, grey isn't, and a turning ring means that it is being checked. Press a sign to get to its card.",
    },
    {
      icon: "users",
      title: "Sharing a kitchen is something else",
      explanation:
        "A household shares food, recipes and lists between your devices. It signs in to no AI. A device can also stay alone, and still scan, cook and shop.",
    },
  ],
  controls: [
    {
      icon: "help",
      label: "Start wizard / Continue wizard",
      purpose: "Leads through all connections, one at a time.",
      effect: "Shows a guide with the service's own card below. It signs in to nothing, and sends no photo.",
    },
    {
      icon: "list",
      label: "Connection step / Individual connections",
      purpose: "Go to any step of the wizard, or leave it.",
      effect: "Your accounts and choices stay as they are.",
    },
    {
      icon: "chevron-right",
      label: "Continue / Later / not needed",
      purpose: "Go on to the next step of the wizard.",
      effect: "Notes whether you have seen the step or left it for later. It doesn't say that the service works.",
    },
    {
      icon: "menu",
      label: "Account & Connections",
      purpose: "All that this device is connected to.",
      effect: "Shows how each connection is, with what you need to set it up, check it or end it.",
    },
    {
      icon: "camera",
      label: "Google photo reader",
      purpose: "Lets Google read recipes and till slips, if the card offers it.",
      effect: "Google asks you to sign in. Nothing is read before you take a photo.",
    },
    {
      icon: "list",
      label: "Connect to AI",
      purpose: "Choose the AI service that you want to connect or look after.",
      effect: "Shows its guide and your account.",
    },
    {
      icon: "check",
      label: "Check connection / Check accounts again",
      purpose: "See whether an account still works, before you set it up anew.",
      effect: "Asks the service. No photo is sent.",
    },
    {
      icon: "users",
      label: "Manage Devices & Sync",
      purpose: "Share your kitchen with other devices, and see who belongs to the household.",
      effect: "Opens the page with your devices, what waits to be shared, and “Sync now”.",
    },
    {
      icon: "settings",
      label: "Household Sync settings",
      purpose: "When this device shares its changes.",
      effect: "By itself, only when you ask, or not for a while.",
    },
    {
      icon: "external-link",
      label: "Open AI website",
      purpose: "Ask an AI by hand that can't be connected.",
      effect: "Opens its website, where you sign in. Nothing is connected.",
    },
  ],
  figures: CONNECTION_HELP_FIGURES,
};
