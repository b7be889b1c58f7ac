/** A second window of the same origin, with modules of its own. For tests in the browser. */
export function openWindow() {
  const frame = document.createElement("iframe");
  document.body.append(frame);
  const inFrame = frame.contentWindow as Window & typeof globalThis;
  const load = inFrame.Function("address", "return import(address)") as (address: string) => Promise<unknown>;
  return {
    /** The module of this path, such as "/src/storage/changeBus.ts", as the other window has it. */
    import: <Module>(path: string) => load(new URL(path, location.href).href) as Promise<Module>,
    close: () => frame.remove(),
  };
}
