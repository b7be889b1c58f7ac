import { useState } from "react";
import type { ProductPhotoRole } from "../../../products/scans/scanRecords";
import { SecondaryButton } from "../../../shell/ui";
import { GuidedProductEvidencePanel, type useScanEvidence } from "../ProductEvidence";
import { ProductPhotoDialog } from "./ProductPhotoDialog";

type ProductPhotosProps = {
  groupId: string;
  barcode: string | undefined;
  photoRoles: readonly string[];
  evidence: ReturnType<typeof useScanEvidence>;
  /** They may tell what is missing. */
  isOpen: boolean;
  isSaving: boolean;
  isReading: boolean;
  onSaved: (role: ProductPhotoRole) => void;
};

/** The photos of a package, each to be replaced by a better one, and those that are still to be taken. */
export function ProductPhotos({ groupId, barcode, photoRoles, evidence, isOpen, ...props }: ProductPhotosProps) {
  const { isSaving, isReading, onSaved } = props;
  const [taken, setTaken] = useState<ProductPhotoRole>();
  return (
    <>
      <details className="pv-details" open={isOpen ? true : undefined}>
        <summary>
          <h3 className="pv-details-title">Saved product photos</h3>
        </summary>
        <div className="pv-details-body">
          <GuidedProductEvidencePanel evidence={evidence} disabled={isSaving || isReading} onReplace={setTaken} />
          <div className="pv-cluster">
            {(["front", "size"] as const)
              .filter((role) => !photoRoles.includes(role))
              .map((role) => (
                <SecondaryButton key={role} className="pv-compact" disabled={isSaving} onClick={() => setTaken(role)}>
                  Add {role} photo
                </SecondaryButton>
              ))}
          </div>
        </div>
      </details>
      {taken && (
        <ProductPhotoDialog
          groupId={groupId}
          role={taken}
          barcode={barcode}
          onClose={() => setTaken(undefined)}
          onSaved={() => {
            setTaken(undefined);
            onSaved(taken);
          }}
        />
      )}
    </>
  );
}
