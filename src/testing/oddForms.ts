const ODD: readonly unknown[] = [null, 5, "x", [null], [{}]];
const DEEPEST = 3;

/** A record with each of its members, down to those of its lists, made odd or left out. */
export function* oddForms(value: unknown, odd = ODD, deepest = DEEPEST): Generator<unknown> {
  if (typeof value !== "object" || value === null || deepest < 0) return;
  for (const [name, member] of Object.entries(value)) {
    const put = (next: unknown) => (Array.isArray(value) ? value.with(Number(name), next) : { ...value, [name]: next });
    for (const next of odd) yield put(next);
    yield put(undefined);
    for (const next of oddForms(member, odd, deepest - 1)) yield put(next);
  }
}
