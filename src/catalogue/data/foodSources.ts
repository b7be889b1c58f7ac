import baking from "./foods/baking";
import breadBiscuits from "./foods/bread-biscuits";
import canned from "./foods/canned";
import dairyEggs from "./foods/dairy-eggs";
import drinks from "./foods/drinks";
import fruit from "./foods/fruit";
import grains from "./foods/grains";
import herbsSpices from "./foods/herbs-spices";
import meat from "./foods/meat";
import nutsSeedsDriedFruit from "./foods/nuts-seeds-dried-fruit";
import oilsFats from "./foods/oils-fats";
import poultryDeli from "./foods/poultry-deli";
import preparedFrozen from "./foods/prepared-frozen";
import pulsesSoya from "./foods/pulses-soya";
import sauces from "./foods/sauces";
import seafood from "./foods/seafood";
import sweetsSnacks from "./foods/sweets-snacks";
import vegetables from "./foods/vegetables";
import type { FoodSource } from "./readFoods";

/** The sources of the catalogue, one for each kind of food. */
export const FOOD_SOURCES: readonly FoodSource[] = Object.entries({
  vegetables,
  fruit,
  "nuts-seeds-dried-fruit": nutsSeedsDriedFruit,
  "herbs-spices": herbsSpices,
  baking,
  "bread-biscuits": breadBiscuits,
  "oils-fats": oilsFats,
  grains,
  "pulses-soya": pulsesSoya,
  "dairy-eggs": dairyEggs,
  meat,
  "poultry-deli": poultryDeli,
  seafood,
  sauces,
  canned,
  drinks,
  "sweets-snacks": sweetsSnacks,
  "prepared-frozen": preparedFrozen,
}).map(([name, text]) => ({ file: `src/catalogue/data/foods/${name}.ts`, text }));
