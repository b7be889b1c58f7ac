import { isRecord } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { isSameIngredientName } from "./deliveryProducts";
import {
  type DeliveryProductMapping,
  type DeliveryService,
  isDeliveryServiceUnchanged,
  readDeliveryService,
} from "./deliveryServices";
import { changeShops, sortShops } from "./savedShops";
import type { SavedShop } from "./shopRecords";

// Like all changes of shops, these throw when the stored ones can't be read, and change nothing then.

type SavedDeliveryShop = { readonly shop: SavedShop } | { readonly error: "conflict" };

/**
 * Saves the service under its shop, or under a new one, and chooses that shop. Refused when the service is no longer
 * the one that the edit began with.
 */
export function saveDeliveryServiceShop(
  shopId: string | undefined,
  service: DeliveryService,
  time = new Date().toISOString(),
  expectedUpdatedAt?: string,
): SavedDeliveryShop {
  return changeShops<SavedDeliveryShop>(({ shops, activeShopId }) => {
    const before = shops.find(({ id }) => id === shopId);
    if (shopId !== undefined && !isDeliveryServiceUnchanged(before, expectedUpdatedAt)) {
      return { shops, activeShopId, error: "conflict" };
    }
    const shop: SavedShop = {
      ...before,
      id: before?.id ?? createPrefixedId("shop-location"),
      name: service.serviceName,
      ...(service.websiteUrl && { website: service.websiteUrl }),
      deliveryService: { ...service, updatedAt: time },
      createdAt: before?.createdAt ?? time,
      updatedAt: time,
    };
    const others = shops.filter((other) => other !== before);
    const next = service.isDefault ? others.map((other) => withoutDefaultMark(other, time)) : others;
    return { shops: sortShops([...next, shop]), activeShopId: shop.id, shop };
  });
}

function withoutDefaultMark(shop: SavedShop, time: string): SavedShop {
  return readDeliveryService(shop)?.isDefault ? changeService(shop, { isDefault: false }, time) : shop;
}

/** Links a product to an ingredient, in place of the link with its id. Answers without a shop when it doesn't deliver. */
export function saveDeliveryProductLink(
  shopId: string,
  mapping: DeliveryProductMapping,
  time = new Date().toISOString(),
): { readonly shop: SavedShop | undefined } {
  return changeLinks(shopId, time, (links) => [
    ...links
      .filter((link) => idOf(link) !== mapping.id)
      .map((link) =>
        mapping.preferred && isPreferredFor(link, mapping) ? { ...link, preferred: false, updatedAt: time } : link,
      ),
    mapping,
  ]);
}

function isPreferredFor(link: object, { ingredientName }: DeliveryProductMapping): boolean {
  const { preferred, ingredientName: name } = link as Partial<DeliveryProductMapping>;
  return preferred === true && isSameIngredientName(name ?? "", ingredientName);
}

/** Answers without a link when it was gone already. */
export function removeDeliveryProductLink(
  shopId: string,
  mappingId: string,
  time = new Date().toISOString(),
): { readonly removedMapping: DeliveryProductMapping | undefined } {
  let removedMapping: DeliveryProductMapping | undefined;
  changeLinks(shopId, time, (links) => {
    const found = links.filter((link) => idOf(link) === mappingId);
    if (found.length > 1) throw new Error("Delivery product links contain duplicate identities.");
    removedMapping = found[0] as DeliveryProductMapping | undefined;
    return removedMapping ? links.filter((link) => link !== removedMapping) : links;
  });
  return { removedMapping };
}

/** The shop, its prices and its purchases stay. Answers without a shop when there was nothing to remove. */
export function removeShopDeliveryService(
  shopId: string,
  time = new Date().toISOString(),
): { readonly shop: SavedShop | undefined } {
  return changeShop(shopId, ({ deliveryService, ...shop }) =>
    deliveryService ? { ...shop, updatedAt: time } : undefined,
  );
}

/** All links are carried over as they are stored, also those that this release can't read. */
function changeLinks(shopId: string, time: string, change: (links: readonly object[]) => readonly object[]) {
  return changeShop(shopId, (shop) => {
    const { productMappings = [] } = { ...shop.deliveryService } as { productMappings?: unknown };
    if (!readDeliveryService(shop)) return undefined;
    const links = Array.isArray(productMappings) ? productMappings.filter(isRecord) : [];
    const next = change(links);
    return next === links
      ? undefined
      : changeService(shop, { productMappings: next as DeliveryProductMapping[] }, time);
  });
}

function changeShop(
  shopId: string,
  change: (shop: SavedShop) => SavedShop | undefined,
): { readonly shop: SavedShop | undefined } {
  return changeShops(({ shops, activeShopId }) => {
    const before = shops.find(({ id }) => id === shopId);
    const shop = before && change(before);
    return { shops: shop ? shops.map((other) => (other === before ? shop : other)) : shops, activeShopId, shop };
  });
}

function changeService(shop: SavedShop, change: Partial<DeliveryService>, time: string): SavedShop {
  return { ...shop, deliveryService: { ...shop.deliveryService, ...change, updatedAt: time }, updatedAt: time };
}

function idOf(link: object): unknown {
  return (link as Partial<DeliveryProductMapping>).id;
}
