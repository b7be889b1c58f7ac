import { lazy } from "../../base/lazy";
import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";

/** The pantries that earlier releases made by themselves: their names in lower case, and the numbers of what each held. */
const PRESETS = {
  basic:
    "17 61 94 161 189 235 256 276 282 459 544 665 816 883 931 1024 1098 1259 1289 1307 1308 1312 1313 1410 1444 1445",
  essential:
    "17 35 60 61 64 68 94 111 161 163 176 189 207 235 256 276 282 289 355 390 398 459 470 519 544 626 644 665 734 744 745 810 816 854 883 895 921 931 942 985 1005 1024 1098 1218 1222 1259 1289 1307 1308 1312 1313 1315 1380 1410 1444 1445",
  breakfast:
    "35 60 61 68 161 170 189 248 256 351 459 626 644 665 816 850 876 886 890 942 985 1012 1101 1123 1251 1289 1312 1410 1444 1445 1629",
  lunch:
    "35 53 61 68 111 161 170 189 207 235 256 272 289 365 372 390 459 626 665 745 810 854 931 942 968 982 1098 1289 1307 1308 1312 1315",
  dinner:
    "17 89 94 101 111 163 169 189 195 235 241 256 272 276 282 289 293 332 355 392 398 470 491 519 544 589 744 883 895 921 931 1005 1024 1098 1129 1218 1222 1226 1259 1301 1307 1308 1312 1313 1369 1380 1415 1444 1445",
};

export const BASIC_PRESET = "basic";

/** The ingredients of each preset by its name. Under another name, a pantry is the household's own. */
export const getLegacyPresets: () => ReadonlyMap<string, ReadonlySet<string>> = lazy(
  () =>
    new Map(
      Object.entries(PRESETS).map(([name, numbers]) => [
        name,
        new Set(numbers.split(" ").map((number) => resolveConnectedMilIngredientId(`ING-${number.padStart(6, "0")}`))),
      ]),
    ),
);

export function toPresetName(name: string): string {
  return name.trim().toLowerCase();
}
