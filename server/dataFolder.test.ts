import { mkdirSync, mkdtempSync, statSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { protectDataFolder } from "./dataFolder";

test("a folder that its owner has moved to a larger disk, with a link to it, can still be opened", async () => {
  const [data, disk] = ["data", "disk"].map((name) => mkdtempSync(join(tmpdir(), `provendi-${name}-`))) as [
    string,
    string,
  ];
  mkdirSync(join(data, "import-drafts"), { mode: 0o755 });
  writeFileSync(join(data, "ai-accounts.secret"), "secret", { mode: 0o644 });
  symlinkSync(disk, join(data, "households"));
  await protectDataFolder(data);
  const modeOf = (path: string) => statSync(path).mode & 0o777;
  expect(["households", "import-drafts", "ai-accounts.secret"].map((name) => modeOf(join(data, name)))).toEqual([
    0o700, 0o700, 0o600,
  ]);
});
