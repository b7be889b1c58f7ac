/*
 * Provides the rows of the Global group. Three are plain choices between fixed options; the
 * servings have a component of their own, because a typed number must be brought into its bounds
 * before it is saved.
 */
import { EXPERIENCE_MODE_OPTIONS, getExperienceModeOption } from "../experienceMode";
import { clampRecipeServings, MAX_RECIPE_SERVINGS, MIN_RECIPE_SERVINGS } from "../householdSettings";
import { choiceSetting } from "./fields";
import { SettingNumber, SettingRow } from "./SettingRow";
import type { SettingProps, SettingRows } from "./settingsGroups";

/**
 * Each pair is the stored value and its label. The order here is the order in the list.
 */
const THEMES = [
  ["fresh", "Fresh"],
  ["dark-kitchen", "Dark Kitchen"],
  ["high-contrast", "High Contrast"],
] as const;

const UNITS = [
  ["original", "Original"],
  ["standard", "Standard"],
  ["metric", "Metric"],
  ["imperial", "Imperial"],
] as const;

const globalRows: SettingRows = {
  global: {
    "provendi-mode": choiceSetting(
      "experienceMode",
      EXPERIENCE_MODE_OPTIONS.map(({ value, label }) => [value, label] as const),
      (mode, label) => `${label} mode selected on this device. ${getExperienceModeOption(mode).description}`,
    ),
    appearance: choiceSetting("appearanceTheme", THEMES, (_, label) => `Appearance set to ${label}.`),
    units: choiceSetting("unitSystem", UNITS, (system) => `Units set to ${system}.`),
    "default-servings": DefaultServings,
  },
};
export default globalRows;

function DefaultServings({ item, settings, save }: SettingProps) {
  return (
    <SettingRow {...item}>
      <SettingNumber
        label={item.label}
        saved={settings.defaultRecipeServings}
        min={MIN_RECIPE_SERVINGS}
        max={MAX_RECIPE_SERVINGS}
        onSave={(typed) => {
          // Limited before both the saving and the message, so the two agree: 2000 is saved and
          // announced as 1000, and 2.5 as 3.
          const defaultRecipeServings = clampRecipeServings(typed);
          return save({ defaultRecipeServings }, `Default recipe servings set to ${defaultRecipeServings}.`);
        }}
      />
    </SettingRow>
  );
}
