/*
 * Checks how a stored list keeps rows it can't read, reuses row objects and copes with writes from
 * elsewhere. `keep` and `stored` go straight to the device store, as another window would, while
 * `write` takes the list's own path of reading, planning and writing a batch. The list lives
 * through all tests, but the store is new for each.
 */
import { beforeEach, expect, test } from "vitest";
import { isRecord, isText } from "../base/guards";
import { installDeviceStore } from "../testing/deviceStore";
import { storedList } from "./storedList";
import { writeStorageBatch } from "./storedValues";

interface Row {
  readonly id: string;
  readonly name: string;
}

const list = storedList<Row>({ key: "rows", isRow: (row) => isRecord(row) && isText(row.name) });

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const keep = (...rows: unknown[]) => store.setItem("rows", JSON.stringify(rows));
const stored = () => JSON.parse(store.getItem("rows")!);
const write = (change: (rows: readonly Row[]) => readonly Row[]) =>
  writeStorageBatch([list.planWrite(change(list.read().value))]);

const [a, b, c] = ["a", "b", "c"].map((id) => ({ id, name: id })) as [Row, Row, Row];
const odd = { id: "odd", name: 5 };

test("odd rows keep their place while others change, come and go", () => {
  keep(a, null, odd, b);
  expect(list.read()).toMatchObject({ status: "available", value: [a, b], odd: [null, odd] });
  write((rows) => [...rows, c]);
  expect(stored()).toEqual([a, null, odd, b, c]);
  write((rows) => rows.filter(({ id }) => id !== "b"));
  // Readable rows fill the readable slots in order, so c moves into the slot that b had, behind
  // the odd rows.
  expect(stored()).toEqual([a, null, odd, c]);
  expect(list.read().odd).toEqual([null, odd]);
});

test("a record made anew takes the place of its odd form, and a deleted one leaves no older one behind", () => {
  keep(odd, a, { ...a, name: "twin" });
  // Without `hasTwins` the first row of an id counts, and the twin is treated as odd although its
  // guard accepts it.
  expect(list.read().value).toEqual([a]);
  write((rows) => [...rows, { id: "odd", name: "whole" }]);
  // The odd form is dropped and the whole record joins at the end. The twin stays, as "a" is still
  // among the rows.
  expect(stored()).toEqual([a, { ...a, name: "twin" }, { id: "odd", name: "whole" }]);
  write((rows) => rows.filter(({ id }) => id !== "a"));
  expect(stored()).toEqual([{ id: "odd", name: "whole" }]);
});

test("what was written is read back as the same objects, also when another window has changed one of them", () => {
  write(() => [a, b]);
  expect(list.read().value[0]).toBe(a);
  keep(a, { ...b, name: "new" });
  const [first, second] = list.read().value;
  // The changed text is parsed into new objects, but a row equal to the last one of its id is
  // swapped for that earlier object.
  expect(first).toBe(a);
  expect(second).toEqual({ id: "b", name: "new" });
});

test("what another window writes while a list is read ahead is what its reader gets", async () => {
  const long = Array.from({ length: 50_000 }, (_, at) => ({ id: `${at}`, name: `${at}` }));
  keep(...long, odd);
  const isRead = list.readAhead();
  // `readAhead` is still waiting at this point, so the store changes under it.
  keep(...long, { id: "odd", name: "whole" });
  await isRead;
  expect(list.read()).toMatchObject({ odd: [], value: { length: 50_001, 50000: { name: "whole" } } });
});
