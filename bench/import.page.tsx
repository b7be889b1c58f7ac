import { createRoot } from "react-dom/client";
import ImportReviewScreen from "../src/import/screen/ImportReviewScreen";
import { getCatalogueItems } from "../src/pantry/catalogueItems";
import type { SavedRecipe } from "../src/recipes/recipeRecords";
import { recipeOf } from "../src/recipes/testing";
import { MobileAppShell } from "../src/shell/ui";
import styles from "../src/shell/ui/styles/kit.css?inline";
import { nextPaint } from "./spans";
import { timeKeys } from "./typing";

const LONG_TEXT = "Ann: I made this for my family, and we loved it!\n".repeat(20_000);

/** How much longer a key in the review takes with 60 ingredients and a million characters of source. */
export async function compareKeys(): Promise<number> {
  document.head.append(Object.assign(document.createElement("style"), { textContent: styles }));
  const names = [...getCatalogueItems().values()].slice(0, 60).map(({ name }) => `100 g ${name}`);
  const short = draftOf("short", names.slice(0, 8), "A soup.");
  const long = draftOf("long", names, LONG_TEXT);
  // The first review also warms up the code that both use.
  await timeReview(short);
  const times = { short: [] as number[], long: [] as number[] };
  for (let round = 0; round < 3; round += 1) {
    times.long.push(await timeReview(long));
    times.short.push(await timeReview(short));
  }
  return Math.min(...times.long) / Math.min(...times.short);
}

const draftOf = (id: string, lines: readonly string[], text: string): SavedRecipe => ({
  ...recipeOf(lines, { instructions: ["Chop everything.", "Simmer it for an hour."] }),
  ...{ id, sourceType: "website", importMode: "linkedRecipe", originalImportedText: text, recipeText: text },
});

const ignore = () => {};

async function timeReview(draft: SavedRecipe): Promise<number> {
  // Plays the app's server, which keeps the draft.
  window.fetch = async () => Response.json({ ok: true, draft });
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  root.render(
    <MobileAppShell>
      <ImportReviewScreen
        importRecipeId={draft.id}
        importPending={false}
        importHandoffError=""
        importSourceTitle=""
        unfinished={null}
        isWithoutAi={false}
        onReviewWithoutAi={ignore}
        onReviewGivenUp={ignore}
        experienceMode="advanced"
        firstRecipeJourney={false}
        onUnsavedChange={ignore}
        onDirtyChange={ignore}
        onBusyChange={ignore}
        onLeave={ignore}
        onCancel={ignore}
        onSaved={ignore}
      />
    </MobileAppShell>,
  );
  while (!host.querySelector(".pv-named-picture input")) await nextPaint();
  const time = await timeKeys(".pv-named-picture input");
  root.unmount();
  host.remove();
  return time;
}
