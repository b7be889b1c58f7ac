import { useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { createPrefixedId } from "../../base/ids";
import { parseTypedAmount } from "../../base/numbers";
import { countOf } from "../../base/text";
import { ModalDialog, PrimaryButton, SecondaryButton, useSaving } from "../../shell/ui";
import type { ManualShoppingEntry } from "../shoppingOperations";
import { FoodIngredientForm } from "./FoodIngredientForm";
import { OtherItemForm } from "./OtherItemForm";
import { isSoundAddition, PendingAdditions, type PendingShoppingAddition } from "./PendingAdditions";

type AddShoppingItemsDialogProps = {
  /** What the user has typed elsewhere. */
  initialText?: string;
  onClose: () => void;
  /** Puts everything on the list, or fails and has added nothing. */
  onFinish: (additions: readonly ManualShoppingEntry[]) => Promise<void>;
};

/** Collects what to buy, food and all else, and hands it over at once. It is mounted while it is open. */
export function AddShoppingItemsDialog({ initialText = "", onClose, onFinish }: AddShoppingItemsDialogProps) {
  const [additions, setAdditions] = useState<readonly PendingShoppingAddition[]>([]);
  const [typed, setTyped] = useState({ food: initialText, other: "" });
  const [status, setStatus] = useState("");
  const [failure, setFailure] = useState("");
  const [isChecked, setChecked] = useState(false);
  const [isSaving, save] = useSaving();
  const body = useRef<HTMLDivElement>(null);
  const hasUnfinished = additions.length > 0 || typed.food.trim() !== "" || typed.other.trim() !== "";

  const add = (addition: Omit<PendingShoppingAddition, "id">, next: string) => {
    setAdditions((latest) => [...latest, { ...addition, id: createPrefixedId("pending-shop") }]);
    setStatus(`${addition.name} added below. ${next}`);
  };

  const finish = () => {
    setChecked(true);
    if (!additions.every(isSoundAddition)) {
      setStatus("Correct or remove every highlighted item before selecting Finish.");
      return;
    }
    save(
      () => onFinish(additions.map(toEntry)),
      (error) => {
        const text = messageOf(error, "The items could not be added. Nothing was changed.");
        setStatus(text);
        setFailure(text);
      },
    );
  };

  return (
    <ModalDialog
      open
      title="Add Shopping Items"
      fitVisualViewport
      closeDisabled={isSaving}
      onClose={onClose}
      unsavedChanges={{
        active: hasUnfinished,
        title: "Discard items not finished?",
        message: "Items shown under Items ready to add have not been saved to the shopping list yet.",
        confirmLabel: "Discard Items",
        cancelLabel: "Keep Adding",
      }}
      footer={({ requestClose }) => (
        <>
          <SecondaryButton disabled={isSaving} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton disabled={additions.length === 0} loading={isSaving} onClick={finish}>
            Finish
          </PrimaryButton>
        </>
      )}
    >
      <div ref={body} className="pv-stack">
        <p className="pv-body-muted">
          Leave quantity at zero if you will decide how much to buy later. Nothing is saved until you select Finish.
        </p>
        <FoodIngredientForm
          text={typed.food}
          onTextChange={(food) => setTyped((latest) => ({ ...latest, food }))}
          onStatus={setStatus}
          onAdd={(addition) => add(addition, "Search for the next item or select Finish.")}
        />
        <OtherItemForm
          name={typed.other}
          onNameChange={(other) => setTyped((latest) => ({ ...latest, other }))}
          onStatus={setStatus}
          onAdd={(addition) => add(addition, "Enter the next item or select Finish.")}
        />
        <p
          role="status"
          className={`pv-notice pv-shop-status ${status && status === failure ? "pv-tone-danger" : "pv-tone-info"}`}
        >
          {status}
        </p>
        <section className="pv-editor-block">
          <div className="pv-section-header">
            <h3>Items ready to add</h3>
            <span className="pv-status-badge pv-tone-neutral">
              {additions.length}
              <span className="pv-visually-hidden">
                {" "}
                {countOf(additions.length, "item").replace(/^\d+ /, "")} ready to add
              </span>
            </span>
          </div>
          <PendingAdditions additions={additions} isChecked={isChecked} onChange={setAdditions} />
        </section>
      </div>
    </ModalDialog>
  );
}

function toEntry({ name, quantity, unit, matchedIngredientId }: PendingShoppingAddition): ManualShoppingEntry {
  return { name, quantity: parseTypedAmount(quantity), unit: unit.trim() || "each", matchedIngredientId };
}
