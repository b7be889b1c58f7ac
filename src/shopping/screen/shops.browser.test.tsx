import "../../shell/ui/styles/kit.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { pantryPart } from "../../pantry/pagePart";
import { STORAGE_KEYS } from "../../storage/keys";
import { STORED_DATA_LOCK, withNamedLock } from "../../storage/locks";
import { prepareStoredUserImage } from "../../storage/media/imagePreparation";
import { writeStoredString } from "../../storage/storedValues";
import { choose, openApp } from "../../testing/openApp";
import { shoppingPart } from "../pagePart";
import { addSavedShop, deleteSavedShop, readSavedShops, selectActiveShop } from "../savedShops";

const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const selector = page.getByLabelText("Select shop");

test("a shop is added, described and deleted, and a taken name is refused in words", async () => {
  await openApp(pantryPart, shoppingPart);
  addSavedShop("Butcher");
  await choose("Shop");
  await selector.selectOptions("+ Add New Shop");
  // Without a name there is nothing to save yet.
  await userEvent.keyboard("{Enter}");
  await userEvent.keyboard("Corner Market{Enter}");
  await button("Open Corner Market shop properties").click();
  await button("Edit").click();
  await page.getByLabelText("Website").fill("example.com");
  await page.getByLabelText("Shop name").fill("BUTCHER");
  await button("Save").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("A shop with this name already exists.");
  await button("Cancel").click();
  await button("Discard changes").click();
  await button("Edit").click();
  await page.getByLabelText("Website").fill("example.com");
  await page.getByLabelText("Shop name").fill("Market");
  await button("Save").click();
  await expect.element(page.getByRole("link", { name: "example.com" })).toHaveAttribute("href", "https://example.com");
  await button("Close").click();
  await button("Delete Market shop").click();
  await button("Delete Shop").click();
  await expect.element(page.getByText(/^Market removed\./)).toBeVisible();
  await expect.element(selector).toHaveFocus();
  await expect.element(selector).toHaveValue("");
});

test("a shop that another window deletes takes its dialog along, and the user is told", async () => {
  await openApp(pantryPart, shoppingPart);
  const { id } = addSavedShop("Market").shop!;
  await choose("Shop");
  await button("Open Market shop properties").click();
  await button("Edit").click();
  deleteSavedShop(id);
  await expect.element(page.getByText("Market was removed on another device.")).toBeVisible();
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  await expect.element(selector).toHaveFocus();
});

test("a shop that is chosen while another choice is being saved counts", async () => {
  await openApp(pantryPart, shoppingPart);
  for (const name of ["Butcher", "Market", "Bakery"]) addSavedShop(name);
  await choose("Shop");
  let release = () => {};
  const otherWindow = withNamedLock(STORED_DATA_LOCK, () => new Promise<void>((resolve) => (release = resolve)));
  await selector.selectOptions("Butcher");
  await selector.selectOptions("Market");
  release();
  await otherWindow;
  await expect.element(button("Open Market shop properties")).toBeVisible();
});

test("a logo that takes long stays with the shop it was chosen for", async () => {
  await openApp(pantryPart, shoppingPart);
  addSavedShop("Butcher");
  const { id } = addSavedShop("Market").shop!;
  await choose("Shop");
  let answer = () => {};
  const isHeld = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const canvas = document.createElement("canvas");
  const picture = await new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob!)));
  const file = new File([picture], "logo.png", { type: "image/png" });
  const slice = file.slice.bind(file);
  file.slice = (...range) =>
    Object.assign(slice(...range), { arrayBuffer: () => isHeld.then(() => picture.arrayBuffer()) });
  const chooseLogo = () => {
    const field = document.querySelector<HTMLInputElement>(".pv-dialog-panel input[type=file]")!;
    Object.defineProperty(field, "files", { value: [file], configurable: true });
    field.dispatchEvent(new Event("change", { bubbles: true }));
  };
  await button("Open Market shop properties").click();
  await button("Edit").click();
  chooseLogo();
  await expect.element(button("Preparing...")).toHaveAttribute("aria-disabled", "true");
  await button("Close dialog").click();
  selectActiveShop(readSavedShops().value.find((shop) => shop.id !== id)!.id);
  await button("Open Butcher shop properties").click();
  await button("Edit").click();
  answer();
  // Begun later, the same work ends later.
  await prepareStoredUserImage(file, { maxDimension: 512, quality: 0.82, format: "image/webp" });
  await expect.element(page.getByText("No logo saved")).toBeVisible();
});

test("shops that can't be read are shown as kept", async () => {
  await openApp(pantryPart, shoppingPart);
  writeStoredString(STORAGE_KEYS.savedShops, "{");
  await choose("Shop");
  await expect.element(page.getByText(/^Your shops could not be read/)).toBeVisible();
  await expect.element(button("Add Item").first()).toBeVisible();
});
