import type { ReactNode } from "react";
import { BrandHat, PRODUCT_NAME, PRODUCT_TAGLINE } from "./brand";

export type StartupPhase = "sequence" | "welcome" | "exiting";

export function StartupCard({ message, detail }: { message: string; detail: string }) {
  return (
    <div className="pv-startup-card" role="status" aria-live="polite">
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would announce a form */}
      <div className="pv-startup-logo" role="group" aria-label={`${PRODUCT_NAME}, ${PRODUCT_TAGLINE}`}>
        <span className="pv-startup-wordmark">{PRODUCT_NAME}</span>
        <span className="pv-startup-mark" aria-hidden="true">
          <BrandHat />
        </span>
        <span className="pv-startup-tagline">{PRODUCT_TAGLINE}</span>
      </div>
      <p className="pv-startup-copy">
        <strong>{message}</strong>
        <span>{detail}</span>
      </p>
      <span className="pv-startup-spinner" aria-hidden="true" />
    </div>
  );
}

const PREVIEWS = [
  { caption: "Recipes", image: "/help/04-recipes.png" },
  { caption: "Pantry", image: "/help/02-pantry.png" },
  { caption: "Cook", image: "/help/06-cook.png" },
];

type AnimatedStartupProps = { phase: StartupPhase; playing: boolean; ready: boolean };

export function AnimatedStartup({ phase, playing, ready }: AnimatedStartupProps) {
  return (
    <div
      className={`pv-android-startup pv-android-startup--${phase}`}
      data-ready={ready}
      data-playing={playing}
      role="status"
      aria-live="polite"
    >
      <StartupStage />
      <div className="pv-startup-welcome">
        <strong>Welcome to Provendi!</strong>
        <span>Please wait while we get your kitchen ready.</span>
        <div className="pv-startup-progress" aria-hidden="true">
          <i />
        </div>
      </div>
      <span className="pv-visually-hidden">{spokenStatus(phase, ready)}</span>
    </div>
  );
}

/** What flies past while the app welcomes somebody. */
export function StartupStage({ children }: { children?: ReactNode }) {
  return (
    <div className="pv-startup-stage" aria-hidden="true">
      {children}
      {PREVIEWS.map(({ caption, image }) => (
        <figure key={caption}>
          <img src={image} alt="" />
          <figcaption>{caption}</figcaption>
        </figure>
      ))}
      <img className="pv-startup-hat" src="/onboarding/provendi-chef-hat-3d.png" alt="" />
      <i className="pv-startup-flour" />
    </div>
  );
}

function spokenStatus(phase: StartupPhase, ready: boolean): string {
  if (phase === "sequence") return "Opening Provendi.";
  return ready ? "Your kitchen is ready." : "Please wait while we get your kitchen ready.";
}
