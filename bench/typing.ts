import { flushSync } from "react-dom";
import { nextPaint } from "./spans";

// Runs in the page.

const RUNS = 40;

/** How long ten keys take, each until its layout, when no other work holds them up. */
export async function timeKeys(selector: string): Promise<number> {
  const field = document.querySelector<HTMLInputElement>(selector)!;
  const times: number[] = [];
  for (let run = 0; run < RUNS; run += 1) {
    await nextPaint();
    const start = performance.now();
    for (let key = 0; key < 10; key += 1) {
      type(field, `${run} ${key}`);
      document.body.getBoundingClientRect();
    }
    times.push(performance.now() - start);
  }
  return Math.min(...times);
}

/** As the browser does it: React hears of it and draws at once. */
export function type(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), "value")!.set!.call(field, text);
  flushSync(() => field.dispatchEvent(new Event("input", { bubbles: true })));
}
