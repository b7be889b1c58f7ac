import { useEffect, useState } from "react";
import type { RecipeAvailabilityProgress } from "../availability/availabilityState";

type LoadingRecipesProps = { recipesReady: boolean; progress: RecipeAvailabilityProgress };

/** Quick work needs no word, and would only push the list about. */
const SILENCE_MS = 400;

/** How far the list has come while recipes are read or their readiness is worked out. */
export function LoadingRecipes({ recipesReady, progress: { done, total, phase } }: LoadingRecipesProps) {
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), SILENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isLong) return null;

  const isCounting = recipesReady && phase !== "preparing";
  const stage = recipesReady ? "Preparing recipes" : "Loading saved recipes";
  const percentage = total > 0 ? Math.round((done / total) * 100) : 0;
  return (
    <div className="pv-recipes-loading">
      <strong>
        {/* Read out once, and not again at every number. */}
        <span role="status">{isCounting ? "Loading recipes" : stage}</span>
        {isCounting && ` ${done} of ${total}`}
      </strong>
      <progress
        className="pv-progress"
        aria-label="Please wait while your recipes are loading"
        max={100}
        value={isCounting ? percentage : undefined}
      />
    </div>
  );
}
