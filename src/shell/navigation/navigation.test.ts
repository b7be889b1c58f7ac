/*
 * Runs the routing's transitions against a small model of a browser history, without a real
 * browser. Each event goes in with the state of the current entry; pushes and replacements that
 * come out change the model at once, while moves wait in a queue until `settle` delivers them as
 * pops. The tests therefore see the gap between asking for a move and arriving. After single cases
 * for addresses, return ways and unsaved reviews, a property test mixes the same actions at random
 * and checks what must hold after each one.
 */
import fc from "fast-check";
import { expect, test } from "vitest";
import { readHistoryScreen } from "./historyEntry";
import { INITIAL_ROUTING, isReviewBusy, type RoutingState } from "./routing";
import { isPrimaryScreen, type PrimaryScreenId, type ScreenId } from "./screens";
import { type RoutingEvent, transition } from "./transition";

/** A browser window with its history, as the page meets it: moves arrive later, as pops. */
function openWindow(query = "", rememberedImport: string | null = null) {
  // A first entry has no state of the page yet, only an address, from which `load` takes the
  // query.
  let entries: { state: unknown; address: string }[] = [{ state: null, address: `/framework/${query}` }];
  let at = 0;
  let state = INITIAL_ROUTING;
  let remembered = rememberedImport;
  const moves: number[] = [];

  function send(event: RoutingEvent) {
    // The transition sees the entry as it was before its effects. Effects not handled below, such
    // as discarding a draft, do nothing here: the tests send the answer themselves.
    const step = transition(state, event, entries[at]?.state);
    state = step.state;
    for (const effect of step.effects) {
      if (effect.kind === "push") {
        // As in a browser, a push drops the entries ahead of the current place: with three entries
        // and `at` 0, two remain.
        entries = [...entries.slice(0, at + 1), { state: effect.entry, address: effect.address }];
        at += 1;
      } else if (effect.kind === "replace") {
        // A replacement without an address keeps the entry's own, so a counted fragment entry is
        // still at its `#x`.
        entries[at] = { state: effect.entry, address: effect.address ?? entries[at]?.address ?? "" };
      } else if (effect.kind === "go" || effect.kind === "restore") {
        // Only queued, since a browser moves later. A test that sends "back" must call `settle`
        // before it looks at the screen.
        moves.push(effect.delta);
      } else if (effect.kind === "remember-import") {
        remembered = effect.id;
      }
    }
  }

  const window = {
    send,
    state: () => state,
    screen: () => state.activeScreen,
    entry: () => entries[at],
    place: () => at,
    screens: () => entries.map((entry) => readHistoryScreen(entry.state)),
    remembered: () => remembered,
    load(startScreen: PrimaryScreenId | null = "dashboard") {
      // A reload loses the routing state, but the history entries and the remembered import
      // survive it. What the page knows afterwards must come from those two and the address.
      state = INITIAL_ROUTING;
      send({ type: "start", query: entries[at]?.address.split("?")[1] ?? "", rememberedImportId: remembered });
      send({ type: "ready", startScreen });
      return window;
    },
    go(target: ScreenId, options?: Extract<RoutingEvent, { type: "navigate" }>["options"]) {
      send({ type: "navigate", target, options });
      return window;
    },
    /** The browser's Back and Forward. They stop at the ends of the history. */
    travel(delta: number) {
      moves.push(delta);
      window.settle();
      return window;
    },
    settle() {
      // The queue is read again after each pop, because a pop may ask for another move. Back out
      // of a changed review adds a restoring move here, and it runs in the same call.
      for (let delta = moves.shift(); delta !== undefined; delta = moves.shift()) {
        const next = at + delta;
        // A move past either end is dropped without a pop, so the page never hears of it.
        if (next < 0 || next >= entries.length) continue;
        at = next;
        send({ type: "pop" });
      }
      return window;
    },
    followFragment() {
      // Following a link within the page gives an entry without state and a pop, although nobody
      // went back or forward.
      entries = [...entries.slice(0, at + 1), { state: null, address: "/framework/#x" }];
      at += 1;
      send({ type: "pop" });
      return window.settle();
    },
    discard(error?: string) {
      // Plays both the user's answer and the outcome of deleting the draft. With an error the
      // review stays open and the question remains.
      send({ type: "discard-review" });
      send({ type: "draft-discarded", error });
      return window.settle();
    },
  };
  return window;
}

// The preferred screen counts only when the address and the remembered import ask for nothing:
// "cook" loses to Help, and without a preference the dashboard opens. A shared capture wins even
// over Help and a remembered import. An id with a space in it isn't accepted, so "a%20b" opens a
// review only where an earlier import is remembered.
test.each<
  [query: string, remembered: string | null, preferred: PrimaryScreenId | null, opens: ScreenId, address: string]
>([
  ["", null, "recipes", "recipes", "/framework/"],
  ["?screen=help", null, "cook", "help", "/framework/?screen=help"],
  ["?screen=account-connections&connection=gemini", null, "cook", "account-connections", "/framework/"],
  ["?sharedCapture=1&screen=help", "old", "cook", "dashboard", "/framework/?sharedCapture=1&screen=help"],
  ["?sharedProduct=1", null, "cook", "shop", "/framework/?sharedProduct=1"],
  ["?importRecipeId=abc_1", null, "cook", "import-review", "/framework/"],
  ["?importRecipeId=a%20b", null, null, "dashboard", "/framework/?importRecipeId=a%20b"],
  ["?importRecipeId=a%20b", "earlier", null, "import-review", "/framework/"],
  ["?importPending=1", null, "cook", "import-review", "/framework/?importPending=1"],
])("the address %s opens the right screen", (query, remembered, preferred, opens, address) => {
  const window = openWindow(query, remembered).load(preferred);
  expect([window.screen(), window.entry()?.address]).toEqual([opens, address]);
  expect(readHistoryScreen(window.entry()?.state)).toBe(opens);
});

test("an import that failed on its way is shown with its error, not as pending", () => {
  // The error is cut from 400 characters to 300, and its presence outweighs `importPending=1`.
  const { review } = openWindow(`?importPending=1&importError=${"e".repeat(400)}`)
    .load()
    .state();
  expect([review.importPending, review.importHandoffError.length]).toEqual([false, 300]);
});

test("an import under review opens again after a reload, until it is left", () => {
  const window = openWindow("?importRecipeId=abc").load();
  // The first load has already taken the id out of the address, so this second one can find "abc"
  // only in the remembered import.
  expect(window.load().state().review.importRecipeId).toBe("abc");
  window.go("pantry");
  expect(window.remembered()).toBeNull();
  expect(window.load().screen()).toBe("dashboard");
});

test("a draft is reviewed within the page; unsaved changes to another one are never replaced", () => {
  const window = openWindow().load().go("recipes");
  window.send({ type: "open-review", id: "first" });
  expect([window.screen(), window.remembered(), window.entry()?.address]).toEqual([
    "import-review",
    "first",
    "/framework/",
  ]);
  for (const report of [{ unsaved: true }, { dirty: true }]) {
    window.send({ type: "review", report });
    // Opening the same draft again must ask nothing and keep the report; only another id raises
    // the question.
    window.send({ type: "open-review", id: "first" });
    expect(window.state()).toMatchObject({ leaving: null, review: report });
    window.send({ type: "open-review", id: "second" });
    expect([window.state().review.importRecipeId, window.remembered()]).toEqual(["first", "first"]);
    expect(window.state().leaving?.request).toEqual({ kind: "import", importRecipeId: "second" });
    // Takes the question away, or the next round would begin with `leaving` still set.
    window.send({ type: "keep-reviewing" });
  }
});

test("closing a menu screen goes back where it was opened, or on to the last primary screen", () => {
  const window = openWindow().load().go("pantry").go("settings");
  window.send({ type: "back" });
  expect(window.settle().screen()).toBe("pantry");
  expect(window.travel(1).screen()).toBe("settings");

  // Help is the first entry here, at index 0, so there is nothing to go back to. Closing it moves
  // on to the dashboard, as a second entry.
  const help = openWindow("?screen=help").load();
  help.send({ type: "back" });
  expect([help.screen(), help.screens()]).toEqual(["dashboard", ["help", "dashboard"]]);
});

test("Shop and Cook return to the screen they were entered from, unless they are chosen as destinations", () => {
  // The second choice of Shop is the way out of it, back to Pantry. In destination mode the same
  // choice stays on Shop and counts as reselected.
  const window = openWindow().load().go("pantry").go("shop").go("shop");
  expect(window.screen()).toBe("pantry");
  expect(window.go("shop").go("shop", { mode: "destination" }).screen()).toBe("shop");
  expect(window.state().destination).toEqual({ screen: "shop", reselected: true });

  // Settings lies between Recipes and Cook but isn't a screen to return to, so the last primary
  // one is used.
  window.go("recipes").go("settings").go("cook");
  window.send({ type: "return-from-cook" });
  expect(window.screen()).toBe("recipes");
});

test("camera setup opens again when its way through Settings leads back", () => {
  const window = openWindow().load().go("pantry");
  window.send({ type: "open", layers: { cameraSetupOpen: true } });
  window.go("settings", { settingsReturnToCameraScreen: "pantry" });
  expect(window.state()).toMatchObject({ cameraSetupOpen: false, settingsTarget: { itemId: "deployment-mode" } });
  window.send({ type: "return-to-camera" });
  // Pantry's entry has kept that camera setup was open, so arriving there opens it again. Forward
  // reaches the Settings entry, where it was closed.
  expect(window.settle().state()).toMatchObject({ activeScreen: "pantry", cameraSetupOpen: true });
  expect(window.travel(1).state()).toMatchObject({ activeScreen: "settings", cameraSetupOpen: false });

  // Opened over Settings itself, it leads to another place on the same screen: that is a step of its own.
  window.send({ type: "open", layers: { cameraSetupOpen: true } });
  window.go("settings", { settingsReturnToCameraScreen: "settings" });
  expect(window.travel(-1).state()).toMatchObject({ activeScreen: "settings", cameraSetupOpen: true });
});

/**
 * Going to Recipes ends the imported review and turns its entry into that of Recipes. The new
 * review then stands at place 1 with Recipes at 0 before it, so one step back is a real move out
 * of it.
 */
function reviewWithChanges() {
  const window = openWindow("?importRecipeId=abc").load().go("recipes").go("import-review");
  window.send({ type: "review", report: { dirty: true } });
  return window;
}

test("unsaved changes in a review are left only when the user says so", () => {
  // The browser gets to place 0 first, is sent one step forward again, and only then stands the
  // question over a review that is back in its own entry.
  const window = reviewWithChanges().travel(-1);
  expect(window.screen()).toBe("import-review");
  expect(window.state().leaving?.request).toMatchObject({ kind: "history", delta: -1, screen: "recipes" });
  window.send({ type: "keep-reviewing" });
  expect(window.state()).toMatchObject({ leaving: null, review: { dirty: true } });

  expect(window.travel(-1).discard("No connection").state()).toMatchObject({
    activeScreen: "import-review",
    leaving: { phase: "asking", error: "No connection" },
  });
  // The second try succeeds: the review's entry is rewritten as Recipes before the browser goes
  // back. That is why Forward finds Recipes there as well.
  expect(window.discard().screen()).toBe("recipes");
  expect(window.travel(1).screen()).toBe("recipes");
  expect(window.screens()).not.toContain("import-review");

  const chosen = reviewWithChanges().go("shop", { mode: "destination" });
  expect(chosen.screen()).toBe("import-review");
  expect(chosen.discard().screen()).toBe("shop");
  expect(chosen.screens()).not.toContain("import-review");
});

test("an import that nothing else has is left only when the user says so, also untouched", () => {
  const window = openWindow("?importRecipeId=abc").load().go("recipes").go("import-review");
  window.send({ type: "review", report: { unsaved: true } });
  expect(window.go("pantry").screen()).toBe("import-review");
  expect(window.discard().screen()).toBe("pantry");
  // The report went with the review, so the next move meets no question.
  expect(window.go("recipes").screen()).toBe("recipes");
});

test("a move of several entries lands where it aimed, also after a reload", () => {
  // Pantry is at 1, Recipes at 2 and the review at 3, so -3 aims at the dashboard at 0. The reload
  // happens at 2, and the count must go on from there for the distance to be right.
  const window = openWindow().load().go("pantry").go("recipes").load("cook").go("import-review");
  window.send({ type: "review", report: { dirty: true } });
  expect(window.travel(-3).screen()).toBe("import-review");
  expect(window.discard().screen()).toBe("dashboard");
});

test("a move across a link within the page lands where it aimed", () => {
  // The link's entry takes index 1, which puts Pantry at 2, Recipes at 3 and the review at 4. The
  // later aim of -4 replaces the one of -3. Dashboard stands at both 0 and 1, so only the place
  // shows which of them was reached.
  const window = openWindow().load().followFragment().go("pantry").go("recipes").go("import-review");
  window.send({ type: "review", report: { dirty: true } });
  window.travel(-3).travel(-4);
  expect([window.screen(), window.entry()?.address]).toEqual(["import-review", "/framework/"]);
  expect([window.discard().screen(), window.place()]).toEqual(["dashboard", 0]);
});

test("a review that is saving stays, without a question", () => {
  const window = reviewWithChanges();
  window.send({ type: "review", report: { busy: true } });
  // Three ways out are tried: Back is undone, the control does nothing, and after the link the
  // review gets a new entry behind it. None may leave a question, but the bypass below still works
  // while saving.
  expect(window.travel(-1).go("pantry").followFragment().state()).toMatchObject({
    activeScreen: "import-review",
    leaving: null,
    review: { dirty: true, busy: true },
  });
  window.go("recipes", { bypassImportReviewGuard: true });
  expect(window.screen()).toBe("recipes");
});

test("another recipe takes the place of the open review only when its user gives that up", () => {
  const window = openWindow().load();
  window.send({ type: "open-review", id: "first" });
  // Offering asks even though the first review has no changes, since only its user can tell
  // whether it is still wanted.
  window.send({ type: "offer-review", id: "second" });
  window.send({ type: "discard-review" });
  window.send({ type: "draft-discarded", error: "No connection" });
  expect(window.state()).toMatchObject({ leaving: { error: "No connection" }, review: { importRecipeId: "first" } });
  window.send({ type: "keep-reviewing" });
  expect(window.state()).toMatchObject({ leaving: null, review: { importRecipeId: "first" } });

  window.send({ type: "offer-review", id: "second" });
  window.discard();
  expect(window.state()).toMatchObject({ leaving: null, review: { importRecipeId: "second", dirty: false } });
  expect(window.remembered()).toBe("second");
  window.send({ type: "review", report: { busy: true } });
  window.send({ type: "offer-review", id: "third" });
  expect(window.state().leaving).toBeNull();
});

test("a browser that doesn't come back leaves the review open to another try", () => {
  const window = reviewWithChanges();
  // The model always comes back when it settles, so the waiting state is made by hand and given to
  // the transition directly.
  const step = transition({ ...window.state(), restoringTo: 2 }, { type: "restore-late" }, window.entry()?.state);
  expect(step.state.restoringTo).toBeNull();
});

/** Whatever a user does, in whatever order, the page and the browser's history agree, and no unsaved work is lost. */
test("the page and the history agree after any sequence of moves", () => {
  const screens = fc.constantFrom<ScreenId>("dashboard", "pantry", "recipes", "cook", "shop", "settings", "help");
  const move = fc.oneof(
    fc.record({ do: fc.constant("go" as const), screen: screens, destination: fc.boolean() }),
    fc.record({ do: fc.constant("travel" as const), delta: fc.constantFrom(-3, -2, -1, 1, 2) }),
    fc.constantFrom({ do: "back" as const }, { do: "reload" as const }, { do: "fragment" as const }),
    fc.constantFrom({ do: "review" as const }, { do: "edit" as const }, { do: "discard" as const }),
  );
  fc.assert(
    fc.property(fc.array(move, { maxLength: 25 }), (actions) => {
      const window = openWindow().load();
      // The place that the last Back or Forward aimed at, to be compared after a discard. It is
      // null where no such place is known.
      let aim: number | null = null;
      for (const action of actions) {
        const before: RoutingState = window.state();
        if (action.do === "go") window.go(action.screen, action.destination ? { mode: "destination" } : {});
        if (action.do === "travel") {
          const place = window.place() + action.delta;
          // With the review at 3, a travel of -2 aims at 1. A place outside the history causes no
          // pop, so the earlier aim stands; one that holds a review gives nothing to compare.
          if (place in window.screens()) aim = window.screens()[place] === "import-review" ? null : place;
          window.travel(action.delta);
        }
        if (action.do === "back" || action.do === "fragment") aim = null;
        if (action.do === "back") window.send({ type: "back" });
        // A reload would drop unsaved changes with the rest of the state, and the check below
        // would then fail for a loss that no move caused.
        if (action.do === "reload" && !before.review.dirty) window.load();
        if (action.do === "fragment") window.followFragment();
        if (action.do === "review") window.go("import-review");
        if (action.do === "edit" && before.activeScreen === "import-review") {
          window.send({ type: "review", report: { dirty: true } });
        }
        if (action.do === "discard") {
          window.discard();
          // Only a question raised by the browser's own move has a place to land on. One raised by
          // a control pushes or rewrites entries instead.
          if (before.leaving?.request.kind === "history" && aim !== null) expect(window.place()).toBe(aim);
        }
        // Delivers the moves that "back" has only queued; the checks below hold only once the
        // browser has arrived.
        window.settle();

        const now = window.state();
        if (before.review.dirty && action.do !== "discard") expect(now.review.dirty).toBe(true);
        // A review that is over must not come back through Back, Forward or a reload, only when it
        // is opened.
        if (before.activeScreen !== "import-review" && action.do !== "review") {
          expect(now.activeScreen).not.toBe("import-review");
        }
        expect(now.restoringTo).toBeNull();
        expect(isReviewBusy(now)).toBe(false);
        // An entry that names no screen passes here; one that names a screen must name the open
        // one.
        expect(readHistoryScreen(window.entry()?.state) ?? now.activeScreen).toBe(now.activeScreen);
        expect(isPrimaryScreen(now.lastPrimaryScreen)).toBe(true);
      }
    }),
    { numRuns: 2000 },
  );
});
