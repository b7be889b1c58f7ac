import { useStore } from "zustand";
import { layerPart, type PagePart, screenPart } from "../shell/pagePart";
import { LEGACY_STORAGE_KEYS, STORAGE_KEYS } from "../storage/keys";
import { withStoredData } from "../storage/withStoredData";
import { DEFAULT_SETTINGS, migrateLegacySettings, readSettingsRecords } from "./settings";

const UNREADABLE = { title: "Settings could not be read.", message: "Check what you exclude under Recipes." };

/** The choices of household and device, which every screen reads. */
export const settingsPart: PagePart = {
  records: [
    {
      empty: { settings: DEFAULT_SETTINGS },
      keys: [STORAGE_KEYS.householdSettings, STORAGE_KEYS.deviceSettings, LEGACY_STORAGE_KEYS.combinedSettings],
      when: "start",
      load: async () => ({ default: () => ({ settings: readSettingsRecords().merged }) }),
    },
  ],
  notices: [
    layerPart({
      id: "settings-unreadable",
      load: () => import("../shell/ui/UnreadableRecords"),
      useProps: (page) => (useStore(page.data, (data) => data.settings.exclusionsToCheck) ? UNREADABLE : null),
    }),
  ],
  screens: [
    screenPart({
      id: "settings",
      load: () => import("./screen/SettingsScreen"),
      useProps: (page) => ({
        page,
        settings: useStore(page.data, (data) => data.settings),
        target: useStore(page.route, (route) => route.settingsTarget),
        cameFromCamera: useStore(page.route, (route) => route.settingsReturnToCameraScreen !== null),
        onClose: () => page.goBack(),
      }),
    }),
  ],
  settings: () => import("./screen/globalRows"),
  upkeep: [{ stage: "move", run: keepFirstSettings }],
  backup: () => import("./backup"),
};

/**
 * A device without settings counts as new only until it holds anything else. So its first ones are stored early, or
 * the first ingredient would turn a beginner's experience into the advanced one.
 */
async function keepFirstSettings(): Promise<void> {
  await withStoredData(() => {
    const { household, device } = readSettingsRecords();
    if (household.status === "missing" || device.status === "missing") migrateLegacySettings();
  });
}
