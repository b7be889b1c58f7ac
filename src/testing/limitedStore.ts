/** A key-value store with the browser's interface that refuses writes beyond a number of characters. */
export function createLimitedStore(maxCharacters = Number.POSITIVE_INFINITY): Storage {
  const values = new Map<string, string>();
  const used = () => [...values].reduce((sum, [key, value]) => sum + key.length + value.length, 0);
  return {
    get length() {
      return values.size;
    },
    key: (index) => [...values.keys()][index] ?? null,
    getItem: (key) => values.get(key) ?? null,
    setItem(key, value) {
      const before = values.get(key);
      const growth = before === undefined ? key.length + value.length : value.length - before.length;
      if (growth > 0 && used() + growth > maxCharacters) {
        throw new DOMException("The store is full.", "QuotaExceededError");
      }
      values.set(key, String(value));
    },
    removeItem: (key) => void values.delete(key),
    clear: () => values.clear(),
  };
}
