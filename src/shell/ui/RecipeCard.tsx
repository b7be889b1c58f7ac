import { ChefHat, Heart } from "lucide-react";
import { type ReactNode, useId } from "react";
import { fingerprintCanonicalValue } from "../../base/fingerprint";
import { AvailabilityChip, type ChipTone } from "./chips";
import { joinClasses } from "./classes";
import { FirstLoadingImage } from "./FirstLoadingImage";

type RecipeCardProps = {
  title: string;
  imageUrl?: string;
  availabilityLabel?: string;
  timeLabel?: ReactNode;
  servingsLabel?: ReactNode;
  costLabel?: ReactNode;
  showFavourite?: boolean;
  /** Why the household doesn't cook it. The card turns grey. */
  exclusion?: string | undefined;
  className?: string;
  onClick?: () => void;
  /** A press on the picture alone; the card's own press doesn't hear of it. */
  onImageClick?: () => void;
};

export function RecipeCard({
  title,
  imageUrl,
  availabilityLabel,
  timeLabel,
  servingsLabel,
  costLabel,
  showFavourite = true,
  exclusion,
  className,
  onClick,
  onImageClick,
}: RecipeCardProps) {
  const Card = onClick ? "button" : "article";
  const id = useId();
  return (
    <Card
      type={onClick && "button"}
      className={joinClasses("pv-visual-card pv-recipe-card", exclusion && "pv-visual-card-excluded", className)}
      aria-label={exclusion && `${title}. ${exclusion}`}
      aria-labelledby={exclusion ? undefined : `${id}-text ${id}-picture`}
      title={exclusion}
      onClick={onClick}
    >
      {/* biome-ignore lint/a11y: a shortcut for the pointer; the card's own press is the way by keyboard */}
      <span
        id={`${id}-picture`}
        className="pv-visual-card-image"
        onClick={
          onImageClick &&
          ((event) => {
            event.stopPropagation();
            onImageClick();
          })
        }
      >
        <FirstLoadingImage
          lazy
          candidates={imageUrl ? [imageUrl] : []}
          placeholder={<RecipePlaceholder title={title} />}
        />
        {availabilityLabel && <AvailabilityChip label={availabilityLabel} tone={readinessTone(availabilityLabel)} />}
        {showFavourite && (
          <span className="pv-favourite-marker" aria-hidden="true">
            <Heart />
          </span>
        )}
      </span>
      <span id={`${id}-text`} className="pv-visual-card-body">
        <span className="pv-visual-card-title">{title}</span>
        <span className={joinClasses("pv-visual-card-meta", Boolean(costLabel) && "pv-visual-card-meta-with-cost")}>
          {timeLabel && <span>{timeLabel}</span>}
          {servingsLabel && <span>{servingsLabel}</span>}
          {exclusion && <span>Excluded ingredients</span>}
          {costLabel && <span className="pv-card-cost-label">{costLabel}</span>}
        </span>
      </span>
    </Card>
  );
}

const LINENS = 5;

/** A plate on kitchen linen for a recipe without a photo; the same title always gets the same cloth. */
export function RecipePlaceholder({ title }: { title: string }) {
  const linen = (Number.parseInt(fingerprintCanonicalValue(title).slice(-6), 16) % LINENS) + 1;
  return (
    <span className="pv-visual-card-placeholder" data-linen={linen}>
      <ChefHat />
    </span>
  );
}

/** How good the news is that a label brings. */
export function readinessTone(label: string): ChipTone {
  if (label === "Ready Now") return "success";
  return label.includes("4+") || label.includes("Missing") ? "danger" : "warning";
}
