import { useState } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { render } from "../../testing/render";
import { NumberInput } from ".";

const amount = () => page.getByRole("spinbutton", { name: "Amount" });
const leave = () => page.getByRole("button", { name: "Done" }).click();

/** An owner that keeps two decimals, with somewhere else to go. */
function Owner({ start, onReport }: { start: number; onReport?: (text: string) => void }) {
  const [value, setValue] = useState(start);
  return (
    <>
      <NumberInput
        aria-label="Amount"
        step="any"
        value={value}
        onChange={(event) => {
          onReport?.(event.target.value);
          setValue(Math.round(Number(event.target.value) * 100) / 100);
        }}
      />
      <button type="button">Done</button>
      <div style={{ height: 3000 }} />
    </>
  );
}

test("a cleared field reports nothing and shows its value again when left", async () => {
  const onReport = vi.fn();
  render(<Owner start={250} onReport={onReport} />);
  await amount().click();
  await userEvent.keyboard("{Backspace}");
  await expect.element(amount()).toHaveValue(null);
  await leave();
  await expect.element(amount()).toHaveValue(250);
  expect(onReport).not.toHaveBeenCalled();
});

test("the field shows what is typed while it is used, and what the owner made of it afterwards", async () => {
  const onReport = vi.fn();
  render(<Owner start={250} onReport={onReport} />);
  await amount().click();
  await userEvent.keyboard("2.346");
  await expect.element(amount()).toHaveValue(2.346);
  expect(onReport).toHaveBeenLastCalledWith("2.346");
  await leave();
  await expect.element(amount()).toHaveValue(2.35);
});

test("text that makes no number is gone when the field is left", async () => {
  render(
    <>
      <NumberInput aria-label="Amount" value="" onChange={() => {}} />
      <button type="button">Done</button>
    </>,
  );
  await amount().click();
  await userEvent.keyboard("-");
  expect(amount().element()).toBeInvalid();
  await leave();
  expect(amount().element()).toBeValid();
});

test("scrolling the page over a field in use doesn't change its number", async () => {
  const onReport = vi.fn();
  render(<Owner start={250} onReport={onReport} />);
  await amount().click();
  await userEvent.wheel(amount(), { delta: { y: 100 } });
  await expect.poll(() => window.scrollY).toBeGreaterThan(0);
  expect(onReport).not.toHaveBeenCalled();
  await expect.element(amount()).toHaveValue(250);
});
