/*
 * Lists the household's delivery services in a modal dialog and replaces that dialog with an
 * editor while a service is being added or changed. Removing a service or unlinking a product
 * takes two steps: a card button only stores a question made of ids, and the confirmation then
 * runs the change through `confirm`. The ids are looked up again in the current shops on each
 * render, so a question about something that has gone meanwhile shows no confirmation. Saves,
 * removals and failures report through one shared message.
 */
import { ExternalLink, Pencil, Plus, Trash2, Unlink } from "lucide-react";
import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { countOf } from "../../../base/text";
import {
  ConfirmationDialog,
  IconButton,
  ModalDialog,
  Notice,
  PrimaryButton,
  SecondaryButton,
  SectionHeader,
  StatusBadge,
  useSaving,
} from "../../../shell/ui";
import { withStoredData } from "../../../storage/withStoredData";
import { sanitizeDeliveryUrl } from "../../deliveryLinks";
import {
  type DeliveryProductMapping,
  type DeliveryService,
  type DeliveryShop,
  listDeliveryShops,
  readDeliveryService,
} from "../../deliveryServices";
import { removeDeliveryProductLink, removeShopDeliveryService } from "../../deliveryShops";
import type { SavedShop } from "../../shopRecords";
import { DeliveryServiceEditor, type EditedService } from "./DeliveryServiceEditor";

type DeliveryServicesDialogProps = {
  savedShops: readonly SavedShop[];
  /** The stored shops can't be read: what was last known of them stays in sight, and no change is possible. */
  shopsUnreadable: boolean;
  /** The shop whose service is edited first. */
  initialShopId?: string | undefined;
  onClose: () => void;
};

/**
 * Holds ids instead of records, so the confirmation takes its names from the latest shops and not
 * from those at the time of the click. A mapping id is looked up within its shop, which is why a
 * product question carries both.
 */
type Question =
  | { readonly about: "service"; readonly shopId: string }
  | { readonly about: "product"; readonly shopId: string; readonly mappingId: string };

/** The delivery services of the household, with the products that are linked to its ingredients. */
export function DeliveryServicesDialog({
  savedShops,
  shopsUnreadable,
  initialShopId,
  onClose,
}: DeliveryServicesDialogProps) {
  // The list the screen works from. It follows the prop only while the shops can be read, so an
  // unreadable store can't empty what is already in sight.
  const [known, setKnown] = useState(savedShops);
  // Setting state while rendering makes React render again at once with the new list. The
  // comparison by identity ends this after one extra pass, because `known` then is the same array
  // as `savedShops`.
  if (!shopsUnreadable && known !== savedShops) setKnown(savedShops);
  const shops = listDeliveryShops(known);
  // Runs for the first render only, so a later `initialShopId` has no effect. A shop that has a
  // service opens in the editor; without one, an empty but readable list opens a blank editor, and
  // anything else shows the list. The blank editor is `{}`, which is truthy and so differs from
  // `undefined`, the sign for the list.
  const [edited, setEdited] = useState<EditedService | undefined>(() => {
    const shop = savedShops.find(({ id }) => id === initialShopId);
    const existing = readDeliveryService(shop);
    if (shop && existing) return { shopId: shop.id, existing };
    return shops.length === 0 && !shopsUnreadable ? {} : undefined;
  });
  const [message, setMessage] = useState<{ text: string; tone: "success" | "danger" }>();
  const [question, setQuestion] = useState<Question>();
  const [isSaving, save] = useSaving();

  const edit = (next: EditedService) => {
    // Clears the result of the previous action, which would otherwise still stand under the list
    // after the editor is left.
    setMessage(undefined);
    setEdited(next);
  };
  // Runs one confirmed change. `change` returns the success text itself, because only the removal
  // knows whether there was still something to remove; a connection that is already gone therefore
  // counts as success with its own wording. `failure` words an error for the same message slot.
  const confirm = (change: () => string, failure: (error: unknown) => string) =>
    save(
      async () => {
        // The question stays open until the change is stored. If this throws, the two lines below
        // are skipped and the error handler closes the question instead, so the notice underneath
        // comes into view either way.
        const text = await withStoredData(change);
        setQuestion(undefined);
        setMessage({ text, tone: "success" });
      },
      (error) => {
        setQuestion(undefined);
        setMessage({ text: failure(error), tone: "danger" });
      },
    );

  // Must stay below all the hooks, since React needs them called in the same order on every
  // render. For a new service `edited.shopId` is undefined and matches no shop, so `isKnown` is
  // false.
  if (edited) {
    return (
      <DeliveryServiceEditor
        edited={edited}
        isKnown={known.some(({ id }) => id === edited.shopId)}
        onClose={onClose}
        onCancel={() => {
          // Cancelling goes back to the list, while `onClose` leaves the dialog altogether.
          setEdited(undefined);
          setMessage(undefined);
        }}
        onSaved={(name) => {
          setEdited(undefined);
          setMessage({ text: `${name} saved.`, tone: "success" });
        }}
      />
    );
  }

  // Without a question the id compared is undefined, so no shop is found and neither confirmation
  // appears. A product question needs both the shop and its mapping; if the mapping has gone,
  // `product` is undefined and that confirmation disappears too.
  const asked = shops.find(({ id }) => id === question?.shopId);
  const product =
    question?.about === "product"
      ? asked?.deliveryService.productMappings.find(({ id }) => id === question.mappingId)
      : undefined;
  // The text for an empty list appears only when the shops are readable: an unreadable store says
  // nothing about whether services exist. The confirmations receive `isSaving` to show that a
  // change is under way.
  return (
    <ModalDialog
      open
      title="Delivery Services"
      onClose={onClose}
      footer={<PrimaryButton onClick={onClose}>Done</PrimaryButton>}
    >
      <SectionHeader
        title="Connected shops"
        action={
          <SecondaryButton className="pv-compact" disabled={shopsUnreadable} onClick={() => edit({})}>
            <Plus />
            Add
          </SecondaryButton>
        }
      />
      {shopsUnreadable && (
        <Notice tone="danger">
          Your shops could not be read. They are kept as they are. Reopen Provendi to try again.
        </Notice>
      )}
      <div className="pv-list">
        {shops.map((shop) => (
          <DeliveryShopCard
            key={shop.id}
            shop={shop}
            onEdit={() => edit({ shopId: shop.id, existing: shop.deliveryService })}
            onRemove={() => setQuestion({ about: "service", shopId: shop.id })}
            onUnlink={(mapping) => setQuestion({ about: "product", shopId: shop.id, mappingId: mapping.id })}
          />
        ))}
      </div>
      {shops.length === 0 && !shopsUnreadable && <p className="pv-body-muted">No delivery services set up yet.</p>}
      {message && <Notice tone={message.tone}>{message.text}</Notice>}
      {asked && question?.about === "service" && (
        <ConfirmationDialog
          open
          title="Remove Delivery Connection?"
          message={`Remove delivery setup for ${asked.name}? The shop, prices, and shopping history remain saved.`}
          confirmLabel="Remove"
          confirming={isSaving}
          destructive
          onCancel={() => setQuestion(undefined)}
          onConfirm={() =>
            confirm(
              () =>
                removeShopDeliveryService(asked.id).shop
                  ? "Delivery connection removed. The shop and its shopping history remain available."
                  : "That delivery connection was already removed.",
              (error) => `${messageOf(error, "The delivery connection could not be removed.")} Nothing was changed.`,
            )
          }
        />
      )}
      {asked && product && (
        <ConfirmationDialog
          open
          title="Unlink Saved Product?"
          message={`Unlink ${product.retailerProductName} from ${product.ingredientName}? The delivery service, ingredient, and shopping history will remain saved.`}
          confirmLabel="Unlink Product"
          confirming={isSaving}
          destructive
          onCancel={() => setQuestion(undefined)}
          onConfirm={() =>
            confirm(
              () =>
                removeDeliveryProductLink(asked.id, product.id).removedMapping
                  ? `${product.retailerProductName} unlinked. The ingredient and delivery service remain saved.`
                  : "That product link was already removed.",
              () => "The product link could not be removed safely. No saved link was changed.",
            )
          }
        />
      )}
    </ModalDialog>
  );
}

type DeliveryShopCardProps = {
  shop: DeliveryShop;
  onEdit: () => void;
  onRemove: () => void;
  /**
   * Gets the mapping itself, of which the dialog keeps only the id.
   */
  onUnlink: (mapping: DeliveryProductMapping) => void;
};

/**
 * Changes nothing itself and reports each click to the dialog. The heading is the service's name,
 * whereas the labels for opening, editing and removing use the shop's name. The small line takes
 * the first of preferred store, region and country that isn't null or undefined: with no store and
 * the region Khomas it reads "Khomas".
 */
function DeliveryShopCard({ shop, onEdit, onRemove, onUnlink }: DeliveryShopCardProps) {
  const { name, deliveryService: service } = shop;
  // `href` gets only this sanitized result, not the stored text. When the result is empty, the
  // link is left out.
  const website = sanitizeDeliveryUrl(service.websiteUrl);
  return (
    <section aria-label={service.serviceName}>
      <div className="pv-row pv-row-tight">
        <div className="pv-row-text">
          <strong>{service.serviceName}</strong>
          <small>{service.preferredStore ?? service.region ?? service.country}</small>
        </div>
        <span className="pv-icon-group">
          {website && (
            <a
              className="pv-icon-button"
              href={website}
              target="_blank"
              rel="noopener noreferrer"
              aria-label={`Open ${name}`}
              title={`Open ${name}`}
            >
              <ExternalLink />
            </a>
          )}
          <IconButton aria-label={`Edit ${name}`} title={`Edit ${name}`} onClick={onEdit}>
            <Pencil />
          </IconButton>
          <IconButton
            aria-label={`Remove ${name} delivery connection`}
            title="Remove delivery connection"
            onClick={onRemove}
          >
            <Trash2 />
          </IconButton>
        </span>
      </div>
      <ServiceBadges service={service} />
      {service.productMappings.length > 0 && (
        <ul className="pv-list">
          {service.productMappings.map((mapping) => (
            <li key={mapping.id} className="pv-row pv-row-tight">
              <div className="pv-row-text">
                <strong>{mapping.retailerProductName}</strong>
                <small>Linked to {mapping.ingredientName}</small>
              </div>
              <IconButton
                aria-label={`Unlink ${mapping.retailerProductName} from ${mapping.ingredientName}`}
                title="Unlink product"
                onClick={() => onUnlink(mapping)}
              >
                <Unlink />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}

function ServiceBadges({ service }: { service: DeliveryService }) {
  // Every status other than "connected" is shown as "API ready". The link count has its badge even
  // at zero, while the "Default" badge appears only for a default service.
  const isConnected = service.apiStatus === "connected";
  return (
    <div className="pv-cluster pv-service-badges">
      {service.isDefault && <StatusBadge label="Default" tone="success" />}
      <StatusBadge label={isConnected ? "API connected" : "API ready"} tone={isConnected ? "success" : "info"} />
      <StatusBadge label={countOf(service.productMappings.length, "product link")} tone="info" />
    </div>
  );
}
