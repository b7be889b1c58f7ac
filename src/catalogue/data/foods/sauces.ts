export default `
ids 2200-2439

# Oils, Sauces & Condiments / Table Sauces & Condiments; 375 g jar; cup 245

0810 Mayonnaise; cup 220
  also Mayo
0854 Mustard; 200 g jar; cup 250
  also Prepared Mustard, Table Mustard, Yellow Mustard
1222 Tomato Sauce; 700 ml bottle; cup 270
  also Ketchup, Tomato Ketchup, Catsup

# Oils, Sauces & Condiments / Asian Sauces & Condiments; 250 ml bottle; cup 255

1369 Soy Sauce
  also Soya Sauce, Light Soy Sauce, Shoyu

# Oils, Sauces & Condiments / Asian Sauces & Pastes; 200 g jar; cup 280

2200 Bean Sauce
  also Yellow Bean Sauce, Brown Bean Sauce

# Oils, Sauces & Condiments / Pastes; 100 g jar; cup 260

2201 Achiote Paste; tbsp 16
  also Annatto Paste, Recado Rojo

# Oils, Sauces & Condiments / Curry, Chilli & Cooking Pastes; 200 g jar; cup 260

2202 Crushed Ginger; knob 15; thumb 25; tsp 5
  also Ginger Paste, Minced Ginger

# Oils, Sauces & Condiments / Pasta Sauces; 400 g jar; cup 250

2203 Alfredo Sauce

# Oils, Sauces & Condiments / Vinegars & Acids; 500 ml bottle; cup 239

0038 Apple Cider Vinegar
  also Cider Vinegar
1259 White Vinegar; 750 ml bottle
  also Vinegar [general], Spirit Vinegar, Distilled White Vinegar

# Oils, Sauces & Condiments / Coconut Products; 400 ml can; cup 240

0332 Coconut Milk; 400 ml can; 1 litre carton; cup 230
  also Canned Coconut Milk, Unsweetened Coconut Milk

# Oils, Sauces & Condiments / Nut & Seed Butters & Pastes; 400 g jar; cup 258

0942 Peanut Butter
  also Smooth Peanut Butter, Crunchy Peanut Butter

# Oils, Sauces & Condiments / Jams, Sweet Spreads & Syrups; 500 g jar; cup 340

0644 Honey
  also Clear Honey, Runny Honey, Raw Honey
  not Honey Mustard

# Oils, Sauces & Condiments / Chilli Sauces & Pastes; 250 ml bottle; cup 250

# Oils, Sauces & Condiments / Pasta & Pizza Sauces; 400 g jar; cup 250

# Oils, Sauces & Condiments / Herb Sauces & Pesto; 190 g jar; cup 240

# Oils, Sauces & Condiments / Salsas & Mexican Sauces; 300 g jar; cup 250

# Oils, Sauces & Condiments / Fermented Sauces & Pastes; 250 g tub; fridge; cup 275

# Oils, Sauces & Condiments / Dressings & Vinaigrettes; 340 ml bottle; cup 245

# Oils, Sauces & Condiments / Marinades & Basting Sauces; 500 ml bottle; cup 260

# Oils, Sauces & Condiments / Dips & Spreads; 200 g tub; fridge; cup 240

# Oils, Sauces & Condiments / Savoury Spreads; 125 g jar; cup 280

# Oils, Sauces & Condiments / Dessert Sauces & Syrups; 250 ml bottle; cup 320

# Oils, Sauces & Condiments / Cooking Wines; 500 ml bottle; cup 240
`;
