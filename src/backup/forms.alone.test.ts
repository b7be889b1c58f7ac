import { expect, test, vi } from "vitest";
import { savedRecipe } from "../recipes/testing";
import { getDeviceStore } from "../storage/deviceStore";
import { STORAGE_KEYS } from "../storage/keys";
import { emptyDevice, picture, prepareWindow, putProductPhotos, readRecords } from "../storage/media/testing";
import { installDeviceStore } from "../testing/deviceStore";

const DISH = picture("dish");
const PAGE = picture("page");
const FRONT = picture("front");
const BAG = picture("bag");
const ALARM = {
  fileName: "bell.wav",
  mimeType: "audio/wav",
  size: 4,
  durationSeconds: 1,
  updatedAt: "2027-01-01T08:00:00.000Z",
  dataUrl: `data:audio/wav;base64,${btoa("ding")}`,
};

/** The modules as a window loads them, on a device that can write files of its own or can't. */
async function openWindow(hasVault: boolean) {
  prepareWindow({ hasVault });
  vi.stubGlobal("window", new EventTarget());
  const { pageParts } = await import("../shell/pageParts");
  const subjects = await Promise.all(pageParts.flatMap(({ backup }) => backup?.() ?? []));
  return {
    subjects: subjects.map((subject) => subject.default),
    ...(await import("./makeBackup")),
    ...(await import("./inspectBackup")),
    ...(await import("./restoreBackup")),
    ...(await import("./finishRestore")),
    ...(await import("../storage/media/records/displayMedia")),
    ...(await import("../storage/media/records/sourceMedia")),
    ...(await import("../products/packagePictures")),
    ...(await import("../cook/alarm/customAlarm")),
  };
}
type Window = Awaited<ReturnType<typeof openWindow>>;

async function fillKitchen(window: Window): Promise<Storage> {
  await emptyDevice();
  const store = installDeviceStore();
  const recipe = savedRecipe({ id: "soup", title: "Soup", displayImageMediaId: "dish", originalRecipeMediaId: "page" });
  store.setItem(STORAGE_KEYS.recipes, JSON.stringify([recipe]));
  store.setItem(
    STORAGE_KEYS.productCatalogue,
    JSON.stringify([{ id: "oats" }, { id: "rice", displayImageMediaId: "bag" }]),
  );
  await window.saveRecipeDisplayMedia("dish", DISH);
  await window.saveRecipeSourceMedia("page", [PAGE, DISH]);
  await window.saveRecipeDisplayMedia("bag", BAG);
  await putProductPhotos("oats", { frontImageDataUrl: FRONT, labelImageDataUrl: "https://shop.test/oats" });
  await putProductPhotos("deleted product", { frontImageDataUrl: FRONT });
  await window.restoreCustomTimerAlarmFromBackup(ALARM);
  return store;
}

async function readKitchen(window: Window) {
  const readList = (key: string) => JSON.parse(getDeviceStore()!.getItem(key)!);
  const [recipe] = readList(STORAGE_KEYS.recipes);
  const [oats, rice] = readList(STORAGE_KEYS.productCatalogue);
  return {
    dish: (await window.readRecipeDisplayMedia(recipe.displayImageMediaId))?.imageDataUrl,
    pages: (await window.readRecipeSourceMedia(recipe.originalRecipeMediaId))?.imageDataUrls,
    products: [
      await window.readPackagePicture(oats),
      await window.readPackagePicture(oats, "label"),
      await window.readPackagePicture(rice),
    ],
    alarm: await window.exportCustomTimerAlarmForBackup(),
  };
}

const KITCHEN = {
  dish: DISH,
  pages: [PAGE, DISH],
  products: [FRONT, "https://shop.test/oats", BAG],
  alarm: ALARM,
};

// Older phones can't write files of their own.
test.each([
  ["computer", "computer", ".pvbackup"],
  ["old phone", "old phone", ".json"],
  ["old phone", "computer", ".json"],
  ["computer", "old phone", ".pvbackup"],
])("a backup that a %s has made comes back on another %s", async (from, to, ending) => {
  const [makerHasVault, hasVault] = [from, to].map((device) => device === "computer") as [boolean, boolean];
  const maker = await openWindow(makerHasVault);
  await fillKitchen(maker);
  const { file, fileName, summary, leftOut } = await maker.makeFullBackup(maker.subjects);
  expect([fileName.endsWith(ending), leftOut]).toEqual([true, []]);
  expect(summary).toMatchObject({ recipeDisplayMediaRecords: 2, productScanMediaRecords: 1 });
  const [header] = (await file.text()).split("\n");
  if (makerHasVault) expect(header).not.toContain(btoa("front"));

  const window = await openWindow(hasVault);
  await emptyDevice();
  installDeviceStore();
  const verified = await window.inspectBackup(new File([file], fileName), window.subjects);
  expect(verified.backup.summary).toEqual(summary);
  await window.restoreFullBackup(verified, window.subjects);
  expect(await readKitchen(window)).toMatchObject(KITCHEN);
  expect((await readRecords()).filter(({ id }) => /^(arrived|unfinished)/.test(String(id)))).toEqual([]);
});

test("a window closed during a restore leaves the old kitchen whole, or a later start finishes the new one", async () => {
  const window = await openWindow(true);
  const store = await fillKitchen(window);
  const { file, fileName } = await window.makeFullBackup(window.subjects);
  const verified = await window.inspectBackup(new File([file], fileName), window.subjects);

  // The other kitchen has other pictures under the same names.
  const other = picture("other");
  await window.saveRecipeDisplayMedia("dish", other);
  await putProductPhotos("oats", { frontImageDataUrl: other });
  await window.restoreCustomTimerAlarmFromBackup(null);
  const old = await readKitchen(window);

  const full = vi.spyOn(store, "setItem").mockImplementation(() => {
    throw new DOMException("The store is full.", "QuotaExceededError");
  });
  await expect(window.restoreFullBackup(verified, window.subjects)).rejects.toThrow();
  full.mockRestore();
  expect(await readKitchen(window)).toEqual(old);

  const closed = new Promise<never>(() => undefined);
  const alarm = window.subjects.flatMap(({ elsewhere = [] }) => elsewhere).find(({ place }) => /Alarm/.test(place))!;
  const cut = vi.spyOn(alarm, "replace").mockImplementation(() => closed);
  void window.restoreFullBackup(verified, window.subjects);
  await expect.poll(() => cut).toHaveBeenCalled();
  cut.mockRestore();
  expect(store.getItem(STORAGE_KEYS.unfinishedRestore)).not.toBeNull();

  await window.finishRestore(window.subjects);
  expect(await readKitchen(window)).toMatchObject(KITCHEN);
  expect(store.getItem(STORAGE_KEYS.unfinishedRestore)).toBeNull();
});
