import type { HelpFigure } from "./helpContent";
import pictures from "./pictures.generated.json";

/** Where `npm run screenshots` found the controls: the size of each picture, then a place for each of its numbers. */
const PLACES: ReadonlyMap<string, { size: readonly number[]; places: readonly (readonly number[])[] }> = new Map(
  Object.entries(pictures.pictures),
);

/** Changes with any picture, so that no browser shows an older one. */
export const HELP_FIGURE_VERSION = pictures.version;

type FigureTexts = Pick<HelpFigure, "alt" | "caption" | "onlyWith"> & {
  /** What each number of the picture stands for, in the order of its controls. */
  readonly labels: readonly string[];
};

/** A picture of the running app, as its row in `scripts/helpPictures/` takes it. */
export function takenFigure(src: string, { labels, ...texts }: FigureTexts): HelpFigure {
  const { size = [], places = [] } = PLACES.get(src) ?? {};
  return {
    src,
    ...texts,
    width: size[0] ?? 0,
    height: size[1] ?? 0,
    callouts: labels.flatMap((label, index) => {
      const [x, y] = places[index] ?? [];
      return x === undefined || y === undefined ? [] : { number: index + 1, label, x, y };
    }),
  };
}
