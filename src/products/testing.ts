import type { ProductDefinition, ProductProfile } from "./productRecords";

const TIME = "2027-01-01T08:00:00.000Z";
const FLOUR = { ingredientId: "ING-000001", ingredientName: "Flour", ingredientSource: "mil" } as const;

/** A saved package of flour; give the members that matter. */
export function savedPackage(members: Partial<ProductProfile> & { id: string }): ProductProfile {
  const { id, ...others } = members;
  return {
    schemaVersion: 1,
    id,
    barcode: "",
    productName: id,
    status: "ready",
    createdAt: TIME,
    updatedAt: TIME,
    ...FLOUR,
    ...others,
  };
}

/** A brand of flour. */
export function savedProduct(groupId: string, members: Partial<ProductDefinition> = {}): ProductDefinition {
  return {
    schemaVersion: 2,
    id: `product-definition:${groupId}`,
    barcode: "",
    recordKind: "pantry-group",
    productGroupId: groupId,
    productKind: "product",
    productName: groupId,
    ...FLOUR,
    packageSizes: [],
    notes: "",
    status: "ready",
    createdAt: TIME,
    updatedAt: TIME,
    ...members,
  };
}

/** What a form asks to save of a new brand of flour. */
export const NEW_BRAND = { ...FLOUR, kind: "product", productName: "Bakpro" } as const;
