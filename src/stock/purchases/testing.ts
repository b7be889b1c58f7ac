import type { PurchaseTargetFacts, PurchaseTargetRevision } from "./purchaseTargetRecords";

type Given = Partial<Omit<PurchaseTargetRevision, "facts" | "source">> & {
  readonly id: string;
  readonly source?: Partial<PurchaseTargetRevision["source"]>;
  readonly facts?: Partial<PurchaseTargetFacts>;
  /** The amounts of its packages. */
  readonly packages?: readonly number[];
};

/** 500 g of butter in one package, bought on the first line of a slip; give what matters. */
export function purchaseOf({ source, facts, packages = [500], ...members }: Given): PurchaseTargetRevision {
  const unit = facts?.unit ?? "g";
  return {
    version: 1,
    action: "stock-target",
    originDeviceId: "device-a",
    localOrder: 1,
    requestedAt: "2027-01-01T08:00:00.000Z",
    ...members,
    source: {
      tripId: "trip",
      purchaseOperationId: "receipt-operation",
      lineIndex: 0,
      itemId: "reading:0",
      captureId: "guided-receipt:slip",
      printedLineIndex: 0,
      ...source,
    },
    facts: {
      inventoryClass: "food",
      pantryId: "my-pantry",
      ingredientId: "ING-000001",
      itemName: "Butter",
      quantity: packages.reduce((sum, quantity) => sum + quantity, 0),
      unit,
      packages: packages.map((quantity, at) => ({ ordinal: at + 1, quantity, unit })),
      price: { lineTotalMinor: 4599, currency: "NAD", purchaseDateTime: "2027-01-01T08:00:00.000Z" },
      ...facts,
    },
  };
}
