import { CONNECTED_MIL_INGREDIENTS } from "../../src/catalogue/catalogueTables";
import { isIngredientDescriptorWord } from "../../src/catalogue/identity/ingredientWords";
import { toConnectedMilInflectionKey } from "../../src/catalogue/identity/keys";
import { resolveConnectedMilIngredientIdentity } from "../../src/catalogue/identity/lookup";

// Prints ingredients whose names differ from another's only by words such as fresh, sliced or smoked. Recipes and
// pantries meet by ingredient, so each pair must really be two foods that nobody would swap.
for (const { ingredientId, ingredientName } of CONNECTED_MIL_INGREDIENTS) {
  const words = toConnectedMilInflectionKey(ingredientName).split(" ");
  const plain = words.filter((word) => !isIngredientDescriptorWord(word)).join(" ");
  const other = resolveConnectedMilIngredientIdentity(plain);
  if (other && other.ingredientId !== ingredientId) console.log(`${ingredientName}: another ${other.ingredientName}?`);
}
