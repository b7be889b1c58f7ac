import { describeSyncDuration } from "../../device/syncDuration";
import { DEFAULT_HOUSEHOLD_SYNC_INTERVAL_SECONDS } from "../../device/syncPreference";
import { findPublicAddress } from "../../shell/publicAddress";
import { PAIRING_CODE_VALID_MS } from "../../sync/service/pairingCode";
import { takenFigure } from "../figures";
import type { HelpChapter, HelpProcess } from "../helpContent";

const WELCOME = "/help/10-setup-wizard-welcome.png";
const USES = "/help/10-setup-wizard-device.png";
const OPENING = "/help/10-setup-wizard-opening.png";
const SHARING = "/help/10-devices-sync.png";
const PAIRING = "/help/10-devices-sync-household-pairing.png";

const INTERVAL = describeSyncDuration(DEFAULT_HOUSEHOLD_SYNC_INTERVAL_SECONDS);
/** One device has to send, and then the other to fetch. */
const LONGEST_WAY = describeSyncDuration(2 * DEFAULT_HOUSEHOLD_SYNC_INTERVAL_SECONDS);
const CODE_MINUTES = PAIRING_CODE_VALID_MS / 60_000;
const OPEN_DEVICES = "open the menu, press “Account & Connections”, then “Manage Devices & Sync” further down.";

function openIn(browser: string): string {
  const address = findPublicAddress();
  return address
    ? `Open ${address} in ${browser}.`
    : `Open Provendi in ${browser}, at the address that you were given.`;
}

/** How a household is planned. What follows depends on how its devices find each other. */
const PLAN = {
  title: "Plan a Homebase and satellite household",
  outcome: "Use Provendi on two devices or more: your family shares one pantry, its recipes and its shopping list.",
  steps: [
    "Choose the household home device, which begins. The computer or tablet that stays at home is best, but a phone does it as well.",
    "Decide what each other device is for, such as a tablet for cooking and a phone for shopping. All can do everything.",
    "Make a backup on each device that has food or recipes already. “Create a full backup” tells how.",
  ],
} satisfies HelpProcess;

export const installSyncChapter: HelpChapter = {
  id: "install-sync",
  navLabel: "Install & Sync",
  title: "Install and Connect Devices",
  eyebrow: "PC, phone, and tablet setup",
  summary:
    "One device is enough. With several, all share one kitchen, and each keeps its own copy, so it works without a network too.",
  processes: [
    {
      title: "Run first-time Setup Wizard",
      outcome: "Get a new phone, tablet or computer ready, alone or with your other devices.",
      steps: [
        "Open Provendi on the new device. The setup comes by itself, once. Later, “Run the setup again” tells where it is.",
        "Press “Click here to start”.",
        "Press “Independent device” for a kitchen of its own. “Household home device” begins a shared one, and “Connected household device” joins it. Press “Continue”.",
        "Leave the ticks for what you use this device for. They hide no page.",
        "Choose the page that comes first in “Open Provendi on”, and press “Continue”.",
        "Install the app, if you like. The page says how your browser does it. Press “Continue”.",
        "Connect this device with your others, as the page says, or leave that for later. Press “Next”.",
        "Press “Allow microphone” if you want to speak to Cook. Press “Continue”.",
        "Read the summary, and press “Finish setup”. If the device still has to be connected, the button leads you there.",
      ],
      note: "“Not now” and then “Exit setup” leave everything for later. Nothing is lost, and Provendi works at once.",
      stepFigureSources: { 2: [WELCOME], 4: [USES], 5: [OPENING] },
    },
    {
      title: "Install Provendi on a Windows PC",
      outcome: "Open Provendi from the desktop or the taskbar, like any other program on your computer or laptop.",
      steps: [
        openIn("Chrome, Edge or Brave"),
        "In Chrome or Brave, press the install sign at the right of the address. In Edge, open its menu, then Apps, then Install Provendi.",
        "Confirm. Provendi opens in a window of its own, without tabs.",
        "Press its chef's hat in the taskbar with the right mouse button, and pin it there.",
        "Is it new on this computer? Answer the setup. “Run first-time Setup Wizard” goes through it.",
      ],
      note: "No install sign? A bookmark does the same. Install it from the browser that you use already: each browser has a kitchen of its own.",
    },
    {
      title: "Install Provendi on an Android phone",
      outcome: "A new phone: put Provendi on its home screen, for shopping and scanning.",
      steps: [
        openIn("Chrome or Brave"),
        "Press the browser's three dots, then Install app or Add to Home screen.",
        "Confirm, and open the chef's hat on your home screen.",
        "Press “Click here to start”. Choose “Connected household device” to share a kitchen, or “Independent device”.",
        "Choose “Shop” in “Open Provendi on”, if the phone is mostly for shopping.",
        "Go on to the last page, and press the button at its end.",
        "Scan something in “Pantry”, and allow the camera when the phone asks.",
      ],
      note: "A new phone begins with an empty kitchen. It gets yours by joining your household, or from a backup: “Restore a backup” tells how.",
      stepFigureSources: { 5: [OPENING] },
    },
    {
      title: "Install Provendi on an Android tablet",
      outcome: "Have the recipe beside the stove, with its steps and timers.",
      steps: [
        openIn("Chrome or Brave"),
        "Press the browser's three dots, then Install app or Add to Home screen.",
        "Confirm, and open the chef's hat on the home screen.",
        "Press “Click here to start”. Choose “Connected household device” to share a kitchen, or “Independent device”.",
        "Choose “Cook” in “Open Provendi on”.",
        "Press “Allow microphone” when it is offered, to turn the steps by speaking.",
        "Go on to the last page, and press the button at its end.",
        "If the tablet has joined, look for a recipe that you know from another device.",
      ],
      stepFigureSources: { 5: [OPENING] },
    },
    {
      title: "Install Provendi on an iPhone or iPad",
      outcome: "Put Provendi on the Home Screen of your Apple device, without the App Store.",
      steps: [
        openIn("Safari"),
        "Press Share, then Add to Home Screen.",
        "Confirm with Add, and open the chef's hat on your Home Screen.",
        "Press “Click here to start”, and choose how this device connects.",
        "Choose the page that comes first in “Open Provendi on”.",
        "Go on to the last page, and press the button at its end.",
      ],
      note: "Use the chef's hat from now on. Safari may keep a kitchen of its own, so connect the device there, too, and not in Safari.",
      stepFigureSources: { 5: [OPENING] },
    },
    {
      ...PLAN,
      onlyWith: "pairing-code",
      steps: [
        ...PLAN.steps,
        "Begin on the home device. “Create a household on its home device” tells how.",
        "Let the others join, one after the other. “Connect another phone, tablet or computer” tells how.",
        "See that all is shared. “Verify automatic household synchronization” tells how.",
      ],
      note: "The computer that Provendi runs on has to be switched on while devices share. Without it, each goes on with its own copy.",
      stepFigureSources: { 4: [PAIRING] },
    },
    {
      ...PLAN,
      onlyWith: "home-wifi",
      steps: [
        ...PLAN.steps,
        "Connect the phone or tablet with the computer. “Household Home Wi-Fi: full guide” tells how.",
        "See that all is shared. “Verify automatic household synchronization” tells how.",
      ],
      note: "Leave the computer on while devices share. Without it, each goes on with its own copy.",
    },
    {
      title: "Create a household on its home device",
      onlyWith: "pairing-code",
      outcome: "Begin to share your pantry, recipes and shopping list with your partner or family.",
      steps: [
        `On the home device, ${OPEN_DEVICES}`,
        "Type a name into “Device Name”, such as Kitchen. The household is called after it.",
        "Choose “Shared household” in “Provendi Setup”.",
        "Press “Create household”. All that this device has is now the household's.",
        `Press “New code”. It is good for one device, for ${CODE_MINUTES} minutes.`,
        "Take the other device. “Connect another phone, tablet or computer” goes on from here.",
      ],
      stepFigureSources: { 4: [PAIRING] },
    },
    {
      title: "Connect another phone, tablet or computer",
      onlyWith: "pairing-code",
      outcome: "Add a new phone, or your partner's. With a pairing code or QR code it sees the same kitchen.",
      steps: [
        `On the home device, ${OPEN_DEVICES} Press “New code”. Is that button missing? “Create a household on its home device” comes first.`,
        `On the other device, ${OPEN_DEVICES} Does a setup come first? Press “Connected household device” there: it asks for the code as well.`,
        "Choose “Shared household” in “Provendi Setup”.",
        "Type the six characters of the code, and press “Join”.",
        "Read what happens: the household's kitchen takes the place of this device's own. Press “Join Household”.",
        "Wait until “Up to date” stands beside your household's name. Until then, its stock may show as zero.",
        "Look for a recipe that you know from the home device.",
      ],
      note: "Is there a QR code beside the letters? Point the other phone's camera at it, and you needn't type. “Cancel code” ends a code that nobody has used. A device joins once, and needs no code after that. Have you no code yet? The setup goes on without one, and you can connect the device later.",
      stepFigureSources: { 4: [PAIRING] },
    },
    {
      title: "Verify automatic household synchronization",
      outcome: "Do my devices share? Try it with one thing on the shopping list.",
      steps: [
        "Press “Shop” at the bottom, then “Add Item”.",
        "Type candles into “Item name”. Press “Add Other Item”, then “Finish”.",
        "Press the chef's hat at the top. That sends it at once. Wait for “Up to date”.",
        "On the other device, press the chef's hat, and wait for “Up to date” there.",
        "Press “Shop”. The candles are on the list.",
        "Remove them here, and press the hat on this device, then on the first. They are gone on both.",
      ],
      note: `Without the hat, it can take ${LONGEST_WAY}: each device shares every ${INTERVAL} while it is open and online, and once more when you leave Provendi. “Choose when household sync runs” changes that. A device that was offline needs no new connection.`,
      stepFigureSources: { 3: [SHARING] },
    },
    {
      title: "Update Provendi",
      outcome: "Get the newest version of the app, with an update. Your kitchen stays as it is.",
      steps: [
        "Finish what you are typing.",
        "Press the chef's hat at the top.",
        "Press “Update now”. Provendi opens anew. Without this button, you have the newest version.",
        "Want to look again? Open the menu, and press “About Provendi”, then “Check for updates”.",
        "Do the same on your other devices. “About Provendi” shows the version of each.",
      ],
      note: "A device with an older version shares nothing until it is updated. An installed app may ask the phone or the computer to install the update: allow it.",
    },
    {
      title: "When a device stops sharing",
      outcome:
        "Sync is not working: your phones don't share, the tablet isn't getting the new items, your partner doesn't see the shopping list, or the chef's hat is red.",
      steps: [
        "See that the device is online, and that the computer that Provendi runs on is switched on.",
        "Press the chef's hat at the top. That tries at once.",
        "Read what it says, and press the button below it, such as “Retry” or “Update now”.",
        "Press “Devices & Sync”, and unfold “Changes Waiting to Sync”. What stands there is saved, and will be sent once the device shares again.",
        "Does it say that this device has been removed from the household? Note what still waits there: the household’s kitchen takes its place. Press “Unlink”, confirm, and connect it anew.",
        "Look for the same recipe on both devices.",
      ],
      note: "Don't unlink a device only because it was offline: it catches up by itself. Make a backup before you do.",
      stepFigureSources: { 4: [SHARING] },
    },
    {
      title: "Get a change to your other devices",
      outcome: "Something new is on the list: when does it show on the other phone?",
      steps: [
        "Change what you like, without a network too. It is saved on this device at once.",
        `Then go on, or leave Provendi: that shares at once. While it is open and online, it shares every ${INTERVAL}. The other device does the same, so it can take ${LONGEST_WAY} until the change is there.`,
        "In a hurry? Press the chef's hat at the top, here and then on the other device.",
        "Wait for “Up to date”.",
      ],
      note: "Did two people change the same thing? The later change counts, and nobody is asked. Food that both added or used is added up. Deleting a shopping trip keeps the food and the prices that came with it.",
    },
    {
      title: "Understand the chef's hat at the top",
      outcome: "Why is it red? See what waits, and what to do about it.",
      steps: [
        "Look at its colour. Green: the app is current, and all is shared. Red: something waits.",
        "Press it. On a device that shares, this also looks for changes.",
        "Read the first line. Below stand the app's version, then your household.",
        "Press “Update now / Sync now / Check again / Retry”, whichever there is. Green has none of them, since there is nothing to do.",
        "Press “Devices & Sync” for more, or anywhere else to close it.",
      ],
    },
    {
      title: "Take a device out, or delete the household",
      outcome:
        "Somebody moves out, you lost your phone or it was stolen, you sell or give away an old tablet, or you no longer want to share.",
      steps: [
        "Make a backup. “Create a full backup” tells how.",
        `Then ${OPEN_DEVICES}`,
        "To take out this device, press “Unlink”, and “Unlink” once more. Its kitchen stays on it, and changes alone from now on.",
        "To take out another, press the broken chain beside it in “Household Devices” on the home device, then “Revoke”. It keeps what it has, and gets nothing new.",
        "To end sharing for everybody, ask them first. On the home device, press “Delete household”.",
        "Type the words that it shows, and press “Delete Household”.",
      ],
      note: "A deleted household can't be brought back, but each device keeps its own kitchen. The last device of a household can't be unlinked: delete the household there. Is the home device itself gone for good? “Devices & Sync” on any other one says how to begin anew.",
      stepFigureSources: { 3: [SHARING] },
    },
  ],
  remember: [
    "Installing puts an icon on the device. Connecting shares the kitchen. You can do one without the other.",
    "One device alone can do everything. It needs no other, no account and no code.",
    "What you tick in the setup hides nothing. You can change it at any time.",
    "Any device can be the household home device: a computer, a tablet or a phone.",
    "Each browser has a kitchen of its own. Always open Provendi in the same one.",
    "A device that has just joined may show no stock until all has arrived.",
    "Devices share while Provendi is open and online, and once more when you leave it. What you change without a network is sent later.",
    "Pressing the chef's hat shares at once.",
    "Each new device needs a connection of its own, and needs it only once.",
    "Keep a backup outside the browser before you unlink, restore, or clear a browser's data.",
  ],
  primer: [
    {
      icon: "home",
      title: "Homebase, the household home device",
      explanation:
        "It begins the household and lets other devices join. Often it is the computer at home, but a tablet or a phone does it as well. The others don't need it to cook or shop.",
    },
    {
      icon: "move",
      title: "Satellites, the connected devices",
      explanation:
        "Each has the whole kitchen, and every page. A tablet can stay beside the stove, and a phone come along to the shop and scan.",
    },
    {
      icon: "reset",
      title: "How devices meet again",
      explanation:
        "Without a network, each works with its own copy. Open Provendi once it is back online, and what was changed on either side is put together. The computer that Provendi runs on has to be switched on for that.",
    },
  ],
  flows: [
    {
      title: "One kitchen on several devices",
      summary: "A good way to begin. Yours may look different.",
      stages: [
        {
          icon: "home",
          title: "The home device",
          explanation: "Begins the household, lets the others join, and keeps the backups.",
        },
        { icon: "cook", title: "A tablet in the kitchen", explanation: "Opens with Cook, and stays beside the stove." },
        {
          icon: "shop",
          title: "A phone for the shop",
          explanation: "Opens with Shop, comes along, and scans packages, recipes and till slips.",
        },
        {
          icon: "reset",
          title: "Sharing",
          explanation: `Every ${INTERVAL} while a device is open and online, and when you leave Provendi. The chef's hat does it at once.`,
        },
      ],
      note: "All of them can do everything: the page that comes first is only a convenience.",
    },
  ],
  controls: [
    {
      icon: "download",
      label: "Install",
      purpose: "Puts Provendi on the device, with an icon and without tabs.",
      effect: "Shows in the setup where the browser offers it. The kitchen of this browser comes along.",
    },
    {
      icon: "settings",
      label: "Run setup / Run Device Setup",
      purpose: "Asks anew how this device connects and what it is for.",
      effect: "In “Settings” and in “Account & Connections”. Your food and recipes stay.",
    },
    {
      icon: "import",
      label: "Install Clipwell",
      onlyWith: "clipwell",
      purpose: "Sends a recipe from a web page to Provendi, on a computer.",
      effect: "Opens the page from which your browser adds it. The setup goes on once it is there.",
    },
    {
      icon: "users",
      label: "Manage Devices & Sync",
      purpose: "Who shares this kitchen, and how this device is called.",
      effect: "Connect devices, share at once, or take one out.",
    },
    {
      icon: "camera",
      label: "Camera permission",
      purpose: "Lets you scan packages, recipes and till slips.",
      effect: "The device asks when you first scan. “Camera setup” in the menu tries it beforehand.",
    },
    {
      icon: "microphone",
      label: "Allow microphone",
      purpose: "Lets you speak to Cook with sticky hands.",
      effect: "Tries it for a moment. Reading aloud works without it.",
    },
    {
      icon: "download",
      label: "Provendi update available",
      purpose: "There is a newer version.",
      effect: "“Reload now” opens it. Your kitchen stays as it is.",
    },
  ],
  fieldGroups: [
    {
      title: "First-time Setup Wizard fields",
      purpose: "They say what this device is for, and hide no page.",
      where: "“Settings”, “Setup & Permissions”, “Run setup”.",
      fields: [
        {
          label: "How will this device connect?",
          explanation:
            "“Independent device” keeps a kitchen of its own. “Household home device” begins a shared one, and “Connected household device” joins it.",
        },
        {
          label: "What will this device be used for?",
          explanation:
            "“Home & planning”, “Cooking”, “Shopping”, “Ingredient scanning” and “Recipe scanning”. Tick one or more.",
        },
        { label: "Use for everything", explanation: "Ticks all of them at once." },
        {
          label: "Open Provendi on",
          explanation: "The page that comes first, from the next start on. The others stay at the bottom.",
        },
        {
          label: "Install the Provendi app",
          explanation: "How this device's browser puts Provendi on it. You can go on without.",
        },
        {
          label: "Install Clipwell",
          onlyWith: "clipwell",
          explanation: "Only on a computer. It goes on once your browser has added Clipwell.",
        },
        {
          label: "Household name",
          onlyWith: "pairing-code",
          explanation: "What your household is called on all devices. Comes with the household home device.",
        },
        {
          label: "Six-character connection code",
          onlyWith: "pairing-code",
          explanation:
            "From the home device, for one that joins. Without one, the box above sets this device up by itself.",
        },
        {
          label: "Prepare Cook voice commands",
          explanation: "Tries the microphone. You can go on without, and run the setup again later.",
        },
        {
          label: "This device is ready",
          explanation: "What you have chosen, and what is still to do. What you passed over isn't shown as done.",
        },
      ],
    },
    {
      title: "Devices & Sync fields",
      purpose: "Connect devices, see whether they share, and take one out.",
      where: "“Account & Connections”, “Manage Devices & Sync”. Or press the chef's hat, then “Devices & Sync”.",
      fields: [
        {
          label: "Provendi Setup",
          onlyWith: "pairing-code",
          explanation: "“Independent device” or “Shared household”. Once connected, it stands in “Household setup”.",
        },
        {
          label: "Create household",
          onlyWith: "pairing-code",
          explanation: "Begins a household with all that this device has.",
        },
        {
          label: "Join",
          onlyWith: "pairing-code",
          explanation: "Joins with the code above it. The household's kitchen takes the place of this device's own.",
        },
        {
          label: "New code",
          onlyWith: "pairing-code",
          explanation: `Six characters that let one device join, within ${CODE_MINUTES} minutes. Only the home device makes them.`,
        },
        {
          label: "Cancel code",
          onlyWith: "pairing-code",
          explanation: "Ends a code that nobody has used. Devices that have joined stay.",
        },
        {
          label: "Up to date / Synchronizing / Offline, changes retained / Needs attention",
          explanation:
            "How this device and its household stand. Offline, your changes wait here. If something needs attention, a line below says what.",
        },
        { label: "Sync now", explanation: "Shares at once, and fetches what is new." },
        {
          label: "Changes Waiting to Sync",
          explanation: "What this device has changed and not yet sent. It is saved.",
        },
        {
          label: "Automatic Sharing",
          explanation:
            "What is shared: food, recipes, books, plans, shopping, shops, prices and the household's settings. Each device keeps its own name, look, voice, first page and chosen shop.",
        },
        {
          label: "Unlink",
          explanation: "Takes this device out. Its kitchen stays on it. The last device can't be taken out.",
        },
        {
          label: "Delete household",
          explanation:
            "Ends sharing for everybody, for good. Only on the home device, after you type DELETE and the household's name.",
        },
        {
          label: "Household Devices",
          explanation: "All that share this kitchen. The broken chain beside one takes it out.",
        },
        {
          label: "Device Name",
          explanation: "How your other devices call this one. Give each a name that you recognise.",
        },
        {
          label: "Opens On / Used For",
          explanation: "The page that comes first, and what you use this device for. Both hide nothing.",
        },
        {
          label: "Household Connection",
          onlyWith: "pairing-code",
          explanation:
            "Leave it on “Household service”. “Local simulator” is for developers and reaches no other device.",
        },
        {
          label: "Household Service Address",
          onlyWith: "pairing-code",
          explanation: "Leave it empty, unless whoever runs your Provendi gave you one.",
        },
        {
          label: "Household Position",
          onlyWith: "pairing-code",
          explanation: "Whether this is the household home device or a connected one.",
        },
        {
          label: "Detected Device",
          onlyWith: "pairing-code",
          explanation: "Computer, tablet or phone. Provendi finds that out itself.",
        },
        {
          label: "App Version & Updates",
          explanation: "Which version this device has. “Check for updates” looks for a newer one.",
        },
      ],
    },
  ],
  figures: [
    takenFigure(WELCOME, {
      alt: "The setup's welcome on a new device",
      caption: "The setup comes by itself on a new device, once.",
      labels: ["Start the setup", "Leave it for later"],
    }),
    takenFigure(USES, {
      alt: "The setup's question about what the device is used for",
      caption: "Tick what you like: every page stays.",
      labels: ["Tick all at once", "Or choose one or more"],
    }),
    takenFigure(OPENING, {
      alt: "The setup's choice of the page that comes first",
      caption: "The other pages stay at the bottom.",
      labels: ["Choose the page", "Save and go on"],
    }),
    takenFigure(SHARING, {
      alt: "How a device and its household stand, in Devices & Sync",
      caption: "A device that shares its kitchen.",
      labels: ["Share at once", "See what waits", "See what is shared", "Take this device out"],
    }),
    takenFigure(PAIRING, {
      alt: "A device that can create a household or join one",
      caption: "Only one device creates the household. All others join it.",
      labels: ["Choose to share", "Begin a household", "Type the code of the home device", "Join"],
    }),
  ],
};
