import { createRoot } from "react-dom/client";
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { ImportRecipeDocumentDialog } from "./ImportRecipeDocumentDialog";

afterEach(() => vi.restoreAllMocks());

const READ = "Rusks\n1 kg flour\n250 g butter\nMix and bake them.";

test("a document goes on to its review by itself, but never past what is typed while it is read", async () => {
  const asked = vi.spyOn(window, "fetch");
  asked.mockResolvedValueOnce(Response.json({ ok: false, error: "The kitchen is closed." }, { status: 400 }));
  asked.mockResolvedValue(Response.json({ ok: true, recipeId: "draft" }));
  const onImported = vi.fn();
  const holder = document.body.appendChild(document.createElement("div"));
  const root = createRoot(holder);
  root.render(<ImportRecipeDocumentDialog onClose={() => {}} onImported={onImported} />);

  const rusks = new File([READ], "rusks.txt");
  await expect.element(page.getByText("Choose Document")).toBeVisible();
  await userEvent.upload(holder.ownerDocument.querySelector<HTMLInputElement>("input[type=file]")!, rusks);
  await expect.element(page.getByText("The kitchen is closed.")).toBeVisible();
  expect(asked).toHaveBeenCalledTimes(1);

  // The second reading lasts until the text was changed.
  let finish = () => {};
  vi.spyOn(Blob.prototype, "arrayBuffer").mockImplementation(async function (this: Blob) {
    await new Promise<void>((resolve) => {
      finish = resolve;
    });
    return new TextEncoder().encode(READ).buffer;
  });
  await page.getByText("Edit source text (optional)").click();
  await page.getByText("Retry document").click();
  await page.getByLabelText("Recipe text").fill("Rusks\n2 kg flour\n250 g butter\nMix and bake them.");
  finish();
  await expect.element(page.getByText("Your edited text is kept")).toBeVisible();
  expect(asked).toHaveBeenCalledTimes(1);
  await expect
    .element(page.getByLabelText("Recipe text"))
    .toHaveValue("Rusks\n2 kg flour\n250 g butter\nMix and bake them.");

  await page.getByRole("button", { name: "Import edited text" }).click();
  await expect.poll(() => onImported).toHaveBeenCalledWith("draft");
  const { structuredRecipeTextUserEdited, recipeText, structuredRecipeText } = JSON.parse(
    String(asked.mock.calls[1]![1]!.body),
  );
  expect([structuredRecipeTextUserEdited, recipeText.includes("1 kg"), structuredRecipeText.includes("2 kg")]).toEqual([
    true,
    true,
    true,
  ]);
  root.unmount();
});
