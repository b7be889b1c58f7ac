export default `
ids 300-429

# Fruit / Pome Fruit; 1 kg bag; fridge

0035 Apple; each 180 (100/160/250); cup chopped 125; cup sliced 110
  also Eating Apple, Green Apple, Red Apple, Granny Smith Apple, Gala Apple, Golden Delicious Apple, Fuji Apple
  not Apple Pie, Apple Strudel

# Fruit / Apples & Pears; 1 kg bag; fridge

# Fruit / Citrus; 1 kg bag; fridge

0734 Lemon; each 100 (60/150); slice 8; wedge 15; juice of 1 45 ml; zest of 1 6
  also Unwaxed Lemon
  not Lemon Squash
0300 Lime; each 67; slice 6; wedge 10; juice of 1 30 ml; zest of 1 4
0886 Orange; each 150 (100/200); slice 15; wedge 20; juice of 1 80 ml; zest of 1 10; cup segments 180
  also Navel Orange, Valencia Orange
  not Orange Squash

# Fruit / Berries; 125 g punnet; fridge

0301 Blueberry; each 1.4; cup 148
0302 Strawberry; 250 g punnet; each 12 (7/18); cup sliced 166; cup whole 144
0303 Raspberry; each 2; cup 123

# Fruit / Stone Fruit; 500 g punnet; fridge

# Fruit / Tropical Fruit; 1 kg bag

0053 Avocado; 500 g packet; each 170 (130/230); half 85; slice 12; cup mashed 230; cup sliced 146
  also Avocado Pear, Hass Avocado, Avo
0068 Banana; each 120 (101/118/136); cup mashed 225; cup sliced 150
  not Banana Bread, Banana Chips
0304 Nara Fruit; 1 kg piece; each 1000; cup chopped 170
  also Nara Melon
  note Spiny melon of the Namib dunes; its seeds are eaten, too.

# Fruit / Melons; 2 kg piece

# Fruit / Rhubarb; 500 g bunch; fridge

0305 Rhubarb; each 51; stalk 51; stick 51; cup chopped 122
`;
