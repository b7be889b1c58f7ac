/*
 * Lookup data that turns an item's category, subcategory and name into an aisle and a shelf.
 * `findHome` in `categories.ts` reads the tables in turn: an override by name ends the search,
 * otherwise regrouping, then the aliases, then the item's own category name the aisle, and that
 * aisle is the key into the shelf rules. "Prepared Foods" with "Instant Noodles" thus moves to
 * "Pasta & Noodles", whose first row gives the shelf "Instant Noodles". Outcomes must match the
 * shelf table's keys to the letter, capitals included, while the other tables' keys and all
 * condition words must be lower case. Narrow rows must stand above broader ones and `always`.
 */
import { always, type DisplayCategory, nameHas, place, type Row, subHas, subIs, within } from "./categoryConditions";

/*
 * How the catalogue's and households' own category texts become the aisles that people browse. Every table is walked
 * from the top and the first row that fits decides.
 */

/** Names whose own words would lead them to the wrong aisle. */
export const DISPLAY_CATEGORY_ITEM_OVERRIDES: ReadonlyMap<string, DisplayCategory> = new Map([
  ["saffron milk cap", place("Mushrooms & Truffles", "Mushrooms")],
  ["milk chocolate", place("Baking & Bakery", "Chocolate & Cocoa")],
  ["ghee spray", place("Oils & Fats", "Cooking Fats & Shortening")],
  ["ramen broth", place("Stocks, Broths & Soup Bases", "Stocks & Broths")],
  ["spaghetti squash", place("Vegetables", "Squash & Gourds")],
]);

/**
 * Asked only when regrouping gives no outcome. "spices & seasonings" and "prepared foods" stand in
 * both tables because their regrouping rows don't end in `always`: "Whole Spices" fits none there,
 * so the aisle comes from here. Entries that seem to map a name to itself settle its capitals:
 * without "beverages", an item written "BEVERAGES" would keep that spelling, get an aisle of its
 * own and miss the shelf rules, whose lookup is case-sensitive. Keys are compared with trimmed,
 * lower-case text, so one with a capital would never match. A category not listed here stays as
 * the item has it, trimmed.
 */
export const DISPLAY_CATEGORY_ALIASES: ReadonlyMap<string, string> = new Map([
  ["bakery", "Baking & Bakery"],
  ["baking & bakery", "Baking & Bakery"],
  ["beverages", "Beverages"],
  ["drinks", "Beverages"],
  ["canned, jarred & preserved", "Canned, Jarred & Preserved"],
  ["cereals & breakfast", "Cereals & Breakfast"],
  ["dairy & eggs", "Dairy, Eggs & Alternatives"],
  ["dairy, eggs & plant alternatives", "Dairy, Eggs & Alternatives"],
  ["frozen foods", "Frozen Foods"],
  ["fruit", "Fruit"],
  ["grains & starches", "Grains & Starches"],
  ["herbs", "Herbs"],
  ["meat", "Meat, Poultry & Deli"],
  ["meat, poultry & deli", "Meat, Poultry & Deli"],
  ["poultry", "Meat, Poultry & Deli"],
  ["mushrooms & truffles", "Mushrooms & Truffles"],
  ["nuts, seeds & dried fruit", "Nuts, Seeds & Dried Fruit"],
  ["oils", "Oils & Fats"],
  ["oils & fats", "Oils & Fats"],
  ["pasta", "Pasta & Noodles"],
  ["plant-based & meat alternatives", "Plant-Based Proteins & Alternatives"],
  ["prepared foods", "Prepared Foods"],
  ["pulses & legumes", "Pulses & Legumes"],
  ["rice", "Rice"],
  ["seafood", "Seafood"],
  ["spices & seasonings", "Spices & Seasonings"],
  ["supplements & nutrition", "Supplements & Nutrition"],
  ["sweets & snacks", "Sweets & Snacks"],
  ["vegetables", "Vegetables"],
  ["asian ingredients", "Asian Ingredients"],
]);

/** Coarse categories whose things people look for in different aisles, by the category as the item carries it. */
export const DISPLAY_CATEGORY_REGROUPING: ReadonlyMap<string, readonly Row[]> = new Map<string, readonly Row[]>([
  [
    "fresh produce",
    [
      ["Fruit", subHas("apple", "citrus", "stone fruit", "tropical fruit")],
      ["Mushrooms & Truffles", subIs("mushrooms")],
      ["Herbs", subHas("herb", "flower")],
      ["Seafood", subIs("sea vegetables")],
      ["Vegetables", always],
    ],
  ],
  [
    "grains, pasta & rice",
    [
      ["Pasta & Noodles", subHas("noodles", "wrappers")],
      ["Rice", subIs("rice cakes")],
      ["Grains & Starches", always],
    ],
  ],
  [
    "grains, pasta, beans & cereals",
    [
      ["Rice", subIs("rice")],
      ["Pulses & Legumes", always],
    ],
  ],
  [
    "oils, sauces & condiments",
    [
      ["Oils & Fats", subHas("oil")],
      ["Sauces, Condiments & Spreads", always],
    ],
  ],
  [
    "spices & seasonings",
    [["Stocks, Broths & Soup Bases", subHas("stock", "bouillon", "gravy", "soup & sauce mixes")]],
  ],
  [
    "prepared foods",
    [
      ["Stocks, Broths & Soup Bases", subIs("broths & soups")],
      ["Pasta & Noodles", subIs("instant noodles")],
      ["Sweets & Snacks", subHas("dessert preparations", "frozen desserts", "snacks")],
      ["Sauces, Condiments & Spreads", subHas("dips & spreads", "fresh salsa", "relishes & dips")],
      ["Plant-Based Proteins & Alternatives", subIs("vegetarian proteins")],
    ],
  ],
]);

/** The shelves of each aisle. An item that fits no row keeps its own subcategory. */
export const DISPLAY_SUBCATEGORY_RULES: ReadonlyMap<string, readonly Row[]> = new Map<string, readonly Row[]>([
  ["Asian Ingredients", [["Noodles & Ramen", subIs("noodles")]]],
  [
    "Baking & Bakery",
    [
      ...within(subIs("bakery items"), [
        ["Cakes & Quick Breads", nameHas("cake", "cupcake")],
        ["Doughs, Pastry & Pizza Bases", nameHas("pastry", "viennoiserie")],
        ["Biscuits, Cookies & Crackers", nameHas("biscuit", "cookie", "crumpet", "pretzel", "melba toast")],
        ["Breads, Rolls & Buns", nameHas("bun", "roll")],
        ["Flours & Starches", nameHas("flour")],
      ]),
      ...within(subIs("baking staples"), [
        ["Setting Agents & Thickeners", nameHas("agar", "gelatine", "gum", "lecithin", "xanthan")],
        ["Yeast, Raising Agents & Starters", nameHas("yeast")],
        ["Malt & Extracts", nameHas("malt")],
        ["Flatbreads, Wraps & Shells", nameHas("taco shell")],
        ["Yeast, Raising Agents & Starters", nameHas("baking powder", "baking soda")],
      ]),
      ...within(subIs("bread & flatbread"), [
        ["Breadcrumbs & Coatings", nameHas("breadcrumb")],
        ["Flatbreads, Wraps & Shells", nameHas("tortilla", "injera", "lavash", "pita", "roti", "wrap")],
        ["Flours & Starches", nameHas("flour")],
        ["Biscuits, Cookies & Crackers", nameHas("shortbread")],
        ["Breads, Rolls & Buns", always],
      ]),
      ...within(subIs("sweeteners & decorations"), [
        ["Icings, Decorations & Colouring", nameHas("icing", "sprinkle", "hundreds and thousands")],
        ["Sugars, Sweeteners & Syrups", always],
      ]),
      [
        "Icings, Decorations & Colouring",
        subIs("baking decorations", "decorating & colouring", "decorations & icing", "icings & decorations"),
      ],
      ["Biscuits, Cookies & Crackers", subIs("biscuits & cookies", "crackers & crispbread", "crackers & crispbreads")],
      ["Breads, Rolls & Buns", subIs("bread", "bread products", "bread rolls & buns", "sweet buns & rolls")],
      ["Cakes & Quick Breads", subIs("cakes", "quick breads")],
      [
        "Doughs, Pastry & Pizza Bases",
        subIs("doughs & pastry", "pastry & dough", "pizza bases & dough", "wrappers & pastry"),
      ],
      ["Yeast, Raising Agents & Starters", subIs("dough starters", "raising agents", "yeast & raising agents")],
      ["Flatbreads, Wraps & Shells", subIs("flatbreads", "wraps & flatbreads")],
      ["Flours & Starches", subIs("flours")],
      ["Setting Agents & Thickeners", subIs("fibres & thickeners", "setting agents", "starches & thickeners")],
      ["Extracts & Flavourings", subIs("extracts & flavourings", "flavourings & extracts")],
      [
        "Sugars, Sweeteners & Syrups",
        subIs("sugar & sweeteners", "sugars", "sugars & syrups", "sweeteners", "syrups & sweeteners"),
      ],
    ],
  ],
  [
    "Beverages",
    [
      ...within(subHas("alcoholic beverages", "alcoholic drinks"), [
        ["Beer & Cider", nameHas("beer", "stout", "cider")],
        ["Wine & Fortified Wine", nameHas("wine", "sherry")],
        ["Spirits & Liqueurs", always],
      ]),
      [
        "Cocktail Ingredients, Aperitifs & Bitters",
        subIs("bitters & cocktail ingredients", "bitters & digestifs", "aperitifs"),
      ],
      ["Coffee & Cocoa", subIs("coffee", "coffee & cocoa powders", "coffee & tea", "coffee additives")],
      ["Tea", subIs("tea", "tea powders")],
      ["Juices", subIs("fruit juices", "vegetable juices", "juices")],
      ["Soft Drinks & Mixers", subIs("cold drinks", "soft drinks")],
      ["Water & Mixers", subIs("water & mixers")],
      ["Cordials & Concentrates", subIs("cordials & syrups")],
      ["Drink Powders", subIs("drink powders", "powdered drinks")],
      ["Wine & Fortified Wine", subIs("fortified wine", "wine", "sparkling wine", "wine & fortified wine")],
      ["Spirits & Liqueurs", subIs("liqueurs", "spirits")],
    ],
  ],
  [
    "Canned, Jarred & Preserved",
    [
      ["Canned Fruit", ({ name }) => name === "ackee"],
      ["Canned Fish & Seafood", subIs("canned fish")],
      ["Canned Fruit & Vegetables", subIs("canned fruit & vegetables")],
      ["Fermented & Preserved Foods", subIs("fermented beans", "fermented vegetables")],
      ["Jams, Preserves & Fruit Spreads", subIs("jams & preserves", "jams & spreads", "preserved fruit")],
      [
        "Pickles, Relishes & Brined Foods",
        subIs(
          "pickled chillies",
          "pickled peppers",
          "pickled vegetables",
          "pickles",
          "pickles & brined",
          "pickles & brines",
          "pickles & relishes",
          "roasted peppers",
        ),
      ],
    ],
  ],
  [
    "Cereals & Breakfast",
    [
      ["Granola & Muesli", subIs("granola")],
      ["Oats & Oat Cereals", subIs("oat cereals", "oats")],
    ],
  ],
  [
    "Dairy, Eggs & Alternatives",
    [
      ...within(subIs("milk & dairy"), [
        [
          "Plant-Based Milk & Dairy Alternatives",
          nameHas("almond milk", "coconut milk", "macadamia milk", "oat milk", "soy milk"),
        ],
        ["Milk", always],
      ]),
      ["Cheese", subIs("blue cheese", "fresh cheese")],
      ["Cream & Cultured Dairy", subIs("cream", "cultured dairy & cream")],
      ["Butter & Dairy Fats", subIs("butter & fats")],
      [
        "Plant-Based Milk & Dairy Alternatives",
        subIs("plant-based dairy alternatives", "plant-based milk", "plant-based yoghurt"),
      ],
      ["Yoghurt & Kefir", subIs("yoghurt")],
    ],
  ],
  [
    "Fruit",
    [
      ["Apples & Pears", subIs("apples", "pome fruit")],
      ["Citrus", subIs("citrus fruit")],
      ["Rhubarb", subIs("stalk fruit")],
    ],
  ],
  ["Grains & Starches", [["Maize & Corn Products", subIs("maize / corn grains")]]],
  [
    "Herbs",
    [
      ["Fresh & Dried Herbs", subIs("fresh herbs", "herb roots & aromatics", "herbs & aromatics")],
      ["Flowers & Botanicals", subIs("edible flowers")],
    ],
  ],
  [
    "Meat, Poultry & Deli",
    [
      ["Beef", subIs("beef cuts")],
      [
        "Cured & Deli Meats",
        subIs(
          "beef / cured meat",
          "cooked & deli beef",
          "cured & processed meat",
          "cured beef",
          "cured meats",
          "deli loaves",
          "deli meats",
          "ham & cured pork",
          "pork / cured meat",
          "pork / smoked meat",
        ),
      ],
      [
        "Sausages & Processed Meat",
        subIs("cured sausages", "processed meats", "sausages & processed meat", "sausages"),
      ],
      ["Game & Venison", subIs("game & exotic meat")],
      ["Pâtés, Terrines & Meat Spreads", subIs("pâtés & terrines", "rillettes & spreads", "specialty liver & pâté")],
      ["Chicken Cuts", subIs("chicken cuts")],
      ["Deli & Cooked Poultry", subIs("cooked poultry", "cooked & deli poultry")],
      ["Processed Poultry", subIs("processed poultry")],
      [
        "Prepared Meat",
        subIs(
          "cooked pork",
          "prepared beef",
          "prepared braai meat",
          "prepared chicken",
          "prepared offal",
          "prepared pork",
        ),
      ],
      ["Lamb & Mutton", subIs("lamb cuts")],
      ["Pork", subIs("pork cuts")],
    ],
  ],
  [
    "Oils & Fats",
    [
      ...within(subIs("oils & fats"), [
        ["Cooking Fats & Shortening", nameHas("margarine", "shortening", "tallow")],
        ["Flavoured & Finishing Oils", nameHas("oregano oil", "truffle oil", "toasted sesame oil")],
        ["Cooking Oils", always],
      ]),
      ["Cooking Fats & Shortening", subIs("animal & dairy fats", "animal fats")],
      ["Cooking Oils", subIs("cooking oils & sprays")],
      ["Flavoured & Finishing Oils", subIs("flavoured oils", "chilli sauces & oils")],
    ],
  ],
  [
    "Pasta & Noodles",
    [
      ["Instant Noodles", subIs("instant noodles")],
      ["Noodles & Ramen", nameHas("noodle", "ramen", "vermicelli", "konjac")],
      ["Filled Pasta", nameHas("ravioli", "tortellini", "tortelloni")],
      ["Sheets, Tubes & Wrappers", nameHas("lasagne", "cannelloni", "canneloni", "wrapper", "sheet")],
      [
        "Long & Ribbon Pasta",
        nameHas("spaghetti", "linguine", "fettuccine", "tagliatelle", "pappardelle", "bucatini", "pici"),
      ],
      ["Couscous & Small Pasta", nameHas("couscous", "orzo")],
      ["Long & Ribbon Pasta", subIs("ribbon & specialty pasta")],
      ["Short Pasta Shapes", subIs("short pasta shapes", "small pasta shapes")],
      ["Specialty Pasta", subIs("specialty pasta")],
      ["Sheets, Tubes & Wrappers", subIs("wrappers & sheets", "wrappers")],
      ["Noodles & Ramen", subIs("noodles")],
      ["Pasta Shapes", ({ writtenSubCategory }) => writtenSubCategory === "Pasta & Noodles"],
    ],
  ],
  [
    "Plant-Based Proteins & Alternatives",
    [
      ["Meat Alternatives", subIs("meat alternatives", "plant-based bacon")],
      ["Soy Products & Tofu", subIs("soy protein", "soy products")],
      ["Plant Proteins", subIs("vegetarian proteins", "plant proteins")],
    ],
  ],
  [
    "Pulses & Legumes",
    [
      ["Beans", subIs("beans & legumes")],
      ["Mixed & Split Pulses", subIs("mixed pulses", "split pulses")],
      ["Soybeans & Edamame", subIs("soy legumes")],
    ],
  ],
  [
    "Rice",
    [
      ["Rice Cakes & Products", nameHas("rice cake")],
      ["Brown & Wholegrain Rice", nameHas("brown rice", "wholegrain rice")],
      ["Specialty & Aromatic Rice", nameHas("arborio", "basmati", "jasmine", "black rice", "wild rice", "idli rice")],
      ["Short-Grain & Sushi Rice", nameHas("sushi rice", "short grain rice")],
      ["Short-Grain & Sushi Rice", subIs("short grain rice")],
      ["Specialty & Aromatic Rice", subIs("specialty rice")],
      ["Everyday Rice", ({ writtenSubCategory }) => writtenSubCategory === "Rice"],
    ],
  ],
  [
    "Sauces, Condiments & Spreads",
    [
      ...within(subIs("sauces & condiments"), [
        [
          "Asian Sauces & Condiments",
          nameHas(
            "soy sauce",
            "tamari",
            "teriyaki",
            "ponzu",
            "oyster sauce",
            "fish sauce",
            "kecap manis",
            "duck sauce",
            "eel sauce",
            "okonomiyaki",
            "tonkatsu",
          ),
        ],
        [
          "Chilli Sauces & Pastes",
          nameHas("chilli", "chili", "harissa", "sriracha", "peri-peri", "hot sauce", "wasabi"),
        ],
        ["Pasta & Pizza Sauces", nameHas("marinara", "passata", "pasta sauce", "tomato sauce")],
        ["Herb Sauces & Pesto", nameHas("pesto", "chimichurri", "mint sauce", "salmoriglio")],
        ["Salsas & Mexican Sauces", nameHas("salsa", "taco sauce")],
        ["Fermented Sauces & Pastes", nameHas("miso", "gochujang")],
        ["Savoury Spreads", nameHas("marmite", "vegemite", "tapenade")],
        ["Dips & Spreads", nameHas("raita", "dip")],
        ["Table Sauces & Condiments", always],
      ]),
      ...within(subIs("pastes", "pastes & purees"), [
        ["Extracts & Flavourings", nameHas("vanilla")],
        ["Nut & Seed Butters & Pastes", nameHas("poppy seed", "sesame paste")],
        ["Fermented Sauces & Pastes", nameHas("miso", "gochujang")],
        ["Pasta & Pizza Sauces", nameHas("tomato paste")],
        ["Curry, Chilli & Cooking Pastes", always],
      ]),
      ["Asian Sauces & Condiments", subIs("asian sauces", "asian sauces & pastes", "fish sauces")],
      [
        "Chilli Sauces & Pastes",
        subIs(
          "chilli pastes & sauces",
          "chilli sauces",
          "chilli sauces & oils",
          "chilli sauces & pastes",
          "jams & chilli condiments",
        ),
      ],
      ["Curry, Chilli & Cooking Pastes", subIs("cooking pastes", "curry pastes")],
      ["Cooking Wines", subIs("cooking wine & mirin")],
      ["Dessert Sauces & Syrups", subIs("dessert sauces")],
      ["Dressings & Vinaigrettes", subIs("dressings & vinaigrettes", "salad dressings", "sauces & dressings")],
      ["Fermented Sauces & Pastes", subIs("fermented pastes")],
      ["Extracts & Flavourings", subIs("flavourings & extracts")],
      ["Salsas & Mexican Sauces", subIs("fresh salsa", "mexican sauces", "salsas")],
      ["Herb Sauces & Pesto", subIs("herb condiments", "herb sauces", "pesto & pastes")],
      [
        "Table Sauces & Condiments",
        subIs("ketchup & table sauces", "liquid seasonings", "sauces", "seafood condiments"),
      ],
      ["Marinades & Basting Sauces", subIs("marinades & basting sauces")],
      ["Nut & Seed Butters & Pastes", subIs("nut & seed butters", "nut & seed pastes")],
      ["Pasta & Pizza Sauces", subIs("pasta sauces")],
      ["Jams, Sweet Spreads & Syrups", subIs("fruit spreads", "jellies & condiments", "sweet spreads", "syrups")],
      ["Savoury Spreads", subIs("sandwich spreads")],
      ["Dips & Spreads", subIs("relishes & dips")],
      ["Vinegars & Acids", subIs("vinegars", "vinegars & reductions")],
    ],
  ],
  [
    "Seafood",
    [
      ["Crab", subIs("crab meat")],
      ["Lobster", subIs("lobster meat")],
      ["Prawns & Shrimp", subIs("prawn meat", "prawns", "shrimp")],
      ["Shellfish & Molluscs", subIs("crustaceans", "shellfish")],
      ["Roe & Caviar", subIs("cured roe", "roe")],
      ["Dried, Cured & Preserved Seafood", subIs("dried seafood", "pickled fish", "salted & preserved fish")],
      ["Seaweed & Sea Vegetables", subIs("seaweed", "sea vegetables")],
    ],
  ],
  [
    "Spices & Seasonings",
    [
      ...within(subIs("spices"), [
        [
          "Spice & Seasoning Blends",
          nameHas("curry powder", "dukkah", "furikake", "garam masala", "ras el hanout", "shichimi"),
        ],
        ["Ground Spices", nameHas("ground", "powder", "paprika", "turmeric", "sumac", "asafoetida", "amchur")],
        ["Whole Spices & Seeds", always],
      ]),
      ["Chilli & Pepper", subIs("chilli & pepper")],
      ["Chilli Powders & Dried Chillies", subIs("chilli powders", "whole dried chillies")],
      ["Pepper & Peppercorns", subIs("pepper")],
      ["Ground Spices", subIs("powders")],
      ["Whole Spices & Seeds", subIs("seeds", "seeds & whole spices", "whole spices")],
      ["Spice & Seasoning Blends", subIs("herbs & herb blends", "seasoning blends", "spice blends")],
      ["Salt & Seasoning Salts", subIs("seasoning salts", "salt")],
    ],
  ],
  [
    "Stocks, Broths & Soup Bases",
    [
      ["Gravy & Sauce Mixes", subHas("gravy", "soup & sauce mixes")],
      ["Stocks & Broths", always],
    ],
  ],
  [
    "Sweets & Snacks",
    [
      ["Biscuits, Cookies & Crackers", subIs("biscuits & cookies", "crackers", "crackers & crispbread")],
      ["Savoury Snacks", subIs("chips & crisps", "corn chips", "corn chips & snacks", "snack foods", "snacks")],
      ["Chocolate & Confectionery", subIs("chocolate bars", "fudge & sweets")],
      ["Desserts & Frozen Treats", subIs("dessert preparations", "frozen desserts")],
    ],
  ],
  [
    "Vegetables",
    [
      ["Beans, Pods & Peas", subIs("beans & pods", "pods & peas", "beans & peas")],
      ["Shoots, Stems & Bulbs", subIs("bulbs & stems", "shoots & stems")],
      ["Peppers & Chillies", subIs("chillies", "chillies & peppers", "peppers")],
      ["Corn & Maize", subIs("corn")],
      ["Fruiting Vegetables", subIs("fruiting & stem vegetables")],
      ["Root Vegetables", subIs("root & tuber vegetables", "roots & rhizomes")],
      ["Squash & Gourds", subIs("squash")],
    ],
  ],
]);
