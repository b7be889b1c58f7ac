import type { Load } from "./pagePart";

interface Fetched {
  code?: { readonly value: unknown };
  pending?: Promise<unknown>;
  failures: number;
}

const known = new WeakMap<Load<unknown>, Fetched>();

/** Code that has been fetched before, for use at once. */
export function getCode<Code>(load: Load<Code>): Code | undefined {
  return known.get(load)?.code?.value as Code | undefined;
}

/** Fetches code once. A failure goes to the caller, and the next call tries again. */
export function fetchCode<Code>(load: Load<Code>): Promise<Code> {
  const fetched = known.get(load) ?? { failures: 0 };
  known.set(load, fetched);
  fetched.pending ??= importModule(load, fetched.failures).then(
    (module) => {
      fetched.code = { value: module.default };
      return module.default;
    },
    (error: unknown) => {
      fetched.pending = undefined;
      fetched.failures += 1;
      throw error;
    },
  );
  return fetched.pending as Promise<Code>;
}

/**
 * The same for code that the user waits for. A missing file may mean a newer build, so the page's recovery hears of it.
 * Without a network it only means that, and whoever waits asks again when there is one.
 */
export async function fetchAwaitedCode<Code>(load: Load<Code>): Promise<Code> {
  try {
    return await fetchCode(load);
  } catch (error) {
    if (navigator.onLine) reportError(error);
    throw error;
  }
}

/** Some browsers remember a failed file by its address, so that only another address fetches it again. */
async function importModule<Code>(load: Load<Code>, failures: number): Promise<{ readonly default: Code }> {
  const file = failures > 0 ? /import\(\s*["'`]([^"'`]+)["'`]\s*\)/.exec(String(load))?.[1] : undefined;
  if (!file) return load();
  const module = await import(/* @vite-ignore */ `${file}?again=${failures}`);
  return "default" in module ? module : load();
}
