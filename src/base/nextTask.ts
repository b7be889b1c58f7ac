/** Ends the present task, so that the page can answer its user before more work is done. Works at once in a hidden page, too. */
export function nextTask(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}

/** Work that may pause wherever it yields. */
export type PausingWork<Answer> = Generator<void, Answer>;

export function workAtOnce<Answer>(work: PausingWork<Answer>): Answer {
  let step = work.next();
  while (!step.done) step = work.next();
  return step.value;
}

const LONGEST_TURN_MS = 4;

/** The same, a few milliseconds at a time, so that the page can answer its user in between. */
export async function workInTurns<Answer>(work: PausingWork<Answer>, pause = nextTask): Promise<Answer> {
  let turnEnd = performance.now() + LONGEST_TURN_MS;
  let step = work.next();
  while (!step.done) {
    if (performance.now() > turnEnd) {
      await pause();
      turnEnd = performance.now() + LONGEST_TURN_MS;
    }
    step = work.next();
  }
  return step.value;
}
