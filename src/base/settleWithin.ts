/** Waits until the task has ended, well or not, but no longer than the limit. Says whether it has. */
export async function settleWithin(task: Promise<unknown>, limit = 1200): Promise<boolean> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<false>((resolve) => {
    timer = setTimeout(resolve, limit, false);
  });
  const ended = () => true;
  const isEnded = await Promise.race([task.then(ended, ended), timeout]);
  clearTimeout(timer);
  return isEnded;
}
