/**
 * Opens a page of another site in a tab of its own, which learns nothing of this one. Says whether the browser allowed
 * it. Whoever copies a text for that page begins that first: once the tab is open, this page may not copy any more.
 */
export function openOutsidePage(address: string): boolean {
  // A tab opened without a link back would look like a refused one, so the link is cut afterwards.
  const tab = window.open("", "_blank");
  if (!tab) return false;
  tab.opener = null;
  const link = tab.document.createElement("a");
  link.href = address;
  link.rel = "noreferrer";
  tab.document.body.append(link);
  link.click();
  return true;
}
