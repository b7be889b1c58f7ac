/**
 * On the running page records are written in the turns that `withStoredData` gives, and nowhere else: any other write may
 * undo what another window has just saved, and nobody would see it happen. So the console names each of them.
 */
let isWatched = false;
let isTurn = false;

export function watchForLooseWrites(): void {
  isWatched = true;
}

export function takeTurn<T>(operation: () => T): T {
  isTurn = true;
  try {
    return operation();
  } finally {
    isTurn = false;
  }
}

export function noteWrite(keys: readonly string[]): void {
  if (isWatched && !isTurn) console.error(new Error(`${LOOSE_WRITE} ${keys.join(", ")}`));
}

export const LOOSE_WRITE = "[Provendi] Written without withStoredData:";
