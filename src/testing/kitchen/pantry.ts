/** What a household of four has at home, by how much of it is left. */
export const PANTRY = {
  enough: `
    2 kg all-purpose flour
    1 kg white sugar
    500 g brown sugar
    500 g salt
    60 g black pepper
    2 kg rice
    1 kg spaghetti
    500 g macaroni
    750 g rolled oats
    500 g brown lentils
    800 g chickpeas
    800 g canned tomatoes
    400 ml coconut milk
    750 ml sunflower oil
    500 ml olive oil
    350 ml white vinegar
    250 ml soy sauce
    300 g honey
    400 g mayonnaise
    200 g tomato paste
    70 g curry powder
    40 g ground cumin
    40 g paprika
    30 g turmeric
    20 g dried oregano
    20 g dried thyme
    40 g ground cinnamon
    100 g baking powder
    80 g vegetable stock powder
    1.5 kg onions
    90 g garlic
    80 g ginger
    2.5 kg potatoes
    900 g carrots
    800 g tomatoes
    500 g green peppers
    300 g lemons
    800 g apples
    12 eggs
    250 g butter
    400 g cheddar
    500 g plain yoghurt
    800 g chicken thighs
    700 g beef mince
    800 g frozen peas
    1 kg whole chicken
  `,
  low: `
    300 ml milk
    80 g spinach
    60 g parmesan
    100 g raisins
    150 g red lentils
    40 ml vanilla essence
    120 g bananas
  `,
  usedUp: `
    bread
    cream
    bacon
    mushrooms
    fresh parsley
    fresh coriander
    fresh basil
    hake
    apricot jam
    leeks
    strawberries
    ground coffee
  `,
} as const;
