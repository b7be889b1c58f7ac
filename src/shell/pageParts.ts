import { connectionsPart } from "../ai/connections/pagePart";
import { backupPart } from "../backup/pagePart";
import { capturePart } from "../capture/pagePart";
import { cookPart } from "../cook/pagePart";
import { helpPart } from "../help/pagePart";
import { homePart } from "../home/pagePart";
import { importPart } from "../import/pagePart";
import { pantryPart } from "../pantry/pagePart";
import { plansPart } from "../plans/pagePart";
import { pricesPart } from "../prices/pagePart";
import { productsPart } from "../products/pagePart";
import { earlierPart } from "../receipts/earlier/pagePart";
import { receiptsPart } from "../receipts/pagePart";
import { recipesPart } from "../recipes/pagePart";
import { recipeScreensPart } from "../recipes/screen/pagePart";
import { feedbackPart } from "../settings/feedback/pagePart";
import { settingsPart } from "../settings/pagePart";
import { setupPart } from "../setup/pagePart";
import { shoppingPart } from "../shopping/pagePart";
import { mediaPart } from "../storage/media/pagePart";
import { householdPart } from "../sync/client/pagePart";
import { aboutPart } from "./about/pagePart";
import { nativePart } from "./native/pagePart";
import type { PagePart } from "./pagePart";
import { updatesPart } from "./updates/pagePart";

/** Every subject on the page. Notices and overlays are drawn, and upkeep is done, in this order. */
export const pageParts: readonly PagePart[] = [
  updatesPart,
  nativePart,
  settingsPart,
  mediaPart,
  earlierPart,
  pantryPart,
  recipesPart,
  homePart,
  recipeScreensPart,
  cookPart,
  importPart,
  productsPart,
  capturePart,
  receiptsPart,
  shoppingPart,
  plansPart,
  pricesPart,
  connectionsPart,
  householdPart,
  setupPart,
  backupPart,
  helpPart,
  feedbackPart,
  aboutPart,
];
