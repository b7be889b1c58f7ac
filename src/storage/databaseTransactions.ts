interface Transaction {
  readonly done: Promise<void>;
  abort(): void;
}

/**
 * Does the work in a transaction of a database: either all of it is kept, or none. Resolves once it is on the disk. The
 * work waits for nothing but the database, or the transaction ends under it.
 */
export async function completeTransaction<T>(transaction: Transaction, work: () => Promise<T>): Promise<T> {
  const ended = transaction.done.then(
    () => null,
    (error: unknown) => ({ error }),
  );
  let result: T;
  try {
    result = await work();
  } catch (error) {
    abortTransaction(transaction);
    await ended;
    throw error;
  }
  const failure = await ended;
  if (failure) throw failure.error;
  return result;
}

export function abortTransaction(transaction: Pick<Transaction, "abort">): void {
  try {
    transaction.abort();
  } catch {
    // It had ended before.
  }
}
