import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { findLayoutFaults, nameElement, showAt } from "../../../testing/layout";
import { render } from "../../../testing/render";
import "../styles/kit.css";
import { Gallery } from "./Gallery";

const names = (elements: Iterable<Element>) => Array.from(elements, nameElement);

test.each([
  { layout: "phone", width: 360, text: 100 },
  { layout: "phone", width: 360, text: 200 },
  { layout: "tablet", width: 800, text: 100 },
  { layout: "tablet", width: 600, text: 200 },
  { layout: "desktop", width: 1280, text: 100 },
  { layout: "desktop", width: 400, text: 200 },
])("$layout in $width px with text of $text %: all fits, and every control is 44 px or more", async (wanted) => {
  await showAt(wanted);
  for (const theme of ["fresh", "dark-kitchen", "high-contrast"]) {
    for (const show of [null, "message", "selection", "long", "viewer"]) {
      const { unmount } = render(<Gallery theme={theme} layout={wanted.layout} show={show} />);
      expect(findLayoutFaults(), `${theme} ${show}`).toEqual([]);
      unmount();
    }
  }
});

test("Tab reaches every control, in sight and with its focus shown", async () => {
  await page.viewport(390, 800);
  render(<Gallery theme="fresh" layout="phone" show={null} />);
  const controls = new Set(document.querySelectorAll("button:not(:disabled), input, select"));
  while (controls.size > 0) {
    await userEvent.keyboard("{Tab}");
    const control = document.activeElement ?? document.body;
    expect(controls.delete(control), `reached ${names([control])} before ${names(controls)}`).toBe(true);
    const shown = control.closest(".pv-search") ?? control;
    const { outlineStyle, boxShadow } = getComputedStyle(shown);
    expect(outlineStyle !== "none" || boxShadow !== "none", `focus of ${names([control])}`).toBe(true);
    const { x, y, width, height } = control.getBoundingClientRect();
    const atCentre = document.elementFromPoint(x + width / 2, y + height / 2);
    expect(control.contains(atCentre) || atCentre?.contains(control), `${names([control])} is covered`).toBe(true);
  }
});
