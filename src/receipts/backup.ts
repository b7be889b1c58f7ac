import { STORAGE_KEYS } from "../storage/keys";
import type { SubjectBackup } from "../storage/subjectBackup";
import { isAutomaticShoppingState } from "./receiptGuard";

const receiptsBackup: SubjectBackup = {
  stores: [
    {
      key: STORAGE_KEYS.automaticShopping,
      place: "automaticKitchen/shopping",
      label: "automatic shopping data",
      isValid: isAutomaticShoppingState,
      untouched: { version: 1, trips: [], barcodeMemory: {} },
      whenLeftOut: () => undefined,
    },
  ],
};
export default receiptsBackup;
