export default `
ids 960-1119

# Baking & Bakery / Breads, Rolls & Buns

0161 Bread; sold as 1 each packet; 700 g loaf; slice 35 (25/50); loaf 700
  also Sliced Bread, Sandwich Bread, Crusty Bread
  not Bread Pudding, Bread Knife
1251 White Bread; 700 g loaf; slice 35; loaf 700
  also White Sandwich Bread
0960 Brötchen; 300 g packet; each 60; half 30
  also Bread Roll, White Roll, Crusty Roll
  note The crisp white rolls of every Namibian bakery.
0961 Bagel; 450 g packet; each 100; half 50

# Baking & Bakery / Bread & Flatbread

0170 Brown Bread; sold as 1 each packet; 700 g loaf; slice 35; loaf 700
  also Brown Sandwich Bread

# Baking & Bakery / Flatbreads, Wraps & Shells; 300 g packet

0982 Pita Bread; each 60; half 30
  also Pita, Pitta Bread, Pitta
1226 Tortilla; each 45 (30/70)
  also Flour Tortilla, Wrap, Tortilla Wrap

# Baking & Bakery / Breadcrumbs & Coatings; 250 g packet

0163 Breadcrumbs; cup dried 108; cup fresh 45
  also White Breadcrumbs, Bread Crumbs, Dried Breadcrumbs

# Baking & Bakery / Biscuits, Cookies & Crackers; 200 g packet

0365 Crackers; each 6; cup crushed 80
  also Cream Crackers, Savoury Crackers

# Baking & Bakery / Cakes & Quick Breads; 300 g packet

# Baking & Bakery / Doughs, Pastry & Pizza Bases; 400 g packet; freezer
`;
