import { useSyncExternalStore } from "react";
import type { Page } from "../../shell/pagePart";
import { readHouseholdDay } from "../householdDay";

export function useHouseholdDay(page: Page): string | undefined {
  return useSyncExternalStore(page.kept.subscribe, () => readHouseholdDay(page));
}
