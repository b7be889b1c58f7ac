import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { readRecipeVault } from "../../recipes/vault/vaultStore";
import { clearStorageExceptDataEpoch } from "../../storage/deviceReset";
import { readRecipeSourceMedia } from "../../storage/media/records/sourceMedia";
import { render } from "../../testing/render";
import { PhotoOnlyRecipeDialog } from "./PhotoOnlyRecipeDialog";
import { VideoOnlyRecipeDialog } from "./VideoOnlyRecipeDialog";

beforeEach(() => clearStorageExceptDataEpoch());

const name = page.getByLabelText("Recipe name (required)");
const button = (label: string) => page.getByRole("button", { name: label });

test("the link of a video is kept under a name, but nothing that isn't one and none twice", async () => {
  const onSaved = vi.fn();
  const { unmount } = render(<VideoOnlyRecipeDialog onClose={() => {}} onSaved={onSaved} />);
  const link = page.getByLabelText("Video link (required)");
  await name.fill("Auntie's bread");
  await expect.element(button("Save Video Only Recipe")).toBeDisabled();
  await link.fill("her kitchen");
  await button("Save Video Only Recipe").click();
  await expect.element(page.getByText("Enter a complete video link")).toBeVisible();
  await link.fill("videos.example/bread");
  await expect.element(page.getByText("Enter a complete video link")).not.toBeInTheDocument();
  await button("Save Video Only Recipe").click();
  await expect.poll(() => onSaved).toHaveBeenCalledOnce();
  const { value: saved } = readRecipeVault();
  expect(saved).toMatchObject([{ title: "Auntie's bread", videoUrl: "https://videos.example/bread" }]);
  expect(onSaved).toHaveBeenCalledWith(saved[0]!.id);
  unmount();

  render(<VideoOnlyRecipeDialog onClose={() => {}} onSaved={onSaved} />);
  await name.fill("The same bread");
  await link.fill("https://videos.example/bread");
  await button("Save Video Only Recipe").click();
  await expect.element(page.getByText("“Auntie's bread” or using this same link already exists")).toBeVisible();
  expect(onSaved).toHaveBeenCalledOnce();
});

test("the first twelve photos of a recipe are kept under a name", async () => {
  const onSaved = vi.fn();
  render(<PhotoOnlyRecipeDialog onClose={() => {}} onSaved={onSaved} />);
  await name.fill("Ouma's rusks");
  const photos = await Promise.all(Array.from({ length: 13 }, (_, at) => drawPhoto(`page ${at + 1}.png`)));
  await userEvent.upload(document.querySelector<HTMLInputElement>("input[type=file]")!, photos);
  await expect.element(page.getByText("Provendi kept the first 12 photos.")).toBeVisible();
  await button("Save Photo Only Recipe").click();
  await expect.poll(() => onSaved).toHaveBeenCalledOnce();
  const [recipe] = readRecipeVault().value;
  expect(recipe?.title).toBe("Ouma's rusks");
  expect((await readRecipeSourceMedia(recipe!.originalRecipeMediaId!))?.imageDataUrls).toHaveLength(12);
});

async function drawPhoto(fileName: string): Promise<File> {
  const canvas = new OffscreenCanvas(60, 40);
  const context = canvas.getContext("2d")!;
  context.font = "12px sans-serif";
  context.fillText(fileName, 2, 20);
  return new File([await canvas.convertToBlob()], fileName, { type: "image/png" });
}
