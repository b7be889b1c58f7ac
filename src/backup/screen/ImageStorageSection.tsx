import { HardDrive, RefreshCw } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../base/errors";
import { countOf } from "../../base/text";
import type { ToolProps } from "../../shell/dataTools/dataTool";
import { SecondaryButton, useSaving } from "../../shell/ui";
import { readRecipeMediaStorageSummary } from "../../storage/media/backup/storageSummary";
import { runRecipeMediaHousekeeping } from "../../storage/media/records/mediaHousekeeping";
import { migrateLegacyRecipeMediaToVault } from "../../storage/media/vault/moveIntoVault";
import type { RecipeMediaVaultStatus } from "../../storage/media/vault/vaultUpkeep";
import { describeHousekeeping, describeImageStorage, formatStorageBytes } from "./storageTexts";
import { ToolSection } from "./ToolSection";

export function ImageStorageSection({ onOutcome }: ToolProps) {
  const [status, setStatus] = useState<RecipeMediaVaultStatus | null>(null);
  const [isBusy, start] = useSaving();
  const run = (prepare: () => Promise<unknown>, describe?: (found: RecipeMediaVaultStatus) => string) =>
    start(
      async () => {
        await prepare();
        const found = await readRecipeMediaStorageSummary();
        setStatus(found);
        if (describe) onOutcome({ tone: "success", text: describe(found) });
      },
      (error) => onOutcome({ tone: "danger", text: messageOf(error, "Recipe image storage could not be checked.") }),
    );
  const housekeeping = status && describeHousekeeping(status);
  return (
    <ToolSection
      icon={<HardDrive />}
      title="Recipe Image Storage"
      subtitle="See how much space recipe images use and safely clean unused temporary files."
      onOpen={() => !status && run(migrateLegacyRecipeMediaToVault)}
    >
      {status ? (
        <dl className="pv-list pv-facts">
          {describeImageStorage(status).map(([label, text]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{text}</dd>
            </div>
          ))}
        </dl>
      ) : (
        <p>Checking recipe image storage…</p>
      )}
      {housekeeping && <p>{housekeeping}</p>}
      {status?.warning && <strong className="pv-field-error">{status.warning}</strong>}
      <div className="pv-cluster">
        <SecondaryButton
          className="pv-compact"
          disabled={isBusy}
          onClick={() =>
            run(
              async () => undefined,
              () => "Recipe image storage information refreshed.",
            )
          }
        >
          <RefreshCw />
          Refresh Storage Info
        </SecondaryButton>
        <SecondaryButton
          className="pv-compact"
          disabled={isBusy}
          onClick={() =>
            run(
              runRecipeMediaHousekeeping,
              ({ imageCount, usedBytes }) =>
                `Image housekeeping completed. ${countOf(imageCount, "image reference")} ${imageCount === 1 ? "uses" : "use"} ${formatStorageBytes(usedBytes)}.`,
            )
          }
        >
          Run Safe Housekeeping
        </SecondaryButton>
      </div>
      <p className="pv-body-muted">
        The first only updates these figures. The second removes interrupted temporary files and images that nothing
        refers to, never an image of a saved recipe.
      </p>
    </ToolSection>
  );
}
