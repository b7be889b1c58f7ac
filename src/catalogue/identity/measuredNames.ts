import type { ConnectedMilIngredient } from "../catalogueData";
import { resolveMeasurementUnit, type UnitName } from "../units/unitRegistry";
import { getCatalogueIndex } from "./catalogueIndex";
import { toConnectedMilInflectionKey } from "./keys";
import { resolveConnectedMilIngredientIdentity } from "./lookup";

interface MeasuredName {
  readonly units: readonly UnitName[];
  readonly name: RegExp;
  readonly means: string;
  /** Only where the line says nothing of fresh or chopped food. */
  readonly isDry?: true;
}

/** Names that mean another food in some measures, where the catalogue has that food. */
const MEASURED_NAMES: readonly MeasuredName[] = [
  { units: ["cup", "can", "jar", "bottle"], name: /^tomato puree$/, means: "passata" },
  { units: ["can"], name: /^(.+)$/, means: "canned $1" },
  { units: ["each"], name: /^pepper$/, means: "bell pepper" },
  { units: ["each", "stick", "piece", "inch", "centimeter"], name: /^cinnamon$/, means: "cinnamon stick" },
  { units: ["piece"], name: /^chicken$/, means: "chicken pieces" },
  { units: ["teaspoon"], name: /^(cardamom|clove|coriander|ginger)(?: leaf)?$/, means: "ground $1", isDry: true },
  { units: ["teaspoon"], name: /^chilli(?: pepper)?$/, means: "chilli powder", isDry: true },
  { units: ["teaspoon"], name: /^fennel$/, means: "fennel seed", isDry: true },
  {
    units: ["teaspoon"],
    name: /^(basil|dill|marjoram|mint|oregano|parsley|rosemary|sage|tarragon|thyme)$/,
    means: "dried $1",
    isDry: true,
  },
];

const FRESH_WORDS =
  /\b(?:fresh|freshly|whole|cilantro|chopped|minced|grated|crushed|sliced|shredded|julienned|picked|torn|snipped|leaf|leaves|fronds|root|sprigs?|seeds?|pods?|paste|juice)\b/i;

/** What a name means in its measure: "1 tin peaches" are no fresh ones, and a teaspoon of thyme is dried. */
export function findMeasuredIngredient(
  name: string,
  units: readonly string[],
  line: string,
  index = getCatalogueIndex(),
): ConnectedMilIngredient | undefined {
  const key = toConnectedMilInflectionKey(name);
  const named = units.flatMap((unit) => resolveMeasurementUnit(unit) ?? []);
  // A bare number counts.
  if (named.length === 0 && units.some((unit) => /^\d/.test(unit))) named.push("each");
  const row = MEASURED_NAMES.find(
    (candidate) =>
      candidate.name.test(key) &&
      candidate.units.some((unit) => named.includes(unit)) &&
      !(candidate.isDry && FRESH_WORDS.test(line)),
  );
  return row && resolveConnectedMilIngredientIdentity(key.replace(row.name, row.means), index);
}
