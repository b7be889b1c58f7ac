import { useMemo } from "react";
import { useStateOf } from "../useStateOf";

export interface Ticks {
  /** In the order in which they were ticked. */
  readonly ids: readonly string[];
  readonly has: (id: string) => boolean;
  tick(id: string, isTicked: boolean): void;
  replace(ids: readonly string[]): void;
}

/** The ticked rows of one list. Another list begins without any, and a row that is gone isn't ticked any more. */
export function useTicks(list: string, isThere: (id: string) => boolean): Ticks {
  const [chosen, choose] = useStateOf<readonly string[]>(list, NONE);
  const ids = useMemo(() => chosen.filter(isThere), [chosen, isThere]);
  return {
    ids,
    has: (id) => ids.includes(id),
    tick: (id, isTicked) => choose(isTicked ? [...ids, id] : ids.filter((other) => other !== id)),
    replace: choose,
  };
}

const NONE: readonly string[] = [];
