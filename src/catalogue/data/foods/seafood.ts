export default `
ids 2010-2199

# Seafood / Fish; 400 g packet; fridge

0491 Fish Fillet; each 150; fillet 150; cup flaked 136
  also White Fish Fillet, White Fish, Fish [general]
  not Fish Finger, Fish Cake, Fish Food

# Seafood / Prawns & Shrimp; 500 g packet; freezer

# Seafood / Crab; 500 g packet; freezer

2010 Blue Crab; each 130; cup meat 135

# Seafood / Shellfish & Molluscs; 500 g packet; freezer

2011 Abalone; each 100
  also Perlemoen, Paua

# Seafood / Lobster; 500 g packet; freezer

# Seafood / Roe & Caviar; 50 g jar; fridge; tbsp 16

# Seafood / Dried, Cured & Preserved Seafood; 100 g packet; fridge

# Seafood / Seaweed & Sea Vegetables; 25 g packet
`;
