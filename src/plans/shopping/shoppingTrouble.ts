import type { KeptValue } from "../../shell/kept";

/** Why shopping doesn't follow the plans; empty while it does. */
export const planningShoppingTrouble: KeptValue<string> = { initial: "" };
