import type { HelpFieldGroup } from "../helpContent";
import { settingsFields } from "./settingsFields";

export const menuFieldGroups: readonly HelpFieldGroup[] = [
  {
    title: "Account & Connections fields",
    purpose: "What reads your photos, and who shares your kitchen.",
    where: "Menu, “Account & Connections”.",
    fields: [
      {
        label: "Provendi & Household",
        explanation:
          "Says whether this device shares a kitchen. “Manage Devices & Sync” connects it, or shows the other devices.",
      },
      {
        label: "OpenRouter sign-in",
        explanation: "“Connect OpenRouter” opens OpenRouter's own page. Provendi never sees your password.",
      },
      {
        label: "Google photo reader",
        explanation:
          "Reads the text of new recipe and till-slip photos through your Google Drive. Tick that you allow it, then press “Connect Google”. It needs no Gemini code.",
      },
      {
        label: "Gemini guide",
        explanation:
          "“Open Gemini guide” leads to Google for a code, and back to paste it. “ENTER” checks and saves the code on this device.",
      },
      {
        label: "AI service",
        explanation: "Shows the controls of one service. Choosing another disconnects nothing.",
      },
      {
        label: "AI website",
        explanation:
          "Under “Advanced manual AI website backup”: a website that you ask yourself, for when nothing is connected. It is separate from a Gemini code and from the Google photo reader.",
      },
      {
        label: "Recipe photos",
        explanation:
          "“Use for recipe photos” has a free model read them through OpenRouter. “Use usual recipe reader” ends that, and keeps the connection.",
      },
      {
        label: "Free AI only / Use free AI only",
        explanation: "How every device begins: models and searches that cost money are blocked.",
      },
      {
        label: "Allow paid AI",
        explanation: "Lets this device use your credit at OpenRouter, after a question. It buys none.",
      },
      {
        label: "Clipwell",
        onlyWith: "clipwell",
        explanation:
          "The browser extension that saves a recipe's page to Provendi. The card says whether it is installed, and leads to its page.",
      },
      {
        label: "Open Privacy & Security Policy",
        explanation: "What is kept where, and what leaves this device.",
      },
    ],
  },
  {
    title: "Data & Backup and CSV fields",
    purpose: "Files that save your kitchen, move recipes, or change many amounts and prices.",
    where: "Menu, “Data & Backup”.",
    fields: [
      { label: "Make Full Backup", explanation: "Downloads your whole kitchen as one file." },
      {
        label: "Choose backup file",
        explanation: "Checks a backup and says what is in it. Nothing changes by that.",
      },
      {
        label: "Restore Verified Backup",
        explanation: "Can be pressed once the file is checked. It asks before it replaces what is on this device.",
      },
      {
        label: "Complete recipe library / Selected recipe books",
        explanation: "What goes into the recipe file: everything, or the books that you tick.",
      },
      {
        label: "Export Recipes & Books",
        explanation: "Downloads recipes with their books, chapters, tags, links and pictures, and nothing else.",
      },
      {
        label: "Choose Recipes and Books file",
        explanation: "Reads such a file and says how many recipes it would add.",
      },
      {
        label: "Skip imported duplicates / Add duplicates as separate copies",
        explanation: "For recipes that you seem to have. Yours stay as they are either way.",
      },
      {
        label: "Import Verified Recipes & Books",
        explanation: "Adds the recipes. Your own are downloaded first, to be on the safe side.",
      },
      {
        label: "Recipe Image Storage / Refresh Storage Info",
        explanation: "How many recipe pictures there are, the room they take, and what is left on the device.",
      },
      {
        label: "Run Safe Housekeeping",
        explanation: "Removes what an interrupted download left, and pictures that belong to nothing.",
      },
      { label: "Pricing export scope", explanation: "The foods of one pantry, or of all." },
      {
        label: "Export Pricing CSV",
        explanation: "Downloads a spreadsheet with a line for a new price of each food, and with the prices you paid.",
      },
      {
        label: "Ingredient Pricing CSV / Import Previewed Prices",
        explanation: "Shows the new prices of your file, then adds them to “Price History”.",
      },
      {
        label: "Current Stock / Blank Template",
        explanation: "A spreadsheet of your food, with today's amounts or with an empty column.",
      },
      {
        label: "Import mode",
        explanation:
          "“Add to current stock” for what you bought, “Replace current stock” for what you counted. If a file mostly repeats what you have, it is set to replace.",
      },
      {
        label: "Pantry stock CSV / Import Previewed Stock",
        explanation: "Shows which amounts your file changes, then changes them.",
      },
      {
        label: "Ingredient Template / Complete Ingredient List",
        explanation:
          "A form for proposing a new food for the built-in list, and that list as a spreadsheet. The form's sheet can be unprotected without a password.",
      },
      {
        label: "Erase This Device",
        explanation:
          "Removes all that Provendi keeps on this device, with its connections. It asks for three typed words.",
      },
    ],
  },
  {
    title: "Recipe and scan entry fields",
    purpose: "Adding has no place in the menu: it is on the page where the result belongs.",
    where: "“Add Recipe” in “Recipes”, “Scan” in “Pantry”, or a page that you share to the installed app.",
    fields: [
      {
        label: "What are you saving?",
        explanation: "Asked when you share a web page to Provendi. “Import recipe” reads it as a recipe.",
      },
      { label: "Shared page", explanation: "The title and address of the page, so that you see it is the right one." },
      {
        label: "Save to Provendi",
        explanation: "The window that opens after sharing. A recipe is always shown to you before it is saved.",
      },
      { label: "Import recipe URL", explanation: "Paste the address of a recipe's web page." },
      { label: "Upload recipe document", explanation: "Choose a document or a saved page with the recipe." },
      {
        label: "Photograph or upload recipe with AI",
        explanation: "AI reads the photos of a cookbook or of a handwritten recipe.",
      },
      { label: "Import YouTube video", explanation: "Reads the recipe that belongs to a cooking video." },
      {
        label: "Find a recipe on the web / Add new recipe by ingredient",
        explanation: "Begins with what you have, and finds or makes a recipe for it.",
      },
    ],
  },
  {
    title: "Prices & Costs and Price History fields",
    purpose: "What you spend, what a dish costs, and where food is cheapest.",
    where: "Menu, “Prices & Costs”.",
    fields: [
      { label: "Prices and costs currency", explanation: "The money of new prices and of all sums." },
      {
        label: "Costing on / Costing off",
        explanation:
          "Shows or hides costs everywhere. It is the same switch as “Enable costing” in “Kitchen Manager” and “Track Prices & Meal Costs” in “Settings”.",
      },
      {
        label: "Costing pantries",
        explanation:
          "The pantries whose food counts. A recipe's “Costing” says which prices it lacks: press that line to type in just these, and return to your recipe.",
      },
      { label: "Edit Bulk Cost", explanation: "A list of your food where you press a name and type its price." },
      {
        label: "Saved-trip spending this month",
        explanation:
          "What your shopping trips cost, by the totals of their till slips. It is called “Known saved-trip subtotal this month” while prices are missing.",
      },
      {
        label: "Latest trip total",
        explanation: "What the last shopping cost. “Not recorded” if neither its total nor a price is known.",
      },
      {
        label: "Record Confirmed Price",
        explanation: "Saves what you paid for a package, with its size, shop and date.",
      },
      {
        label: "Price coverage",
        explanation:
          "How many of your foods have a price. Estimates count too, and a food without a price never counts as free.",
      },
      {
        label: "Best current shop",
        explanation: "Where most foods were cheapest when you last bought them. Today's shelf may say otherwise.",
      },
      { label: "Price History search", explanation: "Shows the prices of one food." },
      { label: "Shop / From / To", explanation: "Shows the prices of one shop, or between two days." },
      {
        label: "Paid / unit rate",
        explanation: "What you paid, for how much, and what a kilo, a litre or a piece comes to.",
      },
      {
        label: "Where a price comes from",
        explanation: "A till slip, a scanned package, a spreadsheet, or what you typed. Estimates aren't in the list.",
      },
      {
        label: "Correct Prices / Delete price",
        explanation:
          "The bin deletes a price here. “Correct Prices” is in the shopping trip itself, in “Shop”. The trip stays in both cases.",
      },
      {
        label: "Approximate Required Meal Cost",
        explanation:
          "What a dish or a plan costs by the latest prices you paid, also with food that is always there. Estimates don't fill its gaps.",
      },
      {
        label: "Optional Ingredient Subtotal",
        explanation:
          "What optional ingredients would add. It isn't in the cost above, and they aren't put on the list.",
      },
    ],
  },
  settingsFields,
  {
    title: "Feedback and About fields",
    purpose: "Tell what is wrong, and see which version you have.",
    where: "Menu, “Feedback / Report a Problem” or “About Provendi”.",
    fields: [
      { label: "Report type", explanation: "A problem, a suggestion, or something new that you would like." },
      {
        label: "Suggestion",
        explanation: "For what works, and could work better.",
      },
      {
        label: "Add ingredient to All ingredients",
        explanation: "Under “Feature request”: for a food that Provendi doesn't know yet.",
      },
      { label: "Details", explanation: "What you did, what happened, and what should have happened." },
      {
        label: "Email address (optional)",
        onlyWith: "support-mail",
        explanation: "Shows once you tick that you want an answer. It is used for nothing else.",
      },
      {
        label: "Include diagnostics",
        explanation:
          "Adds the version, the browser, and how much is saved. No food, recipe, price or name from your kitchen goes with it.",
      },
      { label: "Download Copies", explanation: "Saves the report twice: to read, and for those who mend it." },
      {
        label: "Email Report / Email Feedback / Email Request",
        onlyWith: "support-mail",
        explanation: "Opens your email app with the message. You send it yourself.",
      },
      { label: "Version / Build", explanation: "Which Provendi this is. Name them when you report a problem." },
      { label: "Check for updates", explanation: "Updates the app if there is a newer version, after asking you." },
      {
        label: "What is kept on this device",
        explanation: "Your recipes, pantry and shopping list. Devices of a household keep a copy each.",
      },
    ],
  },
];
