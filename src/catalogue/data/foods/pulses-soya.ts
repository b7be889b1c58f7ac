export default `
ids 1350-1439

# Pulses & Legumes / Beans; 500 g packet

1350 Adzuki Beans; cup 197; cup cooked 230
  also Azuki Beans, Aduki Beans
0123 Black Beans; cup 194; cup cooked 172; can 240
  also Turtle Beans, Black Turtle Beans

# Pulses & Legumes / Lentils; 500 g packet

0744 Lentils; cup 192; cup cooked 198; can 240
  also Brown Lentils, Green Lentils
  not Lentil Soup

# Pulses & Legumes / Chickpeas; 500 g packet

0289 Chickpeas; 400 g tin; cup cooked, drained 165; cup dry 200/100/50; can 250 (240/260); tin 250 (240/260)
  also Garbanzo Beans, Garbanzos, Chana, Canned Chickpeas, Tinned Chickpeas

# Pulses & Legumes / Mixed & Split Pulses; 500 g packet

# Pulses & Legumes / Soybeans & Edamame; 500 g packet

# Plant-Based & Meat Alternatives / Soy Products & Tofu; 300 g packet; fridge

# Plant-Based & Meat Alternatives / Meat Alternatives; 300 g packet; freezer

# Plant-Based & Meat Alternatives / Plant Proteins; 250 g packet
`;
