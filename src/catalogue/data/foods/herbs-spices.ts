export default `
ids 520-759

# Herbs / Fresh & Dried Herbs; 20 g packet; fridge

0520 Basil; leaf 0.5; sprig 2.5; cup chopped 42; cup leaves 24
  also Basil Leaf, Sweet Basil, Genovese Basil
0347 Coriander Leaf; 30 g bunch; sprig 2; cup chopped 30; cup leaves 16
  also Cilantro [regional], Coriander Leaves, Coriander [general], Fresh Coriander, Dhania Leaves, Chinese Parsley
  not Coriander Seed, Ground Coriander
0895 Oregano; leaf 0.2; sprig 1; cup chopped 40
0521 Parsley; 30 g bunch; sprig 1; cup chopped 60
  also Flat-Leaf Parsley, Flatleaf Parsley, Curly Parsley
1129 Rosemary; sprig 2; tbsp chopped 1.7
0522 Curry Leaf; leaf 0.2; sprig 2; cup 20
0523 Mixed Herb; tbsp chopped 3
  also Fresh Herbs, Herbs [general]

# Herbs / Fresh & Dried Herbs; 10 g jar; tsp 1

0524 Basil (Dried); tsp 0.7
0525 Oregano (Dried)
0526 Rosemary (Dried); tsp 1.2
0527 Bay Leaf; leaf 0.2; tsp crumbled 0.6
  also Dried Bay Leaf, Fresh Bay Leaf

# Spices & Seasonings / Ground Spices; 40 g jar; tsp 2.5

0528 Allspice; tsp 1.9
  also Ground Allspice, Pimento, Jamaica Pepper
0392 Cumin; tsp 2.1
  also Ground Cumin, Jeera Powder
0529 Ground Cinnamon; tsp 2.6
  also Cinnamon [general]
0530 Ground Coriander; tsp 1.8
  also Dhania Powder
0921 Paprika; tsp 2.3
  also Sweet Paprika, Hungarian Paprika
0531 Smoked Paprika; tsp 2.3
  also Pimenton, Spanish Paprika
0293 Chilli Powder; tsp 2.7
  also Mild Chilli Powder, Hot Chilli Powder

# Spices & Seasonings / Whole Spices & Seeds; 40 g jar

0532 Ajwain (Bishop's Weed); tsp 2.1
  also Ajwain, Carom Seed
0533 Cardamom; pod 0.25 (0.2/0.25/0.5); tsp 2
  also Cardamom Pod, Green Cardamom, Green Cardamom Pod, Elaichi
0534 Cloves; tsp 2.1
  also Whole Clove
  not Clove Oil
0348 Coriander Seed; tsp 1.8
  also Whole Coriander
  not Cilantro
0535 Cumin Seed; tsp 2.1
  also Jeera

# Spices & Seasonings / Spice & Seasoning Blends; 100 g jar; tsp 2.5

0536 All-Purpose Seasoning; tsp 4
0398 Curry Powder; tsp 2
  also Madras Curry Powder, Mild Curry Powder
2073 Salt and Pepper; tsp 5

# Spices & Seasonings / Pepper & Peppercorns; 50 g jar; tsp 2.3

1445 Pepper; tsp 2.3
  also Black Pepper, Ground Black Pepper, Cracked Black Pepper
  not Pepper Sauce, Pepper Jelly
1257 White Pepper; tsp 2.4
  also Ground White Pepper

# Spices & Seasonings / Salt & Seasoning Salts; 500 g packet; tsp 6

1444 Salt; cup 292
  also Table Salt, Fine Salt, Sea Salt, Fine Sea Salt, Cooking Salt, Iodised Salt
  not Bath Salt, Salt Substitute

# Spices & Seasonings / Chilli Powders & Dried Chillies; 50 g jar; tsp 2.5

# Spices & Seasonings / Gravy & Sauce Mixes; 50 g packet

# Herbs / Flowers & Botanicals; 20 g packet; cup 15
`;
