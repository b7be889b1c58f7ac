import { isSameValue } from "../base/sameValue";
import type { PackageSize } from "../catalogue/catalogueRecords";
import { createPackageLine, type PackageLine } from "./ingredientForm";

/** One package of an ingredient, for which its editor is opened; without a size it is a new one. */
export interface PackageAim {
  readonly size?: PackageSize;
  /** Where it stood among the ingredient's packages. */
  readonly index?: number;
}

/** The packages in the editor, and which of them it is opened for: none, if that one was changed meanwhile. */
export function aimAtPackage(
  lines: readonly PackageLine[],
  { size, index }: PackageAim,
  unit: string,
): { readonly lines: readonly PackageLine[]; readonly aimedId?: string | undefined } {
  if (!size) {
    const empty = lines.find((line) => line.size === 0);
    const added = empty ?? createPackageLine(unit);
    return { lines: empty ? lines : [...lines, added], aimedId: added.id };
  }
  const same = lines.filter((line) => isSameValue(line, size));
  const at = index === undefined ? undefined : lines[index];
  const aimed = at && same.includes(at) ? at : same.length === 1 ? same[0] : undefined;
  return { lines, aimedId: aimed?.id };
}
