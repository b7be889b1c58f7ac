import { createPrefixedId } from "../../base/ids";
import { withoutAbsent } from "../../base/recordFields";
import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import { detachMedia } from "../../storage/media/detachedMedia";
import { saveRecipeDisplayMedia } from "../../storage/media/records/displayMedia";
import { readAsDataUrl } from "../../storage/media/vault/vaultObject";
import { writePlanned } from "../../storage/plannedWrite";
import { type Immediate, withStoredData } from "../../storage/withStoredData";
import { type PackageEdit, planPackageEdit } from "../editPackage";
import { PRODUCT_KEY, planProductWrite, readProductCatalogueStrict } from "../productCatalogue";
import type { ProductProfile } from "../productRecords";
import type { InboxLabel, ScannedInboxRecord } from "./inboxRecords";
import { INBOX_KEY, planStagedScan } from "./inboxStore";

export interface ProductReview {
  /** The saved package as its form was opened with. */
  readonly seen: ProductProfile;
  readonly edit: PackageEdit;
  /** A new picture of it. */
  readonly picture?: Blob | undefined;
  /** What it waits for in the inbox, with what its label says. */
  readonly record?: ScannedInboxRecord | undefined;
  readonly label?: InboxLabel & { readonly packageCount: number };
}

export interface SavedReview {
  readonly profile: ProductProfile;
  /** It waits in the inbox now. */
  readonly record?: ScannedInboxRecord;
}

/**
 * Saves what somebody has corrected of a product. Matched to another food, it waits in the inbox to be stocked as that.
 * Stock stays as it is.
 */
export function saveProductReview({ seen, edit, picture, record, label }: ProductReview): Promise<SavedReview> {
  return withPackagePicture(picture, seen, (displayImageMediaId) => {
    const saved = writePlanned([PRODUCT_KEY, INBOX_KEY], () => {
      const changed = withoutAbsent<PackageEdit>({ ...edit, displayImageMediaId });
      const { profile, profiles } = planPackageEdit(seen, changed, readProductCatalogueStrict());
      const isMatched = profile.ingredientId !== undefined && profile.ingredientId !== seen.ingredientId;
      const staged = record || isMatched ? planStagedScan(describe(profile, label, record), record?.id) : undefined;
      const writes = [planProductWrite(profiles), ...(staged ? [staged.write] : [])];
      return { profile, record: staged?.record, writes };
    });
    return { profile: saved.profile, ...(saved.record && { record: saved.record }) };
  });
}

/** Saves a package's new picture under an id of its own, then what names it. The old one goes once that is stored. */
export async function withPackagePicture<T>(
  picture: Blob | undefined,
  { displayImageMediaId: oldId }: ProductProfile,
  save: (mediaId: string | undefined) => Immediate<T>,
): Promise<T> {
  const epoch = readDataEpoch();
  const mediaId = picture && createPrefixedId("product-picture");
  if (mediaId) await saveRecipeDisplayMedia(mediaId, await readAsDataUrl(picture));
  const pictureOf = (id: string) => ({ kind: "recipe-display-media", id }) as const;
  try {
    return await withStoredData(() => {
      assertDataEpochCurrent(epoch);
      const saved = save(mediaId);
      if (mediaId && oldId) detachMedia([pictureOf(oldId)]);
      return saved;
    });
  } catch (error) {
    if (mediaId) detachMedia([pictureOf(mediaId)]);
    throw error;
  }
}

function describe(profile: ProductProfile, label: ProductReview["label"], record: ScannedInboxRecord | undefined) {
  const { barcode, productName, ingredientId, ingredientName, packageQuantity, packageUnit, packageLabel } = profile;
  return {
    ...label,
    source: record?.source ?? "pantry",
    productProfileId: profile.id,
    packageCount: label?.packageCount ?? record?.packageCount ?? 1,
    destinationPantryProfileId: record?.destinationPantryProfileId,
    isVariableWeightLabel: record?.isVariableWeightLabel,
    barcode,
    productName,
    ingredientId,
    ingredientName,
    packageQuantity,
    packageUnit,
    packageLabel,
  } as const;
}
