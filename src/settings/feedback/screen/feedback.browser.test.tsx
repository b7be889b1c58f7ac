import "../../../shell/ui/styles/kit.css";
import { expect, onTestFinished, test, vi } from "vitest";
import { page } from "vitest/browser";
import { openApp } from "../../../testing/openApp";
import { feedbackPart } from "../pagePart";

test("without a support address the report waits until it is handed out as two files, and nothing speaks of mail", async () => {
  const names: string[] = [];
  const asksBeforeReload = () => !window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  const click = vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLAnchorElement) {
    names.push(asksBeforeReload() ? "asked" : this.download);
  });
  onTestFinished(() => click.mockRestore());
  const frame = await openApp(feedbackPart);
  frame.page.navigateToScreen("feedback");
  const copies = page.getByRole("button", { name: "Download Copies" });
  const details = page.getByRole("textbox", { name: "Details" });
  await details.fill("  ");
  await expect.element(copies).toBeDisabled();
  await details.fill("The tins are gone.");
  frame.page.navigateToScreen("settings");
  await expect.element(details).not.toBeInTheDocument();
  await expect.poll(asksBeforeReload).toBe(true);
  frame.page.navigateToScreen("feedback");
  await expect.element(details).toHaveValue("The tins are gone.");
  await copies.click();
  await expect.element(page.getByText("Two copies downloaded")).toBeVisible();
  expect(names.map((name) => name.split(".").at(-1))).toEqual(["txt", "json"]);
  expect(asksBeforeReload()).toBe(false);
  expect(document.body.textContent).not.toMatch(/mail/i);
});
