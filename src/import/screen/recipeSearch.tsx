const SEARCH_PAGE = "https://www.google.com/search";

/** Opens the web's search for a recipe in a window of its own, which learns nothing of this page. */
export function openRecipeSearch(wish: string): void {
  const query = new URLSearchParams({ q: `${wish.trim()} recipe` });
  window.open(`${SEARCH_PAGE}?${query}`, "_blank", "noopener,noreferrer");
}

const STEPS = [
  "Open a recipe from the search results and inspect it.",
  "Copy the recipe page address from your browser's address bar.",
  "Return to this tab and paste the copied link. Import Review will open here.",
];

/** The way from a search to a saved recipe. */
export function SearchSteps({ hasSearched }: { hasSearched: boolean }) {
  return (
    <>
      <ol className="pv-list pv-steps">
        {STEPS.map((step, at) => (
          <li key={step} className="pv-row">
            <span className="pv-method-marker">{at + 1}</span>
            <span className="pv-row-text">{step}</span>
          </li>
        ))}
      </ol>
      {hasSearched && (
        <p role="status">
          Recipe results opened in a new tab. Open the recipe you prefer, copy its page address, then return to this
          tab.
        </p>
      )}
    </>
  );
}
