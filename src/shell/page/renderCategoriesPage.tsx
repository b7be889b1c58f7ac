/*
 * Renders the ingredient catalogue as one printable sheet with no script in its body.
 * `groupByShelf` turns the flat catalogue into categories, shelves and names, and the page then
 * sorts the categories and the shelves while it draws them. The names arrive sorted already.
 */
import { compareNames } from "../../base/order";
import { CONNECTED_MIL_PANTRY_CATALOG } from "../../catalogue/catalogueTables";
import { getDisplayCategory, sortDisplayCategoryNames } from "../../catalogue/display/categories";
import type { AppRelease } from "../release";
import { type EntryFiles, Head, renderHtml } from "./html";

/**
 * Up to three columns of at least 220px: with a gap of 32px, a list 500px wide gets two, as (500 +
 * 32) / (220 + 32) is just over 2. The break rules keep a heading with its list on paper.
 */
const STYLE = `
  .sheet { max-inline-size: 60rem; margin-inline: auto; padding: 2rem 1.25rem; }
  .sheet h2 { break-after: avoid; margin-block-start: 2.5rem; }
  .sheet section { break-inside: avoid; margin-block-start: 1.5rem; }
  .sheet ul { columns: 3 220px; column-gap: 2rem; }
  @media print {
    :root { font-size: 9pt; }
    body, .sheet { background: none; }
    .sheet { max-inline-size: none; padding: 0; }
  }
`;

/** The whole ingredient catalogue by aisle and shelf, for the fridge door. */
export function renderCategoriesPage(release: AppRelease, files: EntryFiles): string {
  const shelves = groupByShelf();
  // The day of the build, not of the request, in the time zone of the process that renders.
  const day = new Date(release.builtAt).toLocaleDateString("en-GB", { dateStyle: "long" });
  // The style goes in as a child of `Head`, behind the shared stylesheets, so it wins where
  // selectors weigh the same.
  return renderHtml(
    <Head
      title="Provendi Pantry Categories"
      description="Every ingredient that Provendi knows, by category."
      release={release}
      files={files}
    >
      <style>{STYLE}</style>
    </Head>,
    <main className="sheet">
      <h1>Provendi Pantry Categories</h1>
      <p>
        {day}, {CONNECTED_MIL_PANTRY_CATALOG.length.toLocaleString("en-GB")} pantry entries
      </p>
      {sortDisplayCategoryNames([...shelves.keys()]).map((category) => (
        <div key={category}>
          <h2>{category}</h2>
          {[...(shelves.get(category) ?? [])]
            .sort(([a], [b]) => compareNames(a, b))
            .map(([shelf, names]) => (
              <section key={shelf}>
                <h3>{shelf}</h3>
                <ul>
                  {names.map((name) => (
                    <li key={name}>{name}</li>
                  ))}
                </ul>
              </section>
            ))}
        </div>
      ))}
    </main>,
  );
}

function groupByShelf(): Map<string, Map<string, string[]>> {
  const categories = new Map<string, Map<string, string[]>>();
  // Sorts a copy, since `sort` would reorder the shared catalogue itself. Names sorted here stay
  // in order on their shelf.
  for (const template of [...CONNECTED_MIL_PANTRY_CATALOG].sort((a, b) => compareNames(a.name, b.name))) {
    // A template without a display category is still listed, under "Other".
    const { category, subCategory } = getDisplayCategory(template) ?? { category: "Other", subCategory: "Other" };
    const shelves = categories.get(category) ?? new Map<string, string[]>();
    // `set` answers with the map itself, so one line stores both levels. "Milk" and then "Yoghurt"
    // on the same shelf give ["Milk"], then ["Milk", "Yoghurt"].
    categories.set(category, shelves.set(subCategory, [...(shelves.get(subCategory) ?? []), template.name]));
  }
  return categories;
}
