import { beforeEach, expect, test } from "vitest";
import { clearStorageExceptDataEpoch } from "../../storage/deviceReset";
import { MY_PANTRY_ID } from "../../storage/keys";
import { render } from "../../testing/render";
import { createEmptyCustomPantryProfile } from "../pantryEditing";
import { readPantryState, saveLoadedPantryIds } from "../pantryState";
import { useLoadedPantries } from "./useLoadedPantries";

beforeEach(() => clearStorageExceptDataEpoch());

let pantries: ReturnType<typeof useLoadedPantries>;

function Page({ known }: { known: readonly string[] }) {
  pantries = useLoadedPantries(known, MY_PANTRY_ID);
  return null;
}

test("a pantry that is chosen before the page hears of it is loaded once it does, and until it is gone", async () => {
  saveLoadedPantryIds([MY_PANTRY_ID]);
  const { id } = createEmptyCustomPantryProfile("Braai box").profile;
  const { rerender } = render(<Page known={[MY_PANTRY_ID]} />);
  pantries.load(id);
  rerender(<Page known={[MY_PANTRY_ID]} />);
  expect(pantries.loadedIds).toEqual([MY_PANTRY_ID]);
  rerender(<Page known={[MY_PANTRY_ID, id]} />);
  expect(pantries.loadedIds).toEqual([MY_PANTRY_ID, id]);
  await expect.poll(() => readPantryState().value.loadedPantryIds).toEqual([MY_PANTRY_ID, id]);
  rerender(<Page known={[MY_PANTRY_ID]} />);
  await expect.poll(() => readPantryState().value.loadedPantryIds).toEqual([MY_PANTRY_ID]);
});
