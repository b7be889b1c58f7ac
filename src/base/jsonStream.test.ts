import { expect, test } from "vitest";
import { parseJsonFile } from "./jsonStream";

const LONG = 'Käse 🧀 \\ "'.repeat(20_000);

test.each([
  [' {"a":[1,-2.5e3,true,null,"ü\\n\\u00e9"],"__proto__":{"b":1}} '],
  [JSON.stringify({ long: LONG, after: [{}] }, null, 2)],
  ["[]"],
])("a file reads as its text does: %.40s", async (text) => {
  const read = await parseJsonFile(new Blob([text]), [], String);
  expect(read).toEqual(JSON.parse(text));
  expect(Object.keys(read as object)).toEqual(Object.keys(JSON.parse(text)));
});

test.each([[""], ['{"a":1'], ['{"a":1}}'], ["{a:1}"], ["no"], ['{"a":"\n'], ["\0\u0001"]])(
  "%j is no JSON",
  async (text) => {
    expect(await parseJsonFile(new Blob([text]), [], String)).toBeUndefined();
  },
);

test("what is long is put aside as it comes", async () => {
  const file = new Blob([JSON.stringify({ data: { photos: { a: { is: LONG }, b: {} }, others: { a: 1 } } })]);
  const measure = async (part: unknown, name: string, list: string) => [list, name, JSON.stringify(part).length];
  expect(await parseJsonFile(file, ["data.photos.*"], measure)).toEqual({
    data: {
      photos: { a: ["photos", "a", JSON.stringify({ is: LONG }).length], b: ["photos", "b", 2] },
      others: { a: 1 },
    },
  });
});
