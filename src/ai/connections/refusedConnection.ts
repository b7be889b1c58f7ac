import { isRecord, parseJson } from "../../base/guards";
import { keepWindowValue, readWindowValue } from "../../storage/windowStore";
import { readOpenRouterConnectionState } from "./connectionState";

// A sign-in ends on a page of its own. Without this, the one that the user comes back to couldn't tell the new
// connection from the refused one, and would lead to the sign-in again and again.

const REFUSED_CONNECTION_KEY = "provendi.ai.refused-connection.v1";

/** Before the user signs in anew for a task whose connection was refused. */
export function keepRefusedConnection(taskId: string): void {
  const { connectedAt } = readOpenRouterConnectionState();
  keepWindowValue(REFUSED_CONNECTION_KEY, JSON.stringify({ taskId, connectedAt }));
}

/** Whether that has brought a connection which the task hasn't tried yet. */
export function hasUntriedConnection(taskId: string): boolean {
  const refused = parseJson(readWindowValue(REFUSED_CONNECTION_KEY) ?? "");
  const { connectedAt } = readOpenRouterConnectionState();
  return isRecord(refused) && refused.taskId === taskId && refused.connectedAt !== connectedAt;
}

export function forgetRefusedConnection(): void {
  keepWindowValue(REFUSED_CONNECTION_KEY, null);
}
