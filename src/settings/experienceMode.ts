import { isOneOf } from "../base/guards";

/** How much the app decides by itself. */
export type ExperienceMode = "basic" | "advanced";

export interface ExperienceModeOption {
  value: ExperienceMode;
  label: string;
  description: string;
}

export const EXPERIENCE_MODE_OPTIONS: readonly ExperienceModeOption[] = [
  {
    value: "basic",
    label: "Basic",
    description:
      "Provendi makes safe routine choices automatically when that automation is available. You can edit the result afterwards.",
  },
  {
    value: "advanced",
    label: "Advanced",
    description: "Provendi shows the full review and control workflow.",
  },
];

/** For kitchens that were in use before there was a choice. */
const EXPERIENCE_MODE_FALLBACK: ExperienceMode = "advanced";

export function normalizeExperienceMode(
  value: unknown,
  fallback: ExperienceMode = EXPERIENCE_MODE_FALLBACK,
): ExperienceMode {
  return isOneOf(value, ["basic", "advanced"]) ? value : fallback;
}

export function getExperienceModeOption(value: unknown): ExperienceModeOption {
  return EXPERIENCE_MODE_OPTIONS.find((option) => option.value === value) ?? EXPERIENCE_MODE_OPTIONS[0]!;
}
