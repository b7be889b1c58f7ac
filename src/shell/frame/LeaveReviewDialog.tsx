import { useStore } from "zustand";
import type { Router } from "../navigation/router";
import { ConfirmationDialog } from "../ui";

/** Asks before unsaved changes to an imported recipe are lost, or its review makes way for another one. */
export function LeaveReviewDialog({ router }: { router: Router }) {
  const leaving = useStore(router.state, (route) => route.leaving);
  const { dirty, unsaved, busy } = useStore(router.state, (route) => route.review);
  const restoring = useStore(router.state, (route) => route.restoringTo !== null);
  const isReplaced = leaving?.request.kind === "import";
  const discarding = leaving !== null && leaving.phase !== "asking";
  return (
    <ConfirmationDialog
      open={leaving !== null && (dirty || unsaved || isReplaced) && !busy}
      title="Leave Import Review?"
      message={
        leaving?.error
          ? `Provendi could not discard the temporary recipe draft: ${leaving.error} Your changes are still open. Try again or keep reviewing.`
          : isReplaced
            ? "Another recipe is ready to review. Discard this unsaved recipe and open the next one? Choose Keep reviewing to save or finish this recipe first."
            : dirty
              ? "You have changes to this imported recipe that have not been saved. Discard this draft and leave Import Review?"
              : "This recipe isn’t saved yet. Discard it and leave Import Review?"
      }
      confirmLabel="Discard and leave"
      cancelLabel="Keep reviewing"
      destructive
      confirming={discarding || restoring}
      confirmingLabel={restoring ? "Preparing..." : "Discarding draft..."}
      onCancel={() => router.send({ type: "keep-reviewing" })}
      onConfirm={() => router.send({ type: "discard-review" })}
    />
  );
}
