import { ExternalLink, Pencil } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import { copyText } from "../../../shell/copyText";
import { openOutsidePage } from "../../../shell/openOutsidePage";
import {
  IconButton,
  ModalDialog,
  Notice,
  PrimaryButton,
  Refusal,
  SecondaryButton,
  SelectField,
  StatusBadge,
  useSaving,
} from "../../../shell/ui";
import { sanitizeDeliveryUrl } from "../../deliveryLinks";
import {
  buildDeliveryBasketText,
  describeBasketAmount,
  findDeliveryProductMapping,
  resolveDeliveryProductUrl,
} from "../../deliveryProducts";
import { type DeliveryShop, listDeliveryShops } from "../../deliveryServices";
import type { ShoppingListItem } from "../../shoppingRecords";
import type { SavedShop } from "../../shopRecords";

type DeliveryBasketDialogProps = {
  savedShops: readonly SavedShop[];
  shoppingItems: readonly ShoppingListItem[];
  onClose: () => void;
  /** Opens the service of a shop, or the form for a first one. */
  onManageServices: (shopId?: string) => void;
  /** Fails when nothing could be noted. */
  onReceiveDelivery: (shop: SavedShop) => Promise<void>;
};

/** The shopping list as a grocery delivery service sees it. */
export function DeliveryBasketDialog({
  savedShops,
  shoppingItems,
  onClose,
  onManageServices,
  onReceiveDelivery,
}: DeliveryBasketDialogProps) {
  const [chosenId, setChosenId] = useState("");
  const [error, setError] = useState("");
  const [isReceiving, receive] = useSaving();
  const shops = listDeliveryShops(savedShops);
  const shop = shops.find(({ id }) => id === chosenId) ?? shops[0];
  return (
    <ModalDialog
      open
      title="Delivery Basket"
      closeDisabled={isReceiving}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton disabled={isReceiving} onClick={onClose}>
            Close
          </SecondaryButton>
          {shop && (
            <PrimaryButton
              loading={isReceiving}
              onClick={() =>
                receive(
                  () => onReceiveDelivery(shop),
                  (failure) => setError(messageOf(failure, "The delivery could not be noted. Nothing was changed.")),
                )
              }
            >
              Receive Delivery
            </PrimaryButton>
          )}
        </>
      }
    >
      {shop ? (
        <div className="pv-stack">
          <div className="pv-toolbar pv-shop-choice">
            <SelectField
              label="Delivery service"
              value={shop.id}
              options={shops.map(({ id, name }) => [id, name] as const)}
              onChange={setChosenId}
            />
            <IconButton
              aria-label="Edit delivery service"
              title="Edit delivery service"
              onClick={() => onManageServices(shop.id)}
            >
              <Pencil />
            </IconButton>
          </div>
          <Basket key={shop.id} shop={shop} items={shoppingItems} />
        </div>
      ) : (
        <div className="pv-stack">
          <p>Add a grocery delivery service before sending this list.</p>
          <SecondaryButton onClick={() => onManageServices()}>Set Up Delivery Service</SecondaryButton>
        </div>
      )}
      <Refusal>{error}</Refusal>
    </ModalDialog>
  );
}

function Basket({ shop, items }: { shop: DeliveryShop; items: readonly ShoppingListItem[] }) {
  const [said, say] = useState<{ text: string; tone: "success" | "danger" }>();
  const [isSharing, share] = useSaving();
  const { apiStatus, appUrl, websiteUrl } = shop.deliveryService;
  const rows = items.map((item) => ({ item, product: findDeliveryProductMapping(shop, item) }));
  const linkedCount = rows.filter(({ product }) => product).length;
  const address = sanitizeDeliveryUrl(appUrl ?? "") || sanitizeDeliveryUrl(websiteUrl);
  const send = async () => {
    const text = await shareList(buildDeliveryBasketText(items, shop), shop.name);
    say(text ? { text, tone: "success" } : undefined);
  };
  return (
    <>
      <div className="pv-cluster">
        <StatusBadge label={countOf(items.length, "item")} tone="info" />
        <StatusBadge
          label={countOf(linkedCount, "product link")}
          tone={linkedCount === items.length ? "success" : "warning"}
        />
        {apiStatus === "connected" ? (
          <StatusBadge label="Direct cart connected" tone="success" />
        ) : (
          <StatusBadge label="Guided handoff" tone="info" />
        )}
      </div>
      <div className="pv-toolbar">
        {address && (
          <SecondaryButton className="pv-compact" onClick={() => openOutsidePage(address)}>
            Open Service
          </SecondaryButton>
        )}
        <SecondaryButton
          className="pv-compact"
          loading={isSharing}
          loadingLabel="Sharing"
          onClick={() =>
            share(send, () =>
              say({ text: "The delivery shopping list could not be shared on this device.", tone: "danger" }),
            )
          }
        >
          Send List
        </SecondaryButton>
      </div>
      {said && <Notice tone={said.tone}>{said.text}</Notice>}
      <ul className="pv-list">
        {rows.map(({ item, product }) => {
          const link = resolveDeliveryProductUrl(shop, item);
          const facts = [describeBasketAmount(item), product?.retailerProductName].filter(Boolean);
          const label = `${product ? "Open" : "Find"} ${item.name}`;
          return (
            <li key={item.id} className="pv-row pv-row-tight">
              <div className="pv-row-text">
                <strong>{item.name}</strong>
                {facts.length > 0 && <small>{facts.join(" · ")}</small>}
              </div>
              <StatusBadge label={product ? "Linked" : "Find product"} tone={product ? "success" : "warning"} />
              {link && (
                <a
                  className="pv-icon-button"
                  href={link}
                  target="_blank"
                  rel="noopener noreferrer"
                  aria-label={label}
                  title={label}
                >
                  <ExternalLink />
                </a>
              )}
            </li>
          );
        })}
      </ul>
    </>
  );
}

/** Says what became of it: nothing where the user has changed their mind. */
async function shareList(text: string, shopName: string): Promise<string> {
  if (!navigator.share) {
    await copyText(text);
    return "Delivery shopping list copied.";
  }
  try {
    await navigator.share({ title: `Shopping for ${shopName}`, text });
    return `Shopping list shared for ${shopName}.`;
  } catch (error) {
    if (error instanceof DOMException && error.name === "AbortError") return "";
    throw error;
  }
}
