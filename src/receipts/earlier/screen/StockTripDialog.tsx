import { useState } from "react";
import { messageOf } from "../../../base/errors";
import { viewPantryItem } from "../../../pantry/itemViews";
import { readPantryState } from "../../../pantry/pantryState";
import { AvailabilityChip, ModalDialog, PrimaryButton, Refusal, SecondaryButton, useSaving } from "../../../shell/ui";
import { useStored } from "../../../shell/useStored";
import { formatCompactQuantityText } from "../../../shopping/compactQuantity";
import type { ShoppingTrip } from "../../../shopping/tripRecords";
import { STORAGE_KEYS } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import { classifyTripItem, stockEarlierTrip } from "../stockEarlierTrip";
import { chooseAtFirst, type ItemChoice, type PlannedItem, planItems, toStockUnit } from "../stockPlan";
import { MatchItemDialog } from "./MatchItemDialog";
import { OwnIngredientDialog } from "./OwnIngredientDialog";

type StockTripDialogProps = { trip: ShoppingTrip; onClose: () => void; onStocked: (message: string) => void };

const readPantries = () => readPantryState().value;

/** Each item of an earlier trip is decided before all of them come into the pantry. */
export default function StockTripDialog({ trip, onClose, onStocked }: StockTripDialogProps) {
  const pantries = useStored(STORAGE_KEYS.pantryState, readPantries);
  const [decided, setDecided] = useState<ReadonlyMap<number, ItemChoice>>(new Map());
  const [asked, setAsked] = useState<{ readonly at: number; readonly task: "match" | "own" }>();
  const [error, setError] = useState("");
  const [isSaving, save] = useSaving();
  const items = planItems(trip, pantries);
  const choices = items.map((item, at) => decided.get(at) ?? chooseAtFirst(item));
  const askedItem = asked && items[asked.at];

  const choose = (at: number, choice: ItemChoice) => {
    setDecided(new Map(decided).set(at, choice));
    setAsked(undefined);
    setError("");
  };
  const classify = (at: number, inventoryClass: "food" | "ignore") =>
    save(
      () => withStoredData(() => classifyTripItem(trip.id, at, inventoryClass)),
      (reason) => setError(messageOf(reason, "That purchased item could not be classified.")),
    );
  const stock = () =>
    save(
      async () => onStocked(await stockEarlierTrip(trip.id, choices)),
      (reason) => setError(messageOf(reason, "Pantry could not be stocked.")),
    );

  return (
    <>
      <ModalDialog
        open
        title="Stock Pantry"
        closeDisabled={isSaving}
        onClose={onClose}
        footer={
          <div className="pv-footer-pair">
            <SecondaryButton disabled={isSaving} onClick={onClose}>
              Stock Later
            </SecondaryButton>
            <PrimaryButton
              loading={isSaving}
              disabled={choices.length === 0 || choices.includes(undefined)}
              onClick={stock}
            >
              Stock Pantry
            </PrimaryButton>
          </div>
        }
      >
        <div className="pv-stack">
          <Refusal>{error}</Refusal>
          <p className="pv-card-subtitle">
            Confirm which purchases are food before stocking. Other purchases stay on the receipt.
          </p>
          <ul className="pv-list">
            {items.map((planned, at) => (
              <ItemRow
                key={planned.item.automaticItemId ?? at}
                planned={planned}
                choice={choices[at]}
                target={nameTarget(planned, choices[at], pantries)}
                disabled={isSaving}
                onChoose={(choice) => choose(at, choice)}
                onClassify={(inventoryClass) => classify(at, inventoryClass)}
                onAsk={(task) => setAsked({ at, task })}
              />
            ))}
          </ul>
        </div>
      </ModalDialog>
      {askedItem && asked.task === "match" && (
        <MatchItemDialog
          planned={askedItem}
          pantries={pantries}
          onClose={() => setAsked(undefined)}
          onChoose={(choice) => choose(asked.at, choice)}
        />
      )}
      {askedItem && asked.task === "own" && (
        <OwnIngredientDialog
          planned={askedItem}
          onClose={() => setAsked(undefined)}
          onChoose={(choice) => choose(asked.at, choice)}
        />
      )}
    </>
  );
}

function nameTarget(
  { ingredient }: PlannedItem,
  choice: ItemChoice | undefined,
  pantries: ReturnType<typeof readPantries>,
) {
  if (choice?.action !== "stock" || choice.ingredientId === ingredient?.id) return ingredient?.name;
  return viewPantryItem(pantries, choice.ingredientId)?.name;
}

const STATUSES = {
  ready: "READY",
  "needs-review": "NEEDS REVIEW",
  "needs-classification": "NEEDS CLASSIFICATION",
  "new-ingredient": "NEW INGREDIENT",
  skipped: "SKIPPED",
} as const;

function nameStatus({ status }: PlannedItem, choice: ItemChoice | undefined): string {
  if (choice?.action === "skip") return "SKIPPED";
  if (choice?.action === "add-custom") return "ADDED AS CUSTOM";
  return choice && status !== "ready" ? "REVIEWED" : STATUSES[status];
}

type ItemRowProps = {
  planned: PlannedItem;
  choice: ItemChoice | undefined;
  target: string | undefined;
  disabled: boolean;
  onChoose: (choice: ItemChoice) => void;
  onClassify: (inventoryClass: "food" | "ignore") => void;
  onAsk: (task: "match" | "own") => void;
};

function ItemRow({ planned, choice, target, disabled, onChoose, onClassify, onAsk }: ItemRowProps) {
  const { item, status, reason, ingredient } = planned;
  const { quantity, unit } = choice && choice.action !== "skip" ? choice : planned;
  const isSkipped = choice?.action === "skip";
  const button = (label: string, onClick: () => void) => (
    <SecondaryButton
      className="pv-compact pv-quiet"
      aria-label={`${label}: ${item.itemName}`}
      disabled={disabled}
      onClick={onClick}
    >
      {label}
    </SecondaryButton>
  );
  const skip = !isSkipped && button("Skip", () => onChoose({ action: "skip" }));
  return (
    <li className="pv-stock-item">
      <div className="pv-trip-title">
        <strong>{item.itemName}</strong>
        <AvailabilityChip label={nameStatus(planned, choice)} tone={choice && !isSkipped ? "success" : "warning"} />
      </div>
      <small>
        {unit ? formatCompactQuantityText(quantity, unit) : `${quantity} unit not set`}
        {target && !isSkipped && ` → ${target}`}
        <br />
        {reason}
      </small>
      <div className="pv-cluster">
        {status === "needs-classification" && (
          <>
            {button("Food Ingredient", () => onClassify("food"))}
            {button("Keep on receipt only", () => onClassify("ignore"))}
          </>
        )}
        {status === "needs-review" && (
          <>
            {ingredient &&
              planned.quantity > 0 &&
              toStockUnit(planned.quantity, planned.unit, ingredient) !== undefined &&
              button("Confirm Quantity / Unit", () =>
                onChoose({
                  action: "stock",
                  ingredientId: ingredient.id,
                  quantity: planned.quantity,
                  unit: planned.unit,
                }),
              )}
            {button("Choose a Different Ingredient", () => onAsk("match"))}
            {skip}
          </>
        )}
        {status === "new-ingredient" && (
          <>
            {button("Match Ingredient", () => onAsk("match"))}
            {button("Add as Custom Pantry Ingredient", () => onAsk("own"))}
            {skip}
          </>
        )}
        {status === "ready" && skip}
      </div>
    </li>
  );
}
