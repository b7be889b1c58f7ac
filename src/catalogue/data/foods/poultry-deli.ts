export default `
ids 1840-2009

# Meat, Poultry & Deli / Chicken Cuts; 500 g tray; fridge

1840 Whole Chicken; 1 kg bag; each 1500; whole bird 1500
  also Chicken [general], Roasting Chicken, Broiler Chicken
  not Chicken Soup, Chicken Spice, Chicken Feed
0276 Chicken Breast; each 170 (120/230); breast 170; half 170; fillet 170; cup cooked 140
  also Chicken Breast Fillet, Chicken Breast Half
1841 Chicken Thigh; each 130; thigh 130; cup cooked 140
  also Chicken Thigh Fillet

# Meat, Poultry & Deli / Prepared Chicken; 500 g packet; freezer

2104 Chicken Nuggets; added 2026-09-05; each 17

# Meat, Poultry & Deli / Cured & Deli Meats; 200 g packet; fridge

0060 Bacon; rasher 25; slice 25; cup chopped 140
  also Streaky Bacon, Back Bacon, Smoked Bacon
0626 Ham; slice 28; cup diced 135
  also Cooked Ham, Gammon Ham, Sliced Ham
1842 Beef Tongue (Pickled); 250 g packet; slice 28

# Meat, Poultry & Deli / Sausages & Processed Meat; 500 g packet; fridge

1012 Pork Sausage; each 70; sausage 70; link 70
  also Breakfast Sausage, Pork Banger, Sausage [general]

# Meat, Poultry & Deli / Turkey & Duck; 500 g tray; fridge

# Meat, Poultry & Deli / Processed Poultry; 500 g packet; freezer

# Meat, Poultry & Deli / Deli & Cooked Poultry; 250 g packet; fridge

# Meat, Poultry & Deli / Pâtés, Terrines & Meat Spreads; 125 g tub; fridge; cup 220

# Meat, Poultry & Deli / Prepared Meat; 500 g packet; fridge
`;
