import { useState } from "react";
import { messageOf } from "../../base/errors";
import { countAlike } from "../../base/text";
import { FormSection, Notice, SecondaryButton, useSaving } from "../../shell/ui";
import { correctPackageDates } from "../../stock/packageDateCorrections";
import { formatPackageDatesLabel, type PackageDateGroup } from "../../stock/packageDateGroups";
import { PackageDatesDialog } from "../../stock/screen/PackageDatesDialog";
import { withStoredData } from "../../storage/withStoredData";
import { formatPantryQuantity } from "../itemDisplay";
import { markPantryLotOpened } from "../openedPackages";
import type { ProductStockSnapshot } from "../stockEditing";
import { groupStockPackages, type StockPackageRow } from "../stockPackages";

type PackagesInStockProps = {
  stock: ProductStockSnapshot;
  /** The product whose packages these are; null for stock of no known one. Without it, each stands with its product. */
  productId?: string | null | undefined;
  areDatesTracked: boolean;
  /** Something was saved at once. */
  onSaved: () => void;
};

/** Each package that there is, with its dates and whether it is open. */
export function PackagesInStock({ stock, productId, areDatesTracked, onSaved }: PackagesInStockProps) {
  const { ingredientId, unit, lots, products } = stock;
  const [dated, setDated] = useState<StockPackageRow>();
  const [isSaving, save] = useSaving();
  const [notice, setNotice] = useState("");
  const [error, setError] = useState("");
  const packages = groupStockPackages(lots, productId);
  if (packages.length === 0) return null;
  const nameOf = (row: StockPackageRow) =>
    productId === undefined && products.find((product) => product.productId === row.productId)?.name;
  const labels = countAlike(
    packages.map((row) => {
      const dates = areDatesTracked && (row.bestBeforeDate || row.expiryDate) && formatPackageDatesLabel(row);
      return [nameOf(row), formatPantryQuantity(row.quantity, unit).text, dates].filter(Boolean).join(", ");
    }),
  );

  const tell = (done: string) => {
    onSaved();
    setNotice(`${done} Cancel edits only discards unsaved changes.`);
  };

  const markOpened = ({ unopenedLotIds }: StockPackageRow) => {
    setError("");
    setNotice("");
    save(
      async () => {
        await withStoredData(() => {
          for (const lotId of unopenedLotIds) markPantryLotOpened(ingredientId, lotId);
        });
        tell("Opened status saved.");
      },
      (failure) => setError(messageOf(failure, "Opened status was not saved.")),
    );
  };

  const saveDates = async (row: StockPackageRow, [dates]: readonly PackageDateGroup[]) => {
    const { transactionId, bestBeforeDate, expiryDate, dateRevision: revision } = row;
    const correction = { transactionId, bestBeforeDate: dates?.bestBeforeDate, expiryDate: dates?.expiryDate };
    const expectedDates = { bestBeforeDate, expiryDate, revision };
    await withStoredData(() => correctPackageDates({ ...correction, expectedDates }));
    tell("Dates saved.");
  };

  return (
    <FormSection title="Packages in stock">
      {error && <Notice tone="danger">{error}</Notice>}
      {notice && <Notice tone="success">{notice}</Notice>}
      <ul className="pv-list">
        {packages.map((row, at) => (
          <li key={`${row.transactionId} ${row.productId}`} className="pv-row">
            <span className="pv-row-text">
              {nameOf(row) && <small>{nameOf(row)}</small>}
              <strong>
                {formatPantryQuantity(row.quantity, unit).text} · {describeOpening(row)}
              </strong>
              {areDatesTracked && <small>{formatPackageDatesLabel(row)}</small>}
            </span>
            <span className="pv-cluster">
              {areDatesTracked && (
                <SecondaryButton
                  className="pv-compact"
                  aria-label={`Dates of ${labels[at]}`}
                  onClick={() => setDated(row)}
                >
                  Dates
                </SecondaryButton>
              )}
              {row.unopenedLotIds.length > 0 && (
                <SecondaryButton
                  className="pv-compact"
                  aria-label={`Mark opened: ${labels[at]}`}
                  disabled={isSaving}
                  onClick={() => markOpened(row)}
                >
                  Mark opened
                </SecondaryButton>
              )}
            </span>
          </li>
        ))}
      </ul>
      {dated && areDatesTracked && (
        <PackageDatesDialog
          open
          contextKey={`${ingredientId}:${dated.lotId}`}
          totalPackages={1}
          allowGrouping={false}
          description={`${formatPantryQuantity(dated.quantity, unit).text} remaining`}
          initialGroups={[{ packageCount: 1, bestBeforeDate: dated.bestBeforeDate, expiryDate: dated.expiryDate }]}
          onSave={(groups) => saveDates(dated, groups)}
          onClose={() => setDated(undefined)}
        />
      )}
    </FormSection>
  );
}

function describeOpening({ unopenedLotIds, hasOpened }: StockPackageRow): string {
  if (!hasOpened) return "Unopened";
  return unopenedLotIds.length > 0 ? "Some opened" : "Opened";
}
