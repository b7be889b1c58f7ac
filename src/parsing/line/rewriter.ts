import { holdsAnyOf } from "../anyPattern";

export type Rewrite = readonly [form: RegExp, write: string | ((...groups: string[]) => string)];

/** Applies each rewrite in turn. */
export function rewriter(rewrites: readonly Rewrite[]): (text: string) => string {
  const isWrittenSo = holdsAnyOf(rewrites.map(([form]) => form));
  return (text) => (isWrittenSo(text) ? rewrites.reduce(applyRewrite, text) : text);
}

function applyRewrite(text: string, [form, write]: Rewrite): string {
  return typeof write === "string"
    ? text.replace(form, write)
    : text.replace(form, (_match, ...groups) => write(...groups.map((group) => group ?? "")));
}
