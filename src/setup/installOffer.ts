import { createStore } from "zustand/vanilla";

/** The browser's own question, which it lets a page ask once. */
export interface InstallPrompt extends Event {
  prompt(): Promise<unknown>;
  readonly userChoice: Promise<{ readonly outcome: "accepted" | "dismissed" }>;
}

interface InstallOffer {
  readonly prompt: InstallPrompt | null;
  /** Installed since the page was opened. */
  readonly installed: boolean;
}

export const installOffer = createStore<InstallOffer>(() => ({ prompt: null, installed: false }));

/** A browser says once that it can install the app, long before anybody asks for it. */
export function followInstallOffer(): () => void {
  const keep = (event: Event) => {
    event.preventDefault();
    installOffer.setState({ prompt: event as InstallPrompt });
  };
  const note = () => installOffer.setState({ prompt: null, installed: true });
  window.addEventListener("beforeinstallprompt", keep);
  window.addEventListener("appinstalled", note);
  return () => {
    window.removeEventListener("beforeinstallprompt", keep);
    window.removeEventListener("appinstalled", note);
  };
}
