import { pagePartSetting } from "../../../settings/screen/fields";
import type { SettingRows } from "../../../settings/screen/settingsGroups";
import { DeliveryServicesSetting } from "./DeliveryServicesSetting";

const shopRows: SettingRows = {
  shop: {
    "page-low-stock": pagePartSetting("shopShowLowStock"),
    "page-supplies": pagePartSetting("shopShowSupplies"),
    "page-add-item": pagePartSetting("shopShowAddItem"),
    "page-search": pagePartSetting("shopShowSearch"),
    "delivery-services": DeliveryServicesSetting,
  },
};
export default shopRows;
