/** The signs of the services, each in a field of 24 by 24. */
const CONNECTION_SERVICE_ICONS = {
  gemini:
    "M11.04 19.32Q12 21.51 12 24q0-2.49.93-4.68.96-2.19 2.58-3.81t3.81-2.55Q21.51 12 24 12q-2.49 0-4.68-.93a12.3 12.3 0 0 1-3.81-2.58 12.3 12.3 0 0 1-2.58-3.81Q12 2.49 12 0q0 2.49-.96 4.68-.93 2.19-2.55 3.81a12.3 12.3 0 0 1-3.81 2.58Q2.49 12 0 12q2.49 0 4.68.96 2.19.93 3.81 2.55t2.55 3.81",
  openrouter:
    "M16.778 1.844v1.919q-.569-.026-1.138-.032-.708-.008-1.415.037c-1.93.126-4.023.728-6.149 2.237-2.911 2.066-2.731 1.95-4.14 2.75-.396.223-1.342.574-2.185.798-.841.225-1.753.333-1.751.333v4.229s.768.108 1.61.333c.842.224 1.789.575 2.185.799 1.41.798 1.228.683 4.14 2.75 2.126 1.509 4.22 2.11 6.148 2.236.88.058 1.716.041 2.555.005v1.918l7.222-4.168-7.222-4.17v2.176c-.86.038-1.611.065-2.278.021-1.364-.09-2.417-.357-3.979-1.465-2.244-1.593-2.866-2.027-3.68-2.508.889-.518 1.449-.906 3.822-2.59 1.56-1.109 2.614-1.377 3.978-1.466.667-.044 1.418-.017 2.278.02v2.176L24 6.014Z",
  "google-drive": "M8.3 2h7.4l8 13.6h-7.4zM7 4.2l3.7 6.3-7 12L0 16.2zM9.8 17.2h13.5l-3.6 6.2H6.2z",
};

export type ConnectionService = keyof typeof CONNECTION_SERVICE_ICONS;

/** Leads to what OpenRouter may cost. */
export const OPENROUTER_COSTS = "openrouter-costs";

/** The service that a text from outside names, if the app knows it. */
export function normalizeConnectionService(value: string | undefined): ConnectionService | null {
  if (value === OPENROUTER_COSTS) return "openrouter";
  return value !== undefined && Object.hasOwn(CONNECTION_SERVICE_ICONS, value) ? (value as ConnectionService) : null;
}

export function ConnectionServiceIcon({ service }: { service: ConnectionService }) {
  return (
    <svg className="lucide pv-solid-icon" viewBox="0 0 24 24" aria-hidden="true">
      <path d={CONNECTION_SERVICE_ICONS[service]} />
    </svg>
  );
}
