import type { KeptValue } from "../../shell/kept";

/** What keeps old trips from being cleaned up; empty while nothing does. */
export const cleanupTrouble: KeptValue<string> = { initial: "" };
