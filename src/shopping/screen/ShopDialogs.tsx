import { type RefObject, useEffect, useEffectEvent, useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { ConfirmationDialog, type Say, useSaving } from "../../shell/ui";
import { withStoredData } from "../../storage/withStoredData";
import { deleteSavedShop } from "../savedShops";
import type { ShoppingListItem } from "../shoppingRecords";
import type { SavedShop } from "../shopRecords";
import { AddShopDialog } from "./AddShopDialog";
import { DeliveryBasketDialog } from "./delivery/DeliveryBasketDialog";
import { DeliveryServicesDialog } from "./delivery/DeliveryServicesDialog";
import type { ShopChoice, ShopTask } from "./ShopCard";
import { ShopPropertiesDialog } from "./ShopPropertiesDialog";

type ShopDialogsProps = Pick<ShopChoice, "savedShops" | "shopsUnreadable"> & {
  layer: ShopTask | undefined;
  selector: RefObject<HTMLSelectElement | null>;
  /** Absent where nothing is delivered to. */
  onReceiveDelivery: ((shop: SavedShop) => Promise<void>) | undefined;
  shoppingItems: readonly ShoppingListItem[];
  onTask: (task: ShopTask) => void;
  onClose: () => void;
  onMessage: Say;
};

export function ShopDialogs({
  layer,
  selector,
  onReceiveDelivery,
  shoppingItems,
  onTask,
  onClose,
  onMessage,
  ...shops
}: ShopDialogsProps) {
  const { savedShops, shopsUnreadable } = shops;
  const [error, setError] = useState("");
  const [isSaving, save] = useSaving();
  /** The shop that this window deletes by itself: nobody needs to be told that it is gone. */
  const deletedHere = useRef("");

  const close = () => {
    setError("");
    onClose();
  };
  /** The buttons of a shop go with it, so the selector takes the focus once the dialog has given it back. */
  const [goneCount, setGoneCount] = useState(0);
  const closeToSelector = () => {
    close();
    setGoneCount((count) => count + 1);
  };
  useEffect(() => {
    if (goneCount === 0) return;
    const frame = requestAnimationFrame(() => selector.current?.focus({ preventScroll: true }));
    return () => cancelAnimationFrame(frame);
  }, [goneCount, selector]);

  const dropRemoved = useEffectEvent(() => {
    if (shopsUnreadable || !layer || !("shop" in layer) || layer.shop.id === deletedHere.current) return;
    if (savedShops.some(({ id }) => id === layer.shop.id)) return;
    closeToSelector();
    onMessage(`${layer.shop.name} was removed on another device.`);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: looks at every new list
  useEffect(() => dropRemoved(), [savedShops]);

  const remove = ({ id, name }: SavedShop) => {
    deletedHere.current = id;
    return save(
      async () => {
        const { deletedShop } = await withStoredData(() => deleteSavedShop(id));
        closeToSelector();
        if (deletedShop) onMessage(`${name} removed. Past shopping trips and prices remain in History.`);
        else onMessage("This shop could not be found.", "danger");
      },
      (failure) => {
        deletedHere.current = "";
        setError(messageOf(failure, "The shop could not be deleted safely. No shop was removed."));
      },
    );
  };

  return (
    <>
      {layer?.task === "add" && <AddShopDialog onClose={close} onAdded={(name) => onMessage(`${name} selected.`)} />}
      {layer?.task === "open" && (
        <ShopPropertiesDialog
          key={layer.shop.id}
          shop={savedShops.find(({ id }) => id === layer.shop.id) ?? layer.shop}
          onManageDelivery={onReceiveDelivery && (() => onTask({ task: "services", shopId: layer.shop.id }))}
          onClose={close}
          onMessage={onMessage}
        />
      )}
      {layer?.task === "basket" && onReceiveDelivery && (
        <DeliveryBasketDialog
          savedShops={savedShops}
          shoppingItems={shoppingItems}
          onClose={close}
          onManageServices={(shopId) => onTask({ task: "services", shopId })}
          onReceiveDelivery={onReceiveDelivery}
        />
      )}
      {layer?.task === "services" && <DeliveryServicesDialog {...shops} initialShopId={layer.shopId} onClose={close} />}
      {layer?.task === "delete" && (
        <ConfirmationDialog
          open
          title="Delete shop?"
          message={`Delete ${layer.shop.name} and its delivery setup? Past shopping trips, confirmed prices, receipts, and scans will remain in History.`}
          errorMessage={error}
          confirmLabel="Delete Shop"
          confirming={isSaving}
          destructive
          onCancel={close}
          onConfirm={() => remove(layer.shop)}
        />
      )}
    </>
  );
}
