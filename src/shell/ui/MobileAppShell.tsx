import { type ReactNode, useEffect } from "react";
import { followTouch } from "./followTouch";
import { keepPlaces } from "./place";
import { AnimatedStartup, StartupCard, type StartupPhase } from "./startup";

type StartupExperience = "standard" | "animated";

export type MobileAppShellProps = {
  children?: ReactNode;
  /** Null while it isn't known: the page then looks as its document does. */
  theme?: string | null;
  deviceLayout?: "phone" | "tablet" | "desktop";
  /** False until the page has mounted; the recovery script in the document waits for it. */
  clientMounted?: boolean;
  /** False while the kitchen is being prepared: the page stands under a start-up screen and takes no input. */
  interactive?: boolean;
  startupMessage?: string;
  startupDetail?: string;
  startupExperience?: StartupExperience;
  startupPlaying?: boolean;
  startupPhase?: StartupPhase;
  startupReady?: boolean;
};

/** The page frame around everything: it carries theme and device layout, and the start-up screen. */
export function MobileAppShell({
  children,
  theme = "fresh",
  deviceLayout = "phone",
  clientMounted = true,
  interactive = true,
  startupMessage = "Starting Provendi...",
  startupDetail = "Please wait while your kitchen is prepared.",
  startupExperience = "standard",
  startupPlaying = false,
  startupPhase = "sequence",
  startupReady = false,
}: MobileAppShellProps) {
  useEffect(keepPlaces, []);
  useEffect(followTouch, []);
  return (
    <main
      className="pv-page"
      data-theme={theme}
      data-device-layout={deviceLayout}
      data-provendi-client-mounted={clientMounted}
      data-provendi-hydrated={interactive}
      aria-busy={interactive ? undefined : true}
    >
      <div className="pv-mobile-surface">{children}</div>
      {!interactive && startupExperience === "animated" && (
        <AnimatedStartup phase={startupPhase} playing={startupPlaying} ready={startupReady} />
      )}
      {!interactive && startupExperience !== "animated" && (
        <StartupCard message={startupMessage} detail={startupDetail} />
      )}
    </main>
  );
}
