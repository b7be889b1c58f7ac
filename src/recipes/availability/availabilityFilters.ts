import type { AvailabilityFilter, AvailabilityFilterCounts, WantedAvailabilityFilter } from "./availabilityRecords";

// Apart from the work on readiness, so that the first screen has these without the catalogue's rules.

/** Whether a recipe of this group is among those wanted. "all" wants every recipe. */
export function matchesAvailabilityFilter(filter: AvailabilityFilter, wanted: WantedAvailabilityFilter): boolean {
  if (wanted === "all") return true;
  return wanted === "more-than-two" ? filter === "three-away" || filter === "four-plus" : filter === wanted;
}

/** How many recipes each filter shows. Those that nobody can tell yet count only in `all`. */
export function countAvailabilityFilters(
  recipes: readonly { readonly availabilityFilter: AvailabilityFilter }[],
): AvailabilityFilterCounts {
  const count = (wanted: WantedAvailabilityFilter) =>
    recipes.filter(({ availabilityFilter }) => matchesAvailabilityFilter(availabilityFilter, wanted)).length;
  return {
    all: recipes.length,
    ready: count("ready"),
    "one-away": count("one-away"),
    "two-away": count("two-away"),
    "three-away": count("three-away"),
    "four-plus": count("four-plus"),
    "more-than-two": count("more-than-two"),
  };
}
