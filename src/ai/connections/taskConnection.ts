/** What "Connect to AI" knows of the connection that its task waits for. */
export interface TaskConnection {
  /** "opening" while the page leaves for the sign-in, "returned" when it is back and nobody knows yet with what. */
  readonly status: "checking" | "connected" | "disconnected" | "opening" | "returned";
  readonly message: string;
  /** Counts checks and openings. What comes of an earlier one is out of date. */
  readonly turn: number;
  /** What is known for the key that is stored: nothing, a connection that was announced, or that the task has it. */
  readonly known: "nothing" | "announced" | "usable";
}

export interface TaskNeeds {
  /** The service has refused the key that is stored: only a new connection counts. */
  readonly reconnect?: boolean;
  /** Nothing begins before the user presses the button. */
  readonly explicitChoice?: boolean;
}

export type TaskConnectionEvent =
  /** The control has appeared, the window has the focus again, or the key was removed. */
  | { readonly type: "check-due" }
  /** Without `isSaved`, the connection couldn't be read. */
  | { readonly type: "checked"; readonly turn: number; readonly isSaved?: boolean }
  | { readonly type: "pressed" }
  | { readonly type: "connection-announced" }
  /** The key that is stored now has just been refused. */
  | { readonly type: "connection-refused" }
  /** By the browser's Back, as it was left. */
  | { readonly type: "page-shown-again" }
  | { readonly type: "opening-failed"; readonly turn: number; readonly message: string }
  | { readonly type: "closed" };

/** `check` reads the connection, `open` leads to the sign-in, `forget` drops the capture kept for the way back. */
type Task = "check" | "open" | "forget" | "go-on";

interface Step {
  readonly state: TaskConnection;
  readonly todo: readonly Task[];
}

const UNCHECKED = "The AI connection could not be checked. Try connecting again. Your saved photos are kept.";

export const UNKNOWN_CONNECTION: TaskConnection = { status: "checking", message: "", turn: 0, known: "nothing" };

export function followTaskConnection(state: TaskConnection, event: TaskConnectionEvent, needs: TaskNeeds): Step {
  const { status, known } = state;
  const turn = state.turn + 1;
  const unchanged: Step = { state, todo: [] };
  switch (event.type) {
    case "check-due":
      return status === "opening" ? unchanged : { state: { ...state, turn }, todo: ["check"] };
    case "connection-refused": {
      const refused: TaskConnection = { ...state, known: "nothing" };
      if (status === "opening") return { state: refused, todo: [] };
      return { state: { ...refused, turn, status: status === "returned" ? status : "checking" }, todo: ["check"] };
    }
    case "connection-announced":
      return endOpening({ ...state, turn, known: known === "usable" ? known : "announced" });
    case "page-shown-again":
      return endOpening({ ...state, turn });
    case "checked":
      return event.turn === state.turn ? judge(state, event.isSaved, needs) : unchanged;
    case "pressed":
      if (status === "connected") return { state, todo: ["go-on"] };
      if (status !== "disconnected") return unchanged;
      return { state: { ...state, turn, status: "opening", message: "" }, todo: ["open"] };
    case "opening-failed":
      if (event.turn !== state.turn) return unchanged;
      return { state: { ...state, status: "disconnected", message: event.message }, todo: ["forget"] };
    case "closed":
      // An opening that fails later still has a capture to forget.
      return status === "opening" ? unchanged : { state: { ...state, turn }, todo: [] };
  }
}

function endOpening(state: TaskConnection): Step {
  if (state.status !== "opening") return { state, todo: ["check"] };
  return { state: { ...state, status: "returned" }, todo: ["forget", "check"] };
}

function judge(state: TaskConnection, isSaved: boolean | undefined, { reconnect, explicitChoice }: TaskNeeds): Step {
  const { status, known } = state;
  if (isSaved === undefined) return { state: { ...state, status: "disconnected", message: UNCHECKED }, todo: [] };
  if (!isSaved || (reconnect && known === "nothing")) {
    return { state: { ...state, status: "disconnected", message: "", known: "nothing" }, todo: [] };
  }
  // A press counts for the sign-in that it has opened, and for no later connection.
  const mayBegin = !explicitChoice || status === "returned";
  return {
    state: { ...state, status: "connected", message: "", known: "usable" },
    todo: known !== "usable" && mayBegin ? ["go-on"] : [],
  };
}
