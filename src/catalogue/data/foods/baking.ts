export default `
ids 760-959

# Baking & Bakery / Flours & Starches; 500 g packet

0001 00 Flour; cup 116
0017 All-Purpose Flour; cup dry 125; cup dry powder 125/62/31/8/3
  also Flour [general], Plain Flour, White Flour, Plain White Flour, Unbleached Flour, AP Flour, Cake Wheat Flour
0760 Bread Flour; 1 kg packet; cup 127
  also Strong White Flour, White Bread Flour, Strong Flour, Strong Bread Flour
0761 Brown Rice Flour; cup 158
0355 Cornflour; cup 128
  also Cornstarch, Corn Starch, Maizena Starch
0781 Maize Meal; 1 kg packet; cup 157
  also Mielie Meal, Mealie Meal, White Maize Meal, Pap Meal
  not Cornstarch

# Baking & Bakery / Yeast, Raising Agents & Starters; 200 g tub

0064 Baking Powder; tsp powder 4
  not Baking Soda, Baking Soda [never], Bicarbonate of Soda
0065 Baking Soda; tsp 4.6
  also Bicarbonate Of Soda, Bicarb, Sodium Bicarbonate
  not Washing Soda

# Baking & Bakery / Sugars, Sweeteners & Syrups; 500 g packet

1410 White Sugar; 1 kg packet; cup 200
  also Sugar [general], Granulated Sugar, Table Sugar
  not Sugar Substitute
0176 Brown Sugar; cup granulated/powdered 200/100/50/12/4; cup loose 200/100/50/13/4; cup packed 220
  also Light Brown Sugar, Soft Brown Sugar, Soft Light Brown Sugar
0661 Icing Sugar; cup 120
  also Confectioners Sugar, Powdered Sugar
1629 Maple Syrup; 250 ml bottle; cup 315
  also Pure Maple Syrup

# Baking & Bakery / Chocolate & Cocoa; 100 g packet

0762 Milk Chocolate; square 5; cup chopped 170

# Baking & Bakery / Setting Agents & Thickeners; 50 g packet

# Baking & Bakery / Icings, Decorations & Colouring; 100 g jar

# Baking & Bakery / Extracts & Flavourings; 40 ml bottle; tsp 4.3

# Baking & Bakery / Malt & Extracts; 500 g jar; cup 340
`;
