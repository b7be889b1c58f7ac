import { DEFAULT_HOME_VISIBILITY, type HomeVisibility } from "../settings/deviceSettings";

type Section = keyof HomeVisibility;
const ALL: Section = "showAllDashboardSections";
const SECTIONS = (Object.keys(DEFAULT_HOME_VISIBILITY) as Section[]).filter((name) => name !== ALL);

/** What Home shows. Whether that is all of it is worked out, whatever was stored. */
export function resolveHomeVisibility(stored: Partial<HomeVisibility>): HomeVisibility {
  const shown = { ...DEFAULT_HOME_VISIBILITY, ...stored };
  return { ...shown, [ALL]: SECTIONS.every((name) => shown[name]) };
}

/** One section switched on or off, or all of them at once. */
export function changeHomeVisibility(
  stored: Partial<HomeVisibility>,
  section: keyof HomeVisibility,
  isOn: boolean,
): HomeVisibility {
  const changed = section === ALL ? Object.fromEntries(SECTIONS.map((name) => [name, isOn])) : { [section]: isOn };
  return resolveHomeVisibility({ ...stored, ...changed });
}
