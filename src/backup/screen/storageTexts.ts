import { countOf } from "../../base/text";
import type { RecipeMediaVaultStatus } from "../../storage/media/vault/vaultUpkeep";

const SIZES = [
  [1024 ** 3, "GB"],
  [1024 ** 2, "MB"],
  [1024, "KB"],
] as const;

export function formatStorageBytes(bytes: number | null | undefined): string {
  if (bytes === null || bytes === undefined) return "Not reported by this device";
  const size = SIZES.find(([least]) => bytes >= least);
  return size ? `${(bytes / size[0]).toFixed(1)} ${size[1]}` : `${bytes} bytes`;
}

const BACKENDS: Readonly<Record<RecipeMediaVaultStatus["backend"], string>> = {
  "windows-native": "Windows Provendi media vault",
  opfs: "Durable app media storage",
  "indexeddb-fallback": "Browser-compatible storage",
};

export function describeImageStorage(
  status: RecipeMediaVaultStatus,
): readonly (readonly [label: string, text: string])[] {
  return [
    ["Images:", `${countOf(status.imageCount, "reference")}, ${countOf(status.uniqueObjectCount, "unique file")}`],
    ["Space used:", formatStorageBytes(status.usedBytes)],
    ["Available storage:", formatStorageBytes(status.availableBytes)],
    ["Protected free-space reserve:", formatStorageBytes(status.safeReserveBytes)],
    ["Storage type:", BACKENDS[status.backend]],
  ];
}

export function describeHousekeeping({ lastHousekeeping: last }: RecipeMediaVaultStatus): string | undefined {
  if (!last) return undefined;
  const removed = countOf(last.removedTemporaryFiles + last.removedUnreferencedFiles, "safe leftover");
  const time = new Date(last.completedAt).toLocaleString();
  return `Last housekeeping: ${time} — ${removed} removed; ${formatStorageBytes(last.reclaimedBytes)} reclaimed.`;
}
