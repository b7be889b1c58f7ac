/** «Here is the recipe for the ginger biscuits you asked for.», «Beta here is the dal recipe» */
const TOLD =
  /\brecipe for (?:(?:an?|my|our|some|that|the|those|your) )?([^.,:;!?]{3,50}?)(?= (?:as|from|i|like|that|we|which|you)\b| \(|[.,:;!?]|$)|\b(?:here|what)(?:['’]s| is) (?:my|our|that|the|your) ([^.,:;!?]{3,40}?) (?:recipe|you asked|you wanted|i promised)\b/i;
/** «The recipe for two», «for you and yours», «for the dish in the photo», and no «one-pot pasta» or «family roast» */
const NAMES_NOTHING = new RegExp(
  [
    "^(?:\\d+|two|three|four|five|six|eight)(?: (?:adults|guests|people|persons|portions|servings))?$",
    "^(?:everyone|it|me|one of|them|these|this|today(?:['’]s)?|tonight(?:['’]s)?|us|you|your)(?: |$)",
    "^(?:dish|image|meal|page|photo|photograph|picture|screenshot|video)s?(?: |$)",
  ].join("|"),
  "i",
);

/** The dish whose recipe a sentence announces, as a title. */
export function readToldName(sentence: string): string | undefined {
  const [, named, called] = TOLD.exec(sentence) ?? [];
  const name = named ?? called;
  if (!name || NAMES_NOTHING.test(name)) return undefined;
  return name.replace(/^\p{Ll}/u, (letter) => letter.toUpperCase());
}
