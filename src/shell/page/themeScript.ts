import { isFilledText, isRecord, parseJson } from "../../base/guards";
import { STORAGE_KEYS } from "../../storage/keys";
import { readAhead } from "../../storage/readAhead";

// Runs before anything is painted: a dark kitchen must not begin with a white flash. The page has the last word once it
// has read its settings.
const settings = parseJson(readAhead(STORAGE_KEYS.deviceSettings) ?? "");
if (isRecord(settings) && isFilledText(settings.appearanceTheme)) {
  document.documentElement.dataset.theme = settings.appearanceTheme;
}
