type Global = Window & typeof globalThis;

/** A second window of the same origin, with modules of its own. For tests in the browser. */
export function openWindow() {
  const frame = document.createElement("iframe");
  document.body.append(frame);
  return { import: importer(frame.contentWindow as Global), close: () => frame.remove() };
}

/** The same as a page of its own, whose globals a test may change before it loads a module. */
export function openPage() {
  const page = window.open("", "_blank") as Global;
  return { page, import: importer(page), close: () => page.close() };
}

/** Gives the module of a path, such as "/src/storage/changeBus.ts", as the other window has it. */
function importer(other: Global): <Module>(path: string) => Promise<Module> {
  const load = other.Function("address", "return import(address)") as (address: string) => Promise<unknown>;
  return <Module>(path: string) => load(new URL(path, location.href).href) as Promise<Module>;
}
