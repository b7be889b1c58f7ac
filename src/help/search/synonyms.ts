const SATELLITE = ["satellite", "connected device", "connected household device"];
const SATELLITES = ["satellites", "connected devices", "connected household devices"];

/**
 * What people say, and what the guide says for it. A key may have several words. Its own word counts only if it is
 * among the others: "went off" isn't, since a text on what was switched off has it, too.
 */
export const HELP_SEARCH_SYNONYMS: ReadonlyMap<string, readonly string[]> = new Map([
  ["homebase", ["homebase", "home base", "household home device"]],
  ["satellit", SATELLITE],
  ["satellite", SATELLITE],
  ["satellites", SATELLITES],
  ["sattelite", SATELLITE],
  ["sattelites", SATELLITES],
  ["receipt", ["receipt", "till slip", "till-slip"]],
  ["receipts", ["receipts", "till slips", "till-slips"]],
  ["pic", ["pic", "pantry ingredient card", "ingredient card"]],
  ["ric", ["ric", "recipe ingredient card", "recipe card"]],
  ["scanner", ["scanner", "scan", "scanning"]],
  ["wifi", ["wi-fi"]],
  ["cookbook", ["cookbook", "recipe book"]],
  ["expired", ["expired", "gone off", "use soon"]],
  ["went off", ["gone off", "expired", "use soon"]],
  ["wife", ["partner"]],
  ["husband", ["partner"]],
  ["budget", ["spend"]],
  ["spoiled", ["spoiled", "gone off"]],
  ["stocktake", ["stocktake", "count again"]],
  ["ran out", ["ran out", "used up"]],
  ["run out", ["run out", "used up"]],
  ["i start", ["beginners"]],
  ["i start cooking", ["cook"]],
  ["i begin", ["beginners"]],
  ["get started", ["beginners"]],
  ["getting started", ["beginners"]],
  ["new here", ["beginners"]],
  ["tutorial", ["beginners"]],
  ["does it work", ["beginners"]],
  ["app work", ["beginners"]],
  ["app do", ["beginners"]],
]);
