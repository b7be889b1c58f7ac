export default `
ids 2570-2789

# Beverages / Water & Mixers; 500 ml bottle; cup 237

1244 Water; never stocked
  also Tap Water, Boiling Water, Ice Water, Bottled Water, Mineral Water, Still Water, Cold Water, Warm Water, Hot Water
2570 Ice; never stocked; 1 kg bag; each 25; cube 25; cup 140
  also Ice Cube, Crushed Ice
  not Ice Lolly
2576 Sparkling Water; 500 ml bottle; 1 litre bottle
  also Soda Water, Club Soda, Seltzer, Carbonated Water

# Beverages / Juices; 1 litre carton; cup 248

0039 Apple Juice; sold as 500 ml bottle; 1 kg bag
2571 Lemon Juice; 500 ml bottle; fridge; cup 244
0890 Orange Juice; fridge
  also Fresh Orange Juice

# Beverages / Coffee & Cocoa; 200 g jar

0665 Instant Coffee; tsp 1
  also Instant Coffee Granules, Coffee Granules, Instant Coffee Powder

# Beverages / Tea; 100 g box

1123 Rooibos Tea; each 2.5; bag 2.5; tsp 1
  also Rooibos, Red Bush Tea, Rooibos Tea Bag

# Beverages / Wine & Fortified Wine; 750 ml bottle; glass 150; bottle 750; cup 235

2572 Albariño
2573 Dry White Wine; glass 240 (240/240); bottle 750 (750/750)
  also White Wine
2574 Red Wine
  also Dry Red Wine

# Beverages / Beer & Cider; 330 ml bottle; bottle 330; can 330; cup 237

2575 Beer
  also Lager, Pale Ale

# Beverages / Spirits & Liqueurs; 750 ml bottle; shot 25; bottle 750; cup 225

# Beverages / Cocktail Ingredients, Aperitifs & Bitters; 750 ml bottle; bottle 750; cup 235

# Beverages / Soft Drinks & Mixers; 330 ml can; 1 litre bottle; can 330; cup 240

# Beverages / Cordials & Concentrates; 750 ml bottle; cup 290

# Beverages / Drink Powders; 250 g tin; cup 120
`;
