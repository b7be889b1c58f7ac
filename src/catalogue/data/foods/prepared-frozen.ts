export default `
ids 2900-2999

# Prepared Foods / Ready Meals; 400 g packet; fridge

0052 Aspic; sold as 1 each packet; 400 g tub; cup 240

# Frozen Foods / Frozen Vegetables; 500 g packet; freezer

0519 Frozen Peas; cup 134
  also Petits Pois, Frozen Petits Pois

# Frozen Foods / Frozen Fruit; 500 g packet; freezer

# Frozen Foods / Frozen Meat Products; 500 g packet; freezer

# Spices & Seasonings / Stock & Bouillon; 1 litre carton; cup 240

0282 Chicken Stock
  also Chicken Broth, Stock [general]
1380 Vegetable Stock
  also Vegetable Broth
2900 Ramen Broth; 500 ml carton

# Supplements & Nutrition / Protein Powders; 1 kg tub; cup 120

# Supplements & Nutrition / Supplements; 250 g tub; tbsp 10
`;
