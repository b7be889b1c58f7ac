const THREE_NUMBERS = /^(\d+)\.(\d+)\.(\d+)/;

/** By the three numbers that both begin with. A text without them is neither newer nor older. */
export function isNewerReleaseVersion(installed: string, offered: string): boolean {
  const [before, after] = [installed, offered].map((version) =>
    THREE_NUMBERS.exec(version.trim())?.slice(1).map(Number),
  );
  if (!before || !after) return false;
  const differing = after.findIndex((number, index) => number !== before[index]);
  return differing !== -1 && after[differing]! > before[differing]!;
}
