interface KitchenRecipe {
  readonly title: string;
  readonly category: string;
  readonly servings: number;
  readonly minutes: number;
  /** A file beside this one. Most recipes have no photo, as in any kitchen. */
  readonly picture?: string;
  readonly ingredients: string;
  readonly method: string;
  readonly notes?: string;
}

/** What the household cooks, as its people would write it down. */
export const RECIPES: readonly KitchenRecipe[] = [
  {
    title: "Lemon and garlic roast chicken",
    category: "Mains",
    servings: 4,
    minutes: 90,
    ingredients: `
      1 kg whole chicken
      1 lemon
      4 cloves garlic
      600 g potatoes
      2 tbsp olive oil
      1 tsp dried thyme
      1 tsp salt`,
    method: `
      Heat the oven to 200 °C. Rub the chicken with oil, salt and thyme, and put the halved lemon inside.
      Cut the potatoes into wedges and spread them around the chicken with the garlic.
      Roast for 1 hour 15 minutes, until the juices run clear. Rest for 10 minutes before carving.`,
    notes: "Gran's Sunday chicken. Keep the bones for soup.",
  },
  {
    title: "Slow-roasted tomato soup",
    category: "Soups",
    servings: 4,
    minutes: 70,
    picture: "soup.webp",
    ingredients: `
      800 g tomatoes
      1 onion
      4 cloves garlic
      200 g potatoes
      2 tbsp olive oil
      1 tsp paprika
      1 tsp salt`,
    method: `
      Roast the halved tomatoes, onion and garlic with the oil at 180 °C for 45 minutes.
      Simmer the diced potatoes in 700 ml water until soft.
      Blend everything together and season with paprika and salt.`,
  },
  {
    title: "Cottage pie",
    category: "Mains",
    servings: 4,
    minutes: 75,
    ingredients: `
      600 g beef mince
      1 kg potatoes
      2 carrots
      1 onion
      150 g frozen peas
      2 tbsp tomato paste
      50 g butter`,
    method: `
      Brown the mince with the chopped onion and carrots, then stir in the tomato paste and a cup of water.
      Simmer for 20 minutes and add the peas.
      Boil and mash the potatoes with the butter, spread the mash over the mince and bake at 200 °C until golden.`,
  },
  {
    title: "Lentil and tomato curry",
    category: "Mains",
    servings: 4,
    minutes: 40,
    picture: "curry.webp",
    ingredients: `
      300 g brown lentils
      400 g canned tomatoes
      400 ml coconut milk
      1 onion
      3 cloves garlic
      1 tbsp curry powder
      300 g rice`,
    method: `
      Fry the chopped onion and garlic, add the curry powder and stir for a minute.
      Add lentils, tomatoes, coconut milk and a cup of water. Simmer for 30 minutes.
      Serve with the rice.`,
    notes: "Our Monday dinner. Freezes well.",
  },
  {
    title: "Macaroni cheese with peas",
    category: "Mains",
    servings: 4,
    minutes: 30,
    ingredients: `
      400 g macaroni
      250 g cheddar
      40 g butter
      3 tbsp all-purpose flour
      250 ml milk
      150 g frozen peas`,
    method: `
      Boil the macaroni and add the peas for the last 2 minutes.
      Melt the butter, stir in the flour, then the milk a little at a time until the sauce is smooth.
      Melt the cheese in the sauce and fold everything together.`,
  },
  {
    title: "Chicken and pepper stir-fry",
    category: "Mains",
    servings: 4,
    minutes: 25,
    ingredients: `
      600 g chicken thighs
      2 green bell peppers
      1 onion
      2 tbsp soy sauce
      1 tbsp honey
      2 tsp grated ginger
      300 g rice`,
    method: `
      Cook the rice.
      Fry the sliced chicken over high heat, then the peppers, onion and ginger.
      Stir in soy sauce and honey and let it bubble until sticky.`,
  },
  {
    title: "Creamy mushroom pasta",
    category: "Mains",
    servings: 4,
    minutes: 25,
    ingredients: `
      400 g spaghetti
      300 g mushrooms
      150 g plain yoghurt
      2 cloves garlic
      1 tbsp olive oil`,
    method: `
      Boil the spaghetti and keep a cup of its water.
      Fry the sliced mushrooms with the garlic until brown.
      Stir in the yoghurt, the pasta and enough of the water to make a sauce.`,
  },
  {
    title: "Fish pie with a potato crust",
    category: "Mains",
    servings: 4,
    minutes: 60,
    ingredients: `
      600 g hake fillets
      1 kg potatoes
      200 g frozen peas
      50 g butter
      2 tbsp all-purpose flour`,
    method: `
      Poach the fish for 8 minutes and flake it.
      Make a sauce of butter, flour and a cup of the poaching water. Add the fish and the peas.
      Cover with mashed potatoes and bake at 200 °C for 25 minutes.`,
  },
  {
    title: "Bobotie with yellow rice",
    category: "Mains",
    servings: 4,
    minutes: 75,
    ingredients: `
      600 g beef mince
      2 eggs
      200 ml milk
      1 onion
      1 tbsp curry powder
      3 tbsp apricot jam
      300 g rice
      1 tsp turmeric`,
    method: `
      Fry the onion with the curry powder, add the mince and brown it. Stir in the jam.
      Press the mince into a dish, pour over the eggs beaten with the milk, and bake at 180 °C for 40 minutes.
      Cook the rice with the turmeric.`,
    notes: "Less jam for Thomas.",
  },
  {
    title: "Spaghetti with tomato and basil",
    category: "Mains",
    servings: 4,
    minutes: 20,
    picture: "pasta.webp",
    ingredients: `
      400 g spaghetti
      400 g canned tomatoes
      3 cloves garlic
      20 g fresh basil
      2 tbsp olive oil`,
    method: `
      Warm the garlic in the oil, add the tomatoes and simmer for 15 minutes.
      Toss with the spaghetti and the torn basil.`,
  },
  {
    title: "Chickpea and spinach curry",
    category: "Mains",
    servings: 4,
    minutes: 40,
    ingredients: `
      600 g chickpeas
      300 g spinach
      400 g canned tomatoes
      1 onion
      1 tbsp curry powder
      300 g rice`,
    method: `
      Fry the onion with the curry powder, add tomatoes and chickpeas and simmer for 20 minutes.
      Stir in the spinach until it wilts. Serve with rice.`,
  },
  {
    title: "Potato and leek bake",
    category: "Mains",
    servings: 4,
    minutes: 55,
    ingredients: `
      1 kg potatoes
      3 leeks
      250 ml cream
      150 g cheddar`,
    method: `
      Slice the potatoes and leeks thinly and layer them in a dish.
      Pour over the cream, scatter the cheese and bake at 180 °C for 45 minutes.`,
  },
  {
    title: "Prawn and pea paella",
    category: "Mains",
    servings: 4,
    minutes: 45,
    picture: "paella.webp",
    ingredients: `
      400 g prawns
      300 g rice
      200 g frozen peas
      1 red bell pepper
      1 onion
      1 tsp turmeric
      1 lemon`,
    method: `
      Fry the onion and pepper, stir in rice and turmeric and add 800 ml water.
      Simmer without stirring for 18 minutes. Lay prawns and peas on top for the last 5.
      Serve with lemon.`,
  },
  {
    title: "Spaghetti carbonara",
    category: "Mains",
    servings: 4,
    minutes: 20,
    ingredients: `
      400 g spaghetti
      200 g bacon
      4 eggs
      100 g parmesan
      1 tsp black pepper`,
    method: `
      Fry the bacon until crisp.
      Beat the eggs with the cheese and pepper.
      Off the heat, toss the hot spaghetti with the bacon, the eggs and a splash of its water.`,
  },
  {
    title: "Beef tacos with pickled onion",
    category: "Mains",
    servings: 4,
    minutes: 30,
    ingredients: `
      500 g beef mince
      12 tortillas
      20 g fresh coriander
      1 onion
      50 ml white vinegar
      1 tsp ground cumin
      2 tomatoes`,
    method: `
      Slice the onion thinly and leave it in the vinegar.
      Brown the mince with the cumin.
      Fill the warm tortillas with mince, tomato, onion and coriander.`,
  },
  {
    title: "Chicken pot pie",
    category: "Mains",
    servings: 4,
    minutes: 70,
    ingredients: `
      600 g chicken thighs
      1 sheet puff pastry
      200 ml cream
      2 carrots
      150 g frozen peas
      1 onion`,
    method: `
      Fry the chicken with the onion and carrots, add the cream and the peas and simmer for 15 minutes.
      Cover with the pastry and bake at 200 °C for 30 minutes.`,
  },
  {
    title: "Lamb and barley stew",
    category: "Mains",
    servings: 6,
    minutes: 120,
    ingredients: `
      1 kg stewing lamb
      200 g pearl barley
      2 leeks
      3 carrots
      500 g potatoes
      2 bay leaves`,
    method: `
      Brown the lamb, cover it with water and add the bay leaves. Simmer for an hour.
      Add barley and vegetables and cook for another 45 minutes.`,
  },
  {
    title: "Warm lentil and beetroot salad",
    category: "Salads",
    servings: 4,
    minutes: 35,
    picture: "salad.webp",
    ingredients: `
      300 g brown lentils
      400 g beetroot
      100 g feta
      2 tbsp olive oil
      1 lemon`,
    method: `
      Boil the lentils and the beetroot separately until tender.
      Toss with oil and lemon juice, and crumble over the feta.`,
  },
  {
    title: "Green pepper omelette",
    category: "Breakfast",
    servings: 2,
    minutes: 15,
    picture: "omelette.webp",
    ingredients: `
      4 eggs
      1 green bell pepper
      50 g cheddar
      1 tbsp butter`,
    method: `
      Soften the sliced pepper in the butter.
      Pour in the beaten eggs, scatter the cheese and fold when just set.`,
  },
  {
    title: "Buttermilk pancakes",
    category: "Breakfast",
    servings: 4,
    minutes: 20,
    picture: "pancakes.webp",
    ingredients: `
      250 g all-purpose flour
      400 ml buttermilk
      2 eggs
      2 tsp baking powder
      30 g butter`,
    method: `
      Whisk everything but the butter into a thick batter.
      Fry spoonfuls in the butter, 2 minutes on each side.`,
  },
  {
    title: "Cinnamon oat porridge",
    category: "Breakfast",
    servings: 2,
    minutes: 10,
    ingredients: `
      100 g rolled oats
      1 apple
      1 tsp ground cinnamon
      2 tbsp honey`,
    method: `
      Simmer the oats in 500 ml water for 5 minutes.
      Grate in the apple and finish with cinnamon and honey.`,
  },
  {
    title: "Lemon yoghurt cake",
    category: "Baking",
    servings: 8,
    minutes: 60,
    ingredients: `
      250 g all-purpose flour
      200 g white sugar
      200 g plain yoghurt
      120 ml sunflower oil
      3 eggs
      1 lemon
      2 tsp baking powder`,
    method: `
      Whisk eggs and sugar, then yoghurt, oil and lemon zest. Fold in the flour and baking powder.
      Bake at 170 °C for 45 minutes.`,
  },
];
