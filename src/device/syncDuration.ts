/** A time as people enter it. */
export interface SyncDurationValue {
  /** The text of its field. */
  readonly amount: string;
  readonly unit: SyncDurationUnit;
}

type SyncDurationUnit = keyof typeof SYNC_DURATION_UNIT_SECONDS;

export const SYNC_DURATION_UNIT_SECONDS = { seconds: 1, minutes: 60, hours: 3600 } as const;

export function syncDurationToSeconds({ amount, unit }: SyncDurationValue): number {
  return Number(amount) * SYNC_DURATION_UNIT_SECONDS[unit];
}

/** In the largest unit that gives a whole number. */
export function splitSyncDuration(seconds: number): SyncDurationValue {
  const unit = seconds % 3600 === 0 ? "hours" : seconds % 60 === 0 ? "minutes" : "seconds";
  return { amount: String(seconds / SYNC_DURATION_UNIT_SECONDS[unit]), unit };
}

/** "5 minutes", "1 hour". */
export function describeSyncDuration(seconds: number): string {
  const { amount, unit } = splitSyncDuration(seconds);
  return `${amount} ${amount === "1" ? unit.slice(0, -1) : unit}`;
}
