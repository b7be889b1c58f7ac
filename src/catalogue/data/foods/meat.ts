export default `
ids 1670-1839

# Meat / Beef; fridge

0087 Beef Broth; in ml; 500 g tray
  also Beef Bouillon

# Meat, Poultry & Deli / Beef; 500 g tray; fridge

0089 Beef Chuck; cup diced 150
  also Chuck Steak, Stewing Beef, Stewing Steak, Braising Steak, Beef [general], Beef Stew Meat
0094 Beef Mince; cup 225
  also Ground Beef, Minced Beef, Lean Mince, Hamburger Meat, Mince [general]
0101 Beef Steak; each 225; steak 225
  also Steak [general]

# Meat, Poultry & Deli / Beef Cuts; 500 g packet; fridge

2108 Beef Strips; added 2026-09-05; cup 150
  also Stir-Fry Beef
  note Lean beef cut into strips for stir-fries and stroganoff.

# Meat, Poultry & Deli / Pork; 500 g tray; fridge

1005 Pork Chop; each 200; chop 200
  also Pork Loin Chop, Pork Rib Chop

# Meat, Poultry & Deli / Lamb & Mutton; 500 g tray; fridge

# Meat, Poultry & Deli / Game & Venison; 500 g tray; fridge

# Meat, Poultry & Deli / Offal; 500 g tray; fridge
`;
