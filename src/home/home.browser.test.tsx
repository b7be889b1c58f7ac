import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { render } from "../testing/render";
import { ServingsField } from "./ServingsField";

const field = () => page.getByRole("spinbutton", { name: "Cooking for" });

test("the servings are saved when typing pauses or the field is left, never at every digit", async () => {
  const onChange = vi.fn();
  const { rerender } = render(<ServingsField servings={4} onChange={onChange} />);
  await field().click();
  await userEvent.keyboard("12");
  expect(onChange).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(onChange.mock.calls).toEqual([[12]]));
  rerender(<ServingsField servings={12} onChange={onChange} />);
  await userEvent.keyboard("{Control>}a{/Control}0{Tab}");
  expect(onChange.mock.calls).toEqual([[12], [1]]);

  // Another window's choice stays when the field is only visited.
  rerender(<ServingsField servings={6} onChange={onChange} />);
  await field().click();
  await userEvent.keyboard("{Tab}");
  expect(onChange).toHaveBeenCalledTimes(2);
  await expect.element(field()).toHaveValue(6);
});
