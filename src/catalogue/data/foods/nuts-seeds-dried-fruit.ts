export default `
ids 430-519

# Nuts, Seeds & Dried Fruit / Nuts; 100 g packet

0430 Mixed Nuts; cup 137
  also Nuts [general]
0431 Almond; each 1.2; cup whole 143; cup flaked 92
  also Whole Almonds, Flaked Almonds, Sliced Almonds, Slivered Almonds, Blanched Almonds

# Nuts, Seeds & Dried Fruit / Seeds; 100 g packet

0432 Sesame Seed; cup 144
  also White Sesame Seed, Black Sesame Seed

# Nuts, Seeds & Dried Fruit / Dried Fruit; 250 g packet

0433 Raisins; cup 145
`;
