import { useState } from "react";
import { messageOf } from "../../base/errors";
import { ModalDialog, PrimaryButton, SecondaryButton, TextField } from "../../shell/ui";
import { requestRecipeImport } from "../drafts/importRoute";
import { findTypedWebLink } from "../sharedPage";
import { isOnVideoSite, isVideoAddress } from "../video/videoLinks";
import { ImportStatus, type ImportWork } from "./ImportStatus";

interface LinkKind {
  readonly title: string;
  readonly about?: string;
  readonly label: string;
  readonly placeholder: string;
  readonly reading: string;
  readonly failed: string;
  /** Why a link can't be imported this way. */
  readonly refuse: (url: URL | undefined) => string | undefined;
  readonly describe: (link: string) => object;
}

const RECIPE_PAGE: LinkKind = {
  title: "Import Recipe URL",
  about: "Paste the address of a written recipe page. Provendi will open an editable Import Review before saving it.",
  label: "Recipe page link",
  placeholder: "https://example.com/recipes/lemon-cake",
  reading: "Reading the recipe page...",
  failed: "The recipe page could not be imported.",
  refuse(url) {
    if (!url) return "Enter a valid recipe website link.";
    return isOnVideoSite(url) ? "Use Import YouTube Video for a YouTube recipe." : undefined;
  },
  describe: (link) => ({ sourceType: "website", sourceUrl: link, pageUrl: link }),
};

const VIDEO: LinkKind = {
  title: "Import YouTube Recipe",
  label: "YouTube video link",
  placeholder: "https://www.youtube.com/watch?v=...",
  reading: "Checking the video description and linked recipe...",
  failed: "The YouTube recipe could not be imported.",
  refuse: (url) => (url && isVideoAddress(url) ? undefined : "Enter a valid YouTube video link."),
  describe: (link) => ({ sourceType: "youtube", sourceUrl: link, videoUrl: link }),
};

type LinkImportDialogProps = { onClose: () => void; onImported: (draftId: string) => void };

export const ImportRecipeUrlDialog = (props: LinkImportDialogProps) => (
  <LinkImportDialog kind={RECIPE_PAGE} {...props} />
);
export const ImportRecipeVideoDialog = (props: LinkImportDialogProps) => <LinkImportDialog kind={VIDEO} {...props} />;

function LinkImportDialog({ kind, onClose, onImported }: LinkImportDialogProps & { kind: LinkKind }) {
  const [typed, setTyped] = useState("");
  const [work, setWork] = useState<ImportWork>();
  const isTyped = typed.trim() !== "";

  const submit = async () => {
    if (!isTyped || work?.isBusy) return;
    const link = findTypedWebLink(typed);
    const refusal = kind.refuse(link ? new URL(link) : undefined);
    if (refusal) return setWork({ message: refusal });
    setWork({ isBusy: true, message: kind.reading });
    try {
      onImported(await requestRecipeImport(kind.describe(link), kind.failed));
    } catch (error) {
      setWork({ message: messageOf(error, kind.failed) });
    }
  };

  return (
    <ModalDialog
      open
      title={kind.title}
      closeDisabled={work?.isBusy}
      onClose={onClose}
      footer={({ requestClose }) => (
        <>
          <SecondaryButton disabled={work?.isBusy} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton disabled={!isTyped} loading={work?.isBusy} loadingLabel="Importing recipe" onClick={submit}>
            Import
          </PrimaryButton>
        </>
      )}
    >
      {kind.about && <p className="pv-body-muted">{kind.about}</p>}
      <TextField
        label={kind.label}
        inputMode="url"
        autoComplete="off"
        data-dialog-initial-focus=""
        placeholder={kind.placeholder}
        disabled={work?.isBusy}
        value={typed}
        onKeyDown={(event) => {
          if (event.key === "Enter" && !event.nativeEvent.isComposing) submit();
        }}
        onChange={(text) => {
          setTyped(text);
          setWork(undefined);
        }}
      />
      <ImportStatus work={work} />
    </ModalDialog>
  );
}
