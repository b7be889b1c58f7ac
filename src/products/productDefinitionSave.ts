import { groupBy } from "../base/groups";
import { areDistinct } from "../base/guards";
import { createPrefixedId } from "../base/ids";
import { withoutAbsent } from "../base/recordFields";
import { keepUnchanged } from "../base/reuse";
import type { StorageBatchEntry } from "../storage/storedValues";
import { planProductWrite, readProductCatalogueStrict } from "./productCatalogue";
import {
  deriveProductGtinKeys,
  groupIngredientProducts,
  isSavedPackage,
  type ProductGroup,
  productGroupIdOf,
} from "./productGroups";
import { isCatalogueText, isProductCatalogue, isProductDefinition, isProductProfile } from "./productGuard";
import type {
  IngredientSource,
  ProductDefinition,
  ProductKind,
  ProductPackageSize,
  ProductProfile,
  ProductPurchaseRule,
  ProductRecord,
} from "./productRecords";

export interface ProductDefinitionDraft {
  readonly kind: ProductKind;
  /** The product being edited; none for a new one. */
  readonly groupId?: string | undefined;
  readonly productName: string;
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly ingredientSource: IngredientSource;
  /** Saved packages that belong to this product from now on. */
  readonly profileIds?: readonly string[];
  readonly packageSizes?: readonly ProductPackageSize[];
  readonly purchaseRule?: ProductPurchaseRule | undefined;
  readonly roundShoppingToPackageSize?: boolean | undefined;
  readonly notes?: string;
}

/** Stock that goes along with its packages when these change their product. */
interface ProductStockTransfer {
  readonly fromProductId: string;
  readonly toProductId: string;
  /** Only what came in these packages; without them all stock of the product. */
  readonly profileIds?: readonly string[];
}

export interface ProductDefinitionPlan {
  readonly groupId: string;
  readonly group: ProductGroup;
  readonly stockTransfers: readonly ProductStockTransfer[];
  readonly profiles: readonly ProductRecord[];
  /** To be stored in one batch with the stock that changes along. */
  readonly writes: readonly StorageBatchEntry[];
}

/** Plans a product with its packages, or throws the sentence that refuses it. */
export function planProductDefinitionSave(
  draft: ProductDefinitionDraft,
  records = readProductCatalogueStrict(),
  now = new Date().toISOString(),
): ProductDefinitionPlan {
  const groupId = chooseGroupId(draft, records);
  const members = records.filter((record) => productGroupIdOf(record) === groupId);
  const selected = selectPackages(draft, records);
  const refusal = findRefusal(draft, groupId, members, selected);
  if (refusal) throw new Error(refusal);

  const existing = members.find(isProductDefinition);
  const definition = buildDefinition(draft, groupId, existing, now);
  if (records.some((record) => record !== existing && record.id === definition.id)) {
    throw new Error("The product definition identity is already in use. No stock was changed.");
  }
  const sizes = definition.packageSizes ?? [];
  if (!areDistinct(sizes.map(({ id }) => id))) {
    throw new Error("Package sizes must have distinct identities.");
  }
  if (!isProductProfile(definition)) {
    throw new Error("Check the product name, package sizes and purchase method before saving.");
  }

  const joining = new Set<ProductRecord>([...members, ...selected]);
  const { ingredientSource, ingredientName } = definition;
  const sku = { recordKind: "sku", productGroupId: groupId, ingredientSource, ingredientName } as const;
  const others = records
    .filter((record) => record !== existing)
    .map((record) =>
      joining.has(record) && isSavedPackage(record) ? keepUnchanged(record, { ...record, ...sku }) : record,
    );
  const profiles = [...others, definition];
  if (!isProductCatalogue(profiles)) {
    throw new Error("The product definitions conflict with saved products. No stock was changed.");
  }
  return {
    groupId,
    group: groupIngredientProducts(profiles, definition.ingredientId).find((group) => group.groupId === groupId)!,
    stockTransfers: listTransfers(groupId, selected, records),
    profiles,
    writes: [planProductWrite(profiles)],
  };
}

function chooseGroupId(draft: ProductDefinitionDraft, records: readonly ProductRecord[]): string {
  const named = draft.groupId?.trim();
  if (draft.kind !== "unbranded") return named || createPrefixedId("pantry-product");
  const unbranded = records
    .filter(isProductDefinition)
    .find(
      ({ productKind, ingredientId, ingredientSource }) =>
        productKind === "unbranded" &&
        ingredientId === draft.ingredientId &&
        ingredientSource === draft.ingredientSource,
    );
  if (unbranded && named && named !== unbranded.productGroupId) {
    throw new Error("Choose the existing Unbranded product for this ingredient.");
  }
  return named || unbranded?.productGroupId || `unbranded:${draft.ingredientId}`;
}

function findRefusal(
  draft: ProductDefinitionDraft,
  groupId: string,
  members: readonly ProductRecord[],
  selected: readonly ProductProfile[],
): string | undefined {
  if (members.some(({ ingredientId }) => ingredientId !== draft.ingredientId)) {
    return "This product belongs to another ingredient.";
  }
  const { ingredientId, ingredientSource } = draft;
  const isOwnBarcode = ({ barcode }: ProductProfile) =>
    deriveProductGtinKeys({ barcode, ingredientId, ingredientSource })?.groupId === groupId;
  if (draft.groupId?.trim() && members.length === 0 && !selected.some(isOwnBarcode)) {
    return "The selected product no longer exists. Choose or add a product again.";
  }
  const definitions = members.filter(isProductDefinition).length;
  if (definitions === 0 && members.some(({ productGroupId }) => productGroupId)) {
    return "This product definition is still synchronizing. Wait for synchronization before editing it.";
  }
  return definitions > 1 ? "This product has conflicting saved definitions." : undefined;
}

function selectPackages(draft: ProductDefinitionDraft, records: readonly ProductRecord[]): ProductProfile[] {
  const ids = [...new Set(draft.profileIds)];
  if (ids.length > 100 || !ids.every((id) => isCatalogueText(id, 200))) {
    throw new Error("Check the saved packages selected for this product.");
  }
  if (ids.length === 0) return [];
  const packages = new Map(records.filter(isSavedPackage).map((profile) => [profile.id, profile]));
  return ids.map((id) => {
    const profile = packages.get(id);
    const { ingredientId, ingredientSource = draft.ingredientSource } = profile ?? {};
    if (!profile || ingredientId !== draft.ingredientId || ingredientSource !== draft.ingredientSource) {
      throw new Error("Only saved packages for this ingredient may be linked to this product.");
    }
    return profile;
  });
}

function listTransfers(
  groupId: string,
  selected: readonly ProductProfile[],
  records: readonly ProductRecord[],
): ProductStockTransfer[] {
  return [...groupBy(selected, productGroupIdOf)].flatMap(([from, moving]): ProductStockTransfer[] => {
    if (from === undefined || from === groupId) return [];
    const all = records.filter((record) => isSavedPackage(record) && productGroupIdOf(record) === from);
    const transfer = { fromProductId: from, toProductId: groupId };
    return [moving.length === all.length ? transfer : { ...transfer, profileIds: moving.map(({ id }) => id) }];
  });
}

function buildDefinition(
  draft: ProductDefinitionDraft,
  groupId: string,
  existing: ProductDefinition | undefined,
  now: string,
): ProductDefinition {
  const { kind, purchaseRule, roundShoppingToPackageSize } = draft;
  return withoutAbsent<ProductDefinition>({
    // What a later release knows of the product stays.
    ...existing,
    schemaVersion: 2,
    id: existing?.id ?? `product-definition:${groupId}`,
    barcode: "",
    recordKind: "pantry-group",
    productGroupId: groupId,
    productKind: kind,
    productName: kind === "unbranded" ? "" : draft.productName.trim(),
    ingredientId: draft.ingredientId.trim(),
    ingredientName: draft.ingredientName.trim(),
    ingredientSource: draft.ingredientSource,
    packageSizes: draft.packageSizes ?? [],
    purchaseRule,
    roundShoppingToPackageSize,
    notes: draft.notes ?? "",
    status: "ready",
    createdAt: existing?.createdAt ?? now,
    updatedAt: now,
  });
}
