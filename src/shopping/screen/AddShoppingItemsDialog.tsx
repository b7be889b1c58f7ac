import { useState } from "react";
import { messageOf } from "../../base/errors";
import { createPrefixedId } from "../../base/ids";
import { parseTypedAmount } from "../../base/numbers";
import { countOf } from "../../base/text";
import { ModalDialog, PrimaryButton, SecondaryButton, useSaving } from "../../shell/ui";
import type { ManualShoppingEntry } from "../shoppingOperations";
import { EMPTY_DRAFT, FoodIngredientForm, type ItemDraft, readDraft } from "./FoodIngredientForm";
import { OtherItemForm, readOtherDraft } from "./OtherItemForm";
import { type Addition, isSoundAddition, PendingAdditions, type PendingShoppingAddition } from "./PendingAdditions";

type AddShoppingItemsDialogProps = {
  onClose: () => void;
  /** Puts everything on the list, or fails and has added nothing. */
  onFinish: (additions: readonly ManualShoppingEntry[]) => Promise<void>;
};

/** Collects what to buy, food and all else, and hands it over at once. It is mounted while it is open. */
export function AddShoppingItemsDialog({ onClose, onFinish }: AddShoppingItemsDialogProps) {
  const [additions, setAdditions] = useState<readonly PendingShoppingAddition[]>([]);
  const [food, setFood] = useState(EMPTY_DRAFT);
  const [other, setOther] = useState(EMPTY_DRAFT);
  const [status, setStatus] = useState("");
  const [failure, setFailure] = useState("");
  const [isChecked, setChecked] = useState(false);
  const [isSaving, save] = useSaving();
  /** What stands in the fields is meant to be bought as well. */
  const drafts = [
    ...(food.text.trim() === "" ? [] : [() => readDraft(food)]),
    ...(other.text.trim() === "" ? [] : [() => readOtherDraft(other)]),
  ];
  const hasUnfinished = additions.length + drafts.length > 0;

  /** What is said goes with the next letter. */
  const formOf = (draft: ItemDraft, setDraft: (draft: ItemDraft) => void, next: string) => ({
    draft,
    onDraftChange: (changed: ItemDraft) => {
      setDraft(changed);
      setStatus("");
    },
    onStatus: setStatus,
    onAdd: (addition: Addition) => {
      setAdditions((latest) => [...latest, withId(addition)]);
      setDraft(EMPTY_DRAFT);
      setStatus(`${addition.name} added below. ${next}`);
    },
  });

  const finish = () => {
    const all = [...additions, ...drafts.map((read) => withId(read()))];
    setAdditions(all);
    setFood(EMPTY_DRAFT);
    setOther(EMPTY_DRAFT);
    setChecked(true);
    if (!all.every(isSoundAddition)) {
      setStatus("Correct or remove every highlighted item before selecting Finish.");
      return;
    }
    save(
      () => onFinish(all.map(toEntry)),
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
          <p
            role="status"
            className={`pv-notice pv-shop-status ${status && status === failure ? "pv-tone-danger" : "pv-tone-info"}`}
          >
            {status}
          </p>
          <SecondaryButton disabled={isSaving} onClick={requestClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton disabled={!hasUnfinished} loading={isSaving} onClick={finish}>
            Finish
          </PrimaryButton>
        </>
      )}
    >
      <div className="pv-stack">
        <p className="pv-body-muted">
          Leave quantity at zero if you will decide how much to buy later. Nothing is saved until you select Finish.
        </p>
        <FoodIngredientForm {...formOf(food, setFood, "Search for the next item or select Finish.")} />
        <OtherItemForm {...formOf(other, setOther, "Enter the next item or select Finish.")} />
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

const withId = (addition: Addition): PendingShoppingAddition => ({
  ...addition,
  id: createPrefixedId("pending-shop"),
});

function toEntry({ name, quantity, unit, matchedIngredientId, remark }: Addition): ManualShoppingEntry {
  return { name, quantity: parseTypedAmount(quantity), unit: unit.trim() || "each", matchedIngredientId, remark };
}
