import { readHistoryIndex } from "./historyEntry";
import { NO_REVIEW } from "./routing";
import { isPrimaryScreen } from "./screens";
import { change, perform, type Step, show } from "./step";

/** What the page's address asks for. Everything else is left to the device's start screen. */
export function chooseStartRoute(step: Step, query: string, rememberedImportId: string | null): Step {
  const asked = new URLSearchParams(query);
  const started = change(step, { started: true });
  if (asked.get("sharedCapture") === "1") return perform(started, { kind: "remember-import", id: null });

  const importId = sanitizeImportRecipeId(asked.get("importRecipeId")) || sanitizeImportRecipeId(rememberedImportId);
  if (importId) {
    const review = change(show(started, "import-review"), { review: { ...NO_REVIEW, importRecipeId: importId } });
    // The address loses the import, so that a copied one doesn't open it; this window remembers it.
    const entry = { provendiHistoryIndex: readHistoryIndex(step.entry) ?? 0 };
    const cleaned = perform(review, { kind: "replace", entry, address: "/framework/" });
    return perform(cleaned, { kind: "remember-import", id: importId });
  }

  const error = (asked.get("importError") ?? "").trim().slice(0, 300);
  if (error || asked.get("importPending") === "1") {
    const importSourceTitle = (asked.get("importSourceTitle") ?? "").trim().slice(0, 160);
    const review = { ...NO_REVIEW, importPending: !error, importHandoffError: error, importSourceTitle };
    return change(show(started, "import-review"), { review });
  }
  if (asked.get("sharedProduct") === "1") return change(show(started, "shop"), { shopReturnScreen: "dashboard" });

  const screen = asked.get("screen");
  switch (screen) {
    case "help":
      return show(started, "help");
    case "account-connections": {
      const service = asked.get("connection");
      const opened = change(show(started, "account-connections"), {
        initialConnectionService: service ? { service } : null,
      });
      const entry = { provendiHistoryIndex: readHistoryIndex(step.entry) ?? 0 };
      return perform(opened, { kind: "replace", entry, address: "/framework/" });
    }
    default: {
      // A page that had to open anew goes on where one wanted to be.
      if (!isPrimaryScreen(screen) || !asked.has("runtimeRecovery")) return step;
      const entry = { provendiHistoryIndex: readHistoryIndex(step.entry) ?? 0 };
      return perform(show(started, screen), { kind: "replace", entry, address: "/framework/" });
    }
  }
}

/** An import's id, or the empty text for anything that can't be one. */
function sanitizeImportRecipeId(value: unknown): string {
  const id = typeof value === "string" ? value.trim() : "";
  return /^[A-Za-z0-9._:-]{1,200}$/.test(id) ? id : "";
}
