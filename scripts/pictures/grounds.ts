/** The hue of each kind of food, in degrees, on which its pictures stand. */
const HUES: Readonly<Record<string, number>> = {
  "Baking & Bakery": 34,
  Beverages: 215,
  "Canned, Jarred & Preserved": 12,
  "Cereals & Breakfast": 42,
  "Dairy & Eggs": 205,
  "Frozen Foods": 195,
  Fruit: 48,
  "Grains & Starches": 44,
  Herbs: 130,
  Meat: 4,
  "Meat, Poultry & Deli": 4,
  "Mushrooms & Truffles": 28,
  "Nuts, Seeds & Dried Fruit": 26,
  "Oils & Fats": 58,
  "Oils, Sauces & Condiments": 50,
  Pasta: 46,
  "Plant-Based & Meat Alternatives": 110,
  "Prepared Foods": 18,
  "Pulses & Legumes": 70,
  Rice: 260,
  Seafood: 186,
  "Spices & Seasonings": 20,
  "Supplements & Nutrition": 160,
  "Sweets & Snacks": 330,
  Vegetables: 92,
};

/**
 * Tones of a hue for foods that would look the same otherwise: degrees aside, saturation and lightness in percent.
 * They stay near white: the food is what is bright.
 */
const TONES = [
  [0, 46, 96],
  [22, 50, 93],
  [-24, 46, 94],
  [4, 34, 91],
  [44, 44, 95],
  [-46, 40, 93],
] as const;

/** Grounds for foods of one kind that share a drawing, in turn. */
export function chooseGround(category: string, turn: number): string {
  const [aside, saturation, lightness] = TONES[turn % TONES.length]!;
  return `hsl(${((HUES[category] ?? 40) + aside + 360) % 360}, ${saturation}%, ${lightness}%)`;
}
