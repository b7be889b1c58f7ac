import { runAll } from "../../base/runAll";
import { runWhenIdle } from "../../base/whenIdle";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import type { UpkeepStage, UpkeepStep } from "../pagePart";

/** What tells the page whether the stores need repair, and remembers when they had it. */
export interface RepairRecord {
  startupMaintenanceRequired(): boolean;
  beginRepair(): Promise<readonly string[]>;
  /** Fails where the stores can't be read after all. */
  finishRepair(actions: readonly string[]): Promise<void>;
}

/**
 * The upkeep of the stored records, begun once the page is idle. Its writes reach the screens like any others. Once
 * begun it goes through to its end; beginning again meanwhile starts no second one.
 */
export function createUpkeep(steps: readonly UpkeepStep[], loadRecord: () => Promise<RepairRecord>): () => () => void {
  let running = false;

  async function run(): Promise<void> {
    // A household's kitchen that is still on its way here isn't put in order before it is whole.
    if (running || getDeviceStore()?.getItem(STORAGE_KEYS.householdJoinBackup) != null) return;
    running = true;
    try {
      await runStage("move");
      await runStage("clear");
      await repair();
      await runStage("complete");
    } catch (error) {
      console.error("[Provendi] The upkeep of this device's records ended early.", error);
    } finally {
      running = false;
    }
  }

  async function repair(): Promise<void> {
    const record = await loadRecord();
    if (!record.startupMaintenanceRequired()) return;
    const actions = [...(await record.beginRepair())];
    const repairs = steps.filter((step) => step.stage === "repair");
    actions.push(...(await runAll(repairs.map(({ run }) => run))));
    await record.finishRepair(actions);
  }

  async function runStage(stage: Exclude<UpkeepStage, "repair">): Promise<void> {
    for (const step of steps.filter((candidate) => candidate.stage === stage)) {
      try {
        await step.run();
      } catch (error) {
        console.warn("[Provendi] A step of the upkeep is left to the next start.", error);
      }
    }
  }

  return () => runWhenIdle(run);
}
