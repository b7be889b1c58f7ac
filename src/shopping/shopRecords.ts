/** What a household can write down of a shop. */
export interface ShopProperties {
  readonly name: string;
  readonly address: string;
  readonly phone: string;
  readonly website: string;
  readonly notes: string;
  readonly logoDataUrl: string;
}

/** A shop where the household buys. */
export interface SavedShop extends Partial<ShopProperties> {
  readonly id: string;
  readonly name: string;
  /** How the shop delivers: `readDeliveryService` reads it. Kept as it comes. */
  readonly deliveryService?: object;
  readonly createdAt?: string;
  readonly updatedAt?: string;
}
