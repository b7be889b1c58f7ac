import { choiceSetting } from "../../settings/screen/fields";
import type { SettingRows } from "../../settings/screen/settingsGroups";

const captureRows: SettingRows = {
  shop: {
    "barcode-capture-mode": choiceSetting(
      "barcodeCaptureMode",
      [
        ["manual", "Manual Shutter Button"],
        ["steady", "Automatic — hold steady"],
      ],
      (mode) =>
        mode === "steady"
          ? "Automatic barcode capture enabled on this device. Keep the camera steady; the photo is taken on the third flash."
          : "Manual barcode capture enabled on this device.",
    ),
  },
};
export default captureRows;
