export const GOOGLE_PAGES = {
  keys: "https://aistudio.google.com/apikey",
  projects: "https://aistudio.google.com/projects",
  account: "https://myaccount.google.com/",
  instructions: "https://ai.google.dev/gemini-api/docs/api-key",
} as const;

/** What this window knows of its place on the screen. */
interface WindowArea {
  readonly innerWidth: number;
  readonly innerHeight: number;
  readonly outerHeight: number;
  readonly screenX: number;
  readonly screenY: number;
}

interface Placement {
  /** How wide the dialog stands beside Google's window, where there is room for both. */
  readonly panelWidth: number | undefined;
  /** The features of Google's window. */
  readonly features: string;
}

/** Google's window and the dialog, side by side. */
export function placeGoogleWindow(area: WindowArea): Placement {
  const width = Math.max(area.innerWidth || 1024, 320);
  const height = Math.max(area.innerHeight || 700, 320);
  const bars = Math.max(area.outerHeight - area.innerHeight, 0) || 0;
  const panelWidth = width >= 1100 ? clamp(Math.round(width * 0.4), 440, 600) : undefined;
  const sizes = {
    width: panelWidth ? Math.min(1040, width - panelWidth - 64) : Math.min(900, width - 32),
    height: clamp(height - 40, 280, 840),
    left: Math.round((area.screenX || 0) + 16),
    top: Math.round((area.screenY || 0) + bars + 16),
  };
  const places = Object.entries(sizes).map(([name, size]) => `${name}=${size}`);
  return {
    panelWidth,
    features: ["popup=yes", ...places, "resizable=yes,scrollbars=yes,noopener,noreferrer"].join(),
  };
}

function clamp(value: number, least: number, most: number): number {
  return Math.min(Math.max(value, least), most);
}
