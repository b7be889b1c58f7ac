import { expect, test } from "vitest";
import { followTaskConnection, type TaskConnectionEvent, type TaskNeeds, UNKNOWN_CONNECTION } from "./taskConnection";

const shown = { type: "check-due" } as const;
const focus = shown;
const refused = { type: "connection-refused" } as const;
const press = { type: "pressed" } as const;
const announced = { type: "connection-announced" } as const;
const back = { type: "page-shown-again" } as const;
const closed = { type: "closed" } as const;
/** The answer to the check or opening that was the `turn`-th. */
const key = (turn: number) => ({ type: "checked", turn, isSaved: true }) as const;
const noKey = (turn: number) => ({ type: "checked", turn, isSaved: false }) as const;
const unread = (turn: number) => ({ type: "checked", turn }) as const;
const failed = (turn: number) => ({ type: "opening-failed", turn, message: "Offline" }) as const;

const REFUSED = { reconnect: true };
const CHOICE = { explicitChoice: true };

test.each<[string, TaskNeeds, TaskConnectionEvent[], string, string]>([
  [
    "a connected device goes on at once, and once",
    {},
    [shown, key(1), focus, key(2), announced, key(3)],
    "go-on",
    "connected",
  ],
  [
    "one that is connected later goes on then",
    {},
    [shown, noKey(1), focus, key(2), focus, key(3)],
    "go-on",
    "connected",
  ],
  [
    "three notices of one connection",
    {},
    [shown, noKey(1), announced, focus, focus, key(2), key(3), key(4)],
    "go-on",
    "connected",
  ],
  ["a check that fails in between", {}, [shown, key(1), focus, unread(2), focus, key(3)], "go-on", "connected"],
  ["a key that was removed", {}, [shown, key(1), focus, noKey(2)], "go-on", "disconnected"],
  ["a press before the first answer", {}, [shown, press], "", "checking"],
  ["an answer that comes after a press", {}, [shown, noKey(1), focus, press, key(2), focus], "open", "opening"],
  [
    "back from the sign-in, and there again",
    {},
    [shown, noKey(1), press, back, focus, noKey(4), press],
    "open forget open",
    "opening",
  ],
  [
    "a first opening fails during the second",
    {},
    [shown, noKey(1), press, back, noKey(3), press, failed(2)],
    "open forget open",
    "opening",
  ],
  ["an opening that fails", {}, [shown, noKey(1), press, failed(2)], "open forget", "disconnected"],
  [
    "an opening that fails once the control is gone",
    {},
    [shown, noKey(1), press, closed, failed(2)],
    "open forget",
    "disconnected",
  ],
  ["an answer once the control is gone", {}, [shown, closed, key(1)], "", "checking"],

  ["a refused key doesn't count", REFUSED, [refused, key(1), focus, key(2)], "", "disconnected"],
  [
    "a new one does, though the focus asks last",
    REFUSED,
    [refused, key(1), announced, focus, key(2), key(3)],
    "go-on",
    "connected",
  ],
  ["a new one stays", REFUSED, [refused, key(1), announced, key(2), focus, key(3)], "go-on", "connected"],
  ["until it is refused as well", REFUSED, [refused, announced, key(2), refused, key(3)], "go-on", "disconnected"],

  [
    "with a choice, nothing begins unpressed",
    CHOICE,
    [shown, key(1), focus, key(2), announced, key(3)],
    "",
    "connected",
  ],
  ["with a choice, a press begins", CHOICE, [shown, key(1), press], "go-on", "connected"],
  [
    "connected while the page was away",
    CHOICE,
    [shown, noKey(1), press, back, key(3), focus, key(4)],
    "open forget go-on",
    "connected",
  ],
  [
    "a press that came to nothing",
    CHOICE,
    [shown, noKey(1), press, back, noKey(3), announced, key(4)],
    "open forget",
    "connected",
  ],
  ["a choice with a refused key", { ...CHOICE, ...REFUSED }, [refused, key(1), press], "open", "opening"],
  [
    "a choice with a new key",
    { ...CHOICE, ...REFUSED },
    [refused, key(1), announced, key(2), press],
    "go-on",
    "connected",
  ],
  [
    "a choice whose key is refused when used",
    { ...CHOICE, ...REFUSED },
    [shown, refused, key(2), press],
    "open",
    "opening",
  ],
])("%s", (_, needs, events, done, status) => {
  let state = UNKNOWN_CONNECTION;
  const tasks: string[] = [];
  for (const event of events) {
    const step = followTaskConnection(state, event, needs);
    state = step.state;
    tasks.push(...step.todo);
  }
  expect(tasks.filter((task) => task !== "check").join(" ")).toBe(done);
  expect(state.status).toBe(status);
});
