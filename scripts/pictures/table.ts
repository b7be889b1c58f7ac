/**
 * Which picture an ingredient gets. A row is a drawing (an emoji of the picture package or a shape of drawing/shapes.ts),
 * a colour where its own won't do, and the names that it stands for. The last words of an ingredient's name decide, and
 * longer names win: to mend a wrong picture, add the whole name to the row of the right one. Names after a "/" are
 * shelves of the catalogue, for ingredients that no other row knows. A vessel shows the food that it holds beside it, and
 * takes its colour unless the row has one.
 */
export const PICTURES = `
# Fruit
🍎: apple, apple cider, apple butter
🍏 #c8d44a: marula, marula fruit, crab apple
🍐: pear, chayote
🍐 #e0b060: asian pear
🍐 #f0cc3a: quince
🍋: lemon, yuzu, verjuice
🍋 #7fbf3a: lime, calamansi
🍊: mandarin, orange, naartjie, peel
🍊 #e0502f: blood orange
🍊 #ff8a70: grapefruit
🍊 #c9d860: pomelo
🍑: peach, nectarine
plum #ffa73a: apricot, loquat, bird plum
plum #7d3f9c: plum, damson, prune, umeboshi
plum #a9cc4e: greengage, feijoa
plum #e2506a: litchi, rambutan, prickly pear
plum #d8b27a: longan, sour fig
plum #5c2a52: mangosteen, kokum
plum #d8432f: tamarillo
🍒: cherry
🍓: strawberry, fruit, fruit salad, mixed berries
🫐: berry, blueberry
🫐 #3c2a5a: blackcurrant, açaí pulp
🫐 #e0344a: lingonberry, cranberry, redcurrant, barberry, goji berry, pink peppercorn
🫐 #a4c84a: gooseberry
🫐 #f7a72a: cape gooseberry
berry #ee3f72: raspberry
berry #5a2f78: blackberry, youngberry
berry #7a2a5a: mulberry
🍇: grape, raisin, sultana, currant
🍇 #a8cc4e: grapeseed
🍌: banana
🍌 #86bd3e: plantain, green banana
🍍: pineapple
🥭: mango
🥭 #7dbb3f: green mango
🥝: kiwi fruit
🥥: coconut, coconut flakes
🍈: melon, nara fruit
🍈 #f5a85a: cantaloupe, horned melon
🍈 #a3ba4a: soursop, breadfruit, jackfruit, durian, custard apple, baobab fruit
🍉: watermelon
halves #ff8f4a: papaya
halves #9cc24e: green papaya
halves #e0a52a: passion fruit, monkey orange
halves #f77f8e: guava
halves #f2538a: dragon fruit
halves #d92f4f: pomegranate
halves #8fae4a: green fig
halves #a8406a: fig
halves #f5cf33: starfruit
🍅 #f58a1f: persimmon
🥑: avocado
🫒 #4a3550: black olive
🫒: olive, tapenade
nuts #8a4a2a: date, tamarind
nuts #a8342f: red date
stalks #e0526e: rhubarb
🫐: /Berries
🍊: /Citrus
plum #e2506a: /Stone Fruit
🍈: /Melons
🥭: /Tropical Fruit

# Vegetables
🥬: salad, sauerkraut, kimchi, coleslaw, salad leaf
🥬 #2f8f45: spinach, kale, morogo, cavolo nero, swiss chard, spring greens, savoy cabbage
🥬 #a83258: radicchio
🥬 #8a4aa0: red cabbage
🥬 #d5dc6a: chicory
greens #55ad3e: rocket, mizuna, purslane, nettle, sorrel, agretti, tatsoi, mustard greens, turnip greens,
  dandelion greens, chrysanthemum greens, lamb's lettuce, water spinach, broccoli rabe, new zealand spinach
stalks #f2f7df: leek, choy sum, chinese broccoli, spring onion, wild garlic
🌱: sprout, microgreen, cress, fiddlehead, wheatgrass, moringa, pea shoot
🌿: hemp, watercress, samphire
leaf #4fae4a: shiso, leaf, basil, spekboom
leaf #e8b93a: gold leaf
🥦: broccoli
cauliflower #fff3dc: cauliflower, cauliflower rice
cauliflower #b8dc5e: romanesco
balls #8cc24e: brussels sprout
root #b12a5f: beetroot
root #ea4470: radish
root #f0d2e6: turnip
root #dca668: swede
root #ead8b2: maca
root #4a4050: black radish
root #bfe08e: kohlrabi
root #f2f7df: fennel
🥕: giardiniera, carrot, vegetable
🥕 #f5e3b2: parsnip, horseradish, parsley root
🥕 #faf6ea: daikon
🥕 #a3c46a: wasabi
🥕 #8f6a48: salsify, burdock root
🥔: potato
🥔 #9a7264: taro
🥔 #ecd8ae: jicama
🍠: yam, oca, sweet potato
🍠 #94603c: cassava, tapioca
🫚: ginger, galangal, jerusalem artichoke, chinese artichoke
🫚 #f0921f: turmeric
🪷: lotus, waterblommetjies, lotus seed
🧅: onion
🧅 #a83a78: red onion
🧅 #d9855a: shallot
🧅 #f7efe2: pearl onion
🧄: garlic
🧄 #5a4a55: black garlic
🍅: tomato, ketchup, arrabbiata
🍅 #8cc04a: tomatillo, green tomato
🍆: eggplant, baba ganoush
🍆 #8fc06a: thai eggplant
🥒: gherkin, cornichon, cucumber, courgette, marrow, ridge gourd, bitter gourd, ivy gourd, snake gourd
🥒 #f0cf3a: yellow squash
🫑: green pepper, bell pepper
🫑 #ff7060: pimiento, piquanté pepper, red pepper, romano pepper
🫑 #ffdc50: yellow pepper, banana pepper
🌶️: chilli, harissa, chilli pepper, peri peri
🌶️ #5aa83a: pepperoncini, jalapeño, okra, serrano chilli, poblano chilli, padrón pepper, anaheim chilli, green chilli
🌶️ #f58a1f: habanero chilli, ají amarillo, scotch bonnet chilli
pumpkin #ff9428: pumpkin
pumpkin #4f8f45: squash
pumpkin #f5d84a: patty pan squash
pumpkin #8fa88a: hubbard squash
gourd #f7b65a: butternut, butternut squash
gourd #f7d04a: spaghetti squash, delicata squash
gourd #a8cc74: bottle gourd
🫛: pea, edamame, soya, soy, broad bean, winged bean
pods #6fb63f: drumstick, green bean, long bean, cluster bean, moringa pod
🌽: corn, maize, sweetcorn
asparagus #7ebc4a: asparagus
asparagus #f7f0d2: white asparagus
asparagus #ecd49a: bamboo shoot
stalks #62ac48: chive, garlic scape
stalks #a5d66a: celery, cardoon, lovage, angelica
stalks #d5dc8a: lemongrass
sticks #f7eed2: palm heart
artichoke #86b85a: artichoke, artichoke heart
artichoke #9a3f70: banana blossom
🌵: nopales, agave
root #ead8b2: /Root Vegetables
🧅: /Onions & Garlic
🌶️: /Peppers & Chillies
pumpkin #ff9428: /Squash & Gourds
🫛: /Beans, Pods & Peas
🌽: /Corn & Maize

# Mushrooms
mushroom #f3e6d2: button mushroom, enoki mushroom, straw mushroom, lion's mane mushroom
mushroom #c99362: mushroom, porcini
mushroom #8a6248: shiitake, morel, portobello mushroom, shiitake mushroom, wood ear mushroom
mushroom #b5a59a: oyster mushroom, maitake mushroom
mushroom #f0994a: chanterelle, saffron milk cap
balls #4a3834: truffle
balls #e0c498: white truffle, kalahari truffle
mushroom #c99362: /Mushrooms

# Herbs and flowers
sprig #5fb84a: mint, peppermint, oregano, marjoram, savory, herb, salad burnet, lemon balm, lemon verbena,
  vietnamese coriander
sprig #8fb89a: sage
needles #5a9f5a: rosemary
needles #86b06a: thyme, tarragon
needles #6ab84a: dill, fennel frond
bunch #4fae3f: parsley, coriander, chervil, epazote, chimichurri, chermoula, zhoug, coriander leaf
bunch #86b06a: bouquet garni
🪻: lavender, borage, butterfly pea flower
🌹: rose
🌺: hibiscus flower
🌼: vanilla, flower, elderflower, kewra, orange blossom
🌷: lily flower
🌻: sunflower, safflower
🌴: palm
🌿: /Fresh & Dried Herbs
🌼: /Flowers & Botanicals

# Spices and seasonings, in the colour of what is in the bowl
grains: dried, zest, flake
bowl: powder, seasoning, ground almond
bowl #d8402a: paprika, berbere, chilli powder, cayenne pepper, espelette pepper, aleppo pepper, ancho chilli,
  chipotle chilli, guajillo chilli, tandoori masala, new mexico chilli
bowl #7a3028: pasilla chilli, urfa chilli
bowl #f0a828: asafoetida, curry powder, ground turmeric, roasted masala
bowl #e2601f: saffron, tikka spice, peri-peri spice, jerk seasoning, cajun seasoning
bowl #a8683a: allspice, nutmeg, mace, baharat, mixed spice, ground clove, gingerbread spice, chinese five-spice,
  quatre épices
bowl #c9a868: ground coriander, ground cardamom, mustard powder, dhania-jeera powder, chaat masala
bowl #8f9f5a: za'atar, filé powder, herb seasoning
grains #c9975a: cumin, seed, dukkah, panch phoron, pickling spice
grains #a8bc74: cardamom
grains #5a3426: clove, black cardamom, tonka bean
grains #7f9a4e: green peppercorn
grains #3a3038: pepper, gomasio, furikake, nigella seed, poppy seed, chia seed, basil seed, black cumin seed
grains #f2e6cc: pine nut, white pepper, sesame seed
grains #e8bc4a: mustard seed, fenugreek seed, bee pollen
grains #b8442f: sumac, annatto seed, chilli flakes, sichuan pepper
🌼 #a85a30: star anise
🧂: salt, monosodium glutamate, sea salt flake, salt and pepper
sticks #a8622f: cinnamon, liquorice root
sticks #3a3038: liquorice
sticks #4a2f22: vanilla pod
bowl #d8863a: /Ground Spices / Spice & Seasoning Blends
grains #c9975a: /Whole Spices & Seeds
bowl #d8402a: /Chilli Powders & Dried Chillies
grains #3a3038: /Pepper & Peppercorns
carton: broth
packet: stock cube, soup mix
dish #a8683a: demi-glace, gravy, dashi
carton #e0a04a: /Stock & Bouillon
packet #e8a83a: /Gravy & Sauce Mixes

# Flours, sugars and what is baked with them
bowl #f9f0de: white sauce powder, flour, starch, cream stabiliser, baking soda, cream of tartar
bowl #f5d98a: polenta, semolina, maize meal, masa harina, custard powder, chickpea flour
bowl #f7a8b8: jelly powder
🌾: wheat, rye, spelt, barley, oat, teff, sorghum, millet, buckwheat, amaranth, quinoa, chapati, mahangu, malt,
  wholemeal, bran, malted grain
bowl #f9f0de: /Flours & Starches / Yeast, Raising Agents & Starters / Setting Agents & Thickeners
cubes #fffaf2: sugar, sweetener, marshmallow, fruit salt
cubes #c07a3a: jaggery, brown sugar, demerara sugar, coconut sugar, palm sugar
bowl #fffaf2: icing sugar, caster sugar, jam sugar
bottle #d98a2a: syrup
bottle #4a2a20: molasses
bottle #cfe4ee: lye water
🍁: maple
🍯: honey
cubes #fffaf2: /Sugars, Sweeteners & Syrups
vial #8a4f2a: extract, essence, food colouring
vial #f5c8d8: rose water, kewra water, orange blossom water
vial #8a4f2a: /Extracts & Flavourings
jar #5a3424: malt extract, yeast extract, beef extract
bowl #f0dcb0: yeast, sago, malt powder
block #e8d2a8: fresh yeast
jar #f3e6cc: sourdough starter
🍫: chocolate, cocoa, brownie, fudge, chocolate vermicelli, chocolate coated nut, chocolate coated raisin,
  peanut butter cup
🍫 #fff0d0: white chocolate
bowl #7a4a30: cocoa powder, carob powder
block #f7e6b8: marzipan, cocoa butter, fondant icing
🍫: /Chocolate & Cocoa
🧁: icing, frosting, cupcake, muffin
🧁: /Icings, Decorations & Colouring

# Bread, biscuits and cakes
🍞: bread, loaf, sandwich
🍞 #b8743f: pumpernickel, gingerbread, potbrood, rye bread, wholewheat bread, brown bread, raisin bread, banana bread
🥖: baguette, ciabatta, garlic bread, turkish bread
🥯: bagel
🥐: croissant, danish pastry
🥨: pretzel
bun #e0994a: roll, bun, brötchen, vetkoek, scone, roosterkoek, english muffin
bun #fbf3e2: bao bun
balls #f5e2bc: dough
balls #e8c48a: cookie dough, biscuit dough
disc #f0c88a: crumpet, yorkshire pudding, rösti, hash brown
🫓: focaccia, tortilla, pita bread, pizza base
🫓 #fbf3e2: wrapper, rice paper, duck pancake
🌮: taco
bowl #e0a050: coating mix, batter mix, stuffing mix
cubes #e0a050: honeycomb, crouton, rusk, zwieback, butterscotch chip, peanut butter chip
🍞: /Breads, Rolls & Buns / Bread & Flatbread
🫓: /Flatbreads, Wraps & Shells
bowl #e0a050: /Breadcrumbs & Coatings
🍪: cookie
disc #e8b565: mebos, biscuit, macaroon, fig roll
disc #8a5236: lebkuchen, chocolate biscuit, chocolate cream biscuit
disc #f7a8c4: macaron
balls #fffaf0: meringue
sheet #f0c37c: cracker, crispbread, matzo, wafer, wafer biscuit, melba toast, rice cake
sticks #e8b56a: breadstick, biscotti, sponge finger
🍦: ice cream cone
disc #e8b565: /Biscuits, Cookies & Crackers
🍥: japanese fish cake
🍰: cake
🍰 #8a5236: chocolate cake, éclair, tiramisu
🍞 #d9964a: panettone, stollen
🍥 #e09a58: swiss roll, cinnamon roll
🍩: doughnut, koeksister
🥞: pancake
🧇: waffle
🥧: strudel, bobotie, pie, tart, quiche, vol-au-vent case
packet #f2a8b8: mix, instant pudding
🍰: /Cakes & Quick Breads
sheets #f5dfb0: pastry
sheets #d9964a: baklava
sheets #f5dfb0: /Doughs, Pastry & Pizza Bases

# Dairy and eggs
🥛: milk, kefir, buttermilk, maas
tin #8fc0ea: condensed milk, evaporated milk, infant formula
bowl #fdf6e6: collagen powder, protein powder, buttermilk powder, milk powder, coffee creamer
carton #8fc0ea: cream
tub: yoghurt, spread
tub #fdf6e6: ricotta, mascarpone, quark, plant-based yoghurt, sour cream, clotted cream, cream cheese, cottage cheese,
  fromage frais
tub #f7dc74: margarine, cheese spread, butter spread
tub #fdf6e6: /Cream & Cultured Dairy / Yoghurt & Kefir
block #f7ecd0: khoya
🧈: butter, ghee
🧀: cheese, parmesan
🧀 #ffeb94: asiago, caerphilly, wensleydale, pecorino, kefalotyri, graviera, kashkaval, kasseri, muenster, akkawi,
  havarti, butterkäse, cheshire cheese, lancashire cheese, grana padano, monterey jack, pepper jack, oaxaca cheese
🧀 #f2913a: mimolette, red leicester, processed cheese, double gloucester
🧀 #a3b5e2: gorgonzola, roquefort, stilton, dolcelatte, blue cheese, blue brie
wheel #fdf3dc: brie, camembert, reblochon, robiola, vacherin, limburger, taleggio, port salut, goat's cheese,
  cheese triangle
wheel #f5b84a: gouda, raclette, fontina, cantal
wheel #b8946a: tomme, morbier, manchego, idiazabal, ossau-iraty, mahón, appenzeller
wheel #e0452f: edam
block #fffaf0: feta, halloumi, paneer, cotija, manouri, queso fresco, ricotta salata
block #b8743f: brunost
balls #fffaf0: mozzarella, bocconcini, burrata, stracchino
balls #f5d98a: provolone, scamorza, caciocavallo
cubes #fff0c4: cheese curd
sticks #fff0c4: string cheese
🫕: cheese fondue
🧀: /Cheese
🥚: egg
🥚 #fbf3e6: large egg, ostrich egg
🥚 #cfe2dc: duck egg
🥚 #7a4a30: chocolate egg
🥚 #5a5248: century egg
🥚 #dcc9a4: quail egg
🍳: egg white, egg yolk
carton #f7d04a: liquid egg, liquid egg white
bowl #f7dc94: egg powder, egg replacer, meringue powder
🧈: /Butter & Dairy Fats
🥚: /Eggs

# Oils and fats
bottle #f0bf2e: oil, spray
bottle #e0702a: chilli oil, palm oil
block #fbf3e6: fat, lard, suet, dripping
bottle #f0bf2e: /Cooking Oils / Flavoured & Finishing Oils

# Meat
🥩: steak, beef, meat, veal, game
🥩 #a83a48: liver, heart, kidney, tongue, brain, gizzard, offal, giblets, impala, kudu, eland, springbok, oryx,
  blesbok, wildebeest, zebra, bison, venison, warthog, hare, venison steak, wild boar
🥩 #f29a9a: pork, crocodile, pork steak, gammon steak
🍖: rabbit, rib, shank, shin, chop, neck, lamb, mutton, oxtail, hock, eisbein, trotter, leg, cow heel, goat meat
🦴: bone
mince #d9484a: mince
mince #f5b8a4: chicken mince, turkey mince, pork mince
cubes #c9484a: goulash, stewing venison, stewing veal, stewing lamb, stewing mutton
sticks #b84a44: strip, biltong, jerky
fillet #f2a0a0: escalope, pork fillet, pork loin, pork belly, pork shoulder, pork neck, pork cheek
fillet #b8484a: brisket, topside, silverside, picanha, tri-tip, fillet steak, beef cheek, beef chuck, lamb fillet,
  lamb rump, char siu
block #fbf3e6: tripe
🍗: chicken, quail, poultry, grouse, partridge, pheasant, pigeon, chicken drumstick, duck leg, turkey leg,
  chicken neck, frog leg, guinea fowl, chicken leg quarter
fillet #ffd5c0: chicken breast, turkey breast, chicken tender, chicken thigh, turkey thigh
fillet #d9806a: duck breast
🥓: bacon, pancetta, guanciale, speck, macon
slices #f2a0a6: luncheon meat, deli slice, chicken roll, sliced turkey
slices #c9404a: salami, pepperoni, bresaola, carpaccio, pastrami, coppa, corned beef, roast beef, pastirma
sausage #c4553a: sausage, landjäger, droëwors, boerewors, cheese griller
sausage #eba48a: bratwurst, bockwurst, weisswurst, vienna sausage, white pudding
sausage #e0a050: sausage roll, spring roll, potato croquette
sausage #4a2f34: black pudding
crumbed #e8a04a: nugget, schnitzel, crumbed fish, crumbed calamari, crumbed mushroom, fish finger, fish cake,
  crab cake, onion ring, chicken kiev, cordon bleu, popcorn chicken, crumbed chicken breast, crumbed chicken strip
disc #9a5a3c: patty
balls #9a5a3c: meatball, kofta, falafel, skilpadjie, gulab jamun
🍢 #b8683a: sosatie
tin #c9484a: bully beef
🐛: mopane worm
jar #b5745a: pâté, potted meat
🥩: /Beef / Beef Cuts / Offal / Game & Venison / Prepared Meat
🥩 #f29a9a: /Pork
🍖: /Lamb & Mutton
🍗: /Chicken Cuts / Turkey & Duck / Processed Poultry / Deli & Cooked Poultry / Prepared Chicken
sausage #c4553a: /Sausages & Processed Meat
slices #f2a0a6: /Cured & Deli Meats
jar #b5745a: /Pâtés, Terrines & Meat Spreads

# Fish and seafood
🐟: fish, tuna, anchovy, seafood, skate wing, bombay duck
fillet #ff8f6e: salmon, trout, gravlax
fillet #fbe8dc: cod, haddock, hake, sole, kingklip, fish fillet
fillet #d9605a: swordfish, tuna steak
🐟 #f0685a: rockfish, gurnard, red snapper, red mullet
🐟 #f2b84a: yellowtail, dorado, cape bream
🐟 #8fa0a8: pilchard, mackerel, sardine, herring, snoek, eel, kapenta, whitebait
🦈: shark
🍤: crumbed prawn
🦐: shrimp, seafood mix
🦀: crab meat, crab leg
🐙: octopus
🦑: squid, cuttlefish, calamari steak
🦪: oyster
🐌: snail
shell #f5cdb5: scallop, clam
sausage #6a5644: sea cucumber
🐚: whelk, alikreukel
shell #4a5278: mussel
grains #f2552f: roe
grains #33303c: caviar, lumpfish roe
seaweed #2f7a55: seaweed, sea lettuce
seaweed #a83a50: dulse
sheets #2f5a45: nori
🐟: /Fish / Dried, Cured & Preserved Seafood
shell #f5cdb5: /Shellfish & Molluscs
🦀: /Crab
🦞: /Lobster
🦐: /Prawns & Shrimp
seaweed #2f7a55: /Seaweed & Sea Vegetables

# Grains, pasta and pulses
🍚: rice
grains #fbf3dc: samp
sticks #fdf8ee: korean rice cake
grains #b8804a: brown rice, wholegrain rice
grains #3f2f44: black rice, wild rice
grains #b8503a: red rice
tin #d8402a: spaghetti in tomato sauce
🍝: bolognese, pasta and sauce
nest #f7cf6a: tagliatelle, fettuccine, linguine, pappardelle, vermicelli, bucatini, angel hair pasta
sticks #f7cf6a: spaghetti
tubes #f7cf6a: pasta
🍜: noodle, ramen
sheets #f7d98a: lasagne sheet
balls #f5dfa8: gnocchi
🥟: ravioli, tortellini, dumpling, samoosa
tubes #f7cf6a: /Pasta & Noodles
packet #f2b63a: /Instant Noodles
grains #e0b56a: couscous, cereal, bulgur wheat
grains #e0b56a: /Whole Grains / Maize & Corn Products / Oats & Oat Cereals / Breakfast Cereals / Granola & Muesli
🫘: bean
🫘 #c98a74: pinto bean, borlotti bean, sugar bean, jugo bean
🫘 #f0d48a: natto, lupin bean, black-eyed bean, moth bean
🫘 #3a3040: black bean, black gram
🫘 #f7ecd0: soybean, haricot bean, cannellini bean, butter bean
🫘 #8fae4a: mung bean, flageolet bean
grains #e0603a: red lentil
grains #cf9070: bonito flakes
grains #3f3a3c: beluga lentil
grains #6a4a38: black chickpea
grains #e8c07a: chickpea
grains #f2c84a: dhal, yellow split pea
grains #8fae4a: split pea
🫘: /Beans
grains #b5854a: /Lentils / Mixed & Split Pulses

# Nuts, seeds and dried fruit
nuts #c47f45: almond, nut, walnut, argan
nuts #a8bc6a: pistachio
balls #ecd2a0: macadamia, macadamia nut
🌰: chestnut, hazelnut, tiger nut
🥜: peanut, satay
🫘 #f2dcae: cashew, cashew nut
nuts #c47f45: /Nuts
grains #c9975a: /Seeds
grains: /Dried Fruit

# Sauces, spreads and preserves, in the colour of what is in the glass
bottle: sauce, dressing, lemon squash, orange squash
bottle #3f241e: tamari, mole sauce, soy sauce, hoisin sauce, oyster sauce, teriyaki sauce, worcestershire sauce,
  tonkatsu sauce, liquid seasoning, liquid smoke, balsamic vinegar, balsamic glaze, black vinegar, coconut aminos
bottle #f5e8c4: white sauce, alfredo sauce, carbonara sauce, hollandaise sauce, béarnaise sauce, ranch dressing,
  caesar dressing, white vinegar, rice vinegar, sushi vinegar, white balsamic vinegar
bottle #f5b088: burger sauce, seafood sauce, thousand island dressing
tin: cherry in syrup
tin #d8402a: chakalaka, tomato and chilli mix, tomato and onion mix
tin #f5e6b8: hominy
jar #f08a2a: marmalade
jar #f0d03a: takuan, piccalilli
jar #7a4a2a: brown pickle
jar #c9702a: achaar
jar: paste, chutney, salsa, curd, almond butter, cashew butter, macadamia butter, peanut butter, seed butter
jar #fbf0cc: mayonnaise, aioli, tartare sauce, salad cream
jar #7fae4a: salsa verde, green curry paste
jar #c8402a: ajvar, gochujang, red pesto, red curry paste
jar #f0b83a: yellow curry paste
jar #f0dca8: white miso
jar #a8502f: miso, doenjang
jar #5a2a4a: moskonfyt
jar #33303c: squid ink
jar #e2b534: mustard
jar #c99a5a: dulce de leche
tub #a8c04a: guacamole
tub #f7a8a0: taramasalata
tub #f5f5e0: tzatziki
bottle #7a3a24: /Asian Sauces & Condiments / Asian Sauces & Pastes / Marinades & Basting Sauces
bottle #d0362a: /Chilli Sauces & Pastes / Pasta & Pizza Sauces / Pasta Sauces / Salsas & Mexican Sauces
jar #cf7a2e: /Curry, Chilli & Cooking Pastes / Pastes
jar #a8703f: /Fermented Sauces & Pastes / Savoury Spreads
jar #5fa84a: /Herb Sauces & Pesto
bottle #f2dca8: /Dressings & Vinaigrettes
tub #e8cf9a: /Dips & Spreads
bottle #c98a4a: /Dessert Sauces & Syrups / Vinegars & Acids
bottle #b5482e: /Table Sauces & Condiments
wine #d9a04a: /Cooking Wines
jar #c99a5a: /Nut & Seed Butters & Pastes
🥥: /Coconut Products
tin #f5f0e4: coconut milk, coconut cream, cream of coconut
tin #c9c2b4: /Canned Fish & Seafood / Canned Fruit / Canned Vegetables / Canned Legumes / Canned Tomatoes
jar #d8432f: /Jams & Preserves / Jams, Preserves & Fruit Spreads
jar #a8bc5a: /Pickles, Relishes & Brined Foods / Fermented & Preserved Foods

# Drinks
🍺: beer
🍷: wine
🍷 #e0a04a: sherry, marsala, vermouth, madeira, muscadel, dessert wine, ginger wine
🍷 #f5a0b4: rosé wine
🍶: sake, mirin
🍷 #f0dc94: albariño, white wine
🍾: sparkling wine
bottle #d0352a: grenadine, bitter aperitif, bloody mary mix
bottle #ecd27a: piña colada mix, sweet and sour mix
wine #c98a3a: brandy, rum, liqueur, bitters
wine #3f7ad8: blue curaçao
wine #7fb84a: absinthe
wine #6a2448: sloe gin, crème de cassis
wine #e0c4a0: cream liqueur
wine #f2d03a: limoncello
wine #cfe4ee: witblits, soju, grappa, sambuca, ouzo, kirsch, pisco, cachaça, aquavit, gin, vodka, white rum
🫘 #5a3424: coffee bean
☕: coffee
🍵: tea
🧊: ice
glass #b5e2f7: water
glass: juice
glass #f0c45c: apple juice
glass #f2e3b0: aquafaba
🥤: soda, ginger ale, ginger beer, root beer
🍺: /Beer & Cider
🍷: /Wine & Fortified Wine
wine #c98a3a: /Spirits & Liqueurs / Cocktail Ingredients, Aperitifs & Bitters
☕: /Coffee & Cocoa
🍵: /Tea
glass #f7a82e: /Juices
🥤: /Soft Drinks & Mixers
glass #b5e2f7: /Water & Mixers
bottle #e2506a: /Cordials & Concentrates
tin #c98a4a: /Drink Powders

# Prepared and frozen foods, sweets and snacks
dish #c9762e: lentil soup
dish #f7e6b0: instant mash
dish: soup, stew
🍛: curry, butter chicken, chilli con carne
🌭: corn dog
🍕: pizza
🌯: burrito
🍣: sushi
🥗: pasta salad, potato salad, seaweed salad, tabbouleh
🍝: lasagne, macaroni cheese
🍟: frozen chip, potato wedge, sweet potato fries
jar #f2a84a: baby food
cubes #f2b85a: aspic, indian sweets
sausage #6a8f3a: dolmades
🍲: /Ready Meals
🍨: kulfi, ice cream, frozen yoghurt
🍧: sorbet, ice lolly
🍦: ice cream bar
dish #7a4a30: chocolate mousse
🍰: /Desserts & Frozen Treats
🍨: /Frozen Desserts
🥕: /Frozen Vegetables
🍓: /Frozen Fruit
crumbed #e8a04a: /Frozen Meat Products
block #fffaf0: tofu
block #d9b27a: tempeh, seitan, cereal bar, protein bar, smoked tofu
crumbed #e8a04a: /Meat Alternatives
🫛: /Soy Products & Tofu / Plant Proteins
grains #e8b04a: bombay mix
🍿: popcorn
🍬: jelly bean, fruit roll, peppermint sweets
cubes #f7a8c4: coconut ice, turkish delight
block #f5e2c0: nougat, halva
🍭: lollipop, candy floss, candy cane
dish #f7d04a: custard
🍮: caramel, pudding
packet #f2b63a: /Savoury Snacks
🍬: /Chocolate & Confectionery
tin #7ab88f: /Protein Powders / Supplements

# Aisles, for shelves that are not above
🍎: /Fruit
🥬: /Vegetables / Herbs
🍄: /Mushrooms & Truffles
🥛: /Dairy & Eggs
🥩: /Meat, Poultry & Deli / Meat / Plant-Based & Meat Alternatives
🍞: /Baking & Bakery
🧈: /Oils & Fats
bowl #d8863a: /Spices & Seasonings
bottle #b5482e: /Oils, Sauces & Condiments
jar #d8432f: /Canned, Jarred & Preserved
grains #e0b56a: /Cereals & Breakfast / Grains & Starches / Pulses & Legumes
nuts #c47f45: /Nuts, Seeds & Dried Fruit
🥤: /Beverages
🍚: /Rice
tubes #f7cf6a: /Pasta
🐟: /Seafood
🍲: /Prepared Foods
🥕: /Frozen Foods
🍬: /Sweets & Snacks
tin #7ab88f: /Supplements & Nutrition
`;
