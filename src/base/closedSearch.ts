/** The search text after a thing was closed: a search that only led there is over. */
export function withoutClosedName(searchText: string, closedName = ""): string {
  const name = closedName.trim().toLowerCase();
  return name !== "" && name === searchText.trim().toLowerCase() ? "" : searchText;
}
