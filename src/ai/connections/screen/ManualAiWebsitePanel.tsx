import { ClipboardCopy, Download, ExternalLink, Share2, Upload } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { copyText } from "../../../shell/copyText";
import { downloadFile } from "../../../shell/dataTools/downloadFile";
import { openOutsidePage } from "../../../shell/openOutsidePage";
import { PrimaryButton, SecondaryButton, TextAreaField } from "../../../shell/ui";
import { decodeImageDataUrl } from "../../../storage/media/vault/vaultObject";
import { findAnswerObject } from "../../reading/answerForms";
import type { ManualAiWebsite } from "../../reading/manualWebsites";
import { LONGEST_ANSWER } from "../../reading/recipeAnswer";
import { ManualWebsiteFields, useManualWebsite } from "./ManualWebsiteFields";
import "./manualWebsite.css";

type ManualAiWebsitePanelProps = {
  /** What is read, in a word: "recipe". */
  subject: string;
  prompt: string;
  sourceText: string;
  /** The originals, in order. */
  images: readonly string[];
  /** Takes what the website has answered and says what became of it, or throws a sentence for the user. */
  onImportAnswer: (text: string, website: ManualAiWebsite) => string;
  onClose: () => void;
};

/**
 * The way to an answer by hand, for those without a connected account: the question and the photos go out by the user's
 * own clipboard and downloads, and what the website answers is pasted back.
 */
export function ManualAiWebsitePanel(props: ManualAiWebsitePanelProps) {
  const { subject, prompt, sourceText, images, onImportAnswer, onClose } = props;
  const [status, setStatus] = useState("");
  const [pasted, setPasted] = useState("");
  /** The browser doesn't copy, so the user does. */
  const [isCopiedByHand, setCopiedByHand] = useState(false);
  const choice = useManualWebsite(setStatus);
  const { name } = choice.website;
  const hasImages = images.length > 0;
  const source = sourceText.trim();
  const question = source ? `${prompt.trim()}\n\nSOURCE TEXT\n${source}` : prompt.trim();

  /** Every action ends in a sentence. */
  async function act(action: () => string | Promise<string>, fallback: string): Promise<void> {
    try {
      setStatus(await action());
    } catch (error) {
      setStatus(messageOf(error, fallback));
    }
  }

  async function open(): Promise<string> {
    const address = choice.readAddress();
    const copying = copyText(question).then(
      () => " The question was copied.",
      () => {
        setCopiedByHand(true);
        return " Copy the question below.";
      },
    );
    const isOpened = openOutsidePage(address);
    const copied = await copying;
    if (hasImages) download();
    const attach = hasImages ? " Attach the downloaded original image." : "";
    if (!isOpened) return `The browser blocked the ${name} tab. Open it manually.${copied}${attach}`;
    return `${name} opened.${copied}${attach} Paste the complete JSON answer back here when it finishes.`;
  }

  async function copy(): Promise<string> {
    try {
      await copyText(question);
    } catch (error) {
      setCopiedByHand(true);
      throw new Error(`${messageOf(error, "The prepared question could not be copied.")} Copy the question below.`);
    }
    const attached = hasImages ? " after attaching the original image" : "";
    return `The prepared ${subject} question is copied. Paste it into ${name}${attached}.`;
  }

  function download(): string {
    for (const file of toFiles(images, subject)) downloadFile(file, file.name);
    return `${countOf(images.length, "original image was", "original images were")} offered for download.`;
  }

  async function share(): Promise<string> {
    const data = { title: `Provendi ${subject} evidence`, text: question, files: toFiles(images, subject) };
    if (!navigator.canShare?.(data)) {
      return "Sharing files is not supported here. Use Download originals instead.";
    }
    try {
      await navigator.share(data);
    } catch (error) {
      if (error instanceof DOMException && error.name === "AbortError") return "";
      throw error;
    }
    return "The original images and prepared question were opened in the share sheet.";
  }

  function add(): string {
    const answer = findAnswerObject(pasted);
    if (!answer) throw new Error("Copy the whole answer, from the first { to the last }.");
    return onImportAnswer(answer, choice.website);
  }

  const steps = [
    `Open ${name} and sign in there yourself.`,
    `Paste the prepared question${hasImages ? " and attach every downloaded original image" : ""}.`,
    "Copy its complete JSON answer and paste it back below.",
  ];
  return (
    <section className="pv-stack pv-manual-answer" aria-label="Manual AI website cross-check">
      <div className="pv-section-header">
        <h3>Use my AI website manually</h3>
        <SecondaryButton className="pv-compact" onClick={onClose}>
          Close
        </SecondaryButton>
      </div>
      <p className="pv-body-muted">
        You sign in on the provider's own website. Provendi never sees your password, cookies or account, and it cannot
        read the website's answer until you paste it here.
      </p>
      <ManualWebsiteFields choice={choice} />
      <ol className="pv-list pv-steps">
        {steps.map((step, at) => (
          <li key={step} className="pv-row">
            <span className="pv-method-marker">{at + 1}</span>
            <span className="pv-row-text">{step}</span>
          </li>
        ))}
      </ol>
      <div className="pv-cluster">
        <PrimaryButton onClick={() => act(open, "The AI website could not be prepared.")}>
          <ExternalLink />
          Open {name} and prepare
        </PrimaryButton>
        <SecondaryButton onClick={() => act(copy, "The prepared question could not be copied.")}>
          <ClipboardCopy />
          Copy question
        </SecondaryButton>
        {hasImages && (
          <>
            <SecondaryButton onClick={() => act(download, "The original images could not be downloaded.")}>
              <Download />
              Download originals
            </SecondaryButton>
            <SecondaryButton onClick={() => act(share, "The original images could not be shared.")}>
              <Share2 />
              Share originals
            </SecondaryButton>
          </>
        )}
      </div>
      <TextAreaField
        label="Paste the complete JSON answer"
        rows={6}
        maxLength={LONGEST_ANSWER}
        spellCheck={false}
        placeholder="Paste the AI website's JSON answer here…"
        value={pasted}
        onChange={setPasted}
      />
      <PrimaryButton disabled={pasted.trim() === ""} onClick={() => act(add, "The pasted answer could not be read.")}>
        <Upload />
        Add pasted answer
      </PrimaryButton>
      {status && <p role="status">{status}</p>}
      {isCopiedByHand && (
        <TextAreaField
          label="Question"
          rows={8}
          readOnly
          value={question}
          onFocus={({ currentTarget }) => currentTarget.select()}
          onChange={() => {}}
        />
      )}
    </section>
  );
}

const EXTENSIONS = new Map([
  ["image/png", "png"],
  ["image/webp", "webp"],
]);

function toFiles(images: readonly string[], subject: string): File[] {
  return images.map((image, at) => {
    try {
      const { bytes, mimeType } = decodeImageDataUrl(image);
      const name = `provendi-${subject}-${at + 1}.${EXTENSIONS.get(mimeType) ?? "jpg"}`;
      return new File([bytes], name, { type: mimeType });
    } catch (cause) {
      throw new Error(`Original ${subject} image ${at + 1} is not available as a shareable image.`, { cause });
    }
  });
}
