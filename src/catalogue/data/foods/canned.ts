export default `
ids 2440-2569

# Canned, Jarred & Preserved / Canned Tomatoes

0311 Chopped Tomato; 250 g punnet; or 410 g tin; can 400; tin 410 (410/410); cup 240
  also Canned Chopped Tomato, Tinned Chopped Tomato, Diced Tomato, Canned Tomato, Canned Diced Tomato, Tinned Tomato
1218 Tomato Paste; 115 g tin; tbsp 16
  also Tomato Purée, Tomato Concentrate

# Canned, Jarred & Preserved / Canned Legumes; 410 g tin

0061 Baked Beans; can 410; cup 254
  also Beans in Tomato Sauce

# Canned, Jarred & Preserved / Canned Fish & Seafood; 170 g tin

0207 Canned Tuna; can 170; drained can 120; cup 154
  also Tuna [general], Tinned Tuna, Tuna in Water, Tuna in Oil

# Canned, Jarred & Preserved / Jams & Preserves; 450 g jar; cup 320

2440 Apricot Jam

# Canned, Jarred & Preserved / Pickles, Relishes & Brined Foods; 400 g jar

2441 Achaar; cup 250
  also Atchar, Achar, Mango Atchar
0968 Pickles; each 65; slice 7; cup sliced 155
  also Gherkins, Pickled Cucumber, Dill Pickle

# Canned, Jarred & Preserved / Canned Fruit; 410 g tin; can 410; drained can 250; cup 245

# Canned, Jarred & Preserved / Canned Vegetables; 410 g tin; can 410; drained can 250; cup 170

# Canned, Jarred & Preserved / Jams, Preserves & Fruit Spreads; 450 g jar; cup 320

# Canned, Jarred & Preserved / Fermented & Preserved Foods; 400 g jar
`;
