import type { SearchSuggestion } from "../shell/ui";
import type { ShoppingPresentationGroup } from "./presentation";

/** The rows whose name holds the text, and all rows under a heading that does. */
export function searchShoppingGroups(
  groups: readonly ShoppingPresentationGroup[],
  text: string,
): readonly ShoppingPresentationGroup[] {
  const sought = text.trim().toLowerCase();
  if (sought === "") return groups;
  const holds = (name: string) => name.toLowerCase().includes(sought);
  return groups
    .map((group) =>
      holds(group.category) ? group : { ...group, items: group.items.filter(({ name }) => holds(name)) },
    )
    .filter(({ items }) => items.length > 0);
}

export function suggestShoppingItems(found: readonly ShoppingPresentationGroup[]): SearchSuggestion[] {
  return found.flatMap(({ category, items }) =>
    items.map(({ id, name }) => ({
      id: `shopping:${id}:${category}`,
      label: name,
      detail: category || "Shopping List",
    })),
  );
}
