import { MAX_RECIPE_SERVINGS, MIN_RECIPE_SERVINGS } from "../../settings/householdSettings";
import { takenFigure } from "../figures";
import type { HelpChapter } from "../helpContent";

export const homeChapter: HelpChapter = {
  id: "home",
  navLabel: "Home",
  title: "Home",
  eyebrow: "Dashboard and recommendations",
  summary: "What you have, how many you cook for, and what is ready.",
  processes: [
    {
      title: "Find a recipe for the number of people eating",
      outcome: "See what you can cook tonight with the food you have, also when more guests come.",
      steps: [
        "Press “Home” at the bottom. A new kitchen shows “Your kitchen is ready” there until you save a recipe.",
        "Set “Cooking for” to the number of people eating. All recipes are worked out anew.",
        "Press “Ready Now” to see what you have everything for. Nothing there? Press “1 Ingredient Away”.",
        "Press a recipe. To the right of each ingredient it says how much of it you have.",
        "Press “Cook”, and check “Servings”. That much comes off your stock when you press “Made This”. A planned dish keeps the servings of its plan.",
      ],
    },
    {
      title: "Find a recipe or an ingredient by name",
      outcome: "Get there at once, from any word you remember.",
      steps: [
        "Press the search field at the top of “Home”.",
        "Type a part of the name. A kind of food works as well, such as soup or vegetables.",
        "Press the suggestion you mean.",
        "Read its card, and close it with ×. After a recipe you are back on “Home”, after an ingredient in “Pantry”.",
      ],
    },
    {
      title: "Choose what Home shows",
      outcome: "Hide the parts you never look at, or bring back one that is gone.",
      steps: [
        "Open the menu, and press “Settings”.",
        "Press “Home” in the list.",
        "Tick what you want to see, and take away the other ticks. It is saved at once.",
        "Close the list with ×, and press “Home” at the bottom. It has changed already.",
        "Want it back as it was? Press “Reset” below the ticks, and “Reset” once more.",
      ],
    },
  ],
  remember: [
    "Home changes no stock.",
    "A new number in “Cooking for” can move a recipe to another group, and changes its amounts.",
    "So can food that you buy, use or move, and a pantry that you load or unload.",
  ],
  primer: [
    {
      icon: "users",
      title: "One number for the whole kitchen",
      explanation:
        "Each recipe is worked out for the people in “Cooking for”, and compared with the food in your loaded pantries. So a dish can be ready for two and lack something for six. Recipes and Cook begin with the same number. Changing it takes nothing off your stock.",
    },
  ],
  controls: [
    {
      icon: "search",
      label: "Home search",
      purpose: "Finds recipes, ingredients and categories.",
      effect: "Opens the recipe or the ingredient that you choose.",
    },
    {
      icon: "users",
      label: "Cooking for",
      purpose: "The number of people you cook for, on all devices of your household.",
      effect: "Recipes and Cook use the same number.",
    },
    {
      icon: "settings",
      label: "Kitchen Manager",
      purpose: "Stock, prices, recipes from what you have, and new pantries in one place.",
      effect: "Opens from the button to the right of “Cooking for”.",
    },
    {
      icon: "pantry",
      label: "Pantry Overview",
      purpose: "How much of the food is enough, low or used up in the pantry that “Pantry” opens with.",
      effect: "Opens Pantry with just that food.",
    },
    {
      icon: "check",
      label: "Ready Now",
      purpose: "Dinners that you have everything for.",
      effect: "Opens Recipes with all that is ready, for other meals too.",
    },
    {
      icon: "alert",
      label: "1 Ingredient Away, 2 Ingredients Away, or More than 2 Ingredients",
      purpose: "Dinners that lack a little, by how many ingredients are short.",
      effect: "Opens Recipes with just these.",
    },
    {
      icon: "recipes",
      label: "Recipe card",
      purpose: "A suggestion for tonight, with its picture, its time and what it lacks.",
      effect: "Opens the recipe with its ingredients and method.",
    },
  ],
  fieldGroups: [
    {
      title: "Home screen fields",
      purpose: "Home answers two questions: how is the stock, and what can be cooked?",
      where: "“Home” at the bottom.",
      fields: [
        {
          label: "Search",
          explanation: "One field for recipes, ingredients and categories. It opens what you choose.",
        },
        {
          label: "Your kitchen is ready",
          explanation:
            "What a new kitchen shows first: how to add an ingredient and a recipe. It makes room for the rest once a recipe is saved. Only with “Provendi Mode” on Basic.",
        },
        {
          label: "Cooking for",
          explanation: `How many people eat, from ${MIN_RECIPE_SERVINGS} to ${MAX_RECIPE_SERVINGS}. Readiness, amounts, Cook and what comes off your stock follow this number.`,
        },
        {
          label: "Kitchen Manager",
          explanation:
            "The button with the sliders. Choose “Stock Control”, “Cost & Pricing”, “Add New Recipe by Ingredient” or “Create New Pantry”.",
        },
        {
          label: "Pantry Overview",
          explanation:
            "The food of the pantry that “Pantry” opens with, by how much there is. Press a number to see which food it counts.",
        },
        { label: "Enough", explanation: "There is as much as the minimum you set, or more." },
        { label: "Low Stock", explanation: "There is some, but less than the minimum." },
        {
          label: "Available to Stock",
          explanation: "Belongs to your pantries, but there is none. At first, that is everything you could stock.",
        },
        {
          label: "Use soon",
          explanation: "Food that won't keep much longer. Press it to see which, and what to cook with it.",
        },
        {
          label: "Meal planner",
          explanation: "The dishes that your plans have for today, and the way to the whole week.",
        },
        {
          label: "Ready Now",
          explanation:
            "Dinners for which your loaded pantries hold enough for the people in “Cooking for”. How many recipes are ready for another meal stands below the suggestions.",
        },
        { label: "1 Ingredient Away", explanation: "One ingredient is missing, or there is too little of it." },
        { label: "2 Ingredients Away", explanation: "Two ingredients are missing or short." },
        {
          label: "More than 2 Ingredients",
          explanation:
            "The recipes that lack more. Shows once it is ticked in “Settings”, and then the groups have short names, such as “3+ Away”.",
        },
        {
          label: "Shopping List Count",
          explanation: "How many things are left to buy, beside “Cook Now”. You can hide it in “Settings”.",
        },
      ],
    },
  ],
  figures: [
    takenFigure("/help/01-overview-home.png", {
      alt: "Home with the number of people, the stock and the recipes that are ready",
      caption: "Home shows only the parts that are ticked in Settings.",
      labels: [
        "Open the menu",
        "Search recipes and ingredients",
        "See your pantry stock",
        "Set “Cooking for”",
        "Choose recipes by what is missing",
        "Open a recipe",
        "Go to another page",
      ],
    }),
  ],
};
