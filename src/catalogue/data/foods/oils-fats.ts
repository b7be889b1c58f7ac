export default `
ids 1120-1169

# Oils & Fats / Cooking Oils; 750 ml bottle; cup 218

1307 Olive Oil; 500 ml bottle; cup 216
  also Extra Virgin Olive Oil, Extra-Virgin Olive Oil, Virgin Olive Oil, Light Olive Oil
1313 Sunflower Oil
  also Oil [general], Vegetable Oil, Cooking Oil, Frying Oil, Neutral Oil
  not Bath Oil, Baby Oil, Essential Oil

# Oils & Fats / Cooking Fats & Shortening; 500 g tub; fridge

1289 Margarine; cup 227
  also Baking Margarine, Soft Margarine
1120 Ghee Spray; 300 ml tin; pantry; cup 218

# Oils & Fats / Flavoured & Finishing Oils; 250 ml bottle; cup 218
`;
