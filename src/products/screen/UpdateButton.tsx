import { RefreshCw } from "lucide-react";
import { messageOf } from "../../base/errors";
import { SecondaryButton, useSaving } from "../../shell/ui";

/** Asks the household for what is new. */
export function UpdateButton({ onDone }: { onDone: (message: string) => void }) {
  const [isSaving, save] = useSaving();
  const update = () =>
    save(
      async () => {
        const { syncProvendiHousehold } = await import("../../sync/client/householdSync");
        await syncProvendiHousehold();
        onDone("This list is up to date.");
      },
      (error) => onDone(`Update could not complete: ${messageOf(error, "try again later.")}`),
    );
  return (
    <SecondaryButton className="pv-compact" loading={isSaving} loadingLabel="Updating…" onClick={update}>
      <RefreshCw />
      Update
    </SecondaryButton>
  );
}
