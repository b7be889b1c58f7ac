/**
 * Rules read the same piece of text many times, some by reading a shorter line inside the line. What they found is
 * remembered by text until the outermost reading ends, so that the work grows with the text and nothing outlives it.
 */
const memories: Map<string, unknown>[] = [];
let depth = 0;

/** Runs a reading in which every remembered function answers each text once. */
export function readOnce<Result>(reading: () => Result): Result {
  depth += 1;
  try {
    return reading();
  } finally {
    depth -= 1;
    if (depth === 0) for (const memory of memories) if (memory.size > 0) memory.clear();
  }
}

/** The same function with such a memory. Its answers are shared, so nobody may change them. */
export function remembered<Result>(read: (text: string) => Result): (text: string) => Result {
  const answers = new Map<string, Result>();
  memories.push(answers);
  const recall = (text: string): Result => {
    const known = answers.get(text);
    if (known !== undefined || answers.has(text)) return known as Result;
    const answer = read(text);
    answers.set(text, answer);
    return answer;
  };
  return (text) => (depth > 0 ? recall(text) : readOnce(() => recall(text)));
}
