/*
 * Shows the state of the Poe connection, the buttons that change it and a tick for each kind of
 * photo. All state lives in usePoeReader, whose result is passed whole to the buttons and to the
 * sentence in the status line. A click goes to act, check or enable there, and the changed state
 * comes back through the next render. Ticks can outlive the connection, so what is shown depends
 * on both the status and the enabled kinds.
 */
import { SecondaryButton, TickField } from "../../../../shell/ui";
import { POE_READER_KINDS, type PoeReaderKind, type PoeReaderStatus } from "../../../accounts/poe/poeReader";
import { OutsideLink } from "../OutsideLink";
import { type PoeAction, usePoeReader } from "./usePoeReader";

const POE_READER_KIND_LABELS: Readonly<Record<PoeReaderKind, string>> = {
  recipe: "Recipe photos",
  product: "Product photos",
  receipt: "Till slips",
};
const POE_KEYS = "https://poe.com/api/keys";

type PoeReader = ReturnType<typeof usePoeReader>;

/** The user's own Poe account, and which photos it reads on this device. */
export function PoeReaderSection({ first }: { first: PoeReaderStatus | undefined }) {
  const reader = usePoeReader(first);
  const { status, enabledKinds, action, hasFailed } = reader;
  // A failed check keeps the last status, but it no longer counts as connected: kinds that are off
  // can't be turned on until the failure is cleared.
  const isConnected = status?.connected === true && !hasFailed;
  // With a kind still enabled the section stays even where Poe is unsupported, or there would be
  // no tick left to turn it off.
  if (status?.supported === false && enabledKinds.length === 0) return null;
  return (
    <section className="pv-stack" aria-label="Poe Gemma photo reader">
      <div>
        <strong>Poe Gemma photo reader</strong>
        <p role="status">{describe(reader)}</p>
      </div>
      <PoeActions reader={reader} />
      {(isConnected || enabledKinds.length > 0) && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset draws its name over the line above
        <div className="pv-part" role="group" aria-label="Use Poe Gemma on this device for">
          <p>Use Poe Gemma on this device for</p>
          {POE_READER_KINDS.map((kind) => {
            const isEnabled = enabledKinds.includes(kind);
            return (
              <TickField
                key={kind}
                label={POE_READER_KIND_LABELS[kind]}
                checked={isEnabled}
                // Whatever has become of the connection, it can always be turned off.
                disabled={action !== undefined || (!isConnected && !isEnabled)}
                onChange={(isWanted) => reader.enable(kind, isWanted)}
              />
            );
          })}
          <p className="pv-card-subtitle">
            Provendi checks the price is zero before sending selected photos to Poe. Review the result before saving.
          </p>
        </div>
      )}
      {status?.supported && (
        <p className="pv-card-subtitle">
          Choose a short key expiry when signing in. Disconnecting removes the connection from this device. To revoke
          the key in your Poe account, open <OutsideLink href={POE_KEYS}>Poe API keys</OutsideLink>.
        </p>
      )}
    </section>
  );
}

function PoeActions({ reader }: { reader: PoeReader }) {
  const { status, action, hasFailed, act, check } = reader;
  // While a sign-in waits, cancel is the only one of the three actions on offer, even if the
  // status also says connected.
  const isWaiting = status?.authorization?.status === "waiting";
  // Any running action disables each button drawn here, while only the button of that action shows
  // its loading label.
  const draw = (wanted: PoeAction, label: string, loadingLabel: string) => (
    <SecondaryButton
      disabled={action !== undefined}
      loading={action === wanted}
      loadingLabel={loadingLabel}
      onClick={() => act(wanted)}
    >
      {label}
    </SecondaryButton>
  );
  return (
    <>
      {status?.supported && !isWaiting && !status.connected && draw("connect", "Connect Poe", "Opening Poe…")}
      {isWaiting && draw("cancel", "Cancel Poe sign-in", "Cancelling…")}
      {status?.connected && !isWaiting && draw("disconnect", "Disconnect Poe", "Disconnecting…")}
      {hasFailed && <SecondaryButton onClick={check}>Check Poe connection</SecondaryButton>}
    </>
  );
}

/**
 * The order of the tests decides which sentence wins. A note from the last action or choice hides
 * the rest, and a failed check hides the older status. A failed sign-in on a device that is still
 * connected reads as connected, since that test comes first.
 */
function describe({ status, note, hasFailed }: PoeReader): string {
  const { status: signIn, message } = status?.authorization ?? {};
  if (note) return note;
  if (hasFailed) return "Provendi could not check the Poe connection. Try checking again.";
  if (signIn === "waiting") return "Finish signing in with Poe in your browser, then return to Provendi.";
  if (status?.connected) return "Poe Gemma is connected on this device.";
  if (signIn === "failed") return message || "Poe sign-in could not finish. Try connecting again.";
  if (!status) return "Checking Poe Gemma availability…";
  return status.supported ? "Poe Gemma is disconnected." : "Poe Gemma is unavailable in this copy of Provendi.";
}
