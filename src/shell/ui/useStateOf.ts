import { useState } from "react";

/**
 * State that belongs to one thing, such as the recipe on show. Another one begins afresh, and what comes too late for
 * the first is dropped.
 */
export function useStateOf<Value>(owner: string, initial: Value): readonly [Value, (value: Value) => void] {
  const [state, setState] = useState({ owner, value: initial });
  if (state.owner !== owner) setState({ owner, value: initial });
  const set = (value: Value) => setState((latest) => (latest.owner === owner ? { owner, value } : latest));
  return [state.owner === owner ? state.value : initial, set];
}
