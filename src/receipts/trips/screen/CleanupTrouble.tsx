import { Notice } from "../../../shell/ui";

/** Says on every screen why old trips stay. */
export default function CleanupTrouble({ reason }: { reason: string }) {
  return (
    <Notice tone="warning">
      <div role="status">
        <strong>Shopping trip cleanup will retry</strong>
        <p>{reason} You can keep using Provendi. Pantry stock and confirmed prices are kept.</p>
      </div>
    </Notice>
  );
}
