import { bytesToHex } from "@noble/hashes/utils.js";
import { readOpenRouterConnection, readOpenRouterDatabaseGeneration } from "./connection";
import { fenceOf, readConnectionFence, readOpenRouterConnectionState } from "./connectionState";
import { readEarlierConnection } from "./earlierConnection";

/** The account that reads recipe photos. */
export interface RecipeConnection {
  readonly key: string;
  /** Another one whenever the account is connected anew: an approval that names it ends with the connection. */
  readonly connectionId: string;
}

/** Null where there is no connection, or where it changes right now. */
export async function resolveRecipeConnectionKey(): Promise<RecipeConnection | null> {
  return (await resolveSharedConnection()) ?? readEarlierConnection();
}

async function resolveSharedConnection(): Promise<RecipeConnection | null> {
  const state = readOpenRouterConnectionState();
  const fence = fenceOf(state);
  if (state.state !== "active" && state.state !== "legacy") return null;
  const readGround = async () => {
    const connection = await readOpenRouterConnection();
    const generation = await readOpenRouterDatabaseGeneration();
    return connection && { ...connection, generation };
  };
  const ground = await readGround();
  if (!ground || (state.state === "active" && ground.connectedAt !== state.connectedAt)) return null;

  const { key, connectedAt, generation } = ground;
  const facts = JSON.stringify(["provendi-openrouter", key, connectedAt, state.revision, generation]);
  const digest = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(facts));
  const now = await readGround();
  const isSame = now?.key === key && now.connectedAt === connectedAt && now.generation === generation;
  if (!isSame || readConnectionFence() !== fence) return null;
  return { key, connectionId: `openrouter:${bytesToHex(new Uint8Array(digest))}` };
}
