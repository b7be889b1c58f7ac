import type { ConnectedMilUnitToken } from "../catalogueData";

// The unit words of recipes and till slips: kind of unit, base unit, whether the words name a package, and the words,
// each with the word that it stands for where that is another one.
const KINDS: readonly [string, ConnectedMilUnitToken["normalisedBaseUnit"], boolean, string][] = [
  ["metric mass", "gram", false, "g:gram gram grams:gram kg:kilogram kilogram kilograms:kilogram"],
  ["metric volume", "ml", false, "ml:millilitre millilitre millilitres:millilitre l:litre litre litres:litre"],
  ["spoon measure", "ml", false, "tsp:teaspoon teaspoon tbsp:tablespoon tbp:tablespoon tablespoon"],
  ["volume measure", "ml", false, "cup"],
  ["count unit", "each", false, "clove cloves:clove slice slices:slice"],
  ["package label", "each", true, "tin can:tin packet pack:packet pkt:packet bag bottle carton tub tray punnet"],
  ["produce unit", "each", true, "bunch head"],
  ["bakery unit", "each", true, "loaf"],
  ["package/form unit", "each", true, "roll"],
  ["meat package unit", "each", true, "coil"],
  ["package/form unit", "each", true, "block"],
  ["cut/form unit", "each", true, "wedge"],
  ["meat cut unit", "each", false, "rasher"],
  ["produce unit", "each", false, "stalk cob"],
  ["cut/form unit", "each", false, "fillet steak chop"],
  ["seafood unit", "each", false, "tail cluster"],
  ["seafood/form unit", "each", false, "tube ring"],
  ["package label", "each", true, "sachet:packet sachets:packet"],
];

/** Where the word shown isn't the one stood for. */
const DISPLAY_UNITS: Record<string, string> = { gram: "g", kilogram: "kg", millilitre: "ml" };

export const UNIT_TOKENS: readonly ConnectedMilUnitToken[] = KINDS.flatMap(([tokenType, base, isPackageLabel, words]) =>
  words.split(" ").map((word) => {
    const [rawToken = "", canonicalToken = rawToken] = word.split(":");
    const isSachet = rawToken.startsWith("sachet");
    return {
      rawToken,
      canonicalToken,
      tokenType,
      normalisedBaseUnit: base,
      displayUnit: isSachet ? "sachet" : (DISPLAY_UNITS[canonicalToken] ?? canonicalToken),
      isCountUnit: base === "each",
      isPackageLabel,
      ...(!isSachet && { notes: `Counted as ${canonicalToken}.` }),
    };
  }),
);
