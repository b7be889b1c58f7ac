import { MessagePanel, PrimaryButton, SecondaryButton } from "../../shell/ui";

type EmptyShoppingListProps = {
  unreadable: boolean;
  /** The text for which the list has nothing; empty while the list itself is. */
  sought: string;
  onOpenRecipes: () => void;
  onAddItem?: (() => void) | undefined;
  onAddSought?: ((text: string) => void) | undefined;
};

export function EmptyShoppingList({
  unreadable,
  sought,
  onOpenRecipes,
  onAddItem,
  onAddSought,
}: EmptyShoppingListProps) {
  if (unreadable) {
    return (
      <MessagePanel
        title="Your shopping list could not be read"
        message="It is kept as it is, and nothing is added to it meanwhile. Reopen Provendi to try again."
      />
    );
  }
  if (sought) {
    return (
      <MessagePanel
        title="No shopping items"
        message="Try a different search."
        action={onAddSought && <PrimaryButton onClick={() => onAddSought(sought)}>Add “{sought}”</PrimaryButton>}
      />
    );
  }
  return (
    <MessagePanel
      title="No shopping items"
      message="What a recipe still needs comes here. Open one and tap “To Shopping List”, or add whatever else you need."
      action={
        <div className="pv-cluster pv-shop-beginnings">
          {onAddItem && <PrimaryButton onClick={onAddItem}>Add Item</PrimaryButton>}
          <SecondaryButton onClick={onOpenRecipes}>Open Recipes</SecondaryButton>
        </div>
      }
    />
  );
}
