import "./gemini.css";
import { ClipboardPaste, ShieldCheck } from "lucide-react";
import { useEffect, useId, useRef } from "react";
import { ModalDialog, PrimaryButton, SecondaryButton, TickField } from "../../../../shell/ui";
import { OutsideLink } from "../OutsideLink";
import { ClipboardPermission } from "./ClipboardPermission";
import { GoogleKeyGuide } from "./GoogleKeyGuide";
import { GoogleCopyControlFigure } from "./googleFigures";
import { NOT_GOOGLE_CODE_MESSAGE } from "./googleKeyCode";
import { GOOGLE_PAGES } from "./googlePages";
import { StepHeading } from "./StepHeading";
import { type GeminiConnection, type GeminiConnectionProps, useGeminiConnection } from "./useGeminiConnection";

/** Leads to a code on Google's page and takes it from there, one step at a time. */
export function ConnectGeminiDialog(props: GeminiConnectionProps) {
  const connection = useGeminiConnection(props);
  const { step, busy, isAndroid, supported } = connection;
  return (
    <ModalDialog
      open
      title="Connect Gemini"
      titleReturnsOnClick={false}
      closeDisabled={busy === "checking"}
      sidePanelWidth={connection.panelWidth}
      fitVisualViewport={isAndroid}
      onClose={connection.close}
      footer={<Footer connection={connection} />}
    >
      <div className="pv-stack pv-gemini">
        <p className="pv-card-subtitle" role="note" aria-label="Connection progress">
          {step === "create" ? "Help getting a code" : `Step ${step === "google" ? 1 : 2} of 2`}
        </p>
        {!supported && (
          <p className="pv-field-error" role="alert">
            Open the installed Provendi app and check for updates before connecting Gemini. This copy cannot save an AI
            connection.
          </p>
        )}
        <Step connection={connection} />
      </div>
    </ModalDialog>
  );
}

/** What just happened. It stands where the user looks, above all that folds away. */
function Messages({ connection: { busy, status, error } }: { connection: GeminiConnection }) {
  return (
    <>
      <div role="status" aria-atomic="true" aria-busy={busy !== ""}>
        {status && <p>{status}</p>}
        {busy === "checking" && <p>Please keep this window open until the check finishes.</p>}
      </div>
      {error && (
        <div className="pv-notice pv-tone-danger" role="alert">
          <p>{error}</p>
          <p>Paste the code again below the tick box, or choose Cancel. Your recipes stay as they are.</p>
        </div>
      )}
    </>
  );
}

function Step({ connection }: { connection: GeminiConnection }) {
  const { step, busy } = connection;
  if (busy === "clipboard") {
    return (
      <>
        <ClipboardPermission onPasteByHand={connection.pasteByHand} />
        <Messages connection={connection} />
      </>
    );
  }
  if (busy === "checking") return <CheckingStep connection={connection} />;
  if (step === "google") return <GoogleStep connection={connection} />;
  return (
    <>
      {step === "paste" ? (
        <PasteStep connection={connection} />
      ) : (
        <GoogleKeyGuide onReady={() => connection.goTo("paste")} />
      )}
      <details className="pv-details">
        <summary>Google did not open?</summary>
        <div className="pv-details-body">
          <SecondaryButton onClick={connection.openGoogle}>Open Google window</SecondaryButton>
          <OutsideLink href={GOOGLE_PAGES.keys}>Open Google in a tab</OutsideLink>
        </div>
      </details>
    </>
  );
}

function GoogleStep({ connection }: { connection: GeminiConnection }) {
  return (
    <>
      <StepHeading>Open Google's page</StepHeading>
      <p>
        Click <strong>Open Google</strong>. Choose the Google account you want to use. Read any Google agreement and
        accept only if you agree.
      </p>
      <p className="pv-body-muted">
        First time using Google AI Studio? Google can create your first project and code automatically. If its welcome
        page asks what brings you there, choose <strong>Develop with Gemini API</strong> and then{" "}
        <strong>Continue</strong>.
      </p>
      <PrimaryButton fullWidth onClick={connection.openGoogle}>
        Open Google
      </PrimaryButton>
      <p className="pv-body-muted">
        Copy your code on Google's page, then return here to paste it. If Google shows a code already, use that code.
        Your Google password stays with Google.
      </p>
      <OutsideLink href={GOOGLE_PAGES.instructions}>Google's account and code setup instructions</OutsideLink>
      <SecondaryButton fullWidth onClick={() => connection.goTo("paste")}>
        I already copied my code
      </SecondaryButton>
    </>
  );
}

function PasteStep({ connection }: { connection: GeminiConnection }) {
  const { code, isAllowed, isAndroid, isReady, canPaste } = connection;
  const hint = useId();
  const box = useRef<HTMLInputElement>(null);
  // On Android, the keyboard opens only when the user touches the box.
  useEffect(() => {
    if (canPaste && !isAndroid) box.current?.focus();
  }, [canPaste, isAndroid]);
  return (
    <>
      <StepHeading>Paste your code here</StepHeading>
      <Permission connection={connection} />
      <label className="pv-field">
        <span>Code from Google</span>
        <input
          ref={box}
          className="pv-input pv-hidden-text"
          // Browsers offer to keep what stands in a password's box, and take it to their other devices.
          type={canHideText() ? "text" : "password"}
          autoComplete="off"
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="done"
          aria-describedby={hint}
          disabled={!canPaste}
          value={code}
          onChange={(event) => connection.type(event.target.value)}
          onPaste={(event) => {
            event.preventDefault();
            connection.paste(event.clipboardData.getData("text"));
            if (isAndroid) event.currentTarget.blur();
          }}
          onKeyDown={(event) => {
            if (event.key === "Enter") void connection.connect();
          }}
        />
        <small id={hint}>
          {!isAllowed && "Tick the permission box above first. "}
          {isAndroid ? ANDROID_PASTE_HINT : PASTE_HINT}
        </small>
      </label>
      <Messages connection={connection} />
      {code && !isReady && (
        <p className="pv-field-error" role="alert">
          {NOT_GOOGLE_CODE_MESSAGE}
        </p>
      )}
      <details className="pv-details">
        <summary>Where is Google's copy button?</summary>
        <div className="pv-details-body">
          <p>
            On Google's welcome page, use <strong>Copy key</strong>. In its API Keys list, use the copy button beside
            your code, as shown below.
          </p>
          <GoogleCopyControlFigure firstUse />
          <GoogleCopyControlFigure />
        </div>
      </details>
      <SecondaryButton onClick={() => connection.goTo("create")}>Help getting a code</SecondaryButton>
    </>
  );
}

const PASTE_HINT =
  "Click Paste code to fill this box. Or right-click inside the box and choose Paste. On a phone, touch and hold inside the box, then choose Paste. When the code is in the box, click ENTER to finish.";
const ANDROID_PASTE_HINT =
  "Touch and hold inside this box, then choose Paste. When your code appears, tap ENTER to connect.";

const canHideText = () => CSS.supports("-webkit-text-security", "disc");

function Permission({ connection }: { connection: GeminiConnection }) {
  const { isAllowed, allow } = connection;
  return (
    <div className="pv-notice pv-tone-info" role="note">
      <p>
        Google controls this account's allowance and any charges. Provendi cannot confirm free use or spending limits.
      </p>
      <TickField
        label="I allow Provendi to check and save the code I paste, and use this Google account to read recipe photos, including any charges from Google."
        checked={isAllowed}
        onChange={allow}
      />
      <p className="pv-card-subtitle">
        {isAllowed ? (
          <span>
            Paste the code into the box, then click <b>ENTER</b> to finish.
          </span>
        ) : (
          "Tick this box to prepare the code box."
        )}
      </p>
    </div>
  );
}

function CheckingStep({ connection }: { connection: GeminiConnection }) {
  return (
    <>
      <StepHeading>Connecting Gemini</StepHeading>
      <label className="pv-field">
        <span>Code from Google</span>
        <input className="pv-input" readOnly value="••••••••" />
        <small>Code pasted. It stays hidden.</small>
      </label>
      <Messages connection={connection} />
      <p className="pv-cluster">
        <ShieldCheck />
        Your accepted code stays securely on this device, outside household sync and backups. It is cleared from this
        form after you submit or cancel.
      </p>
    </>
  );
}

function Footer({ connection }: { connection: GeminiConnection }) {
  const { step, busy, isAndroid, isReady, canPaste, goTo } = connection;
  const back = { google: undefined, paste: "google", create: "paste" } as const;
  const before = back[step];
  return (
    <>
      <SecondaryButton disabled={busy === "checking"} onClick={connection.close}>
        Cancel
      </SecondaryButton>
      {before && (
        <SecondaryButton disabled={busy !== ""} onClick={() => goTo(before)}>
          Back
        </SecondaryButton>
      )}
      {step === "paste" &&
        busy !== "checking" &&
        (isReady || isAndroid ? (
          <PrimaryButton disabled={!canPaste || !isReady} onClick={connection.connect}>
            ENTER
          </PrimaryButton>
        ) : (
          <PrimaryButton
            disabled={!canPaste}
            loading={busy === "clipboard"}
            loadingLabel="Waiting for paste…"
            onClick={connection.readClipboard}
          >
            <ClipboardPaste />
            Paste code
          </PrimaryButton>
        ))}
    </>
  );
}
