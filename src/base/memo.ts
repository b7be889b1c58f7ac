/** The same function with a memory for its latest answers. They are shared, so nobody may change them. */
export function memoizeByText<Answer>(answer: (text: string) => Answer, limit: number): (text: string) => Answer {
  const known = new Map<string, Answer>();
  return (text) => {
    if (known.has(text)) return known.get(text) as Answer;
    const value = answer(text);
    if (known.size >= limit) known.clear();
    known.set(text, value);
    return value;
  };
}

/**
 * The same function with a memory for each record, as long as the record lives. What the function gives is in order, so
 * it comes back as it is.
 */
export function memoizeByRecord<Row extends object>(mend: (row: Row) => Row): (row: Row) => Row {
  const known = new WeakMap<Row, Row>();
  return (row) => {
    const mended = known.get(row) ?? mend(row);
    known.set(row, mended).set(mended, mended);
    return mended;
  };
}

/** The same function with one answer for each object, as long as the object lives. */
export function memoizeByObject<Source extends object, Answer>(
  answer: (source: Source) => Answer,
): (source: Source) => Answer {
  const known = new WeakMap<Source, { readonly value: Answer }>();
  return (source) => {
    let entry = known.get(source);
    if (!entry) {
      entry = { value: answer(source) };
      known.set(source, entry);
    }
    return entry.value;
  };
}
