import type { ConnectedMilIngredient } from "../../catalogue/catalogueData";
import { toConnectedMilInflectionKey } from "../../catalogue/identity/keys";
import { resolveConnectedMilIngredientIdentity } from "../../catalogue/identity/lookup";

// Short names, makers' names and other languages' words for food that makes people ill. A recipe's line may say no more.

/** By the food. A word with a dash also begins longer ones: «Erdnussbutter». */
export const TELLING_WORDS: Readonly<Record<string, string>> = {
  Peanut: `
    amendoim; arachide; arachidi; arachis; cacahouete; cacahuate; cacahuete; erdnuss-; gado gado; grondboont-; kacang;
    mani; nutter; pb; pb2; pinda-; reese; satay; snicker`,
  Almond: `
    almendra; amande; amandel-; amendoa; bakewell; battenberg; damande; disaronno; frangipane; mandel; mandeln;
    mandorla; mandorle; orgeat; romesco; toblerone`,
  Hazelnut: `
    avela; avellana; ferrero; gianduja; haselnuss-; hazelnoot-; kinder bueno; nocciola; nocciole; noisette; nutella;
    praline`,
  Walnut: "muhammara; noce; noci; noix; noz; nozes; nueces; nuez; okkerneut-; waldorf; walnoot-; walnuss-",
  "Cashew Nut": "anacardi; anacardo; cajou; caju; noix de cajou",
  Pistachio: "pistacchi; pistacchio; pistache; pistaches; pistacho; pistazie; pistazien",
  "Mixed Nuts": "frutos secos; neute; nusse; nut butter",
  "Peanut Butter": "beurre de cacahouete; beurre de cacahuete",
  "Sesame Seed": "ajonjoli; gergelim; sesam; sesame; sesamo; tahina",
  Soybeans: "okara; soia; soja-; soy; soya; usukuchi",
  "Soy Sauce": `
    ketjap; kikkoman; molho de soja; salsa de soja; salsa di soia; sauce soja; sojasauce; sojasaus; teriyaki;
    yakisoba`,
  Milk: "casein; caseinate; flat white; lactose; lait; latte; leche; leite; melk-; milch-; whey",
  Butter: "beurre; beurre noisette; boter; botter; burro; makhani; manteiga; mantequilla",
  Cheddar: "babybel; formaggio; fromage; kaas; kase; queijo; queso",
  Cream: "crema; creme liquide; nata; panna; sahne; schlagobers; schlagsahne; slagroom; suurroom",
  "Plain Yoghurt": "joghurt; magerquark; raita; yaourt; yogur",
  Egg: "ei; eier; eierdooier; eieren; eigelb; eiweiss; huevo; oeuf; ovo; uova; uovo; œuf",
  Mayonnaise: "kewpie",
  "All-Purpose Flour": `
    biscuit; ble; bun; cake; coffeecake; cookie; cookies; dough; farina; farine; farinha; frumento; graham; harina;
    hobnob; koekmeel-; meel; mehl; pastry; pie; popover; roux; shreddies; strudel; tarwe-; trigo; wafer; weizen-;
    wheat`,
  Bread: "brood; brot; brotchen; pain",
  Breadcrumbs: "breaded; chapelure; crumbed; pan rallado; paneermeel; pangrattato; paniermehl",
  "Batter Mix": "batter; battered; tempura",
  Spaghetti: "fideos; nudel; nudeln",
  "Caramelised Biscuit": "biscoff",
  "Chocolate Bar": "bounty bar; crunchie; hershey; kinder; kitkat",
  Beer: "bier; biere; birra; cerveja; cerveza",
  Prawn: `
    camarao; camaron; camarones; crevette; gamba; gamberetti; gamberi; gambero; garnale; garnalen; garnele; garnelen;
    krill; langostino`,
  Lobster: "aragosta; homard; langosta",
  "Crab Meat": "cangrejo; granchio; krabbe; krabben",
  Mussel: "cozze; mejillon; mejillones; miesmuschel-; mossel; mosselen; moule; muschel; muscheln",
  Squid: "calamar; calamares; calamaro; tintenfisch",
  Octopus: "polpo; pulpo",
  Clam: "almeja; palourde; vongole",
  Oyster: "auster; austern; huitre; ostra",
  Scallop: "noix de saint jacques; saint jacques",
  "Seafood Mix": "fruits de mer; frutti di mare; mariscos; meeresfruchte",
  "Fish Fillet": "fisch-; peixe; pescado; pesce; poisson; vis",
  Salmon: "lachs-; salmao; salmone; saumon; zalm-",
  "Tuna Steak": "atum; atun; thon; thunfisch; tonijn; tonno",
  Cod: "bacalao; bacalhau; cabillaud; kabeljau; merluzzo",
  Celery: "aipo; apio; celeri; sedano; selderij; sellerie",
  Mustard: "colmans; mostarda; mostaza; mosterd; moutarde; senape; senf",
  "Lupin Beans": "lupin; lupine",
  Oats: "haferflocken",
  Semolina: "griess; grieß",
  "Fish Sauce": "nuoc cham",
  // What such words don't mean
  "Coconut Milk": "lait de coco; latte di cocco; leche de coco; leite de coco",
  "Desiccated Coconut": "nata de coco; noix de coco",
  "Cocoa Butter": "beurre de cacao; manteca de cacao; shea butter",
  Nutmeg: "noce moscata; noix de muscade; noz moscada; nuez moscada",
  "Fresh Yeast": "cake compressed yeast; cake fresh yeast; cake of fresh yeast; cake of yeast; cake yeast",
  "Mixed Spice": "pie spice",
  Tofu: "cake of firm tofu; cake of silken tofu; cake of tofu",
  "Maize Meal": "farine de mais; harina de maiz; mielie meel",
  "Cashew Butter": "cashew nut butter",
  "Almond Butter": "almond nut butter",
  "Sweet Soy Sauce": "kecap manis",
  "Lamb Chop": "lamb noisette; noisette of lamb; noisettes of lamb",
  "Balsamic Glaze": "crema di balsamico",
  "Rice Flour": "farina di riso; farine de riz; harina de arroz",
};

interface TellingWords {
  readonly told: readonly { readonly name: string; readonly food: ConnectedMilIngredient }[];
  /** The text without such names of several words: «nut butter» is no butter. */
  readonly rest: string;
}

export function readTellingWords(text: string): TellingWords {
  const key = toConnectedMilInflectionKey(text);
  const told = (key.match(TELLING) ?? []).flatMap((name) => {
    const food = resolveConnectedMilIngredientIdentity(findFood(name));
    return food ? { name, food } : [];
  });
  return { told, rest: key.replace(TELLING, (name) => (name.includes(" ") ? "," : name)) };
}

const listWords = (words: string) => words.trim().split(/;\s*/);
const FOOD_OF = new Map(
  Object.entries(TELLING_WORDS).flatMap(([food, words]) =>
    listWords(words).map((word) => [word.replace(/[^-]+/g, toConnectedMilInflectionKey), food] as const),
  ),
);
const BEGINNINGS = [...FOOD_OF.keys()].filter((word) => word.endsWith("-"));
/** The longest first: «lait de coco» is no milk. */
const TELLING = new RegExp(
  `(?<![a-z0-9])(?:${[...FOOD_OF.keys()]
    .sort((a, b) => b.length - a.length)
    .map((word) => (word.endsWith("-") ? word.replace("-", "[a-z]*") : word))
    .join("|")})(?![a-z0-9])`,
  "g",
);

function findFood(word: string): string {
  const beginning = BEGINNINGS.find((start) => word.startsWith(start.slice(0, -1))) ?? "";
  return FOOD_OF.get(word) ?? FOOD_OF.get(beginning) ?? "";
}
