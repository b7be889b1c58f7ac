import { useEffect, useEffectEvent, useState } from "react";
import { createRecipeMatcher, sortMatches, type UseSoonQuestion, type UseSoonRecipeMatch } from "../recipeMatches";

interface FoundRecipes {
  readonly matches: readonly UseSoonRecipeMatch[];
  readonly isComplete: boolean;
}

// A frame has 16 ms, and drawing needs its share of them.
const FRAME_BUDGET_MS = 8;
const PUBLISH_INTERVAL_MS = 500;

/**
 * Goes through the recipes a few in each frame. The first ones found show at once. A list that is complete stays until
 * its successor is, so that nothing moves under the user's finger.
 */
export function useRecipeMatches(question: UseSoonQuestion, openedId: string | null): FoundRecipes {
  const { lots, allDateLots, pantryItems, recipes, today, servings, exclusions } = question;
  const [found, setFound] = useState<FoundRecipes>({ matches: [], isComplete: false });

  const begin = useEffectEvent(() => {
    const match = createRecipeMatcher(question);
    // The one that is open is awaited.
    const queue = [...recipes].sort((a, b) => Number(b.id === openedId) - Number(a.id === openedId));
    const matches: UseSoonRecipeMatch[] = [];
    const showsOthers = found.isComplete && found.matches.length > 0;
    let next = 0;
    let publishAt = 0;
    return (): boolean => {
      const frameEnd = performance.now() + FRAME_BUDGET_MS;
      while (next < queue.length && performance.now() < frameEnd) {
        const recipe = queue[next]!;
        next += 1;
        const known = match(recipe);
        if (known) matches.push(known);
      }
      const isComplete = next === queue.length;
      if (isComplete || (!showsOthers && matches.length > 0 && performance.now() >= publishAt)) {
        publishAt = performance.now() + PUBLISH_INTERVAL_MS;
        setFound({ matches: sortMatches(matches), isComplete });
      }
      return isComplete;
    };
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: every part of the question asks anew
  useEffect(() => {
    let work: (() => boolean) | undefined;
    let frame = requestAnimationFrame(function goOn() {
      // Making ready takes a frame of its own.
      if (!work) work = begin();
      else if (work()) return;
      frame = requestAnimationFrame(goOn);
    });
    return () => cancelAnimationFrame(frame);
  }, [lots, allDateLots, pantryItems, recipes, today, servings, exclusions]);

  return found;
}
