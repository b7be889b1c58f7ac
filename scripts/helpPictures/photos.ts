import drawing from "bwip-js/node";
import type { BrowserContext, Locator, Page } from "playwright-core";
import sharp from "sharp";
import type { RunningApp } from "../../journeys/support/app";
import { button, openScreen } from "./picture";

/** A photo of a paper with these lines, such as a till slip or the page of a cookbook. */
export async function photographPaper(title: string, lines: readonly string[]): Promise<Buffer> {
  const rows = lines.map((line, at) => `<text x="70" y="${250 + at * 56}">${line}</text>`);
  const height = 340 + lines.length * 56;
  const paper = `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="${height}" font-family="monospace" font-size="34">
    <rect width="900" height="${height}" fill="#b98d62" />
    <rect x="36" y="36" width="828" height="${height - 72}" fill="#fffdf5" />
    <text x="450" y="140" font-size="48" font-weight="700" text-anchor="middle">${title}</text>
    ${rows.join("")}</svg>`;
  return sharp(Buffer.from(paper)).jpeg().toBuffer();
}

/** Presses the control, which asks for a file, and gives it the photo. */
export async function choosePhoto(page: Page, control: Locator, photo: Buffer): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await control.click();
  const file = "photo.jpg";
  await (await chooser).setFiles({ name: file, mimeType: "image/jpeg", buffer: photo });
}

/** A photo of a package's barcode. What it is, `playProducts` knows. */
export function photographBarcode(barcode: string): Promise<Buffer> {
  const frame = { paddingwidth: 30, paddingheight: 20, backgroundcolor: "FFFFFF" };
  return drawing.toBuffer({ bcid: "ean13", text: barcode, scale: 5, height: 30, includetext: true, ...frame });
}

/** Leaves a package, a recipe and a till slip that were photographed and wait to be gone on with. */
export async function keepCaptures(context: BrowserContext, app: RunningApp): Promise<void> {
  const page = await context.newPage();
  await page.goto(app.url);
  await openScreen(page, "Pantry");
  await button(page, "Scan").click();
  await choosePhoto(page, button(page, "From photo"), await photographBarcode("9521234500070"));
  await page.getByText("Product found").waitFor();
  await button(page.getByRole("dialog", { name: "Stock product" }), "Close dialog").click();
  await page.getByText("The product waits among your saved products.").waitFor();
  await page.goto(app.url);

  await openScreen(page, "Recipes");
  await button(page, "Add Recipe").click();
  await button(page, "Photograph or upload recipe with AI").click();
  await choosePhoto(page, button(page, "From photo"), await photographPaper("Gran's rusks", RUSKS));
  await button(page, "Finish recipe").click();
  await page.getByText("See original recipe photograph").waitFor();
  await page.goto(app.url);

  await openScreen(page, "Shop");
  await button(page, "Purchased").click();
  await choosePhoto(page, button(page, "From photo"), await photographPaper("CORNER SHOP", SLIP));
  await button(page, "Finish till slip").click();
  await page.getByText("See original photos").waitFor();
  await page.close();
}

const RUSKS = ["1 kg flour", "500 g butter", "500 ml buttermilk", "400 g sugar", "Bake, cut and dry overnight."];
const SLIP = ["Bread 700 g 22.99", "Cream 250 ml 27.50", "Leeks 500 g 34.95", "TOTAL 85.44"];
