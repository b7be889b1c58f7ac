import { CLIPWELL_INSTALL_ADDRESS } from "../ai/connections/clipwellAddress";
import { SUPPORT_EMAIL_ADDRESS } from "../settings/feedback/supportAddress";
import { getNativeShellMode } from "../shell/native/shellMode";
import { hasHomeWifi } from "../sync/client/homeWifi/appBridge";
import { connectionsChapter } from "./chapters/connections";
import { cookChapter } from "./chapters/cook";
import { glossaryChapter } from "./chapters/glossary";
import { homeChapter } from "./chapters/home";
import { installSyncChapter } from "./chapters/installSync";
import { menuChapter } from "./chapters/menu";
import { overviewChapter } from "./chapters/overview";
import { pantryChapter } from "./chapters/pantry";
import { recipesChapter } from "./chapters/recipes";
import { shopChapter } from "./chapters/shop";
import type { HelpChapter, HelpCondition, HelpFigure } from "./helpContent";

const CHAPTERS: readonly HelpChapter[] = [
  overviewChapter,
  connectionsChapter,
  installSyncChapter,
  homeChapter,
  pantryChapter,
  recipesChapter,
  cookChapter,
  shopChapter,
  menuChapter,
  glossaryChapter,
];

/** The guide as this device needs it: what it can't do isn't told. */
export function selectChapters(conditions: ReadonlySet<HelpCondition>): readonly HelpChapter[] {
  return CHAPTERS.map((chapter) => {
    const kept = Object.entries(chapter).map(([member, value]) => [member, selectEntries(value, conditions)]);
    return Object.fromEntries(kept) as HelpChapter;
  });
}

/** Lists of entries, and the lists within them. All else stays as it is. */
function selectEntries(value: unknown, conditions: ReadonlySet<HelpCondition>): unknown {
  if (!Array.isArray(value)) return value;
  return value
    .filter((entry: { onlyWith?: HelpCondition }) => !entry.onlyWith || conditions.has(entry.onlyWith))
    .map((entry) =>
      "fields" in Object(entry) ? { ...entry, fields: selectEntries(entry.fields, conditions) } : entry,
    );
}

function readConditions(): ReadonlySet<HelpCondition> {
  const shell = getNativeShellMode();
  const conditions = new Set<HelpCondition>();
  if (shell) conditions.add(`${shell}-app`);
  conditions.add(hasHomeWifi() ? "home-wifi" : "pairing-code");
  if (CLIPWELL_INSTALL_ADDRESS) conditions.add("clipwell");
  if (SUPPORT_EMAIL_ADDRESS) conditions.add("support-mail");
  return conditions;
}

export const HELP_CHAPTERS = selectChapters(readConditions());

/** A later chapter's words for a picture replace an earlier one's. */
export const HELP_FIGURES_BY_SOURCE: ReadonlyMap<string, HelpFigure> = new Map(
  HELP_CHAPTERS.flatMap(({ figures }) => figures.map((figure) => [figure.src, figure] as const)),
);
