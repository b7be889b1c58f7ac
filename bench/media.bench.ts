import { runInBrowser } from "./browser";
import type { Measurement } from "./measure";

export const measurements: Measurement[] = [
  {
    name: "saving photographs that are stored already",
    unit: "bytes of pictures written",
    atMost: 0,
    run: () => measureInBrowser("measureSavingAgain"),
  },
  {
    name: "restoring 40 photographs from a backup",
    unit: "of them in memory at once",
    atMost: 1,
    run: () => measureInBrowser("measureRestore"),
  },
];

async function measureInBrowser(name: keyof typeof import("./media.page")): Promise<number> {
  const [answer] = await runInBrowser("./media.page.ts", [name]);
  return answer as number;
}
