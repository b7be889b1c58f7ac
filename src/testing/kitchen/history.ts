interface BoughtLine {
  readonly text: string;
  readonly price: number;
  readonly food: string;
  /** Of one package. */
  readonly size: number;
  readonly unit: string;
  readonly packages?: number;
  /** The days from today until it is no longer good. */
  readonly keeps?: number;
}

interface BoughtTrip {
  /** The days since. */
  readonly day: number;
  readonly shop: string;
  readonly lines: readonly BoughtLine[];
  /** How many lines are in the pantry already, if not all. */
  readonly unpacked?: number;
}

/** Where the household has been shopping. Two of them sold the same, so that prices can be compared. */
export const TRIPS: readonly BoughtTrip[] = [
  {
    day: 16,
    shop: "Harbour Foods",
    lines: [
      { text: "Butter 500 g", price: 79.99, food: "Butter", size: 500, unit: "g", keeps: 40 },
      { text: "Brown rice 1 kg", price: 42.99, food: "Brown rice", size: 1, unit: "kg" },
      { text: "Spaghetti 500 g", price: 24.5, food: "Spaghetti", size: 500, unit: "g", packages: 1 },
      { text: "Cheddar 400 g", price: 89.9, food: "Cheddar", size: 400, unit: "g", keeps: 20 },
    ],
  },
  {
    day: 6,
    shop: "Green Grocer",
    lines: [
      { text: "Tomatoes 1 kg", price: 29.95, food: "Tomatoes", size: 1, unit: "kg", keeps: 1 },
      { text: "Butter 500 g", price: 74.95, food: "Butter", size: 500, unit: "g", keeps: 50 },
      { text: "Milk 1 l", price: 21.99, food: "Milk", size: 1, unit: "l", keeps: -1 },
      { text: "Spinach 300 g", price: 27.5, food: "Spinach", size: 300, unit: "g", keeps: 2 },
    ],
  },
  {
    day: 1,
    shop: "Harbour Foods",
    lines: [
      { text: "Chicken thighs 800 g", price: 94.99, food: "Chicken thighs", size: 800, unit: "g", keeps: 3 },
      { text: "Plain yoghurt 1 kg", price: 64.9, food: "Plain yoghurt", size: 1, unit: "kg", keeps: 12 },
      { text: "Brown rice 1 kg", price: 45.99, food: "Brown rice", size: 1, unit: "kg" },
      { text: "Bananas 1 kg", price: 22.99, food: "Bananas", size: 1, unit: "kg", keeps: 4 },
    ],
    unpacked: 2,
  },
];

/** Made up, with barcodes of the range that is kept for examples. */
export const BRANDS = [
  { brand: "Old Mill", food: "Brown rice", barcode: "9521234500018", size: 1000, unit: "g" },
  { brand: "Old Mill", food: "Rolled oats", barcode: "9521234500025", size: 750, unit: "g" },
  { brand: "Meadow", food: "Butter", barcode: "9521234500032", size: 500, unit: "g" },
  { brand: "Nonna Pia", food: "Spaghetti", barcode: "9521234500049", size: 500, unit: "g" },
];

/** Scanned packages that wait to be unpacked. Of one nobody has said how much is in it. */
export const SCANNED = [
  { brand: "Sunny Bay", food: "Sardines", barcode: "9521234500056" },
  { brand: "Meadow", food: "Plain yoghurt", barcode: "9521234500063", size: 500, unit: "g" },
];

/** What the product databases know of a barcode: also of one package that nobody has scanned yet. */
export function findProduct(barcode: string) {
  const fresh = { brand: "Sunny Bay", food: "Chickpeas", barcode: "9521234500070", size: 400, unit: "g" };
  const product = [...BRANDS, ...SCANNED, fresh].find((known) => known.barcode === barcode);
  if (!product) return undefined;
  const { brand, food, size, unit } = product;
  return { product_name: `${brand} ${food}`, brands: brand, ...(size && { quantity: `${size} ${unit}` }) };
}

/** The chapters of the household's own recipe book. */
export const FAVOURITES: Readonly<Record<string, readonly string[]>> = {
  Sundays: ["Lemon and garlic roast chicken", "Cottage pie", "Lemon yoghurt cake"],
  "Quick suppers": ["Chicken and pepper stir-fry", "Macaroni cheese with peas", "Spaghetti with tomato and basil"],
};

/** What is eaten this week, day by day. */
export const WEEK: Readonly<Record<string, readonly string[]>> = {
  Breakfast: ["Cinnamon oat porridge", "", "Buttermilk pancakes", "Green pepper omelette"],
  Supper: [
    "Lentil and tomato curry",
    "Macaroni cheese with peas",
    "Bobotie with yellow rice",
    "Lemon and garlic roast chicken",
    "",
    "Chicken and pepper stir-fry",
  ],
};

export const PARTY = {
  guests: 12,
  recipes: ["Chicken pot pie", "Warm lentil and beetroot salad", "Lemon yoghurt cake"],
  extras: [{ food: "Strawberries", quantity: 1, unit: "kg" }],
};
