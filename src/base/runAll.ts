/** Runs all one by one, also when one has failed, and then fails with the first error. */
export async function runAll<Answer>(runs: readonly (() => Promise<readonly Answer[]>)[]): Promise<readonly Answer[]> {
  const answers: Answer[] = [];
  const errors: unknown[] = [];
  for (const run of runs) {
    try {
      answers.push(...(await run()));
    } catch (error) {
      errors.push(error);
    }
  }
  if (errors.length > 0) throw errors[0];
  return answers;
}
