export default `
ids 1440-1669

# Dairy & Eggs / Milk; 1 litre carton; fridge; cup 244

0816 Milk
  also Whole Milk, Full Cream Milk, Full-Fat Milk, Fresh Milk, Cow's Milk
  not Milk Tart, Milk Stout, Body Milk
0470 Evaporated Milk; 380 ml tin; pantry; cup 252
  also Ideal Milk

# Dairy & Eggs / Milk & Dairy; 1 litre carton; fridge; cup 240

0023 Almond Milk
  also Unsweetened Almond Milk

# Dairy & Eggs / Plant-Based Milk & Dairy Alternatives; 1 litre carton; fridge; cup 240

1440 Soy Milk; cup 243
  also Soya Milk

# Dairy & Eggs / Cream & Cultured Dairy; 250 ml carton; fridge; cup 240

1441 Cream; cup liquid 240 ml; cup spoonable 245/123/61/15/5
  also Fresh Cream, Pouring Cream, Single Cream, Light Cream, Whipping Cream
  not Cream Cheese, Sour Cream, Hand Cream, Shaving Cream
1447 Double Cream; cup 238
  also Heavy Cream, Heavy Whipping Cream, Thick Cream
1442 Crème Fraîche; 250 g tub; cup 240
1443 Sour Cream; 250 g tub; cup 230
  also Soured Cream

# Dairy & Eggs / Cheese; 250 g packet; fridge; cup grated 113

1446 Asiago; cup grated 100
  also Asiago Cheese
0256 Cheddar; slice 25; cup grated 113; cup diced 132
  also Cheddar Cheese, Mature Cheddar, Sharp Cheddar, White Cheddar, Yellow Cheddar, Cheese [general]
  not Cheese Cake
0372 Cream Cheese; 250 g tub; cup 230
  also Full-Fat Cream Cheese, Plain Cream Cheese

# Dairy & Eggs / Butter & Dairy Fats; 500 g block; fridge

0189 Butter; stick 113; cup 227
  also Unsalted Butter, Salted Butter
  not Body Butter, Butter Chicken

# Dairy & Eggs / Yoghurt & Kefir; 1 kg tub; fridge; cup 245

0985 Plain Yoghurt
  also Yoghurt [general], Natural Yoghurt
2005 Flavoured Yoghurt
  also Fruit Yoghurt, Fruit Yogurt [flavour], Flavored Yoghurt

# Dairy & Eggs / Eggs; 6 each box; in each; fridge

0459 Egg; 12 each carton; each 50
  also Large Eggs, Free Range Eggs, Hen's Egg
  not Egg Mayonnaise
0728 Large Egg; 12 each carton; each 57
0505 Free Range Egg; 12 each carton; each 50
0447 Duck Egg; each 70
1054 Quail Egg; 12 each box; each 9
0901 Ostrich Egg; 1 each box; each 1400
1646 Egg White; each 33; cup 243
  also Free Range Egg White
1647 Egg Yolk; each 17; cup 243
  also Free Range Egg Yolk
`;
