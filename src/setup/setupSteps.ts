import type { DeviceProfile, DeviceProfilePatch, DeviceUse } from "../device/deviceProfile";

/** The questions in their order, each with its name in the progress above them. */
const STEPS = {
  welcome: "Start",
  device: "Connect",
  uses: "Uses",
  install: "Install",
  clipwell: "Clipwell",
  connection: "Connect",
  microphone: "Voice",
  ready: "Ready",
} as const;

export type SetupStep = keyof typeof STEPS;

export function listSetupSteps(hasClipwell: boolean): readonly { readonly id: SetupStep; readonly name: string }[] {
  const all = Object.entries(STEPS).map(([id, name]) => ({ id: id as SetupStep, name }));
  return hasClipwell ? all : all.filter(({ id }) => id !== "clipwell");
}

export const CONNECTION_CHOICES = [
  {
    id: "standalone",
    label: "Independent device",
    description: "Keep this device's Provendi records separate. It can still be used for every function.",
  },
  {
    id: "home-base",
    label: "Household home device",
    description: "Create or manage the shared household. This can be a computer, tablet, or phone.",
  },
  {
    id: "household-member",
    label: "Connected household device",
    description: "Join an existing household and choose any combination of cooking, shopping, or scanning.",
  },
] as const;

export type ConnectionChoice = (typeof CONNECTION_CHOICES)[number]["id"];

export function currentChoice({ deploymentMode, role }: DeviceProfile): ConnectionChoice {
  if (deploymentMode === "standalone") return "standalone";
  return role === "home-base" ? "home-base" : "household-member";
}

export function recommendedChoice(profile: DeviceProfile): ConnectionChoice {
  if (profile.linkedHouseholdId) return currentChoice(profile);
  return profile.deviceKind === "desktop" ? "home-base" : "household-member";
}

/** What a device is to its household is settled by creating or joining it. */
export function placeOf(choice: ConnectionChoice, { linkedHouseholdId }: DeviceProfile): DeviceProfilePatch {
  if (linkedHouseholdId && choice !== "standalone") return {};
  return {
    deploymentMode: choice === "standalone" ? "standalone" : "household",
    role: choice === "home-base" ? "home-base" : "full",
  };
}

export const USE_DESCRIPTIONS: Readonly<Record<DeviceUse, string>> = {
  "home-management": "Pantry, recipes, planning, settings, and household management.",
  cooking: "Cook recipes and use timers or voice controls.",
  shopping: "Build lists, shop, process receipts, and receive deliveries.",
  "ingredient-scanning": "Scan products with this device's camera.",
  "recipe-scanning": "Photograph printed recipes with this device's camera.",
};
