import { useState } from "react";
import { useStore } from "zustand";
import { SettingRow } from "../../../settings/screen/SettingRow";
import type { SettingProps } from "../../../settings/screen/settingsGroups";
import { PrimaryButton } from "../../../shell/ui";
import { listDeliveryShops } from "../../deliveryServices";
import { DeliveryServicesDialog } from "../delivery/DeliveryServicesDialog";

export function DeliveryServicesSetting({ item, page }: SettingProps) {
  const savedShops = useStore(page.data, (data) => data.savedShops);
  const shopsUnreadable = useStore(page.data, (data) => data.shopsUnreadable);
  // Before that, a household with services looks like one that sets up its first.
  const isRead = useStore(page.data, (data) => data.arrived.has("savedShops"));
  const [isOpen, setOpen] = useState(false);
  const count = listDeliveryShops(savedShops).length;
  return (
    <SettingRow {...item}>
      <PrimaryButton className="pv-compact" loading={isOpen && !isRead} onClick={() => setOpen(true)}>
        Manage{count > 0 && ` (${count})`}
      </PrimaryButton>
      {isOpen && isRead && (
        <DeliveryServicesDialog
          savedShops={savedShops}
          shopsUnreadable={shopsUnreadable}
          onClose={() => setOpen(false)}
        />
      )}
    </SettingRow>
  );
}
