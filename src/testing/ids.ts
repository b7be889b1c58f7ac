/** An id source for tests: "prefix-1", "prefix-2" and so on. */
export function createTestIds() {
  let count = 0;
  return (prefix: string) => `${prefix}-${++count}`;
}
