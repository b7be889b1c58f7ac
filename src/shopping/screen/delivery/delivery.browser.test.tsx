import "../../../shell/ui/styles/kit.css";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { pantryPart } from "../../../pantry/pagePart";
import { getDeviceStore } from "../../../storage/deviceStore";
import { STORAGE_KEYS } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import { openApp } from "../../../testing/openApp";
import { buildDeliveryProductMapping } from "../../deliveryProducts";
import {
  buildDeliveryService,
  buildDeliveryServiceForm,
  EMPTY_DELIVERY_FORM,
  readDeliveryService,
} from "../../deliveryServices";
import { saveDeliveryProductLink, saveDeliveryServiceShop } from "../../deliveryShops";
import { shoppingPart } from "../../pagePart";
import { readActiveShopId, readSavedShops } from "../../savedShops";
import { readShoppingItems } from "../../shoppingList";
import { addManualShoppingItem } from "../../shoppingOperations";

/**
 * The exact match keeps "Remove" from also finding "Remove Market delivery connection". It matters
 * for plain strings only; a pattern such as `/^Manage/` matches by its own rules.
 */
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
/**
 * A locator looks the page up anew at each expectation, so this one constant serves every refusal
 * in turn.
 */
const alert = page.getByRole("alert");
/**
 * Reads storage afresh on each call, so it shows what was really saved and not what the screen
 * holds.
 */
const serviceOf = (name: string) => readDeliveryService(readSavedShops().value.find((shop) => shop.name === name));

/**
 * Stores a service without going through the form and returns its shop's id. The undefined first
 * argument asks for a new shop, and a refused save gives an empty string.
 */
function addService(serviceName: string): string {
  const form = { ...EMPTY_DELIVERY_FORM, serviceName, country: "Namibia", websiteUrl: "shop.example" };
  const saved = saveDeliveryServiceShop(undefined, buildDeliveryService(form));
  return "error" in saved ? "" : saved.shop.id;
}

async function openServices(): Promise<void> {
  const { page: app } = await openApp(pantryPart, shoppingPart);
  app.navigateToScreen("settings", { settingsTarget: { sectionId: "shop", itemId: "delivery-services" } });
  await button(/^Manage/).click();
}

test("a service is refused in words until it is right, and a half-filled form isn't lost unasked", async () => {
  await openServices();
  await button("Next").click();
  await expect.element(alert).toHaveTextContent("Enter the delivery service name.");
  await expect.element(page.getByLabelText("Service name *")).toHaveFocus();
  // Typed without choosing a field, which works because the refusal has put the focus on the
  // service name. Enter submits the step just as "Next" does.
  await userEvent.keyboard("Corner Shop{Enter}");
  await expect.element(alert).toHaveTextContent("Enter the country for this delivery service.");
  // Again relies on the focus: the text reaches the country only if the second refusal moved the
  // focus there.
  await userEvent.keyboard("Namibia");
  await page.getByLabelText("Delivery website link *").fill("localhost:3000");
  await button("Next").click();
  await expect.element(alert).toHaveTextContent("Enter a valid delivery website link");
  await page.getByLabelText("Delivery website link *").fill("shop.example");

  // Escape on a changed form must ask first. After "Keep editing" the next step is reached without
  // typing anything again, which shows that the values are still there.
  await userEvent.keyboard("{Escape}");
  await button("Keep editing").click();
  await button("Next").click();
  // Contains the placeholder, but in the host name, and is refused all the same.
  await page.getByLabelText("Product search link").fill("https://{query}.example");
  await button("Next").click();
  await expect.element(alert).toHaveTextContent("Enter a valid product search link containing {query}");
  // Left empty, the search link is accepted, so it is optional.
  await page.getByLabelText("Product search link").fill("");
  await button("Next").click();
  await button("Save Service").click();
  await expect.element(page.getByText("Corner Shop saved.")).toBeVisible();
  expect(serviceOf("Corner Shop")).toMatchObject({ country: "Namibia", websiteUrl: "https://shop.example" });
});

test("a service keeps what others changed in it; the same field is asked about, and what was typed stays", async () => {
  const id = addService("Market");
  await openServices();
  await button("Edit Market").click();
  await page.getByLabelText("Region").fill("Khomas");
  // Taken before the other write, so both edits start from the same version, in which neither a
  // region nor a preferred store was entered.
  const existing = serviceOf("Market")!;
  // The other side sets two fields. The region collides with the typed "Khomas"; the preferred
  // store was not touched in the open form and should be taken over without a question.
  const other = { ...buildDeliveryServiceForm(existing), existing, region: "Erongo", preferredStore: "Grove Mall" };
  saveDeliveryServiceShop(id, buildDeliveryService(other), "2030-01-01T00:00:00.000Z");
  await button("Next").click();
  await button("Next").click();
  await button("Save Service").click();
  await expect.element(alert).toHaveTextContent("This delivery service changed or was removed on another device.");
  await expect.element(page.getByLabelText("Region")).toHaveValue("Khomas");
  await expect.element(page.getByText("Now Erongo")).toBeVisible();
  // The first save must not have written anything over the other side's region.
  expect(serviceOf("Market")?.region).toBe("Erongo");
  // Saving again after the stored value has been shown counts as the decision: the typed region
  // wins, and the other side's preferred store is kept.
  await button("Next").click();
  await button("Next").click();
  await button("Save Service").click();
  await expect.element(page.getByText("Market saved.")).toBeVisible();
  expect(serviceOf("Market")).toMatchObject({ region: "Khomas", preferredStore: "Grove Mall" });
});

test("while the stored shops are damaged, nothing is changed, and each attempt says so", async () => {
  const id = addService("Market");
  const link = { ingredientName: "Milk", retailerProductName: "Fresh Milk", productUrl: "shop.example/milk" };
  saveDeliveryProductLink(id, buildDeliveryProductMapping(link));
  await openServices();
  // Waits until the list is on screen before the store is damaged, because the buttons used below
  // come from this earlier reading.
  await expect.element(button("Unlink Fresh Milk from Milk")).toBeVisible();
  // As if by a fault of the disk: nobody is told.
  getDeviceStore()!.setItem(STORAGE_KEYS.savedShops, "{damaged");
  // Unlinking, removing and saving are tried one after the other, since each words its own
  // failure.
  await button("Unlink Fresh Milk from Milk").click();
  await button("Unlink Product").click();
  await expect.element(alert).toHaveTextContent("No saved link was changed.");
  await button("Remove Market delivery connection").click();
  await button("Remove").click();
  await expect.element(alert).toHaveTextContent("Shop storage could not be read safely. Nothing was changed.");
  await button("Edit Market").click();
  await button("Next").click();
  await button("Next").click();
  await button("Save Service").click();
  await expect.element(alert).toHaveTextContent("Nothing was changed.");
  // Compares the raw text, so even a failed attempt that replaced the damaged value with an empty
  // list would be noticed.
  expect(getDeviceStore()!.getItem(STORAGE_KEYS.savedShops)).toBe("{damaged");
});

test("in the Android app the list goes to a delivery service, and all that has come is purchased", async () => {
  vi.stubGlobal("ProvendiAIConnectionMode", "android");
  const shared: unknown[] = [];
  // `pop` takes from the end: the first attempt fails with "No app takes it", the second with
  // `AbortError`, and the third finds the array empty and succeeds.
  const refusals = [new DOMException("", "AbortError"), new Error("No app takes it")];
  // Defines an own property on `navigator` that hides the browser's `share`. It has to be
  // configurable, or it couldn't be deleted at the end.
  Object.defineProperty(navigator, "share", {
    configurable: true,
    value: async (data: unknown) => {
      const refusal = refusals.pop();
      if (refusal) throw refusal;
      shared.push(data);
    },
  });
  const scanTillSlip = vi.fn();
  const id = addService("Market");
  saveDeliveryProductLink(
    id,
    buildDeliveryProductMapping({
      ingredientName: "Milk",
      retailerProductName: "Fresh Milk 2 L",
      productUrl: "shop.example/milk",
    }),
  );
  // Milk has a linked product and Candles has none, so the basket shows both a product link and
  // "Find product".
  for (const name of ["Milk", "Candles"]) addManualShoppingItem(name);
  const { page: app } = await openApp(pantryPart, shoppingPart, { actions: () => ({ scanTillSlip }) });
  app.navigateToScreen("shop");
  await button("Delivery").click();
  const basket = page.getByRole("dialog", { name: "Delivery Basket" });
  await expect.element(basket.getByText("Fresh Milk 2 L")).toBeVisible();
  await expect
    .element(basket.getByRole("link", { name: "Open Milk" }))
    .toHaveAttribute("href", "https://shop.example/milk");
  await expect.element(basket.getByText("Find product")).toBeVisible();

  await button("Send List").click();
  await expect.element(basket.getByRole("alert")).toHaveTextContent("could not be shared");
  // `AbortError` is what the browser reports when the user dismisses the share sheet. It must not
  // appear as a failure, and the earlier alert goes away.
  await button("Send List").click();
  await expect.element(basket.getByRole("alert")).not.toBeInTheDocument();
  await button("Send List").click();
  await expect.element(basket.getByText("Shopping list shared for Market.")).toBeVisible();
  // Exactly one entry is expected, because the two refused attempts throw before anything is
  // recorded.
  expect(shared).toMatchObject([{ text: expect.stringContaining("Milk -> Fresh Milk 2 L") }]);

  // Somebody else needs something more in this very moment.
  const adding = withStoredData(() => void addManualShoppingItem("Eggs"));
  // Clicked while the write for Eggs is started but not yet awaited, so receiving the delivery has
  // to cope with a change to the list at the same time.
  await button("Receive Delivery").click();
  await adding;
  // Polls because the scan starts only after the click's own work is done. The expected value
  // stands for one call with the shop as its single argument.
  await expect.poll(() => scanTillSlip.mock.calls).toMatchObject([[{ id, name: "Market" }]]);
  expect(readActiveShopId().value).toBe(id);
  // Milk and Candles must be checked; `arrayContaining` leaves open whether Eggs is checked too.
  expect(
    readShoppingItems()
      .value.filter(({ checked }) => checked)
      .map(({ name }) => name),
  ).toEqual(expect.arrayContaining(["Milk", "Candles"]));
  // Removing the own property brings the browser's own `share` back for later tests.
  Reflect.deleteProperty(navigator, "share");
  vi.unstubAllGlobals();
});

test("a shared product is linked to an ingredient, with its shop set up on the way", async () => {
  // Set before the app opens, so that the shared product is in the address when it starts. The
  // title carries a shop suffix that the later message no longer shows, and the link has a scheme
  // that saving must refuse.
  history.replaceState(null, "", "?sharedProduct=1&title=Fresh Milk 2 L - Shop&url=javascript:alert(1)");
  await openApp(pantryPart, shoppingPart);
  await page.getByLabelText("Provendi ingredient *").fill("Our milk");
  await button("Set Up Delivery Service").click();
  // Stores the service directly while the setup dialog is open, in place of filling in its form.
  addService("Market");
  // Two dialogs are open, each with its own close button; the last one belongs to the setup dialog
  // on top.
  await button("Close dialog").last().click();
  // This field exists only once there is a shop with a service, so its appearance shows that the
  // form has noticed the new one. The typed ingredient must have survived that.
  await expect.element(page.getByLabelText("Delivery service")).toBeVisible();
  await expect.element(page.getByLabelText("Provendi ingredient *")).toHaveValue("Our milk");
  await button("Save Product Link").click();
  await expect.element(alert).toHaveTextContent("Enter a valid product link");
  await page.getByLabelText("Product link *").fill("shop.example/milk");
  await button("Save Product Link").click();
  await expect
    .element(page.getByText("Fresh Milk 2 L linked to Our milk for Market and added to Shopping."))
    .toBeVisible();
  expect(serviceOf("Market")?.productMappings).toMatchObject([{ productUrl: "https://shop.example/milk" }]);
  expect(readShoppingItems().value.map(({ name }) => name)).toEqual(["Our milk"]);
  // The shared parameters have to leave the address, or a reload would offer the same product
  // again.
  expect(location.search).not.toContain("shared");
});
