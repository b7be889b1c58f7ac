import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { clearStorageExceptDataEpoch } from "../../../storage/deviceReset";
import { getDeviceStore } from "../../../storage/deviceStore";
import { createDeferred } from "../../../testing/deferred";
import { render } from "../../../testing/render";
import { keepSlip } from "../../testing";
import { TillSlipDialog } from "./TillSlipDialog";

beforeEach(() => clearStorageExceptDataEpoch());

test("what is typed while a slow device still saves the opened form stays", async () => {
  keepSlip("slip");
  render(<TillSlipDialog tripId="slip" onClose={() => {}} />);
  const disk = createDeferred<boolean>();
  const written = vi.spyOn(getDeviceStore()!.copy, "written").mockReturnValue(disk.promise);
  await page.getByRole("button", { name: "Fill out manually" }).click();
  const text = page.getByLabelText("Receipt text");
  await text.fill("Butter 74.95");
  written.mockRestore();
  disk.resolve(true);
  await expect.element(page.getByRole("button", { name: "Apply text changes" })).toBeEnabled();
  await page.getByRole("button", { name: "Apply text changes" }).click();
  await expect.element(page.getByLabelText("Item 1", { exact: true })).toHaveValue("Butter");
});
