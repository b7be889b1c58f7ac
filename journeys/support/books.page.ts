import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { createRecipeBook } from "../../src/recipes/bookEditing";
import { useRecipeBookStructure } from "../../src/recipes/screen/useRecipeBookStructure";
import { withStoredData } from "../../src/storage/withStoredData";

export function showBooks(): void {
  createRoot(document.body).render(createElement(Books));
}

/** Drawn by itself, so that nothing but its own following shows it what is new. */
function Books() {
  return useRecipeBookStructure().books.map(({ id, name }) => createElement("p", { key: id }, name));
}

export async function makeBook(name: string): Promise<void> {
  await withStoredData(() => createRecipeBook(name));
}
