import { useStore } from "zustand";
import type { SettingRows } from "../../../settings/screen/settingsGroups";
import type { Page } from "../../../shell/pagePart";
import { useDevicesAndSync } from "../useDevicesAndSync";
import { DevicesAndSync } from "./DevicesAndSync";
import "./household.css";

function DevicesGroup({ page }: { page: Page }) {
  const isKnown = useStore(page.data, (data) => data.arrived.has("syncStatus"));
  const props = useDevicesAndSync(page);
  return isKnown ? <DevicesAndSync {...props} /> : <p role="status">Checking your household...</p>;
}

export default { wholeGroups: { devices: DevicesGroup } } satisfies SettingRows;
