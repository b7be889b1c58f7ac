import "../../../../shell/ui/styles/kit.css";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { scanList } from "../../../../products/scans/nativeScans";
import { clearStorageExceptDataEpoch } from "../../../../storage/deviceReset";
import { writeStoredValue } from "../../../../storage/storedValues";
import { render } from "../../../../testing/render";
import { readReceivedSlip, type SlipReading } from "../readSlip";
import { readLine, readSlip, tripOf } from "../testing";
import { TillSlipReview } from "./TillSlipReview";

vi.mock("../readSlip", () => ({ readReceivedSlip: vi.fn() }));

const TIME = "2026-11-02T10:00:00.000Z";
const scan = (shopName: string) => ({
  schemaVersion: 1,
  id: shopName,
  kind: "receipt",
  pageCount: 1,
  sourceDeviceId: "phone",
  capturedAt: TIME,
  updatedAt: TIME,
  shopName,
});
const button = (name: string | RegExp) => page.getByRole("button", { name });
const read = (name: string): SlipReading => ({ photoCount: 1, recognition: readSlip([readLine(name, 10)]) });
const open = (onConfirm = async () => {}, isKept = false) =>
  render(
    <TillSlipReview task={{ trip: tripOf() }} currency="NAD" isKept={isKept} onClose={onClose} onConfirm={onConfirm} />,
  );
const onClose = vi.fn();

beforeEach(() => {
  clearStorageExceptDataEpoch();
  writeStoredValue(scanList.key, [scan("Spar"), scan("Old Mill")]);
  onClose.mockReset();
});

test("a reading that comes late changes nothing of the slip that was chosen after it", async () => {
  const finish = new Map<string, (reading: SlipReading) => void>();
  vi.mocked(readReceivedSlip).mockImplementation(({ id }) => new Promise((resolve) => finish.set(id, resolve)));
  open();
  await button(/^Review Spar/).click();
  await button("Back to Received Scans").click();
  await button(/^Review Old Mill/).click();
  finish.get("Old Mill")!(read("MILK"));
  await expect.element(page.getByLabelText("Receipt product name 1")).toHaveValue("MILK");
  finish.get("Spar")!(read("BREAD"));
  // By the next frame, whatever comes of it is drawn.
  for (let frames = 0; frames < 2; frames += 1) await new Promise(requestAnimationFrame);
  await expect.element(page.getByLabelText("Receipt product name 1")).toHaveValue("MILK");
});

test("what was changed is given up only on purpose, and a slip that can't be saved stays", async () => {
  vi.mocked(readReceivedSlip).mockResolvedValue(read("MILK"));
  const confirm = vi.fn().mockRejectedValueOnce(new Error("The till slip could not be saved to this shopping trip."));
  open(confirm);
  await button(/^Review Spar/).click();
  await expect.element(button("Confirm Receipt")).toBeDisabled();
  await button("MILK: choose Food Ingredient or Receipt only.").click();
  await page.getByLabelText("Purchase type").selectOptions("Receipt only");
  await button("Confirm Receipt").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("could not be saved to this shopping trip");
  await button("Close dialog").click();
  await button("Keep editing").click();
  expect(onClose).not.toHaveBeenCalled();
  await button("Confirm Receipt").click();
  await expect.poll(() => confirm.mock.calls.length).toBe(2);
});

test("nobody is led away to a sign-in while the review can't be kept", async () => {
  vi.mocked(readReceivedSlip).mockResolvedValue(read("MILK"));
  open(undefined, true);
  await button(/^Review Spar/).click();
  await page.getByText("Optional AI cross-check").click();
  vi.spyOn(IDBObjectStore.prototype, "put").mockImplementation(() => {
    throw new DOMException("The device is full.", "QuotaExceededError");
  });
  await button("Cross-check with AI").click();
  await expect.element(page.getByText("This review could not be kept on the device")).toBeVisible();
});
