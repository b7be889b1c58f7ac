/** Puts a text on the clipboard. Throws a sentence for the user where the browser doesn't allow it. */
export async function copyText(text: string): Promise<void> {
  try {
    // Pages without a secure address have no clipboard of this kind.
    if (navigator.clipboard) return await navigator.clipboard.writeText(text);
  } catch {
    // The older way may still work.
  }
  const field = document.createElement("textarea");
  field.value = text;
  field.className = "pv-visually-hidden";
  const before = document.activeElement;
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand("copy");
  field.remove();
  if (before instanceof HTMLElement) before.focus({ preventScroll: true });
  if (!isCopied) throw new Error("The browser did not allow the text to be copied.");
}
