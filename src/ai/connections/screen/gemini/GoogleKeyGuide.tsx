/*
 * Tells a user, in three numbered steps with pictures, how to get a Gemini key from Google and
 * bring it back to the paste box. The main section holds the usual path, and two folded parts
 * below it add a longer walk-through and help for when no key turns up. Nothing here keeps state
 * or handles the code itself: links lead out to the addresses in GOOGLE_PAGES, and the button that
 * calls onReady leads back. Provendi's own controls are named in the text, so those names must
 * match the paste step.
 */
import { PrimaryButton } from "../../../../shell/ui";
import { OutsideLink } from "../OutsideLink";
import {
  GeminiPasteLocationFigure,
  GoogleCopyControlFigure,
  GoogleCreateKeyFigure,
  GoogleWelcomeChoiceFigure,
} from "./googleFigures";
import { GOOGLE_PAGES } from "./googlePages";
import { StepHeading } from "./StepHeading";

/** For whoever has no code from Google yet. */
export function GoogleKeyGuide({ onReady }: { onReady: () => void }) {
  // StepHeading takes the focus once when this guide mounts, so a screen reader starts at its
  // title. The third step uses GoogleCopyControlFigure twice because the key can appear in two
  // layouts: firstUse draws the welcome page, and the folded one draws the list of keys.
  // GeminiPasteLocationFigure comes last since it shows Provendi's screen, where that step ends.
  // The explicit spaces at line ends are needed because JSX drops the whitespace around a line
  // break, and words would otherwise run into the links and bold names.
  return (
    <section className="pv-stack" aria-label="Get your Google code">
      <div>
        <StepHeading>Get your code from Google</StepHeading>
        <p className="pv-body-muted">
          This guide is optional. If you have copied your code already, return and paste it.
        </p>
      </div>
      <ol className="pv-numbers">
        <li>
          <strong>Open Google and check the account.</strong> Open{" "}
          <OutsideLink href={GOOGLE_PAGES.keys}>Google AI Studio</OutsideLink> and make sure that it shows the Google
          account you want to use: it may have picked another one.
        </li>
        <li>
          <strong>Let Google prepare the code.</strong> If Google asks “What brings you to Google AI Studio?”, choose{" "}
          <strong>Develop with Gemini API</strong> and then <strong>Continue</strong>. Google may create your first
          project and code by itself. Only you can read and accept its terms.
          <GoogleWelcomeChoiceFigure />
        </li>
        <li>
          <strong>Copy once, then return to Provendi.</strong> When “Make your first API call” shows “Your API key”,
          select <strong>Copy key</strong>. Otherwise open <strong>API Keys</strong> and use the copy button beside the
          key you want to use. Back here, tick the permission, paste into “Code from Google” and select{" "}
          <strong>ENTER</strong>.
          <GoogleCopyControlFigure firstUse />
          <details className="pv-details">
            <summary>My Google page shows a list of keys instead</summary>
            <div className="pv-details-body">
              <GoogleCopyControlFigure />
            </div>
          </details>
          <GeminiPasteLocationFigure />
        </li>
      </ol>
      <PrimaryButton fullWidth onClick={onReady}>
        Return to paste code
      </PrimaryButton>
      <FirstTimeInstructions />
      <NoKeyInstructions />
      <div className="pv-card-subtitle">
        <p>
          Google decides who may use Gemini, how much, and what it costs. This guide needs no paid billing and promises
          no free use. Neither a sign-in nor a visible key shows that photos can be read: Provendi checks the saved
          connection after you paste the code.
        </p>
        <p>
          You may save a key here that another of your devices uses; they share the project's allowance. Don't paste the
          private desktop file of the separate Google photo reader.
        </p>
      </div>
    </section>
  );
}

/**
 * Goes over the same path as the guide's three steps in more detail. The third and fourth items
 * are alternatives, not a sequence: whoever copies the key on the “Make your first API call” page
 * can skip the fourth, and both ways meet again at the fifth.
 */
function FirstTimeInstructions() {
  // Without an open attribute the browser starts this part folded and remembers by itself whether
  // it was opened, so no React state is needed.
  return (
    <details className="pv-details">
      <summary>Full first-time instructions</summary>
      <div className="pv-details-body">
        <ol className="pv-numbers">
          <li>
            Check the account name in Google AI Studio's menu. Use <strong>Switch account</strong> if it is the wrong
            one. You can look at your account by itself in your{" "}
            <OutsideLink href={GOOGLE_PAGES.account}>Google Account</OutsideLink>.
          </li>
          <li>
            If Google asks what brings you there, choose <strong>Develop with Gemini API</strong> and{" "}
            <strong>Continue</strong>. Read the terms yourself: Provendi cannot accept them for you.
          </li>
          <li>
            “Make your first API call” shows a masked key under “Your API key”. Select <strong>Copy key</strong>. You
            needn't run the example code, download a skill or make a call.
          </li>
          <li>
            Or choose <strong>Continue to AI Studio</strong> and open <strong>API Keys</strong>. You may find “Default
            Gemini API Key” under “Default Gemini Project”. Copy that key; you need no other project or key.
          </li>
          <li>
            Return to Provendi, where the box for the code is ready. On Android, touch and hold it and choose{" "}
            <strong>Paste</strong>. On Windows, use <strong>Paste code</strong>, or right-click and choose{" "}
            <strong>Paste</strong>. Then select <strong>ENTER</strong> once and wait for the check.
          </li>
        </ol>
        <p className="pv-card-subtitle">
          The pictures are examples, and names may differ. Keep the code private, and copy nothing else between copying
          and pasting it.
        </p>
      </div>
    </details>
  );
}

/**
 * The order runs from the lightest remedy to the last resort: another account, then an imported
 * project, then a new key. The first two can bring an existing key into view and make a new one
 * needless, so creating must stay behind them.
 */
function NoKeyInstructions() {
  // The pictures sit in a second, inner fold, so opening the help shows the written steps first.
  // Both kinds must be names in GOOGLE_CREATE_KEY_FIGURES, which the type of the kind prop
  // enforces.
  return (
    <details className="pv-details">
      <summary>No key appeared, or I already use Google Cloud</summary>
      <div className="pv-details-body">
        <ol className="pv-numbers">
          <li>An empty list can mean that another account is selected. Check the account first.</li>
          <li>
            If your project is missing, open{" "}
            <OutsideLink href={GOOGLE_PAGES.projects}>Google's Projects page</OutsideLink>, choose{" "}
            <strong>Import projects</strong>, look for its name or exact project ID, and choose <strong>Import</strong>.
            A project marked “Imported” needs nothing more.
          </li>
          <li>
            Only if there is no key that you can use, choose <strong>Create API key</strong>, fill in “Name your key”
            and pick a project under “Choose an imported project”.
          </li>
          <li>
            Choose <strong>Create key</strong>, copy it, return and paste it. If the project is missing or access is
            denied, check the account's rights instead of creating the project again.
          </li>
        </ol>
        <details className="pv-details">
          <summary>See examples of Google's Create API key button</summary>
          <div className="pv-details-body">
            <GoogleCreateKeyFigure kind="empty" />
            <GoogleCreateKeyFigure kind="quick-create" />
            <p className="pv-card-subtitle">
              These pictures show the first button, not the form behind it. Use the controls that Google's page shows
              now.
            </p>
          </div>
        </details>
        <OutsideLink href={GOOGLE_PAGES.instructions}>Google's official key and project instructions</OutsideLink>
      </div>
    </details>
  );
}
