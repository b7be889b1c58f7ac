/*
 * Builds trips as an earlier version stored them, for tests. One builder makes a purchase that was
 * already stocked, with targets, settlements and source proofs that refer to each other by id; the
 * other makes a trip with a confirmed slip that still waits to be stocked. Ids are derived from
 * the trip's id and the place of the line, so a test can name most of them without looking. Both
 * build new objects at each call, and the given members replace whole top-level parts.
 */
import type { PlainRecord } from "../../base/guards";
import { stableHashId } from "../../base/hash";
import type { EarlierTrip } from "./earlierRecords";

const TIME = "2026-11-02T10:00:00.000Z";

export interface EarlierLine {
  readonly name: string;
  readonly quantity: number;
  readonly unit?: string;
  /**
   * With this the line is food, and without it a kitchen consumable.
   */
  readonly ingredientId?: string;
  readonly supplyId?: string;
  /** In cents. */
  readonly price?: number;
  /** How many revisions of it there are, as changes of the first. */
  readonly changes?: readonly PlainRecord[];
}

/** A till slip as an earlier version kept it, with a settled purchase for each line. */
export function earlierTrip(id: string, lines: readonly EarlierLine[], members: PlainRecord = {}): EarlierTrip {
  const purchaseOperationId = `operation-${id}`;
  const captureId = `guided-receipt:${id}`;
  // Items, targets and proofs all use this, so the second line of a trip called trip is
  // ai-receipt-line-trip-1 in each.
  const itemIdOf = (at: number) => `ai-receipt-line-${id}-${at}`;
  // Makes one target per revision. A third line with two changes gives trip-2-0 and trip-2-1, with
  // orders 21 and 22, the second observing the first, and both under one targetId. Lines are ten
  // apart, so orders stay distinct up to ten revisions a line. A change can replace the members
  // set before it, but its facts are merged over the defaults and source stays as built.
  const targets = lines.flatMap(
    ({ name, quantity, unit = "g", ingredientId, supplyId, price, changes = [{}] }, lineIndex) =>
      changes.map((change, at) => ({
        version: 1,
        targetId: stableHashId("purchase-line", [purchaseOperationId, lineIndex]),
        revisionId: `${id}-${lineIndex}-${at}`,
        action: "stock-target",
        originDeviceId: "old-phone",
        localOrder: lineIndex * 10 + at + 1,
        canonicalOrder: lineIndex * 10 + at + 1,
        requestedAt: TIME,
        ...(at > 0 && { observesRevisionId: `${id}-${lineIndex}-${at - 1}` }),
        ...change,
        source: { tripId: id, purchaseOperationId, lineIndex, itemId: itemIdOf(lineIndex), captureGroupId: id },
        facts: {
          ...(ingredientId
            ? { inventoryClass: "food", pantryId: "my-pantry", ingredientId }
            : { inventoryClass: "kitchen-consumable", supplyId }),
          itemName: name,
          quantity,
          unit,
          packages: [{ ordinal: 1, quantity, unit }],
          ...(price && { price: { lineTotalMinor: price, currency: "NAD", purchaseDateTime: TIME } }),
          ...(change.facts as object),
        },
      })),
  );
  // Each target gets a settlement that applied its own facts, so no revision is left open. Items
  // keep the order of the lines, since lineIndex in the targets points to their places.
  return {
    id,
    purchaseOperationId,
    purchaseNumber: `AI-${id}`,
    purchaseDateTime: TIME,
    shopName: "Spar",
    automaticAiTrip: true,
    stockedToPantry: true,
    stockedDateTime: TIME,
    items: lines.map(({ name, quantity, unit = "g", ingredientId, supplyId }, at) => ({
      itemName: name,
      buyQuantity: quantity,
      unit,
      automaticItemId: itemIdOf(at),
      inventoryClass: ingredientId ? "food" : "kitchen-consumable",
      ...(ingredientId ? { ingredientId } : { householdSupplyId: supplyId }),
    })),
    stockTargets: targets,
    stockSettlements: targets.map(({ revisionId, targetId, canonicalOrder, facts }) => ({
      version: 1,
      revisionId,
      targetId,
      canonicalOrder,
      status: "applied",
      transactionIds: [],
      aliases: [],
      appliedFacts: facts,
      purchaseTargetVersion: 1,
    })),
    receiptPurchaseSourceProofs: lines.map((_line, at) => ({
      version: 1,
      captureId,
      mapping: {
        mappingId: `mapping-${id}-${at}`,
        operationId: purchaseOperationId,
        historicalArrayIndex: at,
        printedLineIndex: at + 1,
        sourceItemId: itemIdOf(at),
        tripId: id,
        packageOrdinals: [1],
      },
    })),
    ...members,
  };
}

/** A trip with a confirmed slip that the installed app had made: flour, soap or so, an unknown sauce, and counted lemons. */
export function confirmedTrip(id: string, members: PlainRecord = {}): EarlierTrip {
  // Sunlight has no class, and its slip line gets none either, so a test must classify it before
  // the trip is ready.
  const rows = [
    { itemName: "Cake flour", buyQuantity: 1, unit: "kg", inventoryClass: "food" },
    { itemName: "Sunlight", buyQuantity: 1, unit: "each" },
    { itemName: "Auntie's secret sauce", buyQuantity: 1, unit: "each", inventoryClass: "food" },
    { itemName: "Blue thingies", buyQuantity: 2, unit: "each", inventoryClass: "food" },
  ];
  // Line totals run 10, 11, 12 and 13, which make the slip's total of 46. The target item:0
  // belongs to receipt-line-1, as places count from 0 and line ids from 1.
  const lines = rows.map(({ itemName, buyQuantity, unit, inventoryClass }, at) => ({
    id: `receipt-line-${at + 1}`,
    kind: "product",
    included: true,
    description: itemName,
    quantity: buyQuantity,
    unit,
    lineTotal: 10 + at,
    matchTarget: `item:${at}`,
    ...(inventoryClass && { purchaseClass: inventoryClass }),
    productLabelEvidence: {
      productProfileId: `product-${at}`,
      scanInboxItemId: `scan-${at}`,
      imageCount: 1,
      name: itemName,
      barcode: "6001120000011",
    },
  }));
  return {
    id,
    purchaseNumber: `SHOP-${id}`,
    purchaseDateTime: TIME,
    shopName: "Spar",
    processingStatus: "awaiting-classification",
    items: rows.map((row, at) => ({
      ...row,
      receiptEvidence: { tillSlipId: `slip-${id}`, lineIds: [`receipt-line-${at + 1}`], kind: "matched" },
    })),
    tillSlips: [{ id: `slip-${id}`, currency: "NAD", total: 46, lines }],
    ...members,
  };
}
