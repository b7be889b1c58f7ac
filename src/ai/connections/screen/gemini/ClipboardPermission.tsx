import { SecondaryButton } from "../../../../shell/ui";
import { StepHeading } from "./StepHeading";

/** Explains the question that the browser asks before a page may read what was copied. */
export function ClipboardPermission({ onPasteByHand }: { onPasteByHand: () => void }) {
  return (
    <>
      <StepHeading>Allow pasting in your browser</StepHeading>
      <p>
        Look near your browser's address bar for the <strong>clipboard message</strong> and choose{" "}
        <strong>Allow</strong> in it.
      </p>
      <figure className="pv-clipboard-example">
        <div role="img" aria-label="Example clipboard permission message with Allow marked">
          <p>See text and images copied to the clipboard</p>
          <p className="pv-clipboard-choices">
            <span>Choose this →</span>
            <b>Allow</b>
            <span>Block</span>
          </p>
        </div>
        <figcaption>Example browser message</figcaption>
      </figure>
      <p>Click Allow in your browser's actual clipboard box.</p>
      <div>
        <SecondaryButton onClick={onPasteByHand}>Paste it myself</SecondaryButton>
        <p className="pv-card-subtitle">Use normal Paste instead, without this permission.</p>
      </div>
    </>
  );
}
