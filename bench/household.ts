import { serializeStockLedger } from "../src/stock/ledgerFormat";
import type { StockTransaction } from "../src/stock/transactionRecord";

/** A large household for measurements: the same every time, and as hard to pack as what people really keep. */
export function createHousehold(seed = 1) {
  const next = randomNumbers(seed);
  const words = Array.from({ length: 4000 }, () =>
    Array.from({ length: 1 + next(3) }, () => SYLLABLES[next(SYLLABLES.length)]).join(""),
  );
  // Few words make up half of a text, as in any language.
  const word = () => words[next(2) ? next(words.length) : Math.floor(words.length ** (next(10_000) / 10_000))];
  const text = (length: number) => Array.from({ length }, word).join(" ");
  const id = () =>
    Array.from({ length: 4 }, () =>
      next(2 ** 32)
        .toString(16)
        .padStart(8, "0"),
    ).join("-");

  const recipe = (_: unknown, index: number) => {
    const lines = Array.from({ length: 8 + next(8) }, () => `${1 + next(500)} g ${text(3 + next(4))}`);
    const steps = Array.from({ length: 4 + next(6) }, () => `${text(12 + next(25))}.`);
    const recipeText = [...lines, ...steps].join("\n");
    return {
      id: `recipe-${id()}`,
      recipeRef: `#${index + 100}`,
      title: text(4),
      sourceType: "website",
      sourceUrl: `https://${text(1)}.example/${text(4).replaceAll(" ", "-")}`,
      recipeText,
      originalImportedText: recipeText,
      importSourceNotes: "Imported from a web page.",
      servings: 4,
      ingredients: lines.map((line, at) => ({
        id: `ingredient-${id()}`,
        name: line.split(" ").slice(2).join(" "),
        quantity: Number.parseInt(line, 10),
        unit: "g",
        optional: false,
        notes: "",
        originalText: line,
        milIngredientId: `ING-00${1000 + next(1200)}`,
        milIdentityConfirmedByUser: false,
        position: at,
      })),
      instructions: steps,
      tags: [text(1), text(1)],
      createdAt: time(next),
      updatedAt: time(next),
    };
  };

  const stockRow = (): StockTransaction => {
    const transactionId = `stock-${id()}`;
    const quantityDelta = 1 + next(1000);
    const previousQuantity = next(1000);
    return {
      schemaVersion: 1,
      transactionId,
      idempotencyKey: `purchase:${transactionId}`,
      ingredientId: `ING-00${1000 + next(1200)}`,
      kind: "purchase",
      quantityDelta,
      unit: "g",
      previousQuantity,
      resultingQuantity: previousQuantity + quantityDelta,
      sourceId: `trip-${id()}`,
      originDeviceId: `device-${next(4)}`,
      occurredAt: time(next),
      recordedAt: time(next),
    };
  };

  return {
    text,
    recipes: (count: number) => Array.from({ length: count }, recipe),
    stockLedger: (rows: number) =>
      serializeStockLedger({
        schemaVersion: 1,
        transactions: Array.from({ length: rows }, stockRow),
        updatedAt: "now",
      }),
  };
}

const SYLLABLES =
  "ba be bi bo ca ce cho cu da den di do er es fa fi gar ge gra hi in ka la len li lo ma me mi no on pa per po ra re ri ro sa se shi so sta ta te ti to tra un va ve vi wa we".split(
    " ",
  );

function time(next: (limit: number) => number): string {
  return new Date(1.7e12 + next(2 ** 31) * 40).toISOString();
}

/** Whole numbers below a limit, in an order fixed by the seed. */
function randomNumbers(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}
