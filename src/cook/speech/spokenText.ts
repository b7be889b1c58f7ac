/** Units as they are read. The longer ones come before those that they contain. */
const SPOKEN_UNIT_WORDS = [
  ["fl oz", "fluid ounce"],
  ["tbsp", "tablespoon"],
  ["tsp", "teaspoon"],
  ["kg", "kilogram"],
  ["mg", "milligram"],
  ["ml", "millilitre"],
  ["cm", "centimetre"],
  ["mm", "millimetre"],
  ["lbs", "pound"],
  ["lb", "pound"],
  ["oz", "ounce"],
  ["g", "gram"],
  ["l", "litre"],
] as const;

const NUMBER = String.raw`\d+\s+\d+\s*/\s*\d+|\d+\s*/\s*\d+|\d+(?:[.,]\d+)?|[¼½¾⅓⅔⅛⅜⅝⅞]`;

const UNITS = SPOKEN_UNIT_WORDS.map(([short, word]) => {
  const unit = short.replace(" ", String.raw`\s+`);
  return {
    word,
    measured: new RegExp(String.raw`(${NUMBER})\s*${unit}\b`, "gi"),
    // A lone "g" may belong to "e.g.", and a lone "L" to a size.
    alone: short.length > 1 ? new RegExp(String.raw`\b${unit}\b`, "gi") : undefined,
  };
});

const DEGREES = [
  ["C", "Celsius"],
  ["F", "Fahrenheit"],
].map(([letter, name]) => ({ name, sign: new RegExp(String.raw`(${NUMBER})\s*°\s*${letter}\b`, "gi") }));

/** A recipe's text as somebody would say it: "180°C" and "2 tbsp" in words. */
export function toSpokenText(text: string): string {
  let spoken = text;
  for (const { name, sign } of DEGREES) spoken = spoken.replace(sign, `$1 degrees ${name}`);
  for (const { word, measured } of UNITS) {
    spoken = spoken.replace(measured, (_all, number: string) => {
      const isOne = Number(number.replace(",", ".")) === 1;
      return `${number} ${word}${isOne ? "" : "s"}`;
    });
  }
  for (const { word, alone } of UNITS) if (alone) spoken = spoken.replace(alone, `${word}s`);
  return spoken.replace(/\s+/g, " ").trim();
}
