import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../testing/render";
import { type GridTarget, LongGrid } from "./LongGrid";

const ITEMS = Array.from({ length: 2000 }, (_, index) => index);

/** Tiles of many heights, so that no estimate of the undrawn ones is right. */
function Grid({ target }: { target?: GridTarget }) {
  return (
    <>
      <style>{".tiles { display: grid; grid-template-columns: repeat(3, 1fr); gap: 10px; }"}</style>
      <LongGrid items={ITEMS} className="tiles" target={target}>
        {(index) => (
          <div key={index} data-index={index} style={{ blockSize: 60 + ((index * 37) % 90) + (index > 1000 ? 80 : 0) }}>
            {index}
          </div>
        )}
      </LongGrid>
    </>
  );
}

const tiles = () => [...document.querySelectorAll<HTMLElement>("[data-index]")];
const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
const isInView = (tile: HTMLElement) => {
  const { top, bottom } = tile.getBoundingClientRect();
  return bottom > 0 && top < window.innerHeight;
};

/** Scrolls a little and says by how much what is in view moved beyond that. */
async function scrollAndFindJump(distance: number): Promise<number> {
  const tile = tiles().filter(isInView)[4]!;
  const top = tile.getBoundingClientRect().top;
  window.scrollBy(0, distance);
  await frame();
  return Math.abs(top - distance - tile.getBoundingClientRect().top);
}

test("scrolling through thousands of items draws few of them, and what is in view never jumps", async () => {
  await page.viewport(400, 700);
  const { rerender } = render(<Grid />);
  expect(tiles().length).toBeLessThanOrEqual(180);
  const jumps: number[] = [];
  for (let step = 0; step < 60; step += 1) jumps.push(await scrollAndFindJump(250));
  rerender(<Grid target={{ index: 1501 }} />);
  await frame();
  for (let step = 0; step < 120; step += 1) jumps.push(await scrollAndFindJump(-250));
  expect(Math.max(...jumps)).toBeLessThan(1);
  expect(tiles().length).toBeLessThanOrEqual(180);
  // Every tile keeps its column, whatever stands before it.
  const columns = new Set(tiles().map((tile) => `${Number(tile.dataset.index) % 3} ${tile.offsetLeft}`));
  expect(columns.size).toBe(3);
});

test("an item far away comes to the top of the view, and the first and the last can be reached", async () => {
  await page.viewport(400, 700);
  const { rerender } = render(<Grid />);
  const topOf = (index: number) => document.querySelector(`[data-index="${index}"]`)?.getBoundingClientRect().top;
  for (const index of [1200, 30, 1700]) {
    rerender(<Grid target={{ index }} />);
    await expect.poll(() => Math.abs(topOf(index) ?? 1)).toBeLessThan(1);
  }
  const scrollTo = (height: number, end: 0 | -1) => () => {
    window.scrollTo(0, height);
    return tiles().filter(isInView).at(end)?.dataset.index;
  };
  await expect.poll(scrollTo(1e9, -1)).toBe("1999");
  await expect.poll(scrollTo(0, 0)).toBe("0");
});
