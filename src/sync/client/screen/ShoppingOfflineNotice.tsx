import { WifiOff } from "lucide-react";
import { BrandHat } from "../../../shell/ui";
import "./household.css";

/** In the shop, others may be ticking the same list. It leads to where the connection can be looked after. */
export default function ShoppingOfflineNotice({ onOpenDevicesAndSync }: { onOpenDevicesAndSync: () => void }) {
  return (
    <button
      type="button"
      className="pv-notice pv-tone-neutral pv-shopping-offline"
      aria-label="Fix the Shopping connection in Devices and Sync"
      onClick={onOpenDevicesAndSync}
    >
      <WifiOff />
      <div>
        <strong>Shopping is offline</strong>
        <p>
          Shopping-list changes are retained. Tap the chef's hat{" "}
          <span className="pv-inline-hat">
            <BrandHat />
          </span>{" "}
          at the top of the app, then choose <b>Devices & Sync</b>.
        </p>
      </div>
    </button>
  );
}
