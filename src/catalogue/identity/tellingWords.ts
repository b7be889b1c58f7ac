import type { ConnectedMilIngredient } from "../catalogueData";
import { toConnectedMilInflectionKey } from "./keys";
import { resolveConnectedMilIngredientIdentity } from "./lookup";

// Short names, makers' names and other languages' words for food that makes people ill. A recipe's line may say no more.

/**
 * By the food. A word with a dash behind it also begins longer ones, and one with a dash before it ends them: German and
 * its neighbours say last what a thing is. «Walnussbrot» is walnuts and bread.
 */
export const TELLING_WORDS: Readonly<Record<string, string>> = {
  Peanut: `
    amendoim; arachide; arachidi; arachis; cacahouete; cacahuate; cacahuete; erdnuss-; gado gado; grondboont-; kacang;
    mani; nutter; pb; pb2; pinda-; reese; satay; snicker`,
  Almond: `
    almendra; amande; amandel-; amendoa; bakewell; battenberg; disaronno; frangipane; mandel; mandelblattchen; mandeln;
    mandelsplitter; mandelstifte; mandorla; mandorle; orgeat; romesco; toblerone`,
  Hazelnut: `
    avela; avellana; ferrero; gianduja; haselnuss-; hazelnoot-; hazelnoten; kinder bueno; nocciola; nocciole; noisette;
    nutella; praline`,
  Walnut: "muhammara; noce; noci; noix; noz; nozes; nueces; nuez; okkerneut-; waldorf; walnoot-; walnoten; walnuss-",
  "Cashew Nut": "anacardi; anacardo; cajou; caju; cashew-; noix de cajou",
  Pistachio: "pistacchi; pistacchio; pistache; pistaches; pistacho; pistazie; pistazien",
  "Mixed Nuts": "frutos secos; -neute; -noten; -nuss; -nusse; nut butter",
  "Peanut Butter": "beurre de cacahouete; beurre de cacahuete",
  "Sesame Seed": "ajonjoli; gergelim; sesam; sesame; sesamo; tahina",
  Soybeans: `
    okara; soia; soja-; sojajoghurt; soy; soya; usukuchi; yaourt au soja; yaourt de soja; yogur de soja;
    yogurt di soia`,
  "Soy Sauce": `
    ketjap; kikkoman; molho de soja; salsa de soja; salsa di soia; sauce soja; sojasauce; sojasaus; teriyaki; yakisoba`,
  Milk: "casein; caseinate; flat white; lactose; lait; latte; leche; leite; -melk; melk-; -milch; milch-; whey",
  Butter: `
    beurre; beurre noisette; boter; botter; burro; butterschmalz; krauterbutter; kruidenboter; makhani; manteiga;
    mantequilla; roomboter`,
  Cheddar: "babybel; formaggio; fromage; -kaas; -kase; queijo; queso; requeson",
  Cream:
    "crema; creme; kookroom; nata; obers; panna; -rahm; -sahne; schlagobers; schmand; slagroom; suurroom; zure room",
  "Plain Yoghurt": "-joghurt; kwark; petit suisse; -quark; raita; topfen; yaourt; yogur",
  Egg: `
    albume; albumi; bioeier; ei; eier; eierdooier; eieren; eiergele; eigelb; eiweiss; huevo; huhnereier; oeuf; ovo;
    tuorli; tuorlo; uova; uovo; wachteleier; yema; œuf`,
  Mayonnaise: "kewpie",
  "All-Purpose Flour": `
    bakbloem; beschuit; beschuiten; biscuit; -biskuit; ble; bloem; brezel; brezeln; bun; cake; coffeecake; cookie;
    cookies; -deeg; dough; farina; farine; farinha; frumento; galleta; graham; harina; hartweizen-; hobnob; hojaldre;
    kartoffelnudeln; -keks; -kekse; koekmeel-; -kuchen; lasagneplatten; masa quebrada; maultaschen; -meel; meelblom;
    -mehl; pastry; patentbloem; pie; popover; roux; shreddies; strudel; tarwe-; -teig; trigo; wafer; weizen-; wheat`,
  "Rye Flour": "centeno; rogge-; segale; seigle",
  "Spelt Flour": "dinkel-; epeautre; espelta; farro; grunkern-",
  "Pearl Barley": "cebada; gerst; gerste-; gort; orge",
  "Bulgur Wheat": "boulgour",
  Bread: `
    -brood; -brot; -brotchen; miga de pan; pain; pain de mie; pan de molde; pan duro; pane; rebanada de pan; semmel-`,
  Breadcrumbs: "breaded; broodkrummels; -brosel; chapelure; crumbed; pan rallado; paneermeel; pangrattato; paniermehl",
  "Batter Mix": "batter; battered; tempura",
  Spaghetti: "bami; coquillette; fideos; macarron; macarrones; mie; -noedels; nouille; -nudel; -nudeln",
  "Chocolate Spread": "crema de avellana; crema de cacao; crema di nocciole; haselnusscreme; nussnougatcreme",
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
  "Pine Nut": "pignon; pijnboompitten; pinienkerne; pinoli",
  "Fresh Anchovy": "acciughe; anchoas; anchois; ansjovis; sardellen",
  "Fish Fillet": "-fisch; fisch-; peixe; pescado; pesce; poisson; seelachs; seelachsfilet; vis",
  Salmon: "lachs; lachsfilet; raucherlachs; salmao; salmone; saumon; zalm-",
  Trout: "forelle; forellen; regenbogenforelle; trota; trucha; truite",
  Mackerel: "caballa; makreel; makrele; maquereau; sgombro",
  Hake: "merlu; merluza; stokvis",
  Herring: "haring; hareng; matjes",
  Sardine: "sarde",
  "Tuna Steak": "atum; atun; thon; thunfisch; tonijn; tonno",
  Cod: "bacalao; bacalhau; cabillaud; kabeljau-; merluzzo",
  Celery: "aipo; apio; celeri; sedano; -selderij; -sellerie",
  Mustard: "colmans; mostarda; mostaza; mosterd; moutarde; senape; -senf",
  "Lupin Beans": "lupin; lupine",
  Oats: "aveia; avena; avoine; hafer-; haver-; hawer-",
  Semolina: "-griess; semoule",
  "Fish Sauce": "nuoc cham",
  // What such words don't mean
  "Coconut Milk": "lait de coco; latte di cocco; leche de coco; leite de coco",
  "Coconut Yoghurt": "kokosjoghurt; kokosyoghurt",
  "Desiccated Coconut": "nata de coco; noix de coco",
  "Cocoa Butter": "beurre de cacao; manteca de cacao; shea butter",
  "Fresh Coconut": "kokosnuss; kokosnusse",
  Polony: "fleischkase; leberkase",
  "Butternut Squash": "butternuss",
  "Carob Powder": "johannisbrot",
  Nutmeg: "muskatnuss; muskatnusse; noce moscata; noix de muscade; noz moscada; nuez moscada",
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

/**
 * What such plants' flour or milk is made of, is all that is in it: «Reismehl», «latte di mandorla». In German and its
 * neighbours these begin one word, elsewhere they follow. Yoghurt mostly only tastes of them.
 */
const PLANTS_BEFORE = `
  aartappel; amandel; boekweit; bokwiet; buchweizen; cashew; erbsen; erdnuss; gierst; glas; guarkern; hafer; haselnuss;
  haver; hawer; hirse; johannisbrotkern; kartoffel; kastanien; kichererbsen; kikkererwten; klapper; kokos; konjak;
  kurbiskern; leinsamen; linsen; lupinen; mais; mandel; maniok; maronen; mielie; pinda; quinoa; reis; rijst; rys; soja;
  tapioka; teff; traubenkern`;
const MADE_BEHIND = "griess; kaas; kase; meel; mehl; melk; milch; noedels; nudel; nudeln; rahm; sahne";
const MADE_BEFORE = `
  beurre; burro; crema; creme; farina; farine; farinha; harina; lait; latte; leche; leite; panna; pasta; pate; semola;
  semoule`;
const PLANTS_BEHIND = `
  acciughe; almendra; amande; amendoa; arachidi; arroz; avellana; avena; avoine; banane; cacahuete; cacao; cajou;
  cassis; castagne; ceci; chataigne; cocco; coco; curry; framboise; garbanzo; grano saraceno; lenticchie; lentille;
  mais; maiz; mandioca; mandorla; mandorle; manioc; marron; menthe; miglio; milho; millet; mure; nocciola; nocciole;
  noisette; patata; peche; pistache; pois chiche; quinoa; riso; riz; sarrasin; soia; soja; tapioca; tomate; violette;
  yuca`;

const listWords = (words: string) => words.trim().split(/;\s*/);
const listKeys = (words: string) => listWords(words).map(toConnectedMilInflectionKey).join("|");
const OF_PLANT = new RegExp(
  `(?<![a-z0-9])(?:(?<before>${listWords(PLANTS_BEFORE).join("|")})[a-z]*(?:${listKeys(MADE_BEHIND)})|` +
    `(?:${listKeys(MADE_BEFORE)}) (?:d|da|de|del|di) (?<behind>${listKeys(PLANTS_BEHIND)}))(?![a-z0-9])`,
  "g",
);

/** «Grieß» as «Griess», and «flocons d'avoine» with the oats apart */
const toTellingKey = (text: string) =>
  toConnectedMilInflectionKey(text.replaceAll("ß", "ss").replace(/(?<!\p{L})([dl])['’]/giu, "$1 "));

interface TellingWords {
  readonly told: readonly { readonly name: string; readonly food: ConnectedMilIngredient }[];
  /** The text without such names of several words: «nut butter» is no butter. */
  readonly rest: string;
}

export function readTellingWords(text: string): TellingWords {
  const key = toTellingKey(text).replace(OF_PLANT, (all, before?: string, behind?: string) =>
    FOOD_OF.has(all) ? all : (before ?? behind ?? ""),
  );
  const told = (key.match(TELLING) ?? []).flatMap((name) => listFoods(name).map((food) => ({ name, food })));
  const rest = key.replace(TELLING, (name) => (name.includes(" ") ? "," : name));
  // As the catalogue's keys have it: «bleu dauvergne»
  return { told, rest: rest.replace(/\bd (?=[aeiou])/g, "d") };
}

/** Panna is cream, and no bream that somebody misspelled. */
export function tellsOfAnotherFood(word: string, ingredientId: string): boolean {
  const foods = listFoods(toConnectedMilInflectionKey(word));
  return foods.length > 0 && foods.every((food) => food.ingredientId !== ingredientId);
}

const FOOD_OF = new Map(
  Object.entries(TELLING_WORDS).flatMap(([food, words]) =>
    listWords(words).map((word) => [word.replace(/[^-]+/g, toConnectedMilInflectionKey), food] as const),
  ),
);
/** The longest first: «lait de coco» is no milk. */
const WORDS = [...FOOD_OF.keys()].sort((a, b) => b.length - a.length);
const BEGINNINGS = WORDS.filter((word) => word.endsWith("-"));
const ENDINGS = WORDS.filter((word) => word.startsWith("-"));
const toParts = (words: readonly string[]) => words.map((word) => word.replace("-", "")).join("|");
const TELLING = new RegExp(
  `(?<![a-z0-9])(?:${toParts(WORDS.filter((word) => !word.includes("-")))}|` +
    `(?:${toParts(BEGINNINGS)})[a-z]*|[a-z]*(?:${toParts(ENDINGS)}))(?![a-z0-9])`,
  "g",
);

function listFoods(word: string): readonly ConnectedMilIngredient[] {
  const beginning = BEGINNINGS.find((start) => word.startsWith(start.slice(0, -1))) ?? "";
  const rest = word.slice(Math.max(0, beginning.length - 1));
  const ending = ENDINGS.find((end) => rest.endsWith(end.slice(1))) ?? "";
  const names = FOOD_OF.has(word) ? [word] : [beginning, ending];
  return names.flatMap((name) => resolveConnectedMilIngredientIdentity(FOOD_OF.get(name) ?? "") ?? []);
}
