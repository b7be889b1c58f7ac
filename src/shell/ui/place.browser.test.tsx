import { useState } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { render } from "../../testing/render";
import "./styles/kit.css";
import { ConfirmationDialog, MobileAppShell, PrimaryButton, ScreenMessage, SecondaryButton, ViewerDialog } from ".";
import { goToHeading } from "./place";

const button = (name: string) => page.getByRole("button", { name, exact: true });
/** The focus finds its place after the next drawing. */
const drawn = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
const focused = () => document.activeElement?.getAttribute("aria-label") ?? document.activeElement?.textContent;

/** A list whose rows go after a question, and steps that end beside a button which cooks. */
function Kitchen({ foods, onCook }: { foods: readonly string[]; onCook: () => void }) {
  const [gone, setGone] = useState<readonly string[]>([]);
  const [asked, setAsked] = useState("");
  const [step, setStep] = useState(1);
  return (
    <MobileAppShell>
      <h1>Shop</h1>
      <input aria-label="Search" />
      <ul>
        {foods
          .filter((food) => !gone.includes(food))
          .map((food) => (
            <li key={food}>
              <input type="checkbox" aria-label={food} />
              <button type="button" className="pv-icon-button" onClick={() => setAsked(food)}>
                Remove {food}
              </button>
            </li>
          ))}
      </ul>
      <section>
        <h2>Step {step}</h2>
        <button type="button" disabled={step === 3} onClick={() => setStep(step + 1)}>
          Next
        </button>
        <button type="button" onClick={onCook}>
          Made This
        </button>
      </section>
      <ConfirmationDialog
        open={asked !== ""}
        title="Remove item?"
        message={`Remove ${asked}?`}
        confirmLabel="Remove"
        onCancel={() => setAsked("")}
        onConfirm={() => {
          setGone([...gone, asked]);
          setAsked("");
        }}
      />
    </MobileAppShell>
  );
}

test("a question does nothing by Enter alone, and what goes leaves its place to the next row, then to the heading", async () => {
  render(<Kitchen foods={["Bread", "Milk"]} onCook={() => {}} />);
  await button("Remove Bread").click();
  await expect.poll(focused).toBe("Cancel");
  await expect.element(page.getByRole("dialog")).toHaveAccessibleDescription("Remove Bread?");
  await userEvent.keyboard("{Enter}");
  await expect.poll(focused).toBe("Remove Bread");
  for (const next of ["Milk", "Shop"]) {
    await userEvent.keyboard("{Enter}");
    await expect.poll(focused).toBe("Cancel");
    await userEvent.keyboard("{Tab}{Enter}");
    await expect.poll(focused).toBe(next);
    await userEvent.keyboard("{Tab}");
  }
});

test("a key held down on a button that ends cooks nothing", async () => {
  const onCook = vi.fn();
  render(<Kitchen foods={[]} onCook={onCook} />);
  await button("Next").click();
  await userEvent.keyboard("{Enter>9/}");
  await expect.poll(focused).toBe("Step 3");
  await userEvent.keyboard("{Enter>9/}");
  expect(onCook).not.toHaveBeenCalled();
});

test("the focus stays where somebody types, and nowhere where it was left, whatever goes from the list", async () => {
  const foods = ["Bread", "Milk", "Tea"];
  const { rerender } = render(<Kitchen foods={foods} onCook={() => {}} />);
  await page.getByRole("textbox", { name: "Search" }).click();
  await userEvent.keyboard("te");
  rerender(<Kitchen foods={["Tea"]} onCook={() => {}} />);
  await userEvent.keyboard("a");
  await expect.element(page.getByRole("textbox", { name: "Search" })).toHaveValue("tea");

  await page.getByRole("checkbox", { name: "Tea" }).click();
  (document.activeElement as HTMLElement).blur();
  await drawn();
  rerender(<Kitchen foods={[]} onCook={() => {}} />);
  await expect.element(page.getByRole("checkbox")).not.toBeInTheDocument();
  await drawn();
  expect(document.activeElement).toBe(document.body);
});

/** A row to type in for each dish. */
function Dishes() {
  const [dishes, setDishes] = useState(["Soup", "Cake"]);
  return (
    <MobileAppShell>
      <h1>Menu</h1>
      {dishes.map((dish) => (
        <div key={dish}>
          <input aria-label={dish} />
          <button
            type="button"
            className="pv-icon-button"
            onClick={() => setDishes(dishes.filter((other) => other !== dish))}
          >
            Remove {dish}
          </button>
        </div>
      ))}
    </MobileAppShell>
  );
}

test("who removes a typed row by keys goes on in the row before it, and a finger brings up no keyboard", async () => {
  const { unmount } = render(<Dishes />);
  button("Remove Cake").element().focus();
  await userEvent.keyboard("{Enter}");
  await expect.poll(focused).toBe("Soup");
  unmount();

  render(<Dishes />);
  await button("Remove Cake").click();
  await expect.poll(focused).toBe("Menu");
});

function Switch() {
  const [isOn, setOn] = useState(false);
  const Button = isOn ? PrimaryButton : SecondaryButton;
  return (
    <MobileAppShell>
      <h1>Prices</h1>
      <button type="button">Edit</button>
      <Button aria-pressed={isOn} onClick={() => setOn(!isOn)}>
        {isOn ? "On" : "Off"}
      </Button>
    </MobileAppShell>
  );
}

test("a switch that looks different when it is on keeps the focus", async () => {
  render(<Switch />);
  button("Off").element().focus();
  for (const label of ["On", "Off"]) {
    await userEvent.keyboard("{Enter}");
    await expect.element(button(label)).toHaveFocus();
  }
});

test("what was open on a screen takes no focus from the heading of the one that is chosen", async () => {
  const draw = (isOpen: boolean) => (
    <MobileAppShell>
      <h1>Recipes</h1>
      <button type="button">Soup</button>
      <ViewerDialog open={isOpen} title="Soup" onClose={() => {}} />
    </MobileAppShell>
  );
  const { rerender } = render(draw(false));
  for (const [choose, place] of [
    [() => {}, "Soup"],
    [goToHeading, "Recipes"],
  ] as const) {
    await button("Soup").click();
    rerender(draw(true));
    await expect.element(page.getByRole("dialog")).toHaveFocus();
    choose();
    rerender(draw(false));
    await expect.poll(focused).toBe(place);
  }
});

test("what a viewer covers is out of reach, but not the notice above it or the question that it asks", async () => {
  const draw = (isOpen: boolean, text = "", isAsking = false) => (
    <MobileAppShell>
      <button type="button">Behind</button>
      <section>
        <ScreenMessage
          outcome={text ? { text, tone: "danger" } : undefined}
          dismissLabel="Dismiss"
          onDismiss={() => {}}
        />
        <button type="button">Beside</button>
        <ConfirmationDialog open={isAsking} title="Delete?" message="" onCancel={() => {}} onConfirm={() => {}} />
      </section>
      <ViewerDialog open={isOpen} title="Recipe" onClose={() => {}} />
    </MobileAppShell>
  );
  const names = () =>
    page
      .getByRole("button")
      .elements()
      .filter((element) => !element.closest("[inert]"))
      .map((element) => element.getAttribute("aria-label") ?? element.textContent);
  const { rerender } = render(draw(true));
  await expect.poll(names).toEqual(["Close viewer"]);
  rerender(draw(true, "Not saved."));
  await expect.poll(names).toEqual(["Dismiss", "Close viewer"]);
  rerender(draw(true, "Not saved.", true));
  await expect.poll(names).toEqual(["Close dialog", "Cancel", "Confirm"]);
  rerender(draw(false));
  await expect.poll(names).toEqual(["Behind", "Beside"]);
});
