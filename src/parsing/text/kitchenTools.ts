/** The words of a list, each as one branch of a pattern */
const anyOf = (...lists: readonly string[]) => `(?:${lists.join("|")})`;

const LENGTH = String.raw`\d[\d ./x-]{0,12}(?:(?:by|x)[- ]\d+)?[- ]?(?:cm|cups?|inch(?:es)?|in(?! an?\b| the\b)|lit(?:er|re)|pint|quart)`;
/** How recipes describe things, in any order: «2 large», «a 10-cup», «some clean» */
const DESCRIPTION = anyOf(
  `an?|some|extra|plenty of|${LENGTH}|\\d+(?: x)?|pcs?|(?:lengths?|pieces?|sheets?)(?: of)?`,
  "clean|deep|disposable|electric|hand-?held|heavy|large|long|medium|non-?stick|nonreactive|shallow|sharp|small|stand|standing|strong|sturdy|wide",
);

/** What has a word before it in some recipes, and in others is called «pan» alone */
const VESSEL = `(?:(?:baking|bundt|cake|cookie|flour|ice pop|loaf|mixing|muffin|pie|pizza|springform|tart|wooden) )?${anyOf(
  "blender|bowl|cutter|ladle|mixer|mou?ld|pan|ramekin|rolling pin|sifter|spatula|spoon|thermometer",
)}s?`;

/** What no food is called after: «balloon whisk», «square baking tin», «box grater» */
const TOOL = `(?:[a-z]+ )?${anyOf(
  "(?:chopping|cutting) board|colander|(?:slotted |table )?(?:fork|knife)|slotted spoon|frying pan|grater|oven (?:glove|mitt)|saucepan|sieve|skillet|whisk",
  "(?:baking|cake|loaf|muffin|roasting) (?:sheet|tin|tray)|(?:baking|casserole|oven|pie) dish|roasting pan",
  "double boiler|food processor|meat mallet|pastry brush|pie (?:plate|weight)",
  "(?:bun|cake|cupcake|muffin|paper) case",
)}(?:e?s)?`;

/** What a kitchen uses up and nobody eats */
const USED_UP = anyOf(
  "(?:baking|greaseproof|kitchen|parchment|wax(?:ed)?) (?:paper|parchment)|parchment(?: paper)?|paper towels?",
  "cling ?(?:film|wrap)|plastic wrap|(?:(?:alumini?um|kitchen|tin) )?foil|muslin(?: cloth)?|cheesecloth",
  "(?:(?:butcher['’]?s|cooking|kitchen) )?(?:string|twine)|tooth ?picks?|(?:metal )?skewers?",
  "(?:bamboo|cake pop|cocktail|craft|(?:ice )?lolly|lollipop|popsicle|wooden) (?:picks?|skewers?|sticks?)",
  "(?:piping|resealable plastic|ziplock) bags?|(?:cupcake|muffin|paper) (?:cups|liners)",
  "(?:(?:half[- ])?(?:pint|quart)[- ])?canning jars?(?: with lids(?: and rings)?)?",
);

const REMARK = String.raw`(?:,.*| \(.*\)| (?:for|to) .*)?`;
/** «23 cm loose-bottomed cake tin», but neither «9-inch deep-dish pie crust» nor «1 cup milk for the pan» */
const MEASURED = `${LENGTH} (?:(?! (?:for|in|into|on|to) )[^,])*\\b(?:dish|pan|rack|tin|tray)(?:e?s)?`;

const KITCHEN_TOOL = new RegExp(
  `^(?:(?:${DESCRIPTION}[- ]+)*${anyOf(VESSEL, TOOL, USED_UP)}|(?:an? |\\d+ (?:x )?)?${MEASURED})${REMARK}$`,
  "i",
);

/** What is longer is a step. */
const LONGEST = 80;

/** «1 whisk» is no whisky, «1 muffin tin» no muffin, and «ice lolly sticks» are no ice lollies. */
export const isKitchenTool = (line: string) => line.length <= LONGEST && KITCHEN_TOOL.test(line);
