import { hashCodeUnits } from "../base/fingerprint";
import type { HelpFigure } from "./helpContent";
import connections from "./pictures/connections.generated.json";
import cook from "./pictures/cook.generated.json";
import drawings from "./pictures/drawings.generated.json";
import home from "./pictures/home.generated.json";
import installSync from "./pictures/installSync.generated.json";
import menu from "./pictures/menu.generated.json";
import overview from "./pictures/overview.generated.json";
import pantry from "./pictures/pantry.generated.json";
import recipes from "./pictures/recipes.generated.json";
import shop from "./pictures/shop.generated.json";

/** Its size, a place for each of its numbers, and what changes with its content. */
interface TakenPicture {
  readonly size: readonly number[];
  readonly places: readonly (readonly number[])[];
  readonly hash: string;
}

/** What `npm run screenshots` found. Each chapter's pictures have a file, so that their writers don't meet. */
const FILES = [overview, connections, drawings, installSync, home, pantry, recipes, cook, shop, menu];
const PICTURES: ReadonlyMap<string, TakenPicture> = new Map(
  FILES.flatMap((pictures) => Object.entries<TakenPicture>(pictures)),
);

/** Changes with any picture, so that no browser shows an older one. */
export const HELP_FIGURE_VERSION = hashCodeUnits([...PICTURES.values()].map(({ hash }) => hash).join(" ")).toString(36);

type FigureTexts = Pick<HelpFigure, "alt" | "caption" | "onlyWith"> & {
  /** What each number of the picture stands for, in the order of its controls. */
  readonly labels: readonly string[];
};

/** A drawing, whose numbers have no controls to be found by. */
export function drawnFigure(
  src: string,
  callouts: readonly (readonly [label: string, x: number, y: number])[],
  texts: Pick<HelpFigure, "alt" | "caption">,
): HelpFigure {
  const figure = takenFigure(src, { ...texts, labels: [] });
  return { ...figure, callouts: callouts.map(([label, x, y], index) => ({ number: index + 1, label, x, y })) };
}

/** A picture of the running app, as its row in `scripts/helpPictures/` takes it. */
export function takenFigure(src: string, { labels, ...texts }: FigureTexts): HelpFigure {
  const { size = [], places = [] } = PICTURES.get(src) ?? {};
  return {
    src,
    ...texts,
    width: size[0] ?? 0,
    height: size[1] ?? 0,
    callouts: labels.map((label, index) => {
      // A label without a control is a mistake that a test names.
      const [x = Number.NaN, y = Number.NaN] = places[index] ?? [];
      return { number: index + 1, label, x, y };
    }),
  };
}
