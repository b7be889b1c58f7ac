/*
 * Builds the text of a support request from two choices and copies it to the clipboard, sending
 * nothing itself. The draft is worked out anew at each render, so it can't differ from the choices
 * shown. Both choices are locked while copying, and the note below the button tells how the last
 * copy went.
 */
import { useState } from "react";
import { SecondaryButton, SelectField } from "../../../../shell/ui";

const ADVANCED_READER_PROVIDERS = [
  "Poe",
  "ChatGPT",
  "Claude",
  "Gemini",
  "OpenRouter",
  "Grok",
  "Perplexity",
  "DeepSeek",
  "Microsoft Copilot",
  "Meta AI",
  "Doubao",
  "Qwen",
  "Other provider",
];
const ADVANCED_READER_KINDS = ["Recipe photos", "Product photos", "Till slips"];

/**
 * Puts a prompt with an empty value before the options, each of which serves as its own label:
 * ["Till slips"] with "Choose a reader" gives ["", "Choose a reader"], then ["Till slips", "Till
 * slips"].
 */
const withChoice = (choice: string, options: readonly string[]) =>
  [["", choice], ...options.map((option) => [option, option] as const)] as const;

/** Writes the request for help with another reader. The user sends it. */
export function ReaderRequest({ address }: { address: string }) {
  const [provider, setProvider] = useState("");
  const [kind, setKind] = useState("");
  const [isCopying, setCopying] = useState(false);
  const [note, setNote] = useState("");
  // Empty until both are chosen; going back to either prompt takes the draft, its button and the
  // note away.
  const request = provider && kind ? writeRequest(provider, kind) : "";
  // Wraps a setter so that a new choice also clears the note, which spoke of the earlier draft.
  const choose = (save: (value: string) => void) => (value: string) => {
    save(value);
    setNote("");
  };

  async function copy(): Promise<void> {
    setCopying(true);
    setNote("Copying your setup request.");
    try {
      await navigator.clipboard.writeText(request);
      setNote(`Copied. Paste the request into an email to ${address}.`);
    } catch {
      // Lands here when the browser refuses the write or has no clipboard object; the read-only
      // draft can still be selected by hand.
      setNote("Select and copy the text in Request draft, then paste it into your email.");
    }
    setCopying(false);
  }

  return (
    <>
      <p>Choose a provider and a reader to prepare a setup request for Provendi support.</p>
      <div className="pv-field-pairs">
        <SelectField
          label="Provider"
          value={provider}
          options={withChoice("Choose a provider", ADVANCED_READER_PROVIDERS)}
          disabled={isCopying}
          onChange={choose(setProvider)}
        />
        <SelectField
          label="Reader"
          value={kind}
          options={withChoice("Choose a reader", ADVANCED_READER_KINDS)}
          disabled={isCopying}
          onChange={choose(setKind)}
        />
      </div>
      {request && (
        <>
          <p>
            Review the request, then copy it into an email to <strong>{address}</strong>.
          </p>
          <label className="pv-field">
            <span>Request draft</span>
            <textarea className="pv-input" rows={7} readOnly value={request} />
          </label>
          <SecondaryButton loading={isCopying} loadingLabel="Copying request" onClick={copy}>
            Copy request
          </SecondaryButton>
          {note && <p role="status">{note}</p>}
        </>
      )}
    </>
  );
}

function writeRequest(provider: string, kind: string): string {
  // A browser that names neither system, such as one on macOS, is given as "Web browser".
  const platform = /android/i.test(navigator.userAgent)
    ? "Android"
    : /windows/i.test(navigator.userAgent)
      ? "Windows"
      : "Web browser";
  return [
    "Subject: Help connecting an advanced reader",
    "",
    "Hello Provendi Support, please help me set up this reader.",
    `Provider: ${provider}`,
    `Reader: ${kind}`,
    `Platform: ${platform}`,
  ].join("\n");
}
