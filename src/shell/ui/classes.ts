/** Joins style classes, leaving out empty ones. */
export function joinClasses(...classes: (string | false | null | undefined)[]): string {
  return classes
    .map((one) => (one ? one.trim() : ""))
    .filter(Boolean)
    .join(" ");
}
