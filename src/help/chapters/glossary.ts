import type { HelpChapter } from "../helpContent";

export const glossaryChapter: HelpChapter = {
  id: "glossary",
  navLabel: "Glossary",
  title: "Provendi Glossary",
  eyebrow: "Names, labels, and abbreviations",
  summary:
    "What the words in Provendi mean: those on food, recipes, shopping and devices, and a few that only this guide uses. They are sorted by the alphabet.",
  processes: [],
  controls: [],
  figures: [],
  remember: [
    "Whatever a recipe calls a food, it means one in “All ingredients”. GUSC turns its amount into grams or millilitres, and DIRA looks whether there is enough.",
    "“Missing” is about your stock. “Needs Review” is about the recipe.",
    "PIC is the card of a food, RIC the card of a recipe.",
  ],
  // By the alphabet: the summary says so.
  glossary: [
    {
      term: "Alias",
      meaning: "Another name for a food. All names lead to the same one, so nothing is there twice.",
      example: "Aubergine and eggplant, or cilantro and coriander leaf.",
    },
    {
      term: "All ingredients",
      meaning:
        "The list of every food that Provendi knows, with those that you have added. It is in Pantry, and a new kitchen begins with it.",
    },
    {
      term: "Base pantry unit",
      meaning:
        "What a food is kept in: grams, or millilitres for liquids. Eggs are counted. Recipes are turned into it before they are compared with your stock.",
      example: "A cup of flour becomes grams.",
    },
    {
      term: "Canonical ingredient",
      meaning: "The one food that all its names lead to. Pantry, recipes and Shop speak of the same one.",
      example: "Two recipes say scallions and spring onions. Both use the spring onions in your pantry.",
    },
    {
      term: "Component or sub-recipe",
      meaning: "A part of a recipe with a heading of its own. Its ingredients count like all others.",
      example: "The sauce of a lasagne.",
    },
    {
      term: "Count reference",
      meaning: "What one piece of a food weighs. It turns pieces into grams.",
      example: "A recipe with 2 onions shows them in grams.",
    },
    {
      term: "Delivery Basket",
      onlyWith: "android-app",
      meaning: "Your shopping list, made ready for a shop that delivers.",
    },
    {
      term: "Density reference",
      meaning: "What a spoon or a cup of a food weighs. It turns one into the other, where that is known for sure.",
      example: "A spoon of honey weighs more than a spoon of flour.",
    },
    {
      term: "Device uses",
      meaning: "What you ticked for this device in the setup. It hides no page, and you can tick several.",
      example: "Cooking for the tablet in the kitchen, Shopping for the phone.",
    },
    {
      term: "DIRA",
      expansion: "Recipe Availability Source of Truth",
      meaning:
        "The part of Provendi that says whether a recipe is ready. It compares what is needed with your loaded pantries, and lists what is short.",
    },
    {
      term: "GUSC",
      expansion: "Global Unit Standardization & Conversion",
      meaning:
        "The part of Provendi that turns one unit into another. If that isn't safe, it leaves the amount as it is.",
      example: "Two spoons of oil become millilitres.",
    },
    {
      term: "Homebase",
      meaning:
        "The device that begins a household, lets others join and can take them out. On the screen it is also called “Household home device”.",
      example: "The computer at home. A phone can do it as well.",
    },
    {
      term: "Household",
      meaning: "Devices that share one kitchen. Each has its own copy, and works without a network too.",
      example: "Your phone, your partner's phone and the tablet in the kitchen.",
    },
    {
      term: "Ingredient Away",
      meaning: "How many ingredients a recipe lacks: they aren't there, or there is too little of them.",
      example: "If only the cream is missing, it says “1 Ingredient Away”.",
    },
    {
      term: "Loaded pantry",
      meaning: "A pantry with a tick. Recipes count its food. Several can be loaded at once.",
      example: "Load the pantry of the holiday house while you are there.",
    },
    {
      term: "Meal Plan",
      meaning:
        "Dishes for several days, each at its mealtime. What is missing for all of them goes on the shopping list together.",
      example: "Supper from Monday to Friday.",
    },
    {
      term: "Missing",
      meaning: "A food that a recipe needs isn't in your loaded pantries, or there is too little of it.",
    },
    {
      term: "Needs Review",
      meaning:
        "Provendi can't say yet whether a recipe is ready: it doesn't know one of the foods, or the recipe has no ingredients.",
      example: "The recipe names a brand that Provendi has never heard of.",
    },
    {
      term: "Occasion",
      meaning:
        "One event with its dishes and single foods. “Add to Shop” puts what is missing on the list, under its name.",
      example: "A birthday or a braai.",
    },
    {
      term: "OCR",
      expansion: "Optical Character Recognition",
      meaning: "Reading the words in a photo, so that you needn't type them.",
    },
    {
      term: "Pantry",
      meaning:
        "A place where you keep food. The one that is called Pantry is always there. You can add a Fridge, a Freezer, a Bar, and others with names of your own.",
    },
    {
      term: "Pantry membership",
      meaning: "Whether a food belongs to a pantry. Putting it in or taking it out changes no amount.",
    },
    {
      term: "Pantry stock",
      meaning:
        "How much of a food you have. Shopping adds to it, and “Made This” takes off what you cooked. If it is wrong, correct it with “Edit” in the card of the food.",
    },
    {
      term: "PIC",
      expansion: "Pantry Ingredient Card",
      meaning: "The card of a food: how much there is, where it is, its brands, dates and notes.",
    },
    {
      term: "Price History",
      meaning:
        "What you have paid for food, and where. It is under “Prices & Costs” in the menu, and stays if you delete a shopping trip.",
    },
    {
      term: "Prices & Meal Costs",
      meaning:
        "Tells what recipes, plans and the shopping list cost. It is off until you tick “Track Prices & Meal Costs” in “Settings”.",
      example: "Below a recipe stands what its ingredients cost.",
    },
    {
      term: "PWA",
      expansion: "Progressive Web App",
      meaning: "A website that you install like an app. It has an icon and a window of its own.",
    },
    {
      term: "Ready Now",
      meaning:
        "Your loaded pantries have everything that the recipe needs, for the people you cook for. What is optional doesn't count.",
    },
    {
      term: "Recipe book",
      meaning: "A collection of recipes, with chapters if you like. A recipe can be in several books.",
    },
    {
      term: "Recipe ingredient line",
      meaning: "One line in the ingredients of a recipe: an amount, a unit, a food, and a note if there is one.",
    },
    {
      term: "RIC",
      expansion: "Recipe Ingredient Card",
      meaning: "The card of a recipe: its ingredients with what you have of them, the method, notes and the original.",
    },
    {
      term: "Satellite device",
      meaning:
        "A device that has joined a household. On the screen it is called “Connected household device”. It has its own copy of the kitchen, and can do everything.",
      example: "The phone that you take to the shop.",
    },
    {
      term: "Scanned Product Inbox",
      meaning:
        "Packages and till slips that were photographed and aren't finished, and recipes that a device could not read. Recipes that you photographed are behind the clock in “Scan”. Nothing in it counts as stock yet. The chef's hat at the top leads there.",
      example: "You photograph a package in a hurry, and put it into stock at home.",
    },
    {
      term: "Scanned Recipes",
      meaning: "The recipe book for recipes that were read from photos. The photos stay with them.",
    },
    {
      term: "Shopping Trip",
      meaning:
        "One purchase with its till slip. If you delete it, food and prices stay. “Undo” takes what was stocked out again.",
    },
    {
      term: "Source recipe",
      meaning: "The web page, the video or the photo that a recipe came from. The recipe's card leads there.",
    },
    {
      term: "Video Recipes",
      meaning: "The recipe book for recipes that came with a YouTube video. The video stays with them.",
    },
  ],
};
