import "./scanNews.css";
import { X } from "lucide-react";
import { noteRecipeNewsSeen } from "../../import/queue/captureAnswers";
import { IconButton, PrimaryButton } from "../../shell/ui";
import type { ScanNews } from "../scanNews";

export interface ScanNewsNoticeProps {
  readonly news: ScanNews;
  readonly onOpen: () => void;
  readonly onClose: () => void;
}

/** Tells whoever has gone on to something else what became of a scan. */
export default function ScanNewsNotice({ news, onOpen, onClose }: ScanNewsNoticeProps) {
  const close = () => {
    onClose();
    // It would only come once more.
    noteRecipeNewsSeen(news.view.captureId).catch(() => undefined);
  };
  return (
    <div className="pv-notice pv-tone-info pv-scan-news" role="status">
      <p>{news.text}</p>
      <PrimaryButton className="pv-compact" onClick={onOpen}>
        Check recipe
      </PrimaryButton>
      <IconButton aria-label="Close" title="Close" onClick={close}>
        <X />
      </IconButton>
    </div>
  );
}
