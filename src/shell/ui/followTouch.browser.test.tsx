import { expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { render } from "../../testing/render";
import { MobileAppShell } from "./MobileAppShell";
import "./styles/kit.css";

test("fingers see no frame around a focused button until somebody uses keys", async () => {
  render(
    <MobileAppShell>
      <button type="button">Start</button>
      <button type="button">Later</button>
    </MobileAppShell>,
  );
  const [start] = document.querySelectorAll("button");
  const frame = () => getComputedStyle(document.activeElement!).outlineStyle;
  start!.dispatchEvent(new PointerEvent("pointerdown", { pointerType: "touch", bubbles: true }));
  start!.focus();
  expect(frame()).toBe("none");
  await userEvent.keyboard("{Tab}");
  await expect.poll(frame).toBe("solid");
});
