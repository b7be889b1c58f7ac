// The words around an ingredient in recipe lines. Order matters only for the package words: people choose from them.

/** What a package or a piece may be called. */
export const PACKAGE_WORDS: readonly string[] = list(`
  bag, bale, ball, bar, base, basket, block, bottle, bottle pack, box, bulb, bunch, bundle, bushel, cake, can,
  canister, carton, case, chop, claw, clove, cluster, cob, coil, cone, container, crate, crown, cube, cup, cut,
  disc, drum, dumpy, each, ear, fillet, glass, grinder, head, jar, joint, keg, link, loaf, log, nest, net, pack,
  packet, pail, piece, pint, plank, pocket, pod, portion, pot, pouch, punnet, quart, rack, rasher, ream, reel, rim,
  ring, rod, roll, roll-up, round, sachet, sack, sausage, section, seedling, set, shaker, sheet, shell, shot,
  six-pack, skewer, slab, sleeve, slice, spray, sprig, stack, stalk, steak, stem, stick, strip, tail, terrine, tin,
  tray, tub, tub pack, tube, twist, vacuum pack, wedge, wheel, whole, wrapper
`);

/** Words that tell how an ingredient is prepared, sized or sold, not which ingredient it is. */
export const INGREDIENT_DESCRIPTOR_WORDS: ReadonlySet<string> = new Set(
  list(`
  about, acinato, added, additional, aged, approx, approximately, average, baby, baked, bite-size, bitesize, blanched,
  blitzed, boiled, bone, bone-in, boned, boneless, bottled, brining, brushing, bulk, butterflied, candied, canned,
  carb, charred, chopped, chunky, coarsely, cob, cobs, cocktail, cold, cooked, cooking, cored, creamy, crumbled,
  crunchy, crushed, cubed, cured, cut, deboned, defrosted, dehydrated, deseeded, deveined, diced, diet, dinosaur,
  divided, drained, dried, dry, eggy, entire, extra, fashioned, fat, fatfree, fatty, fed, fermented, filleted, fine,
  finely, firm, first, flaked, flat, flavor, flavour, flavoured, free, free-range, freeze-dried, fresh, freshly, fried,
  frozen, frying, full-fat, fullfat, fully, garnish, glac, glace, glutenfree, good, graded, grass, grated, grilled,
  ground, half, halved, hearty, heavy, heirloom, holland, homemade, hot, hothouse, hulled, in, jarred, juiced,
  julienned, jumbo, large, leaf, lean, leaves, leftover, less, light, live, long, low, low-fat, lowcarb, lowfat,
  mashed, mature, vintage, medium, melted, middle, mild, minced, mini, mixed, mixed-color, mixed-colour, narrow, natural,
  needed, new, no, nonfat, old, on, optional, organic, overripe, packed, parboiled, part, part-skim, peeled, pickled,
  piece, pieces, pink, pitted, plain, plump, poaching, powdered, pre-cooked, preferably, preserved, pureed, quality,
  quarter, quartered, rasher, rashers, raw, ready-cooked, reduced, refined, rehydrated, removed, reserved, ribs,
  rinsed, ripe, roast, roasted, room, roughly, rubbed, salted, sauteed, sauteing, scored, scrubbed, seasoned, seeded,
  segmented, serving, shelled, short, shredded, simmering, size, sized, smooth, skim, skin, skin-on, skinless, skinned,
  slice, sliced, slices, slurry, small, smoked, soaked, sodium, softened, solid, spicy, spiralized, sprinkled, square,
  squeezed, starchy, steamed, stem, stems, stoned, store-bought, storebought, streaky, style, sugar, sweetened,
  taco-size, temperature, tender, thai, thick, thickly, thin, thinly, tinned, tiny, tip, tips, toasted, torn, tough,
  traditional, trimmed, tuscan, uncooked, unpeeled, unrefined, unsalted, unseasoned, unsmoked, unsweetened, variety,
  very, virgin, vitamen, vitamin, vitamins, warm, washed, waxy, wedged, whole, wide
`),
);

export const INGREDIENT_DESCRIPTOR_PHRASES: readonly string[] = list(`
  room temperature, low fat, low-fat, fat free, fat-free, sugar free, sugar-free, gluten free, gluten-free, low carb,
  low-carb, less sodium, reduced sodium, low sodium, no sugar added, for sauteing, for brushing, for frying,
  for brining, for garnish, for serving
`);

export const CONNECTOR_WORDS: ReadonlySet<string> = new Set(list("and, as, for, of, or, the, to, with"));

/** Whether a word leaves the ingredient what it is, such as "chopped", "family-size" or "Greek-style". */
export function isIngredientDescriptorWord(word: string): boolean {
  return INGREDIENT_DESCRIPTOR_WORDS.has(word) || /[^-]-+(?:sized?|style)-*$/i.test(word);
}

function list(text: string): string[] {
  return text.split(",").map((entry) => entry.trim());
}
