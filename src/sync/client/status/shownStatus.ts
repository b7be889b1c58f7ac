import { createStore } from "zustand/vanilla";

/** What the mark in the header says. A service finds it out. */
interface ShownStatus {
  readonly tone: "green" | "red";
  readonly heading: string;
  readonly isBusy: boolean;
}

export const shownStatus = createStore<ShownStatus>(() => ({
  tone: "red",
  heading: "Checking for updates…",
  isBusy: true,
}));
