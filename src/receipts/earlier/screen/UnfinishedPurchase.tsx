import { useEffect, useRef, useState } from "react";
import { messageOf } from "../../../base/errors";
import { parseTypedAmount } from "../../../base/numbers";
import { viewStockItems } from "../../../pantry/itemViews";
import { readPantryState } from "../../../pantry/pantryState";
import {
  ConfirmationDialog,
  FormDialog,
  Notice,
  PrimaryButton,
  SecondaryButton,
  SelectField,
  TextField,
  useSaving,
} from "../../../shell/ui";
import { selectedOnEntry } from "../../../shell/ui/selectedOnEntry";
import { useStored } from "../../../shell/useStored";
import { readSavedShops } from "../../../shopping/savedShops";
import { readShoppingItems } from "../../../shopping/shoppingList";
import { readShoppingHistory } from "../../../shopping/shoppingTrips";
import { STORAGE_KEYS } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import { type ConfirmedWeights, discardPurchase, finishPurchase } from "../purchase/finishPurchase";
import { findNextStep, type WeighedRow } from "../purchase/nextStep";
import { startPurchase } from "../purchase/startPurchase";
import {
  endOldPurchase,
  findItsTrip,
  isForgotten,
  PURCHASE_KEY,
  readUnfinishedPurchase,
} from "../purchase/unfinishedPurchase";

type UnfinishedPurchaseProps = {
  onSaved: (tripId: string, message: string) => void;
  /** A new purchase has begun, with its slip. */
  onStarted: () => void;
};

const readList = () => readShoppingItems().value;
const readTrips = () => readShoppingHistory().value;
const readShops = () => readSavedShops().value;
const readPantries = () => readPantryState().value;

const CANCELLED =
  "Purchased weights were not confirmed. Resume the saved purchase below without scanning again, or review the discard option.";

/** A purchase that was interrupted on this phone goes on where it was. */
export default function UnfinishedPurchase({ onSaved, onStarted }: UnfinishedPurchaseProps) {
  const purchase = useStored(PURCHASE_KEY, readUnfinishedPurchase);
  const list = useStored(STORAGE_KEYS.shoppingItems, readList);
  const trips = useStored(STORAGE_KEYS.shoppingHistory, readTrips);
  const shops = useStored(STORAGE_KEYS.savedShops, readShops);
  const pantries = useStored(STORAGE_KEYS.pantryState, readPantries);
  const [problem, setProblem] = useState("");
  const [isAsked, setAsked] = useState(false);
  /** Why no new purchase began. */
  const [refusal, setRefusal] = useState("");
  const [isSaving, save] = useSaving();
  const step = purchase && findNextStep(purchase, { list, trips, shops, pantryItems: viewStockItems(pantries) });
  const task = step?.task;

  const finish = (weights?: ConfirmedWeights) =>
    save(
      async () => {
        const finished = await withStoredData(() => finishPurchase(weights));
        setProblem("");
        if (finished && !finished.missing) onSaved(finished.tripId, finished.message);
      },
      (reason) =>
        setProblem(
          messageOf(
            reason,
            "The purchase could not be saved safely. The confirmed till slip was kept so you can resume it below.",
          ),
        ),
    );
  const discard = () =>
    save(
      async () => {
        await withStoredData(discardPurchase);
        setAsked(false);
        setProblem("");
        await withStoredData(startPurchase).then(onStarted, (reason) =>
          setRefusal(messageOf(reason, "The purchase review could not start safely. The Shopping list is unchanged.")),
        );
      },
      () =>
        setProblem(
          "The saved till slip could not be discarded safely. It was kept so you can resume it or review the discard option again.",
        ),
    );

  const latest = useRef(finish);
  latest.current = finish;
  useEffect(() => {
    // What is complete needs no question. A failure waits for the user.
    if (task === "save" && problem === "") latest.current();
  }, [task, problem]);
  useEffect(() => {
    const isStocked = purchase && !purchase.confirmedTillSlip && findItsTrip(purchase, trips)?.stockedToPantry;
    if (isStocked || (purchase && isForgotten(purchase, trips, Date.now()))) {
      withStoredData(() => endOldPurchase(Date.now()));
    }
  }, [purchase, trips]);

  if (!step) return refusal ? <Notice tone="info">{refusal}</Notice> : null;
  const reason = problem || (step.task === "wait" ? step.reason : "");
  return (
    <>
      {reason && (
        <div ref={bringIntoView}>
          <Notice tone="warning">
            <p>{reason}</p>
            <div className="pv-cluster">
              <PrimaryButton className="pv-compact" loading={isSaving} onClick={() => setProblem("")}>
                Resume saved purchase
              </PrimaryButton>
              <SecondaryButton className="pv-compact" disabled={isSaving} onClick={() => setAsked(true)}>
                Review discard option
              </SecondaryButton>
            </div>
          </Notice>
        </div>
      )}
      {step.task === "weigh" && problem === "" && (
        <WeightsDialog rows={step.rows} onClose={() => setProblem(CANCELLED)} onConfirm={finish} />
      )}
      <ConfirmationDialog
        open={isAsked}
        title="Saved purchase needs attention"
        message="Provendi kept the confirmed till slip, but its original shop, Shopping items, or saved trip is not available yet. Keep it to retry after reloading or synchronizing, or explicitly discard it to start again."
        confirmLabel="Discard and Start Again"
        cancelLabel="Keep and Retry Later"
        destructive
        confirming={isSaving}
        confirmingLabel="Discarding the saved purchase…"
        onCancel={() => setAsked(false)}
        onConfirm={discard}
      />
    </>
  );
}

/** It stands below the list. */
const bringIntoView = (notice: HTMLElement | null) => notice?.scrollIntoView({ block: "center" });

type WeightsDialogProps = {
  rows: readonly WeighedRow[];
  onClose: () => void;
  onConfirm: (weights: ConfirmedWeights) => Promise<unknown>;
};

/** How much the scale or the packs have shown. */
function WeightsDialog({ rows, onClose, onConfirm }: WeightsDialogProps) {
  const [typed, setTyped] = useState<ReadonlyMap<string, { readonly amount?: string; readonly unit?: string }>>(
    new Map(),
  );
  const entries = rows.map(({ row, quantity, unit }) => ({
    id: row.id,
    amount: String(quantity),
    unit,
    ...typed.get(row.id),
  }));
  const change = (id: string, entry: { readonly amount?: string; readonly unit?: string }) =>
    setTyped(new Map(typed).set(id, { ...typed.get(id), ...entry }));
  const confirm = async () => {
    const weights = new Map(entries.map(({ id, amount, unit }) => [id, { quantity: parseTypedAmount(amount), unit }]));
    if ([...weights.values()].some(({ quantity }) => !(quantity > 0))) return "Enter the amount that you have bought.";
    await onConfirm(weights);
    return "";
  };
  return (
    <FormDialog
      title="Confirm Purchased Weights"
      confirmLabel="Continue"
      failure="The weights could not be saved."
      work={confirm}
      onClose={onClose}
    >
      <p className="pv-card-subtitle">
        Enter the weight or amount shown on the pack or scale. Provendi will put the full purchased amount into Pantry
        stock.
      </p>
      {rows.map(({ row, units, guidance }, at) => (
        <section key={row.id} className="pv-stack">
          <h3 className="pv-group-title">{row.name}</h3>
          <p className="pv-card-subtitle">
            Recipe shortage: {row.neededQuantity ?? row.quantity} {row.neededUnit ?? row.unit}
            <br />
            {guidance}
          </p>
          <TextField
            {...selectedOnEntry}
            label="Actual amount bought"
            aria-label={`Actual amount bought: ${row.name}`}
            inputMode="decimal"
            value={entries[at]!.amount}
            onChange={(amount) => change(row.id, { amount: amount.replace(/[^\d.,]/g, "") })}
          />
          <SelectField
            label="Unit"
            aria-label={`Unit: ${row.name}`}
            value={entries[at]!.unit}
            options={units.map((unit) => [unit, unit] as const)}
            onChange={(unit) => change(row.id, { unit })}
          />
        </section>
      ))}
    </FormDialog>
  );
}
