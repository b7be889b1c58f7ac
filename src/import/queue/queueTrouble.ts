import type { KeptValue } from "../../shell/kept";

/** Why the queue can't go on by itself; empty while it does. */
export const queueTrouble: KeptValue<string> = { initial: "" };
