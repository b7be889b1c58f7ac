import { createLimitedStore } from "./limitedStore";

/** Gives the test a device store of its own, empty and with room for so many characters, and returns what lies beneath it. */
export function installDeviceStore(maxCharacters?: number): Storage {
  const store = createLimitedStore(maxCharacters);
  Object.defineProperty(globalThis, "localStorage", { value: store, configurable: true, writable: true });
  return store;
}
