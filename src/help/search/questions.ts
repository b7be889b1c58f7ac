/**
 * What people ask who never read the guide, by the title of the entry that answers: how they say it at home, with a
 * semicolon or a new line between two questions. Only the search reads it. It goes by the words, so a question helps
 * with others like it, and one that holds no new word adds nothing.
 */
export const HELP_QUESTIONS: ReadonlyMap<string, string> = new Map(
  Object.entries({
    "Your first quarter of an hour": `
      how do I start; where do I begin; I'm new to this, show me the basics; just installed it, now what
      how does the app work; explain it simply; first time user; a quick tour; teach me to use it
      too complicated, I don't understand anything; I don't get this app; what can this thing do
      got it from my son and don't know what to do; getting started; where to start; tutorial; manual
      instructions for using it; what now; haven't a clue; my granddaughter put this on my phone
      never cooked with an app; what's the point of this
    `,
    "Go to any page, and back again": `
      how do I get back; where is the menu; close this window; find my way around; I'm lost in the app
      where has the button gone; leave this screen; how do I go home; pictures instead of a list
      what are the three lines; what are the icons at the bottom; how do I close this; it won't go back
      can't find the recipes page; switch between pages; get to the shopping list; what does the cross do
      can't get out of here; how do I leave; navigation; where am I; icons instead of words
      I pressed something and now it's gone
    `,
    "Follow one ingredient through the whole cycle": `
      why has the amount of rice changed by itself; how does it know how much flour I have
      how does it all fit together; does it update itself when I shop and cook; how does it keep track of my food
      who takes things off my stock; does it know when I've used something; numbers change on their own
      who changed the amount
    `,
    "From pantry to plate": `
      cook a meal from start to finish; what can I make if I buy just one more thing
      nearly have everything for a meal, one item short; cook without going shopping; avoid a trip to the shops
      use up the cupboard; cook from the store cupboard; what could I make if I got some cream
      pop out for a single thing; nip to the shop for one thing; get one ingredient and cook; just missing one bit
      I'd only buy one ingredient; what needs only an onion more; nearly there, one thing short
    `,
    "What Provendi calculates": `
      why can't I make this when I have everything in; says not enough but there is plenty; it doesn't see what I have
      how does it work out what I can cook; how many grams is a cup; does it count salt and water
      says I need to buy milk but the fridge is full of it; tells me something's missing that isn't
      wrongly says ingredients missing; I have all the ingredients but it won't let me; 200 g short
      suggests dishes I can't make; recipe says ready and I've no onions; why is it green; thinks I can cook this
      how does it decide; how come it suggests that when there's no rice
      why does it offer me dishes with no ingredients; says I can't cook it but I can
      says I lack butter, I've got loads; got everything but it says no; no eggs but it says ready
      recommends things I haven't got the food for; how can it be ready without cheese; insists I'm short of flour
      it won't let me cook it; claims something's missing; still make it without onions; nothing is ever ready
      says 1 ingredient away but I have it
    `,
    "Connections: quick start": `
      set up AI; connect an account; link my accounts; what do I need AI for; can I use it without AI; is AI necessary
      it doesn't read my photos any more; what's this AI; the robot doesn't read anything; turn on the AI
      which AI is best; turn off AI; photo isn't read; connect; which account; is google needed
    `,
    "Connection Wizard: quick start": `
      which accounts do I need; walk me through the accounts; help me connect everything
      skip an account that I don't want; which AI should I take; which one do I need
    `,
    "Connection Wizard: full guide": `
      go on connecting where I stopped; finish the connections later; pictures of where to click
    `,
    "Google photo reader: quick start": `
      use my google account; sign in with google; gmail; google drive; read photos without a code
    `,
    "Google photo reader: full guide": `
      sign out of google; stop google reading my photos; remove my google account; use another account
      which AI reads my photos; google wants my permission again; sign in to google again
    `,
    "Gemini on Android: quick start": `
      connect gemini on my phone; gemini code on a samsung
    `,
    "Gemini on Android: full guide": `
      enter button is grey; where do I get the google code; it won't take the code on my phone
    `,
    "Gemini on Windows: quick start": `
      connect gemini on my laptop
    `,
    "Gemini on Windows: full guide": `
      paste code doesn't do anything; it won't accept the key
    `,
    "Gemini API keys and projects: quick start": `
      where do I find the key
    `,
    "Gemini API keys and projects: full guide": `
      can't find my api key; list of keys is empty
    `,
    "OpenRouter: quick start": `
      what is openrouter; connect openrouter
    `,
    "OpenRouter: full guide": `
      sign in required; log out of the AI; cancel my openrouter; AI isn't working any more; AI keeps failing
      what happens to my photos; AI error; reading recipes stopped working; reads nonsense from my photos
      gives rubbish when reading; AI limit reached; too many requests
    `,
    "Choose when household sync runs": `
      stop it syncing all the time; uses too much mobile data; turn off automatic sync; share changes faster
      do not disturb; battery goes down fast; less often; it keeps loading; data plan; interrupts me
    `,
    "Manual AI website backup: quick start": `
      use claude; copilot; ask another AI myself
    `,
    "Manual AI website backup: full guide": `
      change which AI website opens
    `,
    "Run first-time Setup Wizard": `
      what do the setup questions mean; new tablet, set it up; first start questions
      what do I choose when it asks how this device connects; independent or connected device; skip the setup
      what's a household home device; got a new tablet
    `,
    "Install Provendi on a Windows PC": `
      download the program for my computer; icon on my laptop; open it without the browser
      full screen without the address bar; bookmark; which browser; what's the address of the app
    `,
    "Install Provendi on an Android phone": `
      is it in the play store; get the app on my samsung; where do I download it; install the app
      app icon is gone from my phone; google play; make it an app instead of a website; where do I get this app
      put it on the home screen; my friend wants the app too
    `,
    "Install Provendi on an Android tablet": `
      tablet in the kitchen; put the app on my tablet; use the tablet for cooking
    `,
    "Install Provendi on an iPhone or iPad": `
      get it on my ipad; does it work on apple; ipad in the kitchen
    `,
    "Plan a Homebase and satellite household": `
      can several people use it; what is a homebase; can my husband use the same pantry
      the whole family in one kitchen; on how many devices can I use it; two phones and a laptop
      one account for the whole family; my wife and I both cook; share the kitchen with my boyfriend
      everybody at home should see the stock; we all live together and share food; get my flatmates on this
      get my family on it; student house; more than one person; couple
    `,
    "Create a household on its home device": `
      start a household; share everything with my wife; make a shared kitchen; invite somebody; family account
      where do I get a pairing code; new connection code; let my girlfriend see the pantry
      how do I add a family member; add somebody to my household; give my husband access; add my mum; sign up my wife
      let others in; want my kids on it; name of our household; second household
    `,
    "Connect another phone, tablet or computer": `
      what code does it want; where is the code for the other phone; add my husband's phone; link two phones
      pair the tablet; scan the QR code; log in on a second device; code has expired; code doesn't work
      same recipes on tablet and phone; connect my tablet; where do I type the code; it wants six letters
      join a family; how can my partner see the shopping list; have it on two devices; see my recipes on another phone
      get my flatmates on it; get him on my list; can they use it too; numbers and letters it asks for; enter the code
      join; my wife has the app too; my mum should be able to see my shopping; give somebody the code
      what do I type in here; both of us; add a device; how can my daughter see my list; get my flatmates on this
      put it on my wife's phone; share my list with my daughter; same list for both of us
      get everyone on the same list; get it on the ipad as well; what's the code; where's the code; never got a code
      see my list on her phone; have the same on my phone and laptop; connect us; both phones the same list
      share with my mum; use it together; same food and recipes on his phone
    `,
    "Verify automatic household synchronization": `
      is it really sharing; check that sync works; test the connection between the phones; are both phones the same
    `,
    "Update Provendi": `
      is there an update; am I on the newest version; reload; looks different from my friend's app; latest version
      upgrade; update available; it wants to update; should I update
    `,
    "When a device stops sharing": `
      my wife can't see what I added; not syncing; things I added don't show up for my husband
      connection lost between devices; hat is red and won't go green; what I changed doesn't arrive
      he bought it twice because his list was old; the two phones don't match; sync error; red hat; out of sync
      missing on the other device; hers still shows milk; doesn't turn up on the other phone; changes got lost
      stuff I put in doesn't appear at my boyfriend's; it's on mine but not on hers; stopped updating; not updating
      josh can't see it; she can't see my list; my list is different to his; our lists are different
      different list on his phone; her phone still says; he still sees the old one; my husband's list is old
      phone hasn't caught up; not the same on both phones; added it but she can't see it; not coming through
      stopped sharing; the ipad's out of date; why can't he see it
    `,
    "Get a change to your other devices": `
      how long until my husband sees what I add; does she see it straight away; when does it sync
      send the list to the other phone now; we both changed the same thing; two people editing at once
      refresh the list; how quickly; live; is it instant; right away; push the change; we both bought milk
      does it overwrite what she typed; somebody changed my recipe; my husband changed it; who changed this
    `,
    "Understand the chef's hat at the top": `
      what does the red hat mean; little hat symbol; green hat; why is there a hat
    `,
    "Take a device out, or delete the household": `
      ex still sees our list; we've split up; lost my phone; my son's phone was stolen
      stop sharing with somebody; leave the household
      disconnect the tablet; unlink a device; kids left home; somebody left the flat; remove a person; block a device
      son moved to university; stop my sister from seeing our list; phone fell in the water and is gone; kick him off
      kick out; she doesn't live here any more; old flatmate; broke up; throw somebody out of the household
      dad has passed away; remove access; new flatmates; he shouldn't see our stuff any more; replaced my tablet
      divorced; doesn't need to see it any more; josh moved out; get my ex off it; get him off; flat broke up
      someone's got my phone; phone's been nicked; can a thief see; old phone still on there
      remove my daughter's old phone; cut off a phone; take a phone off; left him; separated
    `,
    "Find a recipe for the number of people eating": `
      what's for dinner tonight; what can I make today with what's in; what's for tea; what shall we eat
      only one ingredient missing; recipes where I need just one more thing; dishes I have nearly everything for
      hungry, what is in the house; what's for lunch; dinner ideas; what could I make this evening
      which recipes can I do at the moment; cook now; recipes that need only one more ingredient
      missing just one thing; what can I make; what can I eat tonight; make something with what's here; tonight's meal
      feed us tonight; what's on for dinner; give me an idea for supper; quick look at what we could have
      something for tonight from the fridge; can I make anything right now; what would I be able to cook; what's doable
      dinner in an hour, what can we have; tea for two; nothing planned, what can we eat
      let me see what's possible with what I've got
    `,
    "Find a recipe or an ingredient by name": `
      search for a recipe; find my lasagne; where is the curry recipe; look something up; can't find a dish
      have I got any cumin; do we have rice at home; check if we have something; search; look for the tomato soup
      is there any cheese left; where did I save that recipe; find that chicken dish; look for cinnamon
      do we still have; did I already save that recipe; have we got ketchup; is there a recipe for; where's my
      is there milk at home; I'm in the shop, do we have pasta; before I buy it, check whether we have it
      do I need to buy sugar or is there some; can't find the stew; can't find the one I want
      looking for a recipe I saved; the one with the beans; which one had beans in it; that pasta one; find the pie
      look up a dish; what was that recipe called; I remember only part of the name; recipe with lentils; got any eggs
      is there butter
    `,
    "Choose what Home shows": `
      hide things on the front page; start screen looks different; home page is empty; section has gone from home
      tidy the home screen; customise the first page; remove the meal planner from the start page
      don't want to see this on the first page; search bar on the first page; put back the recipes on the first page
    `,
    "Understand All ingredients and permanent pantries": `
      what is all ingredients; why does it list food I don't have; food in there that I've never bought
      can't delete the fridge; what does pantry mean; see everything I have at home; thousands of foods I don't own
      why is everything empty; list of everything I own; what have I got in the house; overview of my food
      what's in my freezer; how do I see what I have; what food do we have; what's left in the house
      show only what I own; look in the freezer; what's in there; what's a pantry; what is a pantry
    `,
    "Create, rename or delete a pantry": `
      add a fridge; new cupboard; food in the caravan; shed; another shelf; wine cellar; rename the cupboard
      delete a pantry that I don't use; food at the office; make a list for the basement; store food in two places
      my camper van; weekend house; own shelf for each flatmate; my own food and my flatmate's; larder under the stairs
      call it something else; utility room; spice rack; we've got a second fridge; separate the fridges
      different fridges; keep track of each freezer; holiday home; tin cupboard; outhouse; pantry in the basement
      baking cupboard; my room; chest freezer in the garage; we have a fridge upstairs too; spuds in the shed
      store potatoes in the shed; apples in the loft; food in the boat; got a new fridge; one fridge is for drinks
      a cupboard in the hall; extra freezer; more than one fridge; keep the freezers apart; want one for the garage
      mini fridge; bedroom; sort by fridge; separate freezer; know which freezer it's in; work fridge; storage room
      set up another fridge; tell it we've got two freezers
    `,
    "Add ingredients to Pantry: every method": `
      enter my food; tell it what's in my fridge; how do I fill the pantry; add something to the fridge; add eggs
      do I have to type everything in; put food in; log my groceries; register what is in the cupboard
      type in what's in the freezer; add food; enter stock; I've got three tins of tomatoes, where do I put that
      put a bag of rice in; how do I add things I already have; add vegetables; input; everything shows zero
      how does it know what I have; got loads of tins, do I type them all; start entering; get everything in
      there's food here that isn't in the app; put my stuff in; I have a full freezer; fill in; quick way to add
      my cupboard is full but it says empty; get my fridge in here; it was on offer so I bought loads; bought in bulk
      new food, where does it go; brought home ten tins; write down what's in my cupboard
      note down what I have at home; make a list of what's in the cupboard
    `,
    "Make a new pantry from one you have": `
      copy a pantry; split the pantry in two; new pantry with the same food
    `,
    "Choose the pantries that count for recipes": `
      ignore what's in the holiday cottage; recipes should only use food from the fridge
      include the garage freezer in recipes; untick a pantry; food in the freezer isn't used
      leave the camper's food out; only cook from the kitchen cupboard; it uses my flatmate's food
      don't use the emergency stock; leave out the freezer; it wants to cook from grandma's house
      frozen food isn't counted; my flatmate's shelf shouldn't count
    `,
    "Put several ingredients into a pantry at once": `
      move lots of food to the freezer; add many things to the fridge in one go; organise my freezer
      all the frozen things; sort my food into places
    `,
    "Put an ingredient into a pantry, or take it out": `
      it's in the wrong cupboard; food shows in two places; remove food from a pantry
      it's listed in the freezer but isn't there; what is organize; say where food is kept
      food is in the fridge, not the cupboard; where food lives; it's kept somewhere else; eggs are in the fridge
      which shelf; put the mince in the freezer; bread's in the freezer now; froze the bread; meat's in the freezer
      moved the meat to the freezer; the cheese is in the other fridge; tell it I've frozen it; put in the freezer
      I've put it in the freezer; swapped fridges; kept in the freezer now; I've frozen it
    `,
    "Correct how much there is": `
      says I've got milk but there's none left; we've run out of butter; food went in the bin; milk has gone sour
      only half a bag left; finished the flour; take something off the stock; I have more than it says; set it to zero
      delete food that's gone; the number of onions is wrong; gave some away; mark as eaten
      there's less rice than it says; the stock isn't right; not there any more; had a snack
      my teenager ate everything; we drank the wine; update how much is left; went off; rotten tomatoes
      mould on the bread; it still shows the ham we ate; change the quantity in the cupboard; lower the amount
      increase the amount; fridge broke and everything spoiled; freezer was off overnight and all is ruined; used up
      empty packet; I ate it; milk went bad; meat was off; binned it; trash; stale bread; had to throw it away
      cat got the chicken; there's actually more; forgot I had some; found another tin at the back
      it's lying about the eggs; it says we have it but we don't; ate the last one; none left; all gone
      that's not how much I have; there isn't any; reduce; subtract; minus; gave the cake to the neighbours
      fix the amount; recount; weevils; dropped the jar; food poisoning; expired so I binned it
      out of date and thrown out; it's empty; stock says 3; had to bin; ham was slimy; the fish smelled; eggs were bad
      cream had turned; it grew mould; potatoes sprouted; it was off so I chucked it; it thinks we have; there's none
      we haven't got any; we've only got one; wrong number of tins; I can only see two; three tins but there's only one
      ghost food; kids had the last; someone ate the yoghurt; scoffed the lot; bottle's empty; wasted
      cleared out the fridge; dog had it; I've eaten the cheese; it's wrong about what's in my fridge
      fridge says one thing and the app another; used some without a recipe; made a sandwich; had toast; cup of tea
      had eggs for breakfast; baked something without the app; opened the fridge and it isn't there; found more
      a tray of 24; tell it the milk's finished; tell it something's gone; take it out of stock; never took it off
    `,
    "Keep count of one brand": `
      two different brands of coffee; keep my gluten free pasta apart from the normal one; how many heinz tins
      separate brands; whose milk is whose; cheap one and the good one
    `,
    "Read and change everything about an ingredient": `
      warn me before the coffee runs out; how low before it tells me; how much butter have I got
      where is the rice kept; add a note to a food; information about a food; always keep some in
      let me know when we're nearly out of coffee; how few before it counts as low; set how much we need; reserve
      don't run out of; details of a food; delete an ingredient I added; always want coffee in
      don't want to run out of toilet paper or milk; always have bread; it says low although there's plenty
      we only need one; reminder to buy milk in time; have at least; how much should there be
      nag me when it's nearly gone; minimum; remove my own ingredient; never be out of
      never want to run out of tea bags; always have eggs in; I always want; always want bread in
      shout when we're low on milk; tell me when I'm down to the last one; tell me before it's gone
      warn me when there's only one left; keep three tins in; one in reserve; spare one in the cupboard
      buy it before it's empty; keep topped up; without fail; want at least two; low limit; when there's less than
      how few is low; rename an ingredient I added; change the picture of a food; wrong category; notes about a food
    `,
    "Track best-before and expiry dates": `
      what needs using up; best before; which food is old; what should we eat first; how long does it keep
      I opened the cream yesterday; sell by date; food about to go bad; don't let the veg rot
      what has to be eaten soon; chicken goes off tomorrow; date on the packet; stop throwing food away; waste less
      shelf life; is the yoghurt still ok; what needs eating up; tell me before food goes off; eat this first
      opened jar; reminders about dates; notification before it goes off; how old is the meat in the freezer
      food that's nearly off; what's close to its date; which milk is older; chicken needs using today
      yellow sticker food; what's got to go; eat up; use it or lose it; what won't last; nearly out of date
      things at the back of the fridge; how fresh; old stuff in the fridge; use up old food; date label; rescue food
      bananas are going brown; lettuce is wilting; milk is on the turn; bread will be hard tomorrow
      what should I cook before it's off; something in the fridge is getting old; what's oldest
      sausages say use by friday; I keep finding mouldy food; always throwing things out; should I throw out the milk; going to spoil
      what do I need to eat up this week; going soft; about to turn; getting past it; which tins are out of date
      going limp; what must be used today; food that's about to expire; mark as opened; opened a packet
      when did I open it; wrong date on a package; stop reminding me about dates; no date on it
    `,
    "Use the Kitchen Manager": `
      what is the button with the sliders; change a lot of food quickly; bulk edit; do the whole stock in one go
      kitchen manager
    `,
    "Add a food that Provendi doesn't know": `
      can't find quorn; add homemade jam; venison from a hunter; meat without a barcode
      save yesterday's leftovers; eat the rest tomorrow; froze a portion of soup
      something from our garden; food not found; homegrown vegetables; ready meal; special flour isn't there
      indian spice it has never heard of; no such ingredient; my own food; store a cooked meal
      food from another country; missing ingredient in the list of foods; freeze what's left over
      we didn't finish the casserole; doggy bag; cooked too much; too much soup; remaining portions
      what's left of dinner; lunch tomorrow from today's dinner; put the extra in the freezer; saved some for later
      we've got food left from the party; half the pie is left; won't finish it all; extra portions
      cold pizza from last night; store the rest; there's some curry over; tub of bolognese in the freezer
      stuff from my allotment; name isn't there; half a lasagne in the fridge; there's a portion left
      made too much chilli; made far too much; what do I do with leftovers; keep track of leftovers
      half is still there; froze two portions; cooked double and froze half; some left from sunday; we only ate half
      put away the leftovers; saved the rest; there was too much food; doesn't know za'atar; never heard of it
      rare ingredient; polish sausage; food from the asian shop; not in your list; homemade bread
    `,
    "Scan an ingredient": `
      barcode doesn't work; stripes on the packet; it doesn't recognise the package; take a picture of the packet
      beep things in like at the till; scan my shopping; bar code; scanning not working; packet without a barcode
      scanner can't find it; scan food; scan groceries; scan the packet; there's no barcode; black and white lines
      won't beep; the little stripes; torn label; blurry barcode; add by photo; scanning a jar; zebra code
      barcode thing; scan thing; it can't read the lines; camera doesn't open; camera stays black when scanning
      let me use the camera; allow camera; take a pic of the food; label; read the packet; qr on the packet
      scan button; it won't focus; no code on it; stripy code; the lines on the tin; won't take the code
      barcode wont scan; can't scan my beans; scan says unknown; nothing happens when I scan
      holding it up to the camera does nothing; it won't pick up the barcode; scan what I bought
      the thing where you scan; scan the cupboard; code's too small; scan in the dark; light; picture of the barcode
      it scans but doesn't know it; cereal box
    `,
    "Finish a scan that waits, or find a saved product": `
      where did the thing I scanned go; scanned it but it isn't in my pantry; what is in the inbox; half finished scan
      process product; photographed a packet yesterday, where is it; carry on with what I scanned
      scanned but not added; number on the hat; inbox; scanned things didn't get saved; scan got interrupted
      scanned it last week; where are my scans
    `,
    "Correct a saved product": `
      scan gives the wrong product; barcode shows the wrong food; change the name of a scanned packet
      wrong picture of a package; scanning the milk gives me yoghurt; barcode gives wrong amount
      it thinks the packet is 500 g but it's a kilo; scan says something else; scan thinks my beans are soup
      scanned pasta came up as rice; scanned one thing and it shows another; it scans as the wrong food
      wrong product when I scan
    `,
    "Find, archive or delete a scan on this device": `
      see what I scanned before; list of scans; scanned the same thing twice; scan history
    `,
    "Stock a scanned product in the pantry you want": `
      scanned food goes in the wrong place; put the packet I scanned into the freezer
    `,
    "Move an ingredient to another pantry": `
      put it in the fridge instead; I've frozen the meat; shift food from the cupboard to the fridge
      took the mince out of the freezer; change where something is kept; put the leftover bread in the freezer
      froze the chicken; moved it to the cellar; got the meat out to thaw; change where the butter is
      from freezer to fridge; put the mince in the freezer; defrosting the chicken; peas are in the other freezer
      swap from fridge to freezer; I put it somewhere else; bread's in the freezer now; from the fridge to the freezer
      put it in the other fridge; moved to the garage; it lives in the cupboard now; popped it in the freezer
    `,
    "Find a recipe on the web and save it": `
      look for new recipes; need inspiration; google a recipe; search the internet for a dish; bored of my own recipes
      try something new; get more recipes; where do I find recipes; where can I get recipes; new ideas
      sick of cooking the same; find something thai; I want to make sushi; discover recipes
      there are no recipes in here that I like; look online for a dish; haven't got any recipes; need more ideas
      find a good brownie recipe; something chinese; look on google; how do I find new dishes
    `,
    "Find and import a recipe by ingredients": `
      too many courgettes; need to use up carrots; glut of tomatoes; ideas for a bag of spinach; what goes with salmon
      recipe for the things I pick; suggest something with mince; what to do with all these apples
      got a marrow from the neighbour; recipes for aubergine; have pumpkin, what now; cook something with chickpeas
      too much zucchini; ideas for leftover rice; I've got lots of eggs to use; what can I do with half a cauliflower
      loads of plums; what do I make with beetroot; somebody gave me a rabbit; I have mince and peppers
      something with prawns; use these up; turn this into a meal; ideas for rhubarb; bag of kale
      good use for stale bread; use for old bananas; brown bananas; what goes with leeks; too many tomatoes
      a recipe that uses; what can I do with this; ways to use up; turkey left from christmas; got chicken thighs
    `,
    "Understand why a recipe needs review": `
      yellow mark on a recipe; recipe has a warning; why does it want me to check the recipe
      something is wrong with this recipe; yellow triangle; warning sign; exclamation mark on a recipe
    `,
    "Deal with a missing ingredient": `
      I haven't got one of the ingredients; don't have any cream, what now; replace something I don't have
      use something else instead; substitute for buttermilk; says missing but it's here
      one thing is missing for the recipe; swap an ingredient; hasn't got any ginger; skip an ingredient
      alternative for; got everything except the wine; no lemon, does it matter; do I need the cream
      swap the cream for milk; is it ok without; haven't got that; I don't have this; use what I have instead
      vegetarian version; no onions, can I still make it; can I make it without eggs; don't have an onion
      haven't got any cream; out of butter, what else; we've no milk for the pancakes; use oil instead of butter
      can it go without; leave out the wine; does it matter if I leave it out; missing just the parsley
    `,
    "Load recipe books": `
      recipes are gone; can't see my recipes; only vegetarian recipes; too many recipes I never cook
      where are the soups; open another cookbook; half my recipes are missing; where's the recipe I added yesterday
      show the baking recipes only; only soups; only see my own recipes; desserts; starters; filter; category
      where are my imported recipes; hide recipes I don't like; where'd my recipe go; I saved it but can't find it
      recipe vanished; only the ones I added; can't see the one I made; they've gone; show me just the cakes; puddings
      get to my own recipes; recipes from another book; only main courses; where did the recipe I scanned go
      can't find the one I put in last week; where's the pie I saved last month; can't find the cake I typed in
      lost a recipe; where have all my cakes gone; can't find the lasagne; I put a recipe in and now it's gone
      I put it in last week; where's the one I saved; where did it go; my recipe isn't here
      the recipe I typed in has gone; can't see what I added; missing recipe; my recipes have gone
      where are my recipes; recipe not there any more; it's not with the others; hidden recipes
    `,
    Heart: `
      mark a recipe as a favourite; favourite a recipe; mark as favourite; what does the heart do; press the heart
      like a recipe; I like this recipe; rate a recipe; give it five stars; save to favourites; heart doesn't do anything
    `,
    "Create, edit, or delete a recipe book": `
      new folder for recipes; collection for christmas baking; group recipes together; rename a book; family cookbook
      category for puddings; list of favourites; recipes I love; star a recipe; heart a recipe; collection of cakes
      sort into categories; own section for baking; bookmark a recipe; the ones we like best; mark the good ones
      best recipes; list of recipes for the kids; recipes to try; want to try later; label recipes; tag
    `,
    "Add recipes to a recipe book: every method": `
      put my own recipes in; save a new recipe; all ways to add; where do I add a recipe; recipe from my mum
      collect my recipes; new recipe; how do I add a recipe; get my cookbook into the app; put in a recipe
      upload my recipes; where can I enter my own dishes; I have a lot of recipes at home; put my gran's recipes in
      how do you add one; save my recipes here; got loads of recipes; enter my favourite dish; store my recipes
      bring my recipes in
    `,
    "Put a recipe into a book, or take it out": `
      sort my recipes; recipe is in the wrong book; take a recipe out of a cookbook; organise recipes
      put cakes together; same recipe in two books; file a recipe
    `,
    "Move, copy or delete several recipes": `
      delete lots of recipes; get rid of all the recipes I don't want; clear out old recipes
      remove the recipes that came with the app; hundreds of recipes I'll never cook; delete all these recipes
      remove several at once; bulk delete; there are recipes I never added; why are there recipes in here already
      don't want your recipes; clean up recipes; more than one recipe
    `,
    "Open and read a recipe": `
      how do I see the recipe; read the instructions; see the ingredients; where is the method; picture is upside down
      where did this recipe come from; look at a recipe again; next recipe; show me the instructions; how do I make it
      what goes in; bigger picture; the website it came from; turn the photo; tap on a recipe; make the photo bigger
      what temperature; open the recipe; how's it done; where's the rest of the recipe; link to the original
      photo is crooked; picture is wonky; rotate the picture; zoom in on the photo; how much do I need; previous recipe
    `,
    "Choose a recipe to cook: every method": `
      don't know what to cook; help me decide on dinner; cook with what's in the fridge
      what's possible with my cupboard; no idea for dinner; pick a dish; meal ideas; can't decide what to eat
      suggest something; surprise me; fridge is nearly empty, what can I cook; what's possible today
      I have rice and eggs, what can I do; meal from what's here; what do I have enough for; what do I do with all this
      nothing in the fridge; no food in; I'm hungry; too lazy to shop; skint until friday, what can I cook
      payday is next week; cook without shopping; meal from leftovers; options for tonight; find dinner; decide
      stuck for dinner; what on earth shall I cook; fridge is full, what can I make; what's cookable; any ideas
      use what we've got; cook from my stock; recipes I can make with my food; which dishes work
      got food but no inspiration; what can I throw together; knock something up; rustle something up
      make do with what's there; dishes from my ingredients; only show recipes I can make
      what have I got the stuff for; what's realistic tonight
    `,
    "See how long a recipe takes": `
      ready in 20 minutes; fast dinner; not much time; cooking time is missing; how many minutes
      quick meals after work; in a rush; short of time; something fast for the kids; quickest dish
      home late, what's quick; sort by time; hours in the oven; how long until dinner; prep time; under 30 minutes
      in a hurry; ten minutes; quick; no time to cook; kids are starving; speedy; minutes; fastest; takes ages
      when do I need to start cooking; dinner at seven, when do I start; recipe has no time on it; doesn't say how long
    `,
    "Change, move or delete a recipe": `
      edit a recipe; too salty; correct a mistake in a recipe; rename a recipe; wrong picture; add a note to a recipe
      write down that it needs more sugar; my own tips; I do it differently; the recipe has a typo; change the method
      wrong number of servings in a recipe; I want to tweak it; remember that it was too sweet; make a note
      change a step; there's a mistake in the recipe; never want to see this recipe again; remove a recipe
      throw a recipe out; didn't like it; recipe is there twice; duplicate recipe; picture of my own cake
      photo of what I made; update gran's recipe; wrong ingredients; amount in the recipe is wrong
      different name for a dish; add a picture; bake it ten minutes longer; recipe came out badly; spelling mistake
      my notes; get rid of it; don't like this recipe; that recipe was horrible; wasn't nice; never again
      remove this recipe; needs more salt; write something down about it; I always add bacon; bit bland
      change it so it's right; it says bake for an hour but it needs less; the picture isn't mine; modify; fix a recipe
      my version; leave myself a note; add more chilli to the recipe for good; swap beef for lamb in a recipe
      add a step; photo of my dish; improve; correct; got the recipe wrong; recipe is wrong; two of the same recipe
      no picture; change the name; kids hated it; add my own photo; personalise; take an ingredient out of a recipe
      without the ham; delete this recipe; bin a recipe; chuck a recipe; take a recipe off; recipe I'll never cook
      it was disgusting; write that the kids loved it; write a comment; say how it went; remember we liked it
      more salt next time; scribble on it; the recipe says the wrong thing; change what's in it; edit; make it my own
      photo's rubbish; put my photo in; rename it; get it out of my recipes; clear out a recipe
    `,
    "Change what an ingredient is matched with": `
      it mixes up cream and ice cream; wrong food in the recipe; it takes spring onions for onions
      recipe uses the wrong kind of milk; confuses two ingredients; linked to the wrong food; it thinks mince is mint
      recipe asks for the wrong cheese; it takes my soy milk for cow's milk; it has got the wrong ingredient
      says I need fresh ginger but I mean powder; it's not that kind of; thinks it's something else
      wrong sort of sugar; that isn't the same thing; it has taken the wrong food; red peppers aren't pepper
    `,
    "Leave out food that somebody can’t eat": `
      nut allergy; vegetarian; no pork; can't have dairy; pregnant, what can't I eat; diabetic; picky eater; halal
      avoid an ingredient; diet; why is this recipe grey; safe for someone with an allergy; recipes without eggs
      coeliac guest; vegetarian friend; no meat; we don't eat pork; no alcohol in food; doesn't like cheese
      won't touch tomatoes; dairy free; egg free; keep shellfish away; low sugar; exclude; can't stand coriander
      baby can't have honey; kosher; block an ingredient; hates; religion; flatmate is vegan; one of us is veggie
      brings me out in a rash; can't stand mushrooms; no seafood; anaphylactic; daughter has turned vegetarian
      mustn't have salt; doctor says no sugar; on a diet; low fat; plant based; guest can't have; muslim; jewish; hindu
      ramadan; lent; nut free; milk makes her ill; never suggest; hates tomatoes; intolerance; wheat; celiac
      makes him sick; pescatarian; no beef; no onions; he's fussy; filter out; pregnant; breastfeeding; toddler; poison
      epipen; coeliac now; son has a nut allergy; kid can't have milk; she's lactose intolerant; went vegetarian
      we're vegetarian; stop showing me liver; don't show me fish; my boy swells up from peanuts
      someone in the family can't eat; allergic to eggs; warn if there's nuts in it; I'm veggie; keto; low carb; gout
      cholesterol; heartburn; it suggests prawns and I'm allergic; shellfish allergy; hates peas; we don't eat beef
    `,
    "Resolve an ingredient that needs review": `
      it doesn't know an ingredient in my recipe; unknown ingredient; says choose ingredient match
      it didn't understand an ingredient; recipe doesn't recognise my ingredient; it asks what I mean
      question mark beside an ingredient; choose the right food; what is it asking me; it wants me to pick a food
      doesn't know what passata is; doesn't understand gran's word for it; can't work out an ingredient
    `,
    "Cook for more or fewer people": `
      recipe is for four but there are six of us; make half; double the recipe; how do I change the servings
      adjust the amounts; scale a recipe; seven people coming; enough for ten; feed a big family; bigger quantities
      just me tonight; make more of it; we are five tonight; only two of us; half the amount; three times as much
      recipe makes too much; makes too little; number of people; portion size; change from four to two; extra guest
      serves 4; reduce the recipe; increase the recipe; it's just me; on my own tonight; need it for more people
      only want a bit; make a bigger one; kids have friends over; not enough for everybody; cut the recipe down
      servings; portions; multiply; triple; batch cooking; feeds; for a family of five; for one; visitors
      serves six but there's two; how much do I need for nine; reduce to two; there's only me; everyone's turning up
      recipe for a family but we're a couple; make less; make more; make it for three; mother in law is staying
      grandkids are here; one more for dinner; halve everything; twice as many; half portions
      how do I tell it how many we are; we're always two; a smaller cake; only cooking for myself
      change how many it serves; recipe is too much for one person; recipe says 4 people
    `,
    "Plan a party or another occasion": `
      christmas dinner; big family meal; three course meal; buffet; easter lunch; wedding; in-laws are coming
      having people over; starter, main and pudding for guests; feast; baby shower; diwali; eid; grandma's 80th
      big meal with lots of dishes; meal for twelve; invite friends for dinner; braai; all the dishes for one evening
      picnic; street party; family get together; banquet; cater; people coming saturday; my parents are visiting
      granny's birthday; kid's birthday; housewarming; poker night; christening; funeral tea; bring and share; potluck
      boxing day; cook for a dozen; what do I need for the party; halloween; valentine's; bonfire night; bbq
      thanksgiving dinner; reunion; feeding twenty; plan a menu; afternoon tea; several dishes
      ten for dinner on sunday; christmas dinner for nine; the whole family on sunday; party on saturday; birthday tea
      birthday party for the kids; plan a barbecue; my turn to host; cooking for a crowd at the weekend; mum's 70th
      graduation; book club is coming; work do; dinner for the in-laws; eight people on saturday
      something nice for our anniversary; a meal with starter, main and dessert; roast with all the trimmings
      church lunch; new year's dinner; family do; special meal; people round; organise a dinner; cook for a wake
      feeding the football team
    `,
    "Change or delete an occasion": `
      move the party to another date; take a dish off the party menu; delete christmas
      two more people for the birthday dinner; two guests cancelled; party moved to sunday; fewer people are coming
      dinner party is off; cancel the barbecue; someone else is coming too; they can't make it
    `,
    "Plan the week’s meals": `
      what are we eating this week; meal plan; weekly menu; decide dinners in advance; meals for monday to friday
      plan ahead; sort out the week's dinners; what's on the menu tomorrow; organise our meals
      put a recipe on wednesday; meal prep; calendar of meals; what do we eat on thursday
      work out dinners for next week; cook on sunday for the whole week; same dinners every week; plan school lunches
      fill the week; menu planner; history of what I cooked; sort out dinners; dinners this week
      what's for dinner each day; what are we having on friday; planner; stop asking what's for dinner
      know what we're eating; think ahead; a week at a time; month of dinners; tonight and tomorrow
      what did we have last sunday; how long ago did we eat this; have I made this before; how often do we eat it
      schedule; supper on tuesday; plan lunches; food for the week; what shall we eat this week
      get the week's food sorted; plan next week; put meals on days; meals for the next few days; line up dinners
      sunday night planning; family meal plan; write down what we're having; weekly dinners; seven dinners
      plan out meals; day by day; when did I last make; last time I cooked the lasagne; what did I cook last month
      have we had chilli lately; look up when I cooked something; same plan as last week; two weeks of dinners
      use last week's plan again
    `,
    "Add, place, rename or remove mealtimes": `
      lunch is missing in the plan; snacks in the meal plan; plan only has dinner; packed lunches
      second meal of the day; plan breakfasts too; we have tea at four; brunch on sundays; late supper; breakfast too
      snack; afternoon tea in the plan
    `,
    "Change or delete a meal plan": `
      move a meal to another day; have Saturday's roast on Sunday; eating out instead
      not cooking tonight after all; shift dinner to tomorrow
      delete the meal plan; swap two dinners; postpone a planned meal; can't cook tonight, move it to thursday
      plans have changed; remove a meal from the week; put it back a day; delete last week's plan; bring a meal forward
      didn't cook what was planned; ordered pizza instead; reschedule; not in tomorrow; won't be here
      eating at my mum's instead; someone's taking us out; change my mind about dinner; do it tomorrow instead
      I'm out that night; cancel dinner; push it back; put off; got invited; leave tonight's out; had something else
      forgot to cook it; only two of us on wednesday; one person less on friday; more people for thursday's dinner
      different number of people on one day; dad isn't there on mondays; out on thursday now; move the fish to friday
      have thursday's on friday; have it tomorrow instead; cook it a day later; got a takeaway instead
      leave out wednesday; change what we're having; bring friday's dinner forward; other way round; not in tonight
      we're on holiday next week; rearrange the week; kids are at their nan's on wednesday; fewer of us on friday
      plan says lasagne but we fancy curry; planned one thing and want another
    `,
    "Import a recipe from a website": `
      copy a recipe from a web page; bbc good food; recipe link; get a recipe off a website; save from facebook
      web address; it can't read the page; saw a nice recipe online; keep a recipe from a magazine's website
      the link my friend sent; url; chefkoch; allrecipes; recipe on my phone's browser
      get rid of the adverts and keep the recipe; found a recipe; get this recipe into the app; from google
      from instagram page; copy the link; it's on a website; without typing it out; web recipe; internet recipe
      download a recipe; pasted the link; web page won't come in; nothing happens when I paste
      save recipe from a website; website recipe; put in a web address; guardian recipe; import failed; didn't import
      from a food blog; off the internet; instead of copying it out; a site I like; bring in a recipe from the web
    `,
    "Check an imported recipe with AI": `
      was the recipe read properly; double check the recipe; compare with another AI; are the amounts right
      the computer read it wrong; can I trust it; did it get the recipe right; amounts look odd
    `,
    "Upload a recipe document": `
      pdf recipes; import my recipes from my computer; recipes in an email; docx; recipes saved on my laptop
      recipes typed on my computer; I have them all in word; recipe came as an attachment
      my recipes are in a folder on the laptop; google docs; notes file; attach a file; I've typed them up already
      spreadsheet with recipes
    `,
    "Scan a recipe from paper": `
      my grandmother's recipe cards; take a picture of a recipe; photo of a recipe; page from a magazine
      scan a cookbook; photograph a recipe; recipe from a book; my mother's recipe book
      get it in without typing it all; copy from a cookery book; recipe on the back of a packet
      cutting from a newspaper; recipe box; delia smith; paper recipes; scan my old recipes; can I just take a pic
      it's in a book; written by hand; recipe off the back of the packet; get nan's cards in; my handwriting
      torn out of a magazine; photo of a page; scan it in; tatty old notebook; in my grandma's handwriting
      point my phone at the cookbook; written down; it's on a piece of paper; family recipes; don't want to type it
      photo; typed on paper; recipe in a letter; in my aunt's handwriting; pages out of an old book
      I've got a shoebox of recipes; recipe on the fridge door; a clipping
      copy my mother in law's recipe from her book; recipe from a leaflet; library book; can it read handwriting
      my granny wrote it down; camera instead of typing; scan in a recipe; nan's christmas cake
      curry recipe from my mum on a scrap of paper; old exercise book; it's on the back of an envelope; photocopy
      printed recipe
    `,
    "Type in a recipe": `
      type a recipe by hand; enter a recipe manually; invented my own dish; recipe in my head; make up a recipe
      recipe from an email; write down how I make it; recipe I know by heart; copy and paste a recipe
      write up a recipe; add my own dish; friend told me a recipe on the phone; enter it myself; from memory
      I've got one in my head; mum told me how; I make it up as I go; how do I write one; add my signature dish
      I copied the text; from a chat; from a message; my mate sent it on whatsapp; no photo, just typing; write out
      put in my own; dictated; just the way I make it; own recipe
    `,
    "Keep a recipe as photos only": `
      don't want it typed up; recipe in french; can't read the handwriting; keep the original card
      save a photo without reading it; photo of the recipe is enough; keep grandma's handwriting; don't type it out
      just want a photo of it; leave it as a picture; translate; foreign recipe
    `,
    "Keep a recipe as a video link": `
      recipe from instagram; reel; cooking video; watch it while cooking; save a video; it's a tiktok; on insta
      only a video; save a clip
    `,
    "Import a YouTube recipe": `
      youtube video; jamie oliver video; recipe in a video; that youtube chef; get the recipe out of a video
    `,
    "Start a Cook session": `
      how do I cook this; show me the next step; screen keeps turning off; lost my place in the recipe; follow a recipe
      keep the screen on; one step at a time; I want to cook now; begin; cooking mode; which step was I on
      screen goes dark; display goes off; phone goes to sleep while my hands are wet; next step
      how do I follow the recipe; keep display on; make the rice and the curry together; go to the next step
      it jumped to the beginning; make a dish; let's cook; how do I start cooking; show it bigger while I cook
      ready to cook; take me through it; walk me through the recipe; one bit at a time
      phone keeps going off while I'm cooking; screen keeps locking; keeps going dark; making two things; where was I
      left and came back; what's the next step; go back a step; display stays on; follow along; falls asleep
      screen awake; cook this; lost my step; got interrupted while cooking; starter and main at once
      several pots on the go; screen keeps going dark; screen goes off; phone locks itself; phone keeps locking
      have to keep unlocking my phone; goes black; stay awake; keep my phone awake; light goes out
      keep the recipe on the screen
    `,
    "Switch on voice commands and choose the voice": `
      turn on voice control; it doesn't listen; hands free; different voice; I don't like the voice; a woman's voice
      speaks in the wrong accent; turn the voice off; stop it talking; alarm sound; man's voice; turn speech on
      stop it listening to me; sounds like a robot; speaks too quickly; switch on the microphone; why is it talking
      don't want it to listen; it reads too fast; slower voice; another accent; can't understand the voice
    `,
    "Talk to Cook": `
      talk to it; voice commands; what can I say; hands covered in flour; speak to the app
      tell it to go to the next step; without touching the screen; say next; like alexa; control it by voice
      hands full of dough; speak instead of pressing; say something and it turns the page; greasy fingers; hey google
      sticky fingers; hands are mucky; hands in the dough; tell it next; talk; do I have to touch it; shout next; voice
      hands in the sink; don't want flour on my phone; wash my hands every time; with my elbow
      why does it want my microphone; allow the microphone; can't touch the phone; flour all over my hands; speak to it
      tell it what to do; without using my hands; use my voice; ask it something while I cook
    `,
    "Have the recipe read aloud": `
      read the recipe to me; can it speak; can't see without my glasses; listen to the recipe; it won't stop talking
      say the ingredients; say it again; bad eyesight; blind; hear the instructions; speak the recipe
      my eyes are not good; audio; read me the next step; can it talk; out loud; stop reading; be quiet
      dictate the recipe to me; read it while I cook; tell me what to do next; hear it
      I can't read small print, can it say it; speak the steps; reading out; say the steps; someone to read it
      voice reading; like an audiobook; speaks to me; I'm dyslexic; talk to me; read the next bit; shut up
      too much talking; read it out; tell me it while I'm stirring; can't see a thing without specs; forgot my glasses
      hands are in the dough, read it; my hands are mucky; hands are filthy, can it read; I'd rather listen
      listen instead of reading; voice to read; read each step; covered in flour; up to my elbows in flour
    `,
    "Set a timer by voice": `
      start a timer without touching; tell it to time ten minutes; say how long; set the timer without my hands
      tell it ten minutes
    `,
    "Set a timer by hand, for minutes or seconds": `
      egg timer; count down; stop the beeping; turn off the alarm; how do I shut it up; stopwatch; it keeps ringing
      two timers; buzzer; let me know when it's ready; boil eggs; where's the timer; time the roast
      ping when it's done; make it stop ringing; how do I stop the alarm; pause the timer; alarm clock
      add five minutes; time the eggs; set ten minutes; let me know when the pasta's done; alarm won't stop
      it's still beeping; turn that beeping off; make it stop; how much time is left; stop the timer; don't let it burn
      ring after 20 minutes; cooking timer; countdown; need more than one timer; going off; start timing
      sauce boiled over; forgot the oven; remind me to check the oven; timing; put a timer on; time it
      how long's it been in
    `,
    "Choose your own words for voice commands": `
      it doesn't understand my accent; change the voice commands; use another word; say it in my own language
    `,
    "Cook doesn't hear you, or makes no sound": `
      alarm didn't ring; it doesn't hear me; timer made no noise; never heard the alarm; mic is blocked; won't listen
      didn't beep; doesn't react when I speak; it doesn't understand me; it can't hear me; nothing happens when I talk
      phone was on silent; no voice; it stopped listening; burnt dinner because it never rang; timer isn't working
      speech not working; never went off; no alarm; no beep; timer silent; ignoring me; says voice off
      it heard the telly; deaf; mute; hears the wrong thing; it's gone quiet; timer never made a noise
      timer didn't ring; didn't wake me; burned the cake as the timer was quiet; timer stopped when I left
      my timer disappeared; not a peep; it was meant to beep; locked my phone and the timer didn't go
      I talk and nothing happens; no noise at all
    `,
    "Finish cooking and update your stock": `
      cooked it, what now; used more than the recipe said; I only used half the butter; did it subtract what I used
      mark as cooked; made this; undo cooking; I cooked something; does it remove the food I used; we ate it
      took less flour; only made half of it; didn't put the cream in; done cooking
      it still shows the potatoes I cooked; finished the dish; ingredients didn't go down; used more than it said
      only used one egg; it thinks I used all of it; what I used; cooked it already; finished; all done; dinner's done
      I left out the onions; didn't follow the recipe exactly; put more in; swapped an ingredient while cooking
      pressed it by accident; take away what I used; does cooking change what I have
      potatoes are still there after I cooked them; what do I press at the end; recipe said 200 g but I used 300
      it's still counting what I cooked; takes food off; used less chicken; only put half the cheese in
      didn't use all the butter; put in two eggs not three; I left the cream out; it took off the whole packet
      knocked too much off; had some left after cooking; I only needed half; it's taken too much off; fat fingers
      put back what it took off; didn't make it after all; I used olive oil instead; changed the amounts while cooking
      does it know I've cooked this; amounts I really used
    `,
    "See how much you have while you cook": `
      do I have enough flour; how much milk is left while I'm cooking; check an ingredient in the middle of cooking
    `,
    "Handle missing ingredients during Cook": `
      halfway through and there's no cream; not enough sugar while baking; I've started and something is missing
      no eggs left and the oven is on; in the middle of it and I've no milk; forgot to buy it and I'm already cooking
      just noticed there's no butter; started cooking and no onions; it's on the stove and I need more
      missing while cooking
    `,
    "Complete a shopping trip on one Android phone or a connected household": `
      how does shopping work; take the list to the shop; I'm in the supermarket; from the list to the cupboard
      do the weekly shop; the big shop; at the checkout, what now; see my shopping list; open the list in the shop
      how do I shop with this; what do I do in the shop; use the list in the supermarket; ticked it, what next
      put a tick; untick; I ticked bread but didn't get it; they didn't have it; sold out; shop had no milk
      couldn't get everything; how do I mark something as bought; got everything; take the tick away
      what do I press at the till; going shopping; basket; ticked something off by mistake; ticked the wrong one
      ticked onions but forgot them; unticking; undo the tick; put it back on the list; bring back something I ticked
      got it crossed off but I still need it; I still need it; shop didn't have it; they were out of it
      tapped it by accident; un-tick; clicked the wrong thing; it's crossed out but I haven't got it; ticked too early
      accidentally ticked
    `,
    "Write the list on a computer and shop with a phone": `
      see my list on my phone; write it at home and take it with me; send my husband the list
      text the list to somebody; email my list; list on my laptop, need it on the phone; forgot the list at home
      my partner does the shopping; my wife is at the supermarket, can she see the list; give the list to my son
      both see the same list; shopping list on paper; print the shopping list; where's my list on the phone
      he's in the shop right now; list for my husband; take the list with me; let my wife see what to buy
      get the list on my phone; I'm at the computer
    `,
    "Send a recipe shortage to Shop": `
      buy what's missing for a recipe; shopping list for the whole week; add a recipe to my list
      what do I need to buy for this; buy everything for the meal plan; get the stuff for the lasagne
      ingredients I don't have; add all ingredients; get what I need for sunday; buy what I haven't got
      shopping for christmas dinner; groceries for next week's meals; from recipe to shopping list
      put it all on the list; get everything I need for this; what do I need to get; missing stuff; what am I missing
      all the bits for the party; the things I haven't got; add missing; buy ingredients; put the rest on the list
      shopping for the week's dinners; all the ingredients for this week's dinners; put the week's shopping on the list
      get it all on the list at once; what do I have to get for this recipe; turn the plan into a shopping list
      buy the stuff for this; what haven't I got for this; all at once on the list
      put what I need for the cake on my list; list what I still need
    `,
    "Put food that runs low on the list": `
      what's running out; nearly out of coffee; stock up; buy what's nearly finished; top up the cupboard
      fill up what's low; what should I buy; tell me what to buy; low stock; what's nearly empty; refill
      what am I short of; we're out of milk; nothing left in the fridge, what do I need; automatic shopping list
      replenish; make the list for me; suggest what to buy; nearly out of stuff; what's low; running out; out of milk
      what have we run out of; need to get more; reorder; what's missing at home; what do I need from the shop
      stuff that's nearly gone; add everything that's low; are we low on anything; used up, buy again; bare cupboards
      fridge is empty; time to go shopping, what do we need; what are we low on; we need to stock up
      what's getting low; what do I need to replace; run down; get the basics in; what's short
    `,
    "Keep a list of what you buy regularly": `
      washing powder; recurring groceries; same things every time; nappies; cat food; shampoo; household stuff; the usual shopping
      dishwasher tablets; staples; tin foil; same list each week; cleaning things; toothpaste; non food things
      weekly basics; bin liners; things I always need; standard list; sponges; deodorant; light bulbs; repeat items
      household items; regular shopping; hygiene; bleach; tampons; razors; fairy liquid; tissues; bird seed
      every week I buy; not food; things that aren't food; cling film; candles; vitamins; cat litter; detergent
      laundry; shower gel; monthly things; hoover bags; put washing powder down; we get through so much loo roll
      bog paper; something that isn't food; not food but I need it; stuff for the bathroom; shaving foam; toothbrushes
      dishcloths; scourers; sanitary towels; baby wipes; dog biscuits
    `,
    "Add several things to the list at once": `
      put bread on the list; add milk to my list; something that's not food; make a list; put wine on the list
      start a shopping list; type in what I need; put it on the list; remember to buy; jot something down; add cheese
      how do I write on the list; can I put plasters on there; flowers for mum; 3 litres of milk on the list
      add by hand; more of something on the list; how many to buy; add a thing that isn't in a recipe
      add an extra item; new shopping list; wrong quantity on the list; add loo roll; put it down; write it on the list
      need milk; get some wine; add tea bags; add nappies; things that aren't in a recipe; quickly add; type it in
      list for the shop; we need bread; remind me to buy eggs; note; put down; make a shopping list
      a lighter, some stamps; want four not two; it says one and I need three; amount on the list; bigger packet
      more than one; specific brand; the good coffee; put milk on the shopping list; bread on the list
      put washing up liquid on; need onions; get onions; out of bread, put it on; write things on the list
      put something on my list by hand; how do you add to the list; add stuff; need to buy; card for my sister
      wrapping paper; plant food; list things; put it on my shopping list; don't forget the milk
      in which order is the list; sort the list
    `,
    "Photograph products in the shop and sort them at home": `
      take photos in the shop and do it later; no time to enter it now; in a hurry at the checkout
    `,
    "Shop without a network": `
      no internet; wifi is down; out in the country without internet; on a plane; power cut; use it while camping
      no connection; can I use it in the cellar; underground; flight mode; roaming; internet is gone; load shedding
      blackout; broadband is off; dead zone; use it on holiday without internet; no signal in tesco; can't get online
      my internet's rubbish; electricity is off; in a tunnel; bad reception; lost connection; without wifi
      run out of data; in the cellar; out of range; on the train; boat; in the mountains; no bars in the shop
      theres no signal; will it work with no signal; will it still work in the shop; list without internet
      in the basement; phone's got no data; out of data; do I have to be online; offline; no coverage; on the ferry
      internet went
    `,
    "Understand the message that Shopping is offline": `
      message at the top of the shopping list; what does offline mean
    `,
    "Check what you paid against the till slip": `
      was I charged too much; they overcharged me; look at an old receipt; till receipt is different
      see last month's shopping; wrong price on the receipt; find a receipt; need the receipt to take something back
      what did I spend at the supermarket; charged twice; paid too much; did they charge me twice; wrong total
      keep the receipt for the guarantee; find the bill from last month; return something to the shop
      how much was my last shopping; offer wasn't taken off; discount missing; what did we buy at christmas
      look back at what I bought; rip off; that's not what it cost; price is different from the shelf
      charged me for two; till made a mistake; what did we spend last time; where's my old receipt
      have I still got the receipt; want to see what I bought; bill seems high; what did I get last time
      previous shopping; check my bill; shopping history; refund; when did I buy it; guarantee; list of past shops
      earlier shopping trips; what did we buy on saturday
    `,
    "Add, choose or change a shop": `
      add aldi; new shop; market stall; greengrocer; change the shop; delete a shop; opening hours of a shop
      shop's phone number; farm shop; the shop I go to isn't there; add my local shop; I shop in two places
      different shops; list for the baker and one for the supermarket; farmers market; chemist; corner shop
      we've moved and shop somewhere else; what I get from the butcher; two lists; second list; split my list
      which shop; don't go there any more; fishmonger; only show what I need from lidl; bakery; deli; post code
      shop closed down; separate what's from the market; keep shops separate; sort my list by shop
      bits from the market and bits from the supermarket; which shop do I get it from; arrange by shop
      supermarket list and butcher list; say where I buy it
    `,
    "Remove one thing or clear the whole list": `
      take something off the list; clear the list; don't need it any more; wrong thing on the list
      remove from shopping list; cross out; got it already; things I don't want on my list
      get rid of everything on the list; take bread off again; cancel an item; bought it already
      I don't want that on my list; start fresh; new empty list; husband bought it already; added by mistake
      wipe the list; it keeps things I've already bought; got that already; changed my mind; cross it off for good
      not buying that; get rid of the list; old list; start over with the list; clean the list; take it off
      take milk off; too much on the list; everything off; not on my list please; why is this on my list
      who put that on there; it's still on the list; last week's things are still there; bought but still on the list
      list won't go away; don't want to cook that any more, take it off my list; things for a recipe I'm not making
    `,
    "Set up a grocery delivery service": `
      home delivery; ocado; online shopping; can it order the food for me; click and collect; shop online
      deliver to my door; amazon fresh; order from the app; supermarket website; can they bring it; takeaway; order it
      have it brought; uber eats; buy online; send my list to the supermarket; internet shopping; checkers sixty60
    `,
    "Change or remove a grocery delivery service": `
      don't use ocado any more; delete the delivery service
    `,
    "Stock what you bought without a till slip": `
      no receipt; from the market; neighbour gave me apples; picked from the garden; got it as a present
      don't want to photograph the receipt; no till slip; somebody gave me potatoes; veg from my allotment
      picked blackberries; forgot to take the receipt; food bank; caught a fish; gift basket; chucked the receipt
      market has no receipts; bought from a stall; got given; self grown; from a friend; paid cash with no receipt
      ate out and brought it home; from the allotment; free food; binned the receipt already; threw away the receipt
      haven't got the receipt; no receipt from the market; didn't keep the receipt; paid at the farm gate
      receipt's gone; eggs from next door; got some free veg; dad brought tomatoes; receipt's in the wash
    `,
    "Photograph and read a till slip": `
      take a picture of the receipt; it misread the receipt; it got the prices wrong; receipt won't scan
      bill from the shop; can't read my slip; photo of the receipt; it thinks the bread is soap
      receipt isn't read properly; doesn't recognise what's on the receipt; crumpled receipt; faded receipt
      correct the receipt; receipt by email; misread; read my bill; receipts; the slip; take a pic of the receipt
      photo of the bill; receipt says something else; grocery slip; abbreviations on the receipt; it guessed wrong
      receipt from tesco; bill; till roll; add from a receipt; it says beans but I bought peas; upload a receipt
      read my receipt wrong; gobbledygook; came out as rubbish; the cheese says thirty pounds
      wrong price from the receipt; it thinks I bought dog food; it's put the wrong things in from the receipt
      lidl receipt; put the receipt in; get the receipt into the app; long receipt from the big shop
      half the receipt is missing; fix what it read; it misread; scan the receipt; till receipt; read the slip
      two receipts; second receipt; receipt on both sides; add a page to the receipt
      photo of the receipt is on my phone already; forgot a page
    `,
    "Follow prices and what a meal costs": `
      spending; save money; food budget; is lidl cheaper than tesco; expensive meals; cut the food bill
      where's it cheapest; save on groceries; cost per month; track my spending; how much does this family eat
      tight on money; which supermarket should I go to; cheaper at; which is cheaper; where should I shop
      we spend too much; how much is food costing us; skint; cheapest; too expensive; cost of living; save some money
      food is dear; split the bill with my flatmates; who paid; cheaper shop; best value; money
      how much at tesco this month; how much goes on food; spent on groceries; spending too much; cheapest shop
      money on shopping; compare lidl with tesco; broke this month; cheap recipes
    `,
    "Stock the pantry from a shopping trip": `
      just back from the supermarket; unpacking the bags; bought everything on the list; finished shopping
      stuff I bought isn't in my pantry; stocked the wrong thing, undo; been to the shop; I'm home with the shopping
      went to the supermarket; came back from town with food; log what I bought; how does it know what I bought
      new food in the house; bags full of food to put in; got everything, now what
      what happens after I've ticked everything; been to tesco; been shopping but it says I have nothing
      cupboards still empty after shopping; done the shop; back from lidl; just been to tesco
      ticked everything and came home; put away; how do I say I bought it; groceries are here; food from today
      delivery arrived; my online order has come; bought it all; home again; doesn't know I bought it
      thinks soap is food; it isn't food; I've got the shopping; now it's in the fridge; been to the shops, now what
      came back from asda; bags are on the table; got home from shopping; shopping's in the kitchen, what now
      it still says I need to buy it; bought it but it says missing; my fridge is full but the app says empty
      nothing shows after shopping; did the weekly shop; did a big shop; enter my shopping
      the things on the list are bought; purchased it all; I've paid, what next; register the shopping
      ticked it all off but it's not in the pantry; ticked but not in my stock; moved from list to cupboard
      it put shampoo in my pantry; soap ended up with the food; skip an item; finish it later
    `,
    "Delete shopping trips": `
      old trips; get rid of last year's shopping; clear my shopping history; clear the list of trips; delete a receipt
      get rid of a trip; too many trips
    `,
    "Have old trips deleted automatically": `
      delete receipts by itself; only keep a month of trips
    `,
    "Use the menu": `
      what's in the menu; where are the settings; where do I find everything else; three lines at the top
      camera doesn't work; camera is black; camera permission; front camera instead of the back; camera shows black
      wrong camera; test the camera; camera won't start; allow the camera; it says no camera; selfie camera
      camera upside down; camera; camera is blocked; where's feedback; where are backups
    `,
    "Read the signs at the top of the screen": `
      what does the star mean; green dot; arrows at the top right; icons in the corner; what do the colours mean
      strange symbols; what's the thing at the top; spinning circle; symbols; grey star
    `,
    "Connect Gemini with the picture guide": `
      gemini with pictures; set up gemini step by step
    `,
    "Read recipe photos for free with OpenRouter": `
      free AI; read my photos without paying; no money for AI; free allowance is used up; limit for today
      wait until tomorrow to read photos
    `,
    "Decide whether AI may cost money": `
      is it free; how much does it cost; hidden costs; free trial; credit card; price of the app; surprise bill
      will this cost me; what's the catch; monthly fee; afraid of a bill; is the AI free; pay for the AI; charges
      how much is it; cancel my subscription; money; pay anything; costs money; need my card; expensive AI
      paid version; premium; buy credit; no money; who pays for this; do I have to pay for this AI business
      have to pay for the ai bit; does the ai cost; do they charge; what's it cost; want my bank details
      is there a charge; pay every month; any charges; can I do it without paying; is the photo reading free
      how much for the ai
    `,
    "Run the setup again": `
      I skipped the questions at the beginning; chose the wrong thing at the start; pressed not now; repeat the setup
      first questions again; I clicked too fast at the start; change what I chose at the beginning; skipped something
    `,
    "Change a setting": `
      make the text bigger; can't read it; ounces instead of grams; grams instead of cups; fahrenheit
      change the colours; old money; eyes are bad; turn a feature off; change the look; larger print; metric; imperial
      convert units; can't read without glasses; enlarge; zoom; night mode; tablespoons; celsius; different units
      american recipe; theme; high contrast; old people; change millilitres to cups; where are settings
      switch something off; go dark; make it bigger; can't see it properly; glare; bright; convert; conversion; litres
      teaspoons; pints and pounds; gas mark; font; big letters; brighter; light mode; eyesight; how many ml; oz
      measurements; in english units; background colour; zoom in; small writing; I need my glasses
      can't see the buttons; can't make out the words; blurry writing; letters look like ants; make the writing bigger
      bigger writing; it's too small to read; make everything bigger; read it without my specs; turn it dark
      dark screen; black screen with white writing; too bright in bed; cups into grams; old scales in ounces
      what's a stick of butter; change grams to ounces; in pounds and ounces; can't make sense of the amounts
      amounts in cups; make it easier on the eye; get rid of the search bar; hide a button
      take away a button I never use; row of numbers at the top; show fewer things on the cards
      cards without the price; hide the categories
    `,
    "Choose Basic or Advanced": `
      too many buttons; too complicated; simple version; what is advanced mode; fewer options; show all options; expert
      too much on the screen; simplify; make it easy for my mum; I only want the simple things; confusing; overwhelmed
      for old people; too much going on; it's all too much; make it easier; complicated
    `,
    "Find the right section of Settings": `
      where do I change that; where is the setting for; change the name of my phone; open the shopping list first
      start on a different page; preferences; options; sort recipes by name; alphabetical order; order of my recipes
      recipes from a to z; newest recipes first; sort; I want it to start with recipes; where can I switch that off
      default number of people; open straight on my list; start page; which way recipes are sorted
      order recipes by time; where do I turn it off; change my name; rename my phone; settings; alphabetically
      it always opens on home and I want shopping; open on recipes; which page comes up first; start with the list
      starts on the wrong page
    `,
    "Choose the pantries you see, and where new food goes": `
      hide a pantry; put shopping in the fridge by default; too many pantries on the screen
    `,
    "Choose the recipe books that open at the start": `
      always open my own cookbook; wrong recipes when I start it; start with my recipes
      don't show the built in recipes
    `,
    "Create a full backup": `
      back up; safe copy; is my data safe; are my recipes saved somewhere; where is my data stored; don't lose my data
      is everything saved; if the tablet dies; are my recipes lost if the phone breaks; keep it for my children
      insurance; export everything; before I get a new phone; worried about losing it all; can it be lost
      google drive backup; icloud; laptop is getting old; what if it crashes; will I lose it all
      will I lose everything if I get a new phone; getting a new phone; can I lose my recipes; back it up
      save my stuff; phone might die; old laptop; don't want to lose; is it saved; safe; smashed
      if the computer packs up; if the computer dies; save; secure copy; take no risk; where's it all kept
      will it still be there; does it save by itself; computer is on its last legs; make a copy; back it up every week
      clear the browser history; is it safe if the computer packs up; what if I lose my phone
      what if my phone's nicked; upgrading my phone next week; will my recipes still be there on a new phone
      scared of losing everything; don't want to type it all again; is it on the internet or on my phone
      make sure nothing is lost; can I save it somewhere else; back everything up; what if I drop my phone in the sink
      will everything be gone; does anything get lost when I change phones
    `,
    "Restore a backup": `
      get my data back; bring back a deleted recipe; lost everything; undo a delete; moving to a new phone
      got a new laptop; load a backup; the app is suddenly empty; swapped phones; bring my stuff to the new phone
      I've bought a new phone; old phone to new phone; new tablet, get my recipes on there
      all my recipes have vanished; it's all gone; lost all my food; get it back; rescue
      cleared the browser and now it's empty; retrieve; oops; transfer to my new laptop; everything disappeared
      erased it by mistake; got a new phone; get everything onto my new phone; deleted the wrong one
      didn't mean to delete; undo; undelete; want it back; where's all my stuff; all gone; my data is gone
      changed phones; switch to a new phone; got a new computer; it forgot everything
      cracked screen, got another phone; return; bin; trash can; recycle bin; reinstall; recovered; put back
      accidentally; from android to iphone; new ipad; got rid of a recipe by accident; she deleted my soup recipe
      my son deleted everything; deleted the wrong recipe; is there a bin I can get it out of
      I removed it and want it back; pressed delete; just bought a new phone; changing phone; upgrading my phone
      replaced my phone; computer died, how do I get my recipes back; the app's empty all of a sudden; gone blank
      recipes wiped; start from my backup; phone was repaired and everything's gone
    `,
    "Export all your recipes": `
      give my recipes to my daughter; share all my recipes; download my recipes; copy recipes to another device
      give somebody all my recipes; recipes for my son who is moving out; recipe collection as a file; on paper
      my daughter wants my recipes; get my recipes out; print; printer; leave the app and take my recipes
      make a book of my recipes; hand down my recipes; pdf of my recipes
    `,
    "Export one or more recipe books": `
      share a cookbook; give my sister my baking recipes; email a recipe; share one recipe; send a recipe by whatsapp
      pass a recipe on; share a recipe; forward a recipe; give a recipe to a colleague; text my mum a recipe
      send it to my friend; send a recipe; can I share this; my mate wants this recipe; give someone a recipe; email it
      pass on; show a friend
    `,
    "Import recipes and books from a file": `
      my friend sent me her recipes; load recipes from a file; import a cookbook; somebody sent me a recipe file
      got recipes from my sister; add my friend's recipes
    `,
    "See how much room recipe pictures take": `
      takes up too much space; no storage left; app is too big; out of space; device is full; too many photos
      how much memory; gigabytes; slow because it's full; make room; phone's full; too big; not enough storage; full up
      clog up my phone; uses up my phone
    `,
    "Erase everything from this device": `
      delete all my data; wipe everything; delete the app; remove all my information; reset the app; uninstall
      clear everything; get rid of the app; delete everything; remove the app from my phone; giving my tablet away
      delete account; get rid of everything; start over; start from scratch; selling my tablet; clean slate
    `,
    "Update many amounts with a spreadsheet": `
      stocktake; count everything in the cupboard; inventory; import a list of food; google sheets; csv
      take stock of everything; yearly count; print a list of my food; export my pantry; list of all my food on paper
      stock take; count the lot; put it in excel; type the whole freezer in
    `,
    "Export or import prices with a spreadsheet": `
      prices in excel; price list; download my prices
    `,
    "Set up Cook's voice and alarm": `
      louder alarm; turn off the timer sound; another ringtone; switch off sounds; too loud; mute it; make it quiet
      vibrate; too noisy; silent; alarm is too short; alarm is annoying; switch the alarm off for good
      it wakes the baby; stop the beep; ring three times; quieter; volume; buzzing; change the tone; loud
      stop it pinging me; it keeps going ping; stop it beeping at me; stop bothering me; shut it up
      silence it for good; turn sound off; turn off notifications; alarm's too quiet; annoying noise; hard of hearing
      louder; beep; volume up; it pings; it keeps beeping; make it stop making noise; turn the pinging off
      no noise please; can't hear it ring; can't hear it over the extractor; stop sounds; bleeping; stop it dinging
      silent mode; stop bugging me; switch off notifications; don't notify me; stop it going off
      doesn't ring long enough
    `,
    "Set up prices and meal costs": `
      show prices; pounds instead of dollars; turn off prices; enter prices; cost of a recipe; price of ingredients
      I pay in euros; how much is a portion; what did this dinner cost; it shows dollars; how do I add prices
      how much does it cost to make this; why is it in dollars; it's in dollars; change to pounds; currency
      how much per head; what did that meal cost; price of a dish; where do I put in what I paid
      don't care about prices; get rid of the prices; how much does a portion cost
      is cooking it cheaper than a takeaway; what's this cake costing me; pounds and pence; rands; swiss francs
      why's it in dollars; it says dollars; dollars not pounds; in euros please; money sign is wrong; change the money
      type in the price of milk; enter what something costs by hand; put in a price myself
    `,
    "Look up what you paid, or delete a wrong price": `
      price of milk last time; has it gone up; price history; where was it cheapest; prices going up
      used to be cheaper; inflation; used to be one pound; coffee went up again; was it cheaper at aldi
      special offer or not; price has doubled; what does milk usually cost; what I paid before; price rises; gone up
      dearer; what was it last time; what do I normally pay; was it always this expensive; how much is milk
      cheaper last month; what did I pay; went up; old price; check a price; price before; costs more than before
      price changes; how much were the eggs; cheddar is more than it was; has milk got dearer; coffee's gone up
      everything's gone up; how much was butter before; how much was it in the spring; what did I use to pay
      price last month; up in price; what I paid for cheese; cheaper in aldi or tesco; cheese says thirty pounds
      compare what I paid
    `,
    "Begin a scan or a new recipe": `
      where is scan; can't find the scan button; where do I add a recipe
    `,
    "Report a problem, or ask for an ingredient": `
      something's broken; found a mistake; I have an idea; suggestion; phone number for help; email the makers
      talk to a person; it keeps freezing; bug; customer service; leave a review; nothing happens when I press
      it doesn't work; screen is frozen; stuck; error message; complain; tell the developers; get help from a person
      something is wrong with the app; feedback; white screen; it crashed; nobody answers; write to you; support
      contact; it's slow; keeps closing; it's not working; nothing works; it's broken; who made this; tell someone
      something's wrong; the app's frozen; hangs; won't load; get in touch; ring somebody; I found a bug; helpline
      wish it did; could you add; speak to someone; glitch; error; weird; funny things on the screen; it won't let me
      who do I ask; this is rubbish; doesn't do what I want; I'm fed up with it; who do I tell; it's gone wrong
      keeps throwing me out; everything's frozen; I need help; won't open; keeps stopping
    `,
    "No account, no password": `
      who can see my recipes; forgot my password; does it spy on me; sell my data; is it safe; do I have to sign up
      log in; security; do I need an email address; does google see what I eat; is it private
      can strangers see my shopping; where does my data go; hackers; privacy; what's my password; create an account
      register; username; can my neighbours see it; trust; advertising; can people see what I eat; is anyone watching
      do they sell my data; is my stuff private; secure; hacked; forgot my login; where's my account
      do I have to give my email; is it safe to use; gdpr; sign in; private; can other people see my recipes; tracking
      cookies
    `,
    "Camera setup": `
      camera won't open; camera doesn't work; camera is black; wrong camera; it uses the selfie camera; test the camera
      no picture from the camera; camera upside down
    `,
    "Recipe Sort By / Recipe View Mode / card fields": `
      sort recipes; alphabetical; order of recipes; quickest first; newest first
    `,
    "Household Home Wi-Fi: quick start": `
      connect my phone to the computer at home; share over the home wifi; link the phone and the laptop
    `,
    "Household Home Wi-Fi: full guide": `
      phone and computer don't find each other; the four words; connect a tablet at home; my wife's phone too
      same kitchen on both; add my husband's phone; get the family on this; pair a second phone
    `,
    "Clipwell: quick start": `
      save a recipe with one click; right click a recipe; browser button for recipes
    `,
    "Clipwell: full guide": `
      browser extension; clipwell doesn't work; extension isn't installed; add-on
    `,
    "Send your list to a delivery service": `
      send my list to the supermarket; order what's on my list; have my shopping brought; home delivery; order online
    `,
    "Save a product of a web shop": `
      always order the same coffee; save a product from the shop's app; remember this exact product
    `,
    "Receive a grocery delivery": `
      my delivery has come; the shopping has been delivered; my online order is here; driver brought the groceries
    `,
    "Finish a purchase of an earlier version": `
      old purchase isn't finished; it asks for weights of old shopping; resume saved purchase
    `,
    "Check an earlier version's till slip on the Gemini website": `
      check an old till slip with gemini
    `,
    "Email feedback or an ingredient request": `
      email the makers; write to the people who made this; I'd like an answer; customer service; who can I ask
    `,
  }),
);
