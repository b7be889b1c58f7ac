/**
 * What food costs in ordinary South African supermarkets: rand for one kg or litre, eggs each. A line without an indent is
 * the rule of a subcategory; the indented ones are for what costs clearly more or less than its neighbours.
 */
export const PRICE_ESTIMATES = `
Baking & Bakery / Biscuits, Cookies & Crackers: 120
  85: Marie Biscuit, Rusk, Cream Biscuit
  240: Amaretti, Ice Cream Cone, Meringue, Melba Toast, Rice Cake, Rice Crackers, Seed Crackers, Crispbread, Lebkuchen
Baking & Bakery / Bread & Flatbread: 27
Baking & Bakery / Breadcrumbs & Coatings: 85
  160: Panko Breadcrumbs, Croutons, Stuffing Mix, Matzo Meal
  280: Crispy Fried Onion
Baking & Bakery / Breads, Rolls & Buns: 70
  26: White Bread
  32: Wholewheat Bread
  50: Seed Loaf, Mielie Bread, Potbrood, Baguette, Dinner Roll
  130: Croissant, Brioche, Gluten-Free Bread, Garlic Bread, Focaccia, Soft Pretzel, Pumpernickel, Bao Bun
Baking & Bakery / Cakes & Quick Breads: 130
  50: Bread Mix, Baking Mix, Muffin Mix, Scone Mix
  90: Pancake Mix, Cornbread Mix, Brownie Mix, Chocolate Cake Mix, Vanilla Cake Mix, Red Velvet Cake Mix, Milk Tart
  260: Panettone, Stollen, Baklava
  550: Macaron
Baking & Bakery / Chocolate & Cocoa: 300
  450: Cocoa Powder
  700: Cacao Nibs, Cocoa Butter
Baking & Bakery / Doughs, Pastry & Pizza Bases: 95
  45: Bread Dough, Pizza Dough
  220: Kataifi, Vol-au-Vent Case
Baking & Bakery / Extracts & Flavourings: 650
  350: Orange Blossom Water, Rose Water, Kewra Water
  1500: Vanilla Extract
Baking & Bakery / Flatbreads, Wraps & Shells: 110
  240: Poppadom, Taco Shell, Rice Paper
Baking & Bakery / Flours & Starches: 50
  18: Maize Meal
  23: All-Purpose Flour, Bread Flour, Self-Raising Flour, Wholemeal Flour
  30: Chapati Flour, Mahangu Flour, Sorghum Flour, Malted Grain Flour, Rye Flour, Self-Raising Wholemeal Flour
  90: Gluten-Free Flour, Amaranth Flour, Buckwheat Flour, Coconut Flour, Quinoa Flour, Teff Flour, Tapioca Flour, Wheat Gluten, Spelt Flour
  200: Arrowroot, Chestnut Flour
Baking & Bakery / Icings, Decorations & Colouring: 300
  110: Fondant Icing, Royal Icing, Buttercream Icing, Chocolate Frosting
  160: Mixed Peel, Stem Ginger
  500: Food Colouring
  900: Writing Icing
  6000: Edible Glitter
  450000: Gold Leaf
Baking & Bakery / Malt & Extracts: 140
Baking & Bakery / Setting Agents & Thickeners: 400
  90: Custard Powder, Sago
  160: Instant Pudding, Jelly Powder
  900: Agar-Agar, Gelatine, Xanthan Gum, Guar Gum, Pectin, Cream Stabiliser
Baking & Bakery / Sugars, Sweeteners & Syrups: 90
  25: White Sugar
  38: Brown Sugar
  48: Caster Sugar, Icing Sugar, Dark Brown Sugar, Demerara Sugar
  60: Golden Syrup, Molasses, Jam Sugar, Sugar Syrup
  280: Agave Syrup, Maple Syrup, Erythritol, Xylitol, Date Syrup, Cinnamon Sugar, Pearl Sugar
  700: Stevia, Sweetener, Monk Fruit Sweetener, Vanilla Sugar
Baking & Bakery / Yeast, Raising Agents & Starters: 250
  150: Baking Powder, Baking Soda, Lye Water, Sourdough Starter
  550: Dried Yeast
Beverages / Beer & Cider: 55
  18: Sorghum Beer
Beverages / Cocktail Ingredients, Aperitifs & Bitters: 300
  110: Grenadine, Bloody Mary Mix, Piña Colada Mix, Sweet and Sour Mix
  1100: Aromatic Bitters, Orange Bitters
Beverages / Coffee & Cocoa: 400
  90: Chicory Coffee
  1900: Coffee Capsule
Beverages / Cordials & Concentrates: 65
  150: Almond Syrup, Coffee Syrup, Elderflower Cordial
Beverages / Drink Powders: 150
Beverages / Juices: 32
  70: Cherry Juice, Cranberry Juice, Pomegranate Juice, Coconut Water, Lemon Juice, Fruit Smoothie, Beetroot Juice, Carrot Juice, Prune Juice
  160: Lime Juice, Ginger Juice
  900: Yuzu Juice
Beverages / Soft Drinks & Mixers: 32
  18: Mageu, Oshikundu
  75: Energy Drink, Iced Coffee, Kombucha
  90: Sparkling Grape Juice
Beverages / Spirits & Liqueurs: 330
  240: Brandy, Gin, Vodka, White Rum, Dark Rum, Spiced Rum, Witblits, Schnapps
  550: Absinthe, Calvados, Mezcal, Pisco, Pear Brandy, Plum Brandy, Kirsch, Grappa
Beverages / Tea: 450
  180: Black Tea, Rooibos Tea, Yerba Mate
  3500: Matcha
Beverages / Water & Mixers: 18
  26: Tonic Water
Beverages / Wine & Fortified Wine: 110
  250: Madeira, Marsala, Sake, Plum Wine, Port
Canned, Jarred & Preserved / Canned Fish & Seafood: 140
  65: Pilchards
  300: Canned Salmon, Smoked Mussels
Canned, Jarred & Preserved / Canned Fruit: 80
  170: Canned Cherries, Maraschino Cherry, Morello Cherries in Syrup, Ackee
Canned, Jarred & Preserved / Canned Legumes: 45
Canned, Jarred & Preserved / Canned Tomatoes: 60
  110: Tomato Paste
  260: Sun-Dried Tomato
Canned, Jarred & Preserved / Canned Vegetables: 75
  170: Artichoke Heart, Canned Asparagus, Green Chillies in Brine
Canned, Jarred & Preserved / Fermented & Preserved Foods: 150
  700: Umeboshi
Canned, Jarred & Preserved / Jams & Preserves: 75
Canned, Jarred & Preserved / Jams, Preserves & Fruit Spreads: 95
  260: Lingonberry Jam, Quince Jelly, Quince Paste, Redcurrant Jelly, Rose Petal Jam, Guava Paste
Canned, Jarred & Preserved / Pickles, Relishes & Brined Foods: 130
  450: Capers, Caperberry
  700: Yuzu Kosho
Cereals & Breakfast / Breakfast Cereals: 100
  45: Instant Maize Porridge, Sorghum Porridge, Wheat Porridge
  70: Corn Flakes, Wheat Biscuits
Cereals & Breakfast / Granola & Muesli: 130
Cereals & Breakfast / Oats & Oat Cereals: 60
  42: Oats
Dairy & Eggs / Butter & Dairy Fats: 170
  90: Butter Spread
Dairy & Eggs / Cheese: 320
  130: Cottage Cheese, Cheddar, Gouda, Fromage Frais
  160: Mozzarella, Cream Cheese, Cheese Spread, Ricotta, Processed Cheese, Grated Cheese Mix, Paneer, Quark
  220: Feta, Halloumi, Emmental, Edam, Tilsiter, Mascarpone, Cheese Triangle, String Cheese
  480: Parmesan, Pecorino, Grana Padano, Gruyère, Manchego, Roquefort, Stilton, Comté, Burrata, Idiazabal, Mahón, Ossau-Iraty
Dairy & Eggs / Cream & Cultured Dairy: 110
  32: Buttermilk, Maas
  70: Kefir
  260: Clotted Cream
Dairy & Eggs / Eggs: 3.3
  4: Free Range Egg
  7: Duck Egg
  5: Quail Egg
  250: Ostrich Egg
  180: Goose Egg
  150: Century Egg, Egg Powder, Liquid Egg, Liquid Egg White, Pickled Egg, Salted Duck Egg
Dairy & Eggs / Milk & Dairy: 45
Dairy & Eggs / Milk: 100
  20: Milk
  26: Lactose-Free Milk
  35: Chocolate Milk, Flavoured Milk, Goat's Milk, Eggnog
  75: Condensed Milk, Evaporated Milk
  320: Infant Formula
Dairy & Eggs / Plant-Based Milk & Dairy Alternatives: 45
  130: Plant-Based Cream, Plant-Based Yoghurt, Coconut Yoghurt
  350: Vegan Cheese, Vegan Cream Cheese, Vegan Feta, Vegan Parmesan
Dairy & Eggs / Yoghurt & Kefir: 42
  90: Greek Yoghurt, Goat's Milk Yoghurt, Skyr
  190: Labneh
Frozen Foods / Frozen Fruit: 150
Frozen Foods / Frozen Meat Products: 140
Frozen Foods / Frozen Vegetables: 60
  45: Frozen Chips, Mixed Vegetables
  110: Jalapeño Popper, Crumbed Mushroom, Onion Ring
Fruit / Apples & Pears: 28
Fruit / Berries: 240
  80: Grape
  160: Strawberry, Cape Gooseberry
Fruit / Citrus: 25
  60: Lime, Kumquat, Calamansi
  300: Lemon Zest, Lime Zest, Orange Zest, Grapefruit Zest
  450: Yuzu
Fruit / Melons: 20
  14: Watermelon
Fruit / Pome Fruit: 25
Fruit / Rhubarb: 100
Fruit / Stone Fruit: 50
  160: Cherry, Sour Cherry
Fruit / Tropical Fruit: 60
  22: Banana, Green Banana, Papaya, Green Papaya
  35: Mango, Green Mango, Pineapple, Guava
  130: Dragon Fruit, Fig, Passion Fruit, Kiwi Fruit, Pomegranate, Durian, Rambutan, Longan
  250: Mangosteen
Grains & Starches / Maize & Corn Products: 35
  22: Samp, Maize Rice
Grains & Starches / Whole Grains: 65
  130: Quinoa, Fonio, Khorasan Wheat, Freekeh, Teff
Herbs / Flowers & Botanicals: 900
  130: Corn Husk
Herbs / Fresh & Dried Herbs: 900
  100: Banana Leaf
  450: Parsley, Coriander Leaf, Mint, Fenugreek Leaf, Lemongrass, Spekboom, Pandan Leaf
  1500: Basil (Dried), Bay Leaf, Chives (Dried), Coriander Leaf (Dried), Dill (Dried), Herbes de Provence, Italian Herbs, Marjoram (Dried), Mint (Dried), Mixed Herb, Oregano (Dried), Parsley (Dried), Rosemary (Dried), Sage (Dried), Tarragon (Dried), Thyme (Dried)
Meat / Beef: 45
Meat, Poultry & Deli / Beef Cuts: 190
Meat, Poultry & Deli / Beef: 170
  45: Beef Bones, Marrow Bones, Veal Bones
  120: Beef Mince, Beef Brisket, Beef Chuck, Beef Shin, Beef Neck, Beef Bolo, Beef Cheek
  260: Ribeye Steak, Rump Steak, Sirloin Steak, T-Bone Steak, Picanha, Tomahawk Steak, Veal Loin, Veal Escalope, Veal Chop
  380: Fillet Steak
Meat, Poultry & Deli / Chicken Cuts: 70
  35: Chicken Bones, Chicken Feet, Chicken Neck, Chicken Gizzard, Chicken Heart, Giblets
  55: Whole Chicken, Chicken Liver
  105: Chicken Breast, Chicken Tender, Baby Chicken
Meat, Poultry & Deli / Cured & Deli Meats: 280
  60: Polony, Ham Bone
  130: Gammon, Luncheon Meat, Bully Beef, Kassler, Ham, Gammon Steak, Salt Pork
  180: Bacon, Macon, Rauchfleisch
  500: Biltong, Beef Jerky, Droëwors, Bresaola, Coppa, Prosciutto, Serrano Ham
Meat, Poultry & Deli / Deli & Cooked Poultry: 160
  110: Rotisserie Chicken
  420: Smoked Duck Breast
Meat, Poultry & Deli / Game & Venison: 180
  300: Partridge, Pheasant, Grouse, Quail, Frog Leg, Crocodile, Venison Loin
Meat, Poultry & Deli / Lamb & Mutton: 210
  60: Lamb Bones
  280: Lamb Cutlet, Lamb Fillet, Rack of Lamb, Lamb Rump
Meat, Poultry & Deli / Offal: 60
  250: Sweetbread, Sausage Casing, Calf's Liver
Meat, Poultry & Deli / Pork: 110
  45: Pork Bones, Pork Skin, Pork Back Fat
Meat, Poultry & Deli / Prepared Chicken: 110
Meat, Poultry & Deli / Prepared Meat: 150
Meat, Poultry & Deli / Processed Poultry: 130
Meat, Poultry & Deli / Pâtés, Terrines & Meat Spreads: 240
  3500: Foie Gras
Meat, Poultry & Deli / Sausages & Processed Meat: 130
  70: Vienna Sausage, Russian Sausage, Cocktail Sausage
  300: Chorizo, Chinese Sausage, Kabanos, Sujuk, Mettwurst, Mexican Chorizo
Meat, Poultry & Deli / Turkey & Duck: 140
  260: Duck Breast, Duck Confit, Goose
Mushrooms & Truffles / Mushrooms: 130
  350: Chanterelle, Maitake Mushroom, Porcini, Lion's Mane Mushroom, Shiitake Mushroom, Shimeji Mushroom, Enoki Mushroom, King Oyster Mushroom
  1200: Shiitake (Dried), Mushrooms (Dried), Wood Ear Mushroom
  3500: Morel, Porcini (Dried)
  9000: Morel (Dried)
Mushrooms & Truffles / Truffles: 12000
  400: Kalahari Truffle
  45000: White Truffle
Nuts, Seeds & Dried Fruit / Dried Fruit: 180
  90: Raisins, Sultanas, Date, Currants, Mixed Dried Fruit
  400: Barberry, Blueberry (Dried), Goji Berry, Mulberry (Dried), Sour Cherry (Dried)
  800: Raspberry (Dried), Strawberry (Dried)
Nuts, Seeds & Dried Fruit / Nuts: 320
  75: Peanut
  150: Chestnut, Chestnut Purée
  900: Pine Nut
Nuts, Seeds & Dried Fruit / Seeds: 160
  75: Sunflower Seed
  110: Flaxseed
Oils & Fats / Cooking Fats & Shortening: 120
  60: Margarine, Vegetable Fat, Lard
  180: Ghee
  300: Duck Fat, Ghee Spray
Oils & Fats / Cooking Oils: 65
  45: Sunflower Oil, Canola Oil, Soybean Oil
  160: Coconut Oil, Grapeseed Oil, Cooking Spray
  230: Olive Oil
  360: Avocado Oil
Oils & Fats / Flavoured & Finishing Oils: 400
  900: Argan Oil, Marula Oil
  1500: Truffle Oil
Oils, Sauces & Condiments / Asian Sauces & Condiments: 170
  800: Wasabi Paste
Oils, Sauces & Condiments / Asian Sauces & Pastes: 170
Oils, Sauces & Condiments / Chilli Sauces & Pastes: 220
  110: Sweet Chilli Sauce, Peri-Peri Sauce, Buffalo Sauce
  500: Hot Sauce, Harissa, XO Sauce
Oils, Sauces & Condiments / Coconut Products: 80
  180: Desiccated Coconut, Creamed Coconut, Coconut Flakes
  320: Coconut Milk Powder
Oils, Sauces & Condiments / Cooking Wines: 180
Oils, Sauces & Condiments / Curry, Chilli & Cooking Pastes: 210
  110: Butter Chicken Sauce, Curry Sauce, Korma Sauce, Tikka Masala Sauce
  1100: Truffle Paste
Oils, Sauces & Condiments / Dessert Sauces & Syrups: 150
  38: Custard
Oils, Sauces & Condiments / Dips & Spreads: 190
Oils, Sauces & Condiments / Dressings & Vinaigrettes: 120
Oils, Sauces & Condiments / Fermented Sauces & Pastes: 320
Oils, Sauces & Condiments / Herb Sauces & Pesto: 330
Oils, Sauces & Condiments / Jams, Sweet Spreads & Syrups: 170
Oils, Sauces & Condiments / Marinades & Basting Sauces: 90
  800: Liquid Smoke
Oils, Sauces & Condiments / Nut & Seed Butters & Pastes: 330
  110: Peanut Butter
  200: Tahini
  700: Pistachio Paste
Oils, Sauces & Condiments / Pasta & Pizza Sauces: 100
Oils, Sauces & Condiments / Pasta Sauces: 110
Oils, Sauces & Condiments / Pastes: 400
Oils, Sauces & Condiments / Salsas & Mexican Sauces: 170
Oils, Sauces & Condiments / Savoury Spreads: 260
  750: Anchovy Paste
Oils, Sauces & Condiments / Table Sauces & Condiments: 130
  50: Tomato Sauce
  85: Mayonnaise, Fruit Chutney, Barbecue Sauce, Gravy, Brown Sauce
  260: Dijon Mustard, English Mustard, Wholegrain Mustard, Hollandaise Sauce, Béarnaise Sauce, Prepared Horseradish
Oils, Sauces & Condiments / Vinegars & Acids: 160
  28: White Vinegar, Malt Vinegar
  70: Apple Cider Vinegar, Verjuice, Red Wine Vinegar, White Wine Vinegar
Pasta / Instant Noodles: 85
  200: Cup Noodles
Pasta / Pasta & Noodles: 50
  36: Macaroni, Spaghetti, Pasta, Penne, Fusilli, Pasta Shells
  140: Egg Noodles, Glass Noodles, Gluten-Free Pasta, Rice Noodles, Rice Vermicelli, Ramen Noodles, Soba Noodles, Somen Noodles, Udon Noodles, Pulse Pasta, Crispy Noodles, Shirataki Noodles
  180: Ravioli, Tortellini
Plant-Based & Meat Alternatives / Meat Alternatives: 210
Plant-Based & Meat Alternatives / Plant Proteins: 90
Plant-Based & Meat Alternatives / Soy Products & Tofu: 170
Prepared Foods / Frozen Desserts: 55
Prepared Foods / Ready Meals: 140
  55: Spaghetti in Tomato Sauce
  85: Butternut Soup, Celery Soup, Chicken Soup, Lentil Soup, Mushroom Soup, Onion Soup, Pea Soup, Tomato Soup, Vegetable Soup, Coleslaw, Potato Salad
  420: Sushi
Pulses & Legumes / Beans: 48
  95: Borlotti Beans, Cannellini Beans, Flageolet Beans, Lupin Beans, Marama Beans
Pulses & Legumes / Chickpeas: 45
Pulses & Legumes / Lentils: 55
  120: Beluga Lentils, Puy Lentils
Pulses & Legumes / Mixed & Split Pulses: 50
Pulses & Legumes / Soybeans & Edamame: 50
  140: Edamame
Rice / Rice: 60
  24: Rice, Broken Rice
  38: Brown Rice, Basmati Rice, Jasmine Rice
  110: Arborio Rice, Paella Rice, Black Rice, Red Rice, Sushi Rice, Microwave Rice, Savoury Rice
  260: Wild Rice, Wild Rice Mix
Seafood / Crab: 260
  110: Crab Stick
Seafood / Dried, Cured & Preserved Seafood: 420
  130: Fish Ball, Japanese Fish Cake, Pickled Fish, Kapenta, Dried Fish, Smoked Snoek
  260: Smoked Haddock, Kipper, Pickled Herring, Smoked Mackerel, Smoked Angelfish, Bokkom, Salt Cod
  900: Smoked Salmon, Gravlax, Anchovy Fillet, Dried Shrimp, Bonito Flakes
  2500: Dried Scallop
Seafood / Fish: 190
  75: Horse Mackerel, Mackerel, Sardine, Fish Bones, Whole Fish, Mullet, Snoek
  120: Hake, Basa, Tilapia, Seafood Mix, Fish Fillet
  420: Salmon, Tuna Steak, Halibut, Turbot, Swordfish, Black Cod, Monkfish, Trout
Seafood / Lobster: 850
Seafood / Prawns & Shrimp: 260
Seafood / Roe & Caviar: 1800
  400: Fish Roe, Lumpfish Roe
  15000: Caviar
Seafood / Seaweed & Sea Vegetables: 1400
  250: Seaweed Salad
Seafood / Shellfish & Molluscs: 200
  110: Mussel
  420: Oyster, Scallop, Snail
  1500: Abalone, Sea Cucumber, Sea Urchin
  3500: Squid Ink
Spices & Seasonings / Chilli Powders & Dried Chillies: 650
Spices & Seasonings / Gravy & Sauce Mixes: 170
Spices & Seasonings / Ground Spices: 600
  1400: Ground Cardamom, Mace, Sumac, Wasabi Powder, Filé Powder
  120000: Saffron
Spices & Seasonings / Pepper & Peppercorns: 900
Spices & Seasonings / Salt & Seasoning Salts: 180
  18: Salt
  250: Sea Salt Flakes
  2200: Truffle Salt
Spices & Seasonings / Spice & Seasoning Blends: 350
  900: Ras el Hanout, Shichimi Togarashi, Vadouvan, Za'atar, Quatre Épices, Furikake
Spices & Seasonings / Stock & Bouillon: 55
  240: Beef Stock Cube, Chicken Stock Cube, Fish Stock Cube, Mutton Stock Cube, Vegetable Stock Cube, Demi-Glace, Stock Concentrate
  900: Dashi Powder
Spices & Seasonings / Whole Spices & Seeds: 700
  200: Kokum, Dried Lime, Pomegranate Seed (Dried)
  1600: Cardamom, Black Cardamom, Star Anise, Cinnamon Stick, Mahleb
  7000: Mastic, Tonka Bean
  20000: Vanilla Pod
Supplements & Nutrition / Protein Powders: 420
Supplements & Nutrition / Supplements: 900
Sweets & Snacks / Chocolate & Confectionery: 230
  130: Marshmallow, Jelly Sweets, Boiled Sweets, Toffee, Peppermint Sweets
  1000: Chewing Gum
Sweets & Snacks / Desserts & Frozen Treats: 100
  55: Vanilla Ice Cream, Chocolate Ice Cream, Neapolitan Ice Cream, Strawberry Ice Cream, Mint Chocolate Ice Cream
  180: Cheesecake, Tiramisu, Chocolate Mousse, Vegan Ice Cream, Pistachio Ice Cream, Indian Sweets
Sweets & Snacks / Savoury Snacks: 190
  85: Maize Puffs, Popcorn
  450: Protein Bar, Parmesan Crisps, Pork Rinds
  1800: Seaweed Crisps
Vegetables / Beans, Pods & Peas: 90
Vegetables / Brassicas: 55
  18: Cabbage, Red Cabbage, Savoy Cabbage, Pointed Cabbage
  130: Long-Stem Broccoli, Sprouting Broccoli, Cavolo Nero, Kale, Mizuna, Tatsoi, Pak Choi
Vegetables / Corn & Maize: 40
  200: Baby Corn
Vegetables / Fruiting Vegetables: 50
  30: Tomato, Green Tomato
  90: Cherry Tomato, Okra, Tomatillo
Vegetables / Leafy Greens: 90
  45: Lettuce, Iceberg Lettuce, Swiss Chard, Morogo, Pumpkin Leaves, Cassava Leaves
  260: Rocket, Watercress, Lamb's Lettuce, Pea Shoots, Samphire, Sorrel
  500: Microgreens, Garden Cress
Vegetables / Onions & Garlic: 90
  18: Onion
  26: Red Onion
  160: Garlic, Spring Onion
  600: Black Garlic, Smoked Garlic, Wild Garlic, Garlic Chives
Vegetables / Peppers & Chillies: 75
  160: Chilli Pepper, Jalapeño, Serrano Chilli, Padrón Pepper
  350: Bird's Eye Chilli, Habanero Chilli, Scotch Bonnet Chilli
Vegetables / Root Vegetables: 45
  17: Potato, Carrot
  25: Sweet Potato, Beetroot, Baby Potato, Cassava
  140: Ginger, Galangal, Horseradish, Turmeric Root, Lotus Root, Burdock Root
  3500: Wasabi Root
Vegetables / Shoots, Stems & Bulbs: 90
  45: Celery
  180: Asparagus, White Asparagus, Alfalfa Sprouts, Palm Heart
Vegetables / Squash & Gourds: 40
  450: Courgette Flower
  17: Pumpkin, Butternut Squash, Hubbard Squash, Gem Squash
`;
