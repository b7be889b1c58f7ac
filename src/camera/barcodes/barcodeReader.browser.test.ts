import { afterEach, expect, test, vi } from "vitest";
import { readNativeScanMedia, saveNativeScanMedia } from "../../storage/media/scanPhotoSets";
import { decodeFrame } from "./cameraPreview";
import { decodeBarcodeFromPhoto } from "./decodePhoto";
import { bindBarcodePhotoProof, verifyBarcodePhotoProof } from "./photoProof";
import { type DrawnBarcode, drawBarcode, toPhoto } from "./testing";

afterEach(() => vi.unstubAllGlobals());

const EAN_13 = { kind: "ean13", text: "6001120000011" };
const decode = async (drawn: DrawnBarcode) => decodeBarcodeFromPhoto(await toPhoto(drawBarcode(drawn)));

test.each<[DrawnBarcode, digits: string | undefined]>([
  [EAN_13, "6001120000011"],
  [{ kind: "ean8", text: "96385074" }, "96385074"],
  [{ kind: "upca", text: "036000291452" }, "0036000291452"],
  // These eight digits prove themselves as an EAN-8, too.
  [{ kind: "upce", text: "01234565" }, "0012345000065"],
  [{ kind: "itf14", text: "15400141288763" }, "15400141288763"],
  [{ kind: "interleaved2of5", text: "036000291452" }, undefined],
  [{ kind: "code128", text: "NOT A PRODUCT" }, undefined],
  [{ kind: "", text: "" }, undefined],
])("a photo of $kind gives its digits or none, however it was taken", async (drawn, digits) => {
  expect(await decode(drawn)).toBe(digits);
  expect(await decode({ ...drawn, angle: 90 })).toBe(digits);
  expect(await decode({ ...drawn, angle: 45, width: 3000, height: 2000 })).toBe(digits);
  for (const filter of ["brightness(0.35) contrast(0.6)", "blur(1px)", "blur(3px)"]) {
    expect([digits, undefined]).toContain(await decode({ ...drawn, angle: 12, filter }));
  }
});

test("a browser's own detector goes first, and one that fails is ignored", async () => {
  const detect = vi.fn().mockRejectedValue(new Error("The service is missing."));
  vi.stubGlobal(
    "BarcodeDetector",
    class {
      detect = detect;
    },
  );
  expect(await decode(EAN_13)).toBe(EAN_13.text);
  detect.mockResolvedValue([
    { format: "itf", rawValue: "036000291452" },
    { format: "upc_e", rawValue: "01234565" },
  ]);
  expect(await decode(EAN_13)).toBe("012345000065");
});

test("what is no picture says so, and a cancelled reading ends", async () => {
  await expect(decodeBarcodeFromPhoto(new Blob(["text"], { type: "image/jpeg" }))).rejects.toThrow(
    "could not be loaded",
  );
  const photo = await toPhoto(drawBarcode(EAN_13));
  await expect(decodeBarcodeFromPhoto(photo, AbortSignal.abort(new Error("Cancelled.")))).rejects.toThrow("Cancelled.");
});

test.each([
  ["upright", 0],
  ["on its side", 90],
])("the place of a code with tall bars is that of its bars: %s", async (_how, angle) => {
  const drawn = drawBarcode({ kind: "ean8", text: "96385074", angle, barHeight: 70, width: 640, height: 640 });
  const sample = await decodeFrame(drawn.getContext("2d")!.getImageData(0, 0, 640, 640));
  const { x, y, width, height } = sample!.region;
  expect(sample).toMatchObject({ code: "96385074", clear: true });
  const [along, beside] = angle === 0 ? [width, height] : [height, width];
  // 67 bars of 3 pixels, and 70 mm of them at 72 dpi.
  expect(along * 640).toBeCloseTo(217, -1);
  expect(beside * 640).toBeGreaterThan(560);
  expect(x + width / 2).toBeCloseTo(0.5, 1);
  expect(y + height / 2).toBeCloseTo(0.5, 1);
});

test("a barcode stays bound to its photo while that is stored, and to no other", async () => {
  const photo = await toPhoto(drawBarcode(EAN_13));
  const proof = await bindBarcodePhotoProof(photo, EAN_13.text);
  const text = await new Promise<string>((resolve) => {
    const reader = Object.assign(new FileReader(), { onload: () => resolve(`${reader.result}`) });
    reader.readAsDataURL(photo);
  });
  await saveNativeScanMedia("proof", { imageDataUrls: [text], updatedAt: "2027-01-01T08:00:00.000Z" });
  const [stored] = (await readNativeScanMedia("proof"))!.imageDataUrls!;
  expect((await verifyBarcodePhotoProof(proof, stored!, `0${EAN_13.text}`)).status).toBe("match");
  expect((await verifyBarcodePhotoProof(proof, `${stored}A`, EAN_13.text)).status).toBe("mismatch");
  expect((await verifyBarcodePhotoProof(proof, stored!, "96385074")).status).toBe("mismatch");
  expect((await verifyBarcodePhotoProof({ ...proof, imageSha256: "" }, stored!, EAN_13.text)).status).toBe("unbound");
});
