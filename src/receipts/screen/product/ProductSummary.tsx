import { CalendarDays, Check } from "lucide-react";
import { countOf } from "../../../base/text";
import { formatPantryQuantity } from "../../../pantry/itemDisplay";
import { NumberInput, SecondaryButton } from "../../../shell/ui";
import { formatPackageDatesLabel, type PackageDateGroup } from "../../../stock/packageDateGroups";
import { StoredPicture } from "../../../storage/media/screen/StoredPicture";
import type { ProductFacts } from "../../products/productFacts";
import { PantryRow } from "../PantryRow";

type ProductSummaryProps = {
  facts: ProductFacts;
  /** The package's front, or what else was photographed. */
  picture: Blob | undefined;
  packages: string;
  onPackages: (packages: string) => void;
  pantries: readonly (readonly [id: string, name: string])[];
  pantryId: string;
  onPantry: (pantryId: string) => void;
  /** Missing where the household doesn't track dates. */
  onDates: (() => void) | undefined;
  onEdit: () => void;
};

/** What goes into the pantry: everything that is known, and how many of it. */
export function ProductSummary({ facts, picture, packages, onPackages, ...props }: ProductSummaryProps) {
  const { name, ingredient, barcode, isGuess } = facts;
  const size = facts.size!;
  const count = toPackageCount(packages);
  const one = formatPantryQuantity(size.quantity, size.unit).text;
  return (
    <>
      <div className="pv-product">
        {picture && (
          <span className="pv-thumb">
            <StoredPicture picture={picture} alt="" />
          </span>
        )}
        <div>
          <h3>{name}</h3>
          <p className={isGuess ? "pv-tone-warning" : "pv-tone-success"} role="status">
            {isGuess ? (
              "Check unclear details."
            ) : (
              <>
                <Check />
                {facts.isFound ? "Product found" : "Product analysis complete"}
              </>
            )}
          </p>
        </div>
      </div>
      <div className="pv-stock-amount">
        <label>
          <span>Number of packages</span>
          <span>
            <NumberInput
              className="pv-input"
              inputMode="numeric"
              aria-label="Number of packages"
              min={1}
              value={packages}
              onChange={onPackages}
            />
            × {one}
          </span>
        </label>
        <p role="status">
          {count ? (
            <>
              Total to stock:{" "}
              <strong className="pv-quantity">{formatPantryQuantity(size.quantity * count, size.unit).text}</strong> (
              {countOf(count, "package")}).
            </>
          ) : (
            "Enter a positive whole number of packages."
          )}
        </p>
      </div>
      <div className="pv-list pv-facts">
        <div className="pv-row">
          <span className="pv-row-text">
            <small>{ingredient!.isOwn ? "Stock as identified:" : "Pantry ingredient:"}</small>
            <strong>{ingredient!.name}</strong>
          </span>
          <SecondaryButton className="pv-compact" aria-label="Change pantry ingredient" onClick={props.onEdit}>
            Change
          </SecondaryButton>
        </div>
        <div className="pv-row">
          <span className="pv-row-text">
            <small>Amount per package:</small>
            <strong>{one}</strong>
          </span>
          <SecondaryButton className="pv-compact" onClick={props.onEdit}>
            Change package size
          </SecondaryButton>
        </div>
        <PantryRow pantries={props.pantries} pantryId={props.pantryId} onPantry={props.onPantry} />
        {props.onDates && (
          <div className="pv-row">
            <strong className="pv-row-text">{describeDates(facts.details.packageDateGroups)}</strong>
            <SecondaryButton className="pv-compact" disabled={!count} onClick={props.onDates}>
              <CalendarDays />
              Dates
            </SecondaryButton>
          </div>
        )}
        {barcode && (
          <div className="pv-row">
            <span className="pv-row-text">
              <small>Barcode number:</small>
              <strong className="pv-digits">{barcode}</strong>
            </span>
            <SecondaryButton className="pv-compact" aria-label="Change barcode number" onClick={props.onEdit}>
              Change
            </SecondaryButton>
          </div>
        )}
      </div>
    </>
  );
}

/** Undefined for what is no number of packages. */
export function toPackageCount(text: string): number | undefined {
  const count = Number(text);
  return Number.isSafeInteger(count) && count >= 1 ? count : undefined;
}

function describeDates(groups: readonly PackageDateGroup[] = []): string {
  const dated = groups.filter(({ bestBeforeDate, expiryDate }) => bestBeforeDate || expiryDate);
  if (dated.length === 0) return "Date not recorded.";
  return groups.length === 1 ? formatPackageDatesLabel(groups[0]!) : `${groups.length} date groups recorded`;
}
