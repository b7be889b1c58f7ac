import { buildTables, type CatalogueTables } from "./buildTables";
import { FOOD_SOURCES } from "./foodSources";
import { readFoods } from "./readFoods";

/** The catalogue's tables. The built page gets them finished, as one text to parse: see scripts/catalogue/ship.ts. */
export const tables: CatalogueTables = buildTables(FOOD_SOURCES.flatMap((source) => readFoods(source).foods));
