import { openDB } from "idb";
import { expect, test } from "vitest";
import { assertDatabasesErasable, deleteDatabases } from "./erasedDatabases";

const NAME = "provendi-ai-shared-photos";

async function openRecords() {
  return openDB(NAME, 1, { upgrade: (created) => void created.createObjectStore("records") });
}

test("an erase waits for a window that is writing, and refuses while one holds on to a database", async () => {
  for (const step of [assertDatabasesErasable, deleteDatabases]) {
    const database = await openRecords();
    // Its last write ends a moment after it was asked to let go.
    database.addEventListener("versionchange", () => setTimeout(() => database.close(), 100));
    await step();
  }
  const held = await openRecords();
  await expect(assertDatabasesErasable()).rejects.toThrow(`${NAME} is still in use. Close other Provendi windows`);
  held.close();
  await assertDatabasesErasable();
});
