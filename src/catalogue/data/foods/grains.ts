export default `
ids 1170-1349

# Pasta / Instant Noodles; 75 g packet

1170 2 Minute Noodles Beef; each 75; packet 75

# Pasta / Pasta & Noodles; 500 g packet

0931 Pasta; cup 100; cup cooked 140
  also Dried Pasta, Pasta Shapes
1415 Spaghetti; cup broken 91; cup cooked 140
1171 Penne; cup 95; cup cooked 107
  also Penne Rigate
0729 Lasagne Sheets; each 20; sheet 20
  also Lasagne, Lasagna, Lasagna Noodle, Lasagna Sheet

# Rice / Rice; 1 kg packet

1098 Rice; cup 185/93/46; cup cooked 158
  also White Rice, Long Grain Rice, Long-Grain White Rice
  not Rice Pudding
1172 Basmati Rice; cup dry 180/90/45
  also Basmati, White Basmati Rice
0002 10-Minute Wholegrain Rice; cup 185/93/46

# Cereals & Breakfast / Breakfast Cereals; 500 g box

1173 All Bran; cup 62
  also Bran Flakes, Bran Cereal
0248 Cereal; cup 35
  also Breakfast Cereal
0351 Corn Flakes; cup 28
  also Cornflakes
1101 Rice Cereal; cup 28
  also Puffed Rice Cereal, Crisped Rice Cereal

# Cereals & Breakfast / Oats & Oat Cereals; 1 kg packet

0876 Oats; cup 81
  also Rolled Oats, Porridge Oats, Oatmeal, Old-Fashioned Oats, Quick Oats, Jumbo Oats

# Cereals & Breakfast / Granola & Muesli; 500 g packet

0850 Muesli; cup 85

# Grains & Starches / Whole Grains; 500 g packet

# Grains & Starches / Maize & Corn Products; 1 kg packet
`;
