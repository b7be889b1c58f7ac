import { collapseSpaces } from "../../base/text";
import type { RecipeIngredient } from "../recipeRecords";
import type { ImportanceConfidence, IngredientImportance, IngredientRole } from "./availabilityRecords";

/** What an ingredient does in its recipe, and why it is thought to. */
export interface IngredientImportanceAssessment {
  readonly role: IngredientRole;
  readonly importance: IngredientImportance;
  readonly confidence: ImportanceConfidence;
  readonly reasons: readonly string[];
}

export function assessIngredientImportance(row: RecipeIngredient): IngredientImportanceAssessment {
  const texts: RowTexts = {
    name: simplify(row.name),
    component: simplify(row.component ?? ""),
    notes: simplify(row.notes),
    unit: simplify(row.unit),
  };
  let role: IngredientRole = "unknown";
  let confidence: ImportanceConfidence = row.optional ? "high" : "low";
  const reasons = row.optional ? ["optional-flag"] : [];
  for (const sign of SIGNS) {
    if ((sign.isLastResort && role !== "unknown") || !sign.applies(texts)) continue;
    reasons.push(sign.reason);
    if (role === "unknown" || sign.role === "garnish") role = sign.role;
    confidence = sign.confidence ?? (confidence === "low" ? "medium" : confidence);
  }
  if (role === "unknown") reasons.push("unknown");
  return { role, importance: row.optional ? "optional" : rankRole(role), confidence, reasons };
}

function rankRole(role: IngredientRole): IngredientImportance {
  if (role === "leavening") return "critical";
  return role === "garnish" ? "recommended" : "important";
}

type RowTexts = Readonly<Record<"name" | "component" | "notes" | "unit", string>>;

function simplify(text: string): string {
  return collapseSpaces(text.toLowerCase().replace(/[^a-z0-9\s-]+/g, " "));
}

interface Sign {
  readonly reason: string;
  readonly role: IngredientRole;
  /** Without one, a low confidence becomes a medium one. */
  readonly confidence?: ImportanceConfidence;
  /** It counts only where nothing before it gave a role. */
  readonly isLastResort?: true;
  readonly applies: (texts: RowTexts) => boolean;
}

const SEASONINGS = new Set(
  "black pepper,cayenne pepper,cinnamon,garlic powder,ground pepper,kosher salt,paprika,pepper,salt,sea salt,white pepper".split(
    ",",
  ),
);
const LEAVENINGS = new Set(["baking powder", "baking soda", "yeast"]);
const BINDERS = new Set(["egg", "eggs", "flax egg"]);

const isPartOf = (role: "garnish" | "sauce" | "topping"): Sign => ({
  reason: `component-${role}`,
  role,
  confidence: "high",
  isLastResort: true,
  applies: ({ component }) => component.includes(role),
});

/** From the surest to the last. */
const SIGNS: readonly Sign[] = [
  isPartOf("garnish"),
  isPartOf("sauce"),
  isPartOf("topping"),
  { reason: "note-for-garnish", role: "garnish", applies: ({ notes }) => notes.includes("for garnish") },
  {
    reason: "note-to-taste",
    role: "seasoning",
    applies: ({ notes, unit }) => notes.includes("to taste") || unit === "to taste",
  },
  {
    reason: "known-seasoning",
    role: "seasoning",
    confidence: "high",
    isLastResort: true,
    applies: ({ name }) => SEASONINGS.has(name),
  },
  {
    reason: "known-leavening",
    role: "leavening",
    confidence: "high",
    isLastResort: true,
    applies: ({ name }) => LEAVENINGS.has(name),
  },
  {
    reason: "known-binder",
    role: "binder",
    confidence: "medium",
    isLastResort: true,
    applies: ({ name }) => BINDERS.has(name),
  },
  {
    reason: "small-seasoning-quantity",
    role: "seasoning",
    confidence: "medium",
    isLastResort: true,
    applies: ({ unit }) => unit === "pinch" || unit === "teaspoon",
  },
  {
    reason: "default-primary",
    role: "primary",
    confidence: "low",
    isLastResort: true,
    applies: ({ name }) => name !== "",
  },
];
