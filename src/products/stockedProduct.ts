import { createPrefixedId } from "../base/ids";
import type { StorageBatchEntry } from "../storage/storedValues";
import { readProductCatalogueStrict } from "./productCatalogue";
import { planProductDefinitionSave } from "./productDefinitionSave";
import {
  deriveProductGtinKeys,
  groupIngredientProducts,
  isSavedPackage,
  listOwnSize,
  productGroupIdOf,
  withProductStatus,
} from "./productGroups";
import { isProductDefinition } from "./productGuard";
import type { IngredientSource, ProductPackageSize, ProductProfile, ProductRecord } from "./productRecords";

/** A package that comes into the pantry. */
export interface StockedProductInput {
  readonly ingredientId: string;
  readonly ingredientName: string;
  readonly ingredientSource: IngredientSource;
  readonly barcode?: string;
  readonly profileId?: string;
  readonly productName: string;
  readonly packageQuantity?: number;
  readonly packageUnit?: string;
  readonly packageLabel?: string;
}

export interface StockedProductPlan {
  /** The product and the package that the stock belongs to, where they are known. */
  readonly groupId?: string;
  readonly profileId?: string;
  readonly profiles: readonly ProductRecord[];
  readonly writes: readonly StorageBatchEntry[];
}

/** Finds the saved product of what is being stocked, or plans one. Throws the sentence that refuses it. */
export function planStockedProductProfile(
  input: StockedProductInput,
  records = readProductCatalogueStrict(),
  now = new Date().toISOString(),
): StockedProductPlan {
  const { ingredientId, ingredientName, ingredientSource } = input;
  const barcode = (input.barcode ?? "").replace(/[\s-]/g, "");
  const saved = findSavedPackage(records, input.profileId, barcode);
  if (saved?.ingredientId && saved.ingredientId !== ingredientId) {
    throw new Error("The saved product is linked to a different ingredient. Review its ingredient match first.");
  }
  const unchanged = { profileId: saved?.id, profiles: records, writes: [] };
  if (saved?.productGroupId) {
    const groupId = productGroupIdOf(saved);
    if (!groupIngredientProducts(records, ingredientId).some((group) => group.groupId === groupId)) {
      throw new Error("The saved product group could not be found. Choose its product in Edit before stocking.");
    }
    return { ...unchanged, groupId };
  }
  const productName = saved?.productName.trim() || input.productName.trim();
  if (productName === "") return unchanged;

  const linked = { ingredientId, ingredientName, ingredientSource, productName };
  const kept = withProductStatus(
    saved ? { ...saved, ...linked, barcode: saved.barcode || barcode } : createPackage(input, barcode, linked, now),
  );
  if (!saved && records.some(({ id }) => id === kept.id)) throw new Error("The product identity is already in use.");
  const known = saved ? records.map((record) => (record === saved ? kept : record)) : [...records, kept];
  return { ...planProduct(kept, linked, known, now), profileId: kept.id };
}

function findSavedPackage(
  records: readonly ProductRecord[],
  profileId: string | undefined,
  barcode: string,
): ProductProfile | undefined {
  const packages = records.filter(isSavedPackage);
  const named = profileId && packages.find(({ id }) => id === profileId);
  if (named || barcode === "") return named || undefined;
  const key = deriveProductGtinKeys({ barcode })?.barcodeKey;
  return packages.find(
    (profile) => profile.barcode === barcode || (key && deriveProductGtinKeys(profile)?.barcodeKey === key),
  );
}

type LinkedIngredient = Required<
  Pick<ProductProfile, "ingredientId" | "ingredientName" | "ingredientSource" | "productName">
>;

function createPackage(
  input: StockedProductInput,
  barcode: string,
  linked: LinkedIngredient,
  now: string,
): ProductProfile {
  const { packageQuantity = 0, packageUnit, packageLabel } = input;
  const id = deriveProductGtinKeys({ barcode })?.profileId ?? input.profileId ?? createPrefixedId("product-profile");
  return {
    schemaVersion: 1,
    id,
    barcode,
    ...linked,
    ...(packageQuantity > 0 && packageUnit && { packageQuantity, packageUnit, ...(packageLabel && { packageLabel }) }),
    status: "ready",
    createdAt: now,
    updatedAt: now,
  };
}

/** The product that a package joins: that of its barcode, or one of its own. */
function planProduct(
  profile: ProductProfile,
  linked: LinkedIngredient,
  records: readonly ProductRecord[],
  now: string,
): Pick<StockedProductPlan, "groupId" | "profiles" | "writes"> {
  const barcodeGroupId = deriveProductGtinKeys(profile)?.groupId;
  const definitions = records.filter(isProductDefinition);
  const isTaken = definitions.some(
    ({ productGroupId, ingredientId, ingredientSource }) =>
      productGroupId === profile.id &&
      (ingredientId !== linked.ingredientId || ingredientSource !== linked.ingredientSource),
  );
  const groupId = barcodeGroupId ?? (isTaken ? undefined : profile.id);
  const known = definitions.find(({ productGroupId }) => productGroupId === groupId);
  const { groupId: savedId, ...plan } = planProductDefinitionSave(
    {
      ...linked,
      kind: known?.productKind ?? "product",
      groupId,
      productName: known?.productName ?? linked.productName,
      profileIds: barcodeGroupId || isTaken ? [profile.id] : [],
      packageSizes: addSizes(known?.packageSizes ?? [], listOwnSize(profile)),
      purchaseRule: known?.purchaseRule,
      roundShoppingToPackageSize: known?.roundShoppingToPackageSize,
      notes: known?.notes,
    },
    records,
    now,
  );
  return { groupId: savedId, profiles: plan.profiles, writes: plan.writes };
}

/** A size that the product has already isn't listed twice. */
function addSizes(sizes: readonly ProductPackageSize[], more: readonly ProductPackageSize[]): ProductPackageSize[] {
  const isNew = (added: ProductPackageSize) =>
    !sizes.some(({ id, size, unit }) => id === added.id || (size === added.size && unit === added.unit));
  return [...sizes, ...more.filter(isNew)];
}
