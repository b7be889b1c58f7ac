import "../../../shell/ui/styles/kit.css";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../../testing/render";
import { ManualAiWebsitePanel } from "./ManualAiWebsitePanel";

const PNG = `data:image/png;base64,${btoa("png")}`;
const JPEG = `data:image/jpeg;base64,${btoa("jpeg")}`;
const button = (name: string) => page.getByRole("button", { name });
const says = (text: string | RegExp) => expect.element(page.getByText(text)).toBeVisible();

afterEach(() => void vi.restoreAllMocks());

function open(images: readonly string[], onImportAnswer: (text: string) => string = () => "") {
  render(
    <ManualAiWebsitePanel
      subject="recipe"
      prompt=" Read this. "
      sourceText=" Soup "
      images={images}
      onImportAnswer={onImportAnswer}
      onClose={() => {}}
    />,
  );
}

test("the question is copied and the photos are handed over, also where the browser blocks the tab", async () => {
  const copied = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  vi.spyOn(window, "open").mockReturnValue(null);
  const downloads: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLAnchorElement) {
    downloads.push(this.download);
  });
  open([PNG, JPEG]);
  await button("Open ChatGPT and prepare").click();
  await says(
    /^The browser blocked the ChatGPT tab\. Open it manually\. The question was copied\. Attach the downloaded/,
  );
  expect(copied).toHaveBeenCalledWith("Read this.\n\nSOURCE TEXT\nSoup");
  expect(downloads).toEqual(["provendi-recipe-1.png", "provendi-recipe-2.jpg"]);
  await button("Download originals").click();
  await says("2 original images were offered for download.");

  vi.stubGlobal("navigator", Object.assign(Object.create(navigator), { canShare: () => false }));
  await button("Share originals").click();
  await says("Sharing files is not supported here. Use Download originals instead.");
  vi.unstubAllGlobals();
});

test("where the browser doesn't copy, the question stands there", async () => {
  vi.spyOn(navigator.clipboard, "writeText").mockRejectedValue(new Error("No"));
  vi.spyOn(document, "execCommand").mockReturnValue(false);
  open([]);
  await button("Copy question").click();
  await says("The browser did not allow the text to be copied. Copy the question below.");
  await expect.element(page.getByLabelText(/^Question/)).toHaveValue("Read this.\n\nSOURCE TEXT\nSoup");
});

test("a photo that is only a link is named, and a refused answer stays in its field", async () => {
  open([JPEG, "https://soups.example/photo.jpg"], (answer) => `Read: ${answer}`);
  await button("Share originals").click();
  await says("Original recipe image 2 is not available as a shareable image.");
  const field = page.getByLabelText("Paste the complete JSON answer");
  await field.fill("  ");
  await expect.element(button("Add pasted answer")).toBeDisabled();
  await field.fill('{"recipe_name": "Soup",');
  await button("Add pasted answer").click();
  await says("Copy the whole answer, from the first { to the last }.");
  await expect.element(field).toHaveValue('{"recipe_name": "Soup",');
  await field.fill('Here {it} is:\n```json\n{"a": "}", "b": {}}\n```\nEnjoy!');
  await button("Add pasted answer").click();
  await says('Read: {"a": "}", "b": {}}');
});
