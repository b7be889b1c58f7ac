import { isRecord, isText, parseJson } from "../../../base/guards";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import {
  CONNECTION_WIZARD_STEPS,
  type ConnectedService,
  type ConnectionWizardStep,
  isService,
} from "./connectionWizardSteps";

/** How far this device's user has come. It says nothing about whether a service works. */
export interface ConnectionWizardProgress {
  readonly version: 1;
  readonly step: ConnectionWizardStep;
  readonly reviewed: readonly ConnectedService[];
  readonly deferred: readonly ConnectedService[];
  readonly updatedAt: string;
}

const STEP_IDS = CONNECTION_WIZARD_STEPS.map(({ id }) => id);
const SERVICES = STEP_IDS.filter(isService);

/** Whatever was stored, in the order of the steps, with each service in one list at most. */
export function normalizeConnectionWizardProgress(stored: unknown, now: string): ConnectionWizardProgress {
  const record = isRecord(stored) && stored.version === 1 ? stored : {};
  const listed = (value: unknown) => SERVICES.filter((id) => Array.isArray(value) && value.includes(id));
  const reviewed = listed(record.reviewed);
  const time = isText(record.updatedAt) ? Date.parse(record.updatedAt) : Number.NaN;
  return {
    version: 1,
    step: STEP_IDS.find((id) => id === record.step) ?? "welcome",
    reviewed,
    deferred: listed(record.deferred).filter((id) => !reviewed.includes(id)),
    updatedAt: Number.isNaN(time) ? now : new Date(time).toISOString(),
  };
}

/** Notes what became of the step shown, and goes to the next of these. */
export function passStep(
  progress: ConnectionWizardProgress,
  steps: readonly ConnectionWizardStep[],
  isDeferred: boolean,
): ConnectionWizardProgress {
  const { step } = progress;
  const without = (list: readonly ConnectedService[]) => list.filter((id) => id !== step);
  const added = isService(step) ? [step] : [];
  return {
    ...progress,
    step: steps[steps.indexOf(step) + 1] ?? step,
    reviewed: [...without(progress.reviewed), ...(isDeferred ? [] : added)],
    deferred: [...without(progress.deferred), ...(isDeferred ? added : [])],
  };
}

export function readConnectionWizardProgress(): ConnectionWizardProgress {
  const text = getDeviceStore()?.getItem(STORAGE_KEYS.connectionWalk);
  return normalizeConnectionWizardProgress(parseJson(text ?? ""), new Date().toISOString());
}

export function saveConnectionWizardProgress(progress: ConnectionWizardProgress): Promise<void> {
  return withStoredData(() => {
    const store = getDeviceStore();
    if (!store) throw new Error("This browser keeps nothing.");
    store.setItem(STORAGE_KEYS.connectionWalk, JSON.stringify(progress));
  });
}
