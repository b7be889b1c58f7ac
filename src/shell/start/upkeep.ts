import { runWhenIdle } from "../../base/whenIdle";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import type { UpkeepStage, UpkeepStep } from "../pagePart";

/**
 * The upkeep of the stored records, begun once the page is idle. Its writes reach the screens like any others. Once
 * begun it goes through to its end; beginning again meanwhile starts no second one.
 */
export function createUpkeep(steps: readonly UpkeepStep[], isRepairDue: () => Promise<boolean>): () => () => void {
  let running = false;

  async function run(): Promise<void> {
    // A household's kitchen that is still on its way here isn't put in order before it is whole.
    if (running || getDeviceStore()?.getItem(STORAGE_KEYS.householdJoinBackup) != null) return;
    running = true;
    try {
      await runStage("move");
      await runStage("clear");
      if (await isRepairDue()) await runStage("repair");
      await runStage("complete");
    } catch (error) {
      console.error("[Provendi] The upkeep of this device's records ended early.", error);
    } finally {
      running = false;
    }
  }

  async function runStage(stage: UpkeepStage): Promise<void> {
    for (const step of steps.filter((candidate) => candidate.stage === stage)) {
      try {
        await step.run();
      } catch (error) {
        if (stage === "repair") throw error;
        console.warn("[Provendi] A step of the upkeep is left to the next start.", error);
      }
    }
  }

  return () => runWhenIdle(run);
}
