/*
 * Draws the wizard: a start button while it is closed, and the guide of the current step while it
 * is open. The place in the walk, the marks and the moves all come from the controller, and the
 * service messages come in as statuses, so the parts here keep no state but the zoomed picture.
 * Each move goes through the controller, which saves it and brings the card back into view by its
 * id. The navigation bar uses the same controller, so the walk can go on from beside a service's
 * own controls.
 */
import { ArrowLeft, ArrowRight, Route } from "lucide-react";
import { useState } from "react";
import { CONNECTION_HELP_FIGURES } from "../../../../help/connectionFigures";
import type { HelpFigure } from "../../../../help/helpContent";
import { HelpFigureView } from "../../../../help/screen/HelpFigureView";
import {
  ModalDialog,
  Notice,
  PrimaryButton,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  SelectField,
} from "../../../../shell/ui";
import { hasHomeWifi } from "../../../../sync/client/homeWifi/appBridge";
import { type ConnectedService, getStepGuide, isService } from "../../walk/connectionWizardSteps";
import { GoogleKeyGuide } from "../gemini/GoogleKeyGuide";
import { OutsideLink } from "../OutsideLink";
import { CONNECTION_WIZARD_GUIDE_ID, type ConnectionWizardController } from "./useConnectionWizard";
import "./walk.css";

/**
 * The controller must be the one given to the navigation bar as well, or the two would show
 * different steps.
 */
type ConnectionWizardCardProps = {
  controller: ConnectionWizardController;
  /** What the cards say of their services. */
  statuses: Readonly<Record<ConnectedService, string>>;
  /**
   * Called from the button under the instructions, and by the Google key guide when it reports
   * that it is ready.
   */
  onShowControls: (service: ConnectedService) => void;
};

/** Leads through all connections. It connects nothing itself: that is done with each service's own controls. */
export function ConnectionWizardCard(props: ConnectionWizardCardProps) {
  // isRemembered alters only the label of the button: open doesn't change the step, so both labels
  // lead to the step the controller holds.
  const { isActive, isRemembered, open } = props.controller;
  return (
    <SectionCard id={CONNECTION_WIZARD_GUIDE_ID} className="pv-connection-guide" tabIndex={-1}>
      <SectionHeader
        icon={<Route />}
        title="Connection Wizard"
        subtitle="All connection guides, one step at a time on this device"
      />
      {isActive ? (
        <OpenGuide {...props} />
      ) : (
        <>
          <p className="pv-body-muted">
            Set up the features you want, check existing connections and continue later. Your individual connection
            controls remain below.
          </p>
          <PrimaryButton onClick={open}>
            {isRemembered ? "Continue wizard" : "Start wizard"} <ArrowRight />
          </PrimaryButton>
        </>
      )}
    </SectionCard>
  );
}

/**
 * The kind of step decides what is drawn. A service adds its current message, the way to its
 * controls and the choice to put it off. The review step adds the list of marks and has a button
 * that closes the walk in place of Continue.
 */
function OpenGuide({ controller, statuses, onShowControls }: ConnectionWizardCardProps) {
  // next takes an optional flag for putting a step off, so the buttons wrap it in a function:
  // passed straight to onClick, it would get the click event as that flag and defer the step.
  const { steps, step, storageWarning, go, next, close } = controller;
  const { purpose, instructions, figures, links } = getStepGuide(step, hasHomeWifi());
  // The place among the steps on offer. At 0 the Back button is disabled, which keeps steps[index
  // - 1] from being read at -1.
  const index = steps.findIndex(({ id }) => id === step);
  return (
    <>
      <div className="pv-toolbar pv-connection-steps">
        <SelectField
          label="Connection step"
          value={step}
          options={steps.map(({ id, title }, place) => [id, `${place + 1}. ${title}`] as const)}
          onChange={go}
        />
        <SecondaryButton onClick={close}>Individual connections</SecondaryButton>
      </div>
      <p>{purpose}</p>
      {isService(step) && (
        <p className="pv-notice pv-tone-info" role="status">
          {statuses[step]}
        </p>
      )}
      <ol className="pv-numbers">
        {instructions.map((instruction) => (
          <li key={instruction}>{instruction}</li>
        ))}
      </ol>
      {isService(step) && (
        <SecondaryButton onClick={() => onShowControls(step)}>Show connection controls below</SecondaryButton>
      )}
      {step === "gemini" && (
        <details className="pv-details">
          <summary>Pictures: get or create your code from Google</summary>
          <div className="pv-details-body">
            <GoogleKeyGuide onReady={() => onShowControls(step)} />
          </div>
        </details>
      )}
      <Pictures key={step} sources={figures} />
      {links.map(({ label, href }) => (
        <OutsideLink key={href} href={href}>
          {label}
        </OutsideLink>
      ))}
      {step === "review" && <ReviewList controller={controller} statuses={statuses} />}
      {storageWarning && (
        <Notice tone="warning">
          This browser could not remember your place. You can continue while this page stays open.
        </Notice>
      )}
      <div className="pv-toolbar">
        <SecondaryButton disabled={index === 0} onClick={() => go(steps[index - 1]!.id)}>
          <ArrowLeft /> Back
        </SecondaryButton>
        {isService(step) && <SecondaryButton onClick={() => next(true)}>Later / not needed</SecondaryButton>}
        {step === "review" ? (
          <PrimaryButton className="pv-grow" onClick={close}>
            Finish walkthrough
          </PrimaryButton>
        ) : (
          <PrimaryButton className="pv-grow" onClick={() => next()}>
            {step === "welcome" ? "Begin" : "Continue"} <ArrowRight />
          </PrimaryButton>
        )}
      </div>
    </>
  );
}

/**
 * Shows the known figures for a step, and a larger view of the one that was picked. The dialog is
 * open exactly while a figure is held in zoomed, so closing it means setting null.
 */
function Pictures({ sources }: { sources: readonly string[] }) {
  // OpenGuide gives this component the step as its key, so another step starts with no zoomed
  // picture and with the details closed.
  const [zoomed, setZoomed] = useState<HelpFigure | null>(null);
  // Keeps the order of the sources and drops those without a figure: of two sources with one
  // known, one figure is left. With none left, the whole block is omitted.
  const figures = sources.flatMap((source) => CONNECTION_HELP_FIGURES.find(({ src }) => src === source) ?? []);
  if (figures.length === 0) return null;
  return (
    <details className="pv-details">
      <summary>Pictures: where to click</summary>
      <div className="pv-details-body pv-connection-pictures">
        {figures.map((figure) => (
          <HelpFigureView key={figure.src} figure={figure} onZoom={setZoomed} />
        ))}
      </div>
      <ModalDialog open={zoomed !== null} title="Connection guide picture" onClose={() => setZoomed(null)}>
        {zoomed && <HelpFigureView figure={zoomed} />}
      </ModalDialog>
    </details>
  );
}

/**
 * Lists the service steps only, leaving out the likes of welcome and review. Each row sets the
 * mark from the walk beside the service's present message, because the two can disagree: a step
 * may be reviewed while its service isn't connected.
 */
function ReviewList({ controller, statuses }: Pick<ConnectionWizardCardProps, "controller" | "statuses">) {
  const { steps, reviewed, deferred, go } = controller;
  const describe = (id: ConnectedService) => {
    // Tested first, so an id that stood in both lists would read as put off.
    if (deferred.includes(id)) return "Later / not needed";
    return reviewed.includes(id) ? "Reviewed" : "Not reviewed";
  };
  return (
    <>
      <p className="pv-body-muted">
        Reviewed means you went through the guide. It does not prove sign-in, photo reading or synchronization
        succeeded. Reopen a step and check its current service message before relying on a feature.
      </p>
      <ul className="pv-list">
        {steps.map(
          ({ id, title }) =>
            isService(id) && (
              <li key={id} className="pv-row">
                <span className="pv-row-text">
                  <strong>{title}</strong>
                  <small>
                    Walkthrough: {describe(id)}. {statuses[id]}
                  </small>
                </span>
                <SecondaryButton className="pv-compact" aria-label={`Review ${title}`} onClick={() => go(id)}>
                  Review
                </SecondaryButton>
              </li>
            ),
        )}
      </ul>
    </>
  );
}

/** The way on, at the end of the service's own controls. */
export function ConnectionWizardNavBar({ controller }: { controller: ConnectionWizardController }) {
  // showGuide only scrolls back to the card and leaves the step alone, while next moves the walk
  // on and then shows the card.
  const { isActive, step, next, showGuide } = controller;
  // Outside an active walk, or on a step that belongs to no service, there are no controls to
  // return from.
  if (!isActive || !isService(step)) return null;
  return (
    <nav className="pv-toolbar" aria-label="Continue connection wizard">
      <SecondaryButton onClick={showGuide}>Back to guide</SecondaryButton>
      <SecondaryButton onClick={() => next(true)}>Later / not needed</SecondaryButton>
      <PrimaryButton className="pv-grow" onClick={() => next()}>
        Continue <ArrowRight />
      </PrimaryButton>
    </nav>
  );
}
