import { STORAGE_KEYS } from "../storage/keys";
import type { BackupStore, SubjectBackup } from "../storage/subjectBackup";

/** Records of subjects that this build doesn't have. They travel as they are. */
const others: readonly Pick<BackupStore, "key" | "place" | "label">[] = [
  {
    key: STORAGE_KEYS.retailProductClassifications,
    place: "barcodeClassificationMemory",
    label: "retail product classifications",
  },
];

const othersBackup: SubjectBackup = {
  stores: others.map((store) => ({
    ...store,
    isValid: Array.isArray,
    untouched: [],
    whenLeftOut: () => [],
  })),
};
export default othersBackup;
