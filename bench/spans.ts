// Runs in the page. `traceSpans` then tells what the page's thread worked between each start and end.

/** Carries out a step as a span of its own, until the browser has drawn what it leaves. */
export async function drawn(name: string, step: () => unknown): Promise<void> {
  performance.mark(`${name} starts`);
  await step();
  await nextPaint();
  performance.mark(`${name} ends`);
}

/** The measure for all other work on the screen: a thousand plain rows on an empty page, some times over. */
export async function drawPlainLists(): Promise<void> {
  for (let run = 0; run < 7; run += 1) {
    const host = document.createElement("div");
    await drawn(PLAIN_LIST, () => {
      for (let row = 0; row < 1000; row += 1) {
        host.append(Object.assign(document.createElement("p"), { textContent: `Row ${row}` }));
      }
      document.body.append(host);
    });
    host.remove();
    await nextPaint();
  }
}

export const PLAIN_LIST = "the plain list";

/** Resolves once the browser has drawn what stands now. */
export async function nextPaint(): Promise<void> {
  await nextFrame();
  await new Promise((resolve) => setTimeout(resolve));
}

export function nextFrame(): Promise<number> {
  return new Promise(requestAnimationFrame);
}
