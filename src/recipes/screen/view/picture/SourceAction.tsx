import { ExternalLink, ImageIcon, Play } from "lucide-react";
import { SecondaryButton } from "../../../../shell/ui";
import type { RecipeOrigin } from "./useRecipeOrigin";

type SourceActionProps = {
  origin: RecipeOrigin;
  className?: string;
  onPlay: () => void;
  /** A press on a link that opens elsewhere. */
  onLeave?: () => void;
};

/** The way to the recipe's video or page. */
export function SourceAction({ origin: { link, embedUrl }, className, onPlay, onLeave }: SourceActionProps) {
  if (!link) return null;
  const labels = { className, title: link.title, "aria-label": link.title };
  if (embedUrl) {
    return (
      <SecondaryButton {...labels} onClick={onPlay}>
        <Play />
        {link.menuLabel}
      </SecondaryButton>
    );
  }
  return (
    <a
      {...labels}
      className={`pv-action-button pv-action-button-secondary ${className ?? ""}`}
      href={link.url}
      target="_blank"
      rel="noopener noreferrer"
      onClick={onLeave}
    >
      <ExternalLink />
      {link.menuLabel}
    </a>
  );
}

type PhotosActionProps = { title: string; className?: string; onOpen: () => void };

/** The way to the photos of the page that the recipe was read from. */
export function PhotosAction({ title, className, onOpen }: PhotosActionProps) {
  return (
    <SecondaryButton className={className} title={`Open original scanned recipe photo for ${title}`} onClick={onOpen}>
      <ImageIcon />
      See original photo
    </SecondaryButton>
  );
}
