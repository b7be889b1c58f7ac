import { useState } from "react";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../testing/render";
import { ScreenMessage, useScreenMessage } from "./ScreenMessage";

function Screen() {
  const [outcome, say] = useScreenMessage();
  const [view, setView] = useState("list");
  const open = (next: string, text = "") => {
    if (text) say(text);
    setView(next);
  };
  return (
    <>
      <button type="button" onClick={() => say("Not saved.", "danger")}>
        Fail
      </button>
      <button type="button" onClick={() => open("plan", "Plan made.")}>
        Make plan
      </button>
      <button type="button" onClick={() => open("list")}>
        Back
      </button>
      <ScreenMessage outcome={outcome} view={view} dismissLabel="Dismiss" onDismiss={() => say("")} />
    </>
  );
}

test("good news goes with the view in which it came, and what failed stays until it is read", async () => {
  render(<Screen />);
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await button("Make plan").click();
  await expect.element(page.getByText("Plan made.")).toBeVisible();
  await button("Back").click();
  expect(page.getByText("Plan made.").elements()).toEqual([]);
  await button("Fail").click();
  await button("Make plan").click();
  await button("Fail").click();
  await button("Back").click();
  await expect.element(page.getByText("Not saved.")).toBeVisible();
  await button("Dismiss").click();
  expect(page.getByText("Not saved.").elements()).toEqual([]);
});
