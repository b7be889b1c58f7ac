import { isRecord, isText, parseJson } from "../../base/guards";
import { keepWindowValue, readWindowValue, requireWindowValue } from "../../storage/windowStore";

/** The connection as it was when a sign-in began. The sign-in may end only on the same ground. */
export interface SignInGround {
  readonly connectionFence: string;
  readonly databaseGeneration: string;
}

/** Bridges the way to OpenRouter's page and back. Only the window that began the sign-in has it. */
export interface OpenRouterSignInRecord extends SignInGround {
  readonly state: string;
  readonly verifier: string;
  readonly returnUrl: string;
  readonly createdAt: number;
}

const OPENROUTER_SIGN_IN_KEY = "provendi-ai.openrouter.pkce.v1";
const LONGEST_RECORD = 5000;

/** Throws when the window can't keep it: then the user would sign in for nothing. */
export function keepSignIn(record: OpenRouterSignInRecord): void {
  requireWindowValue(OPENROUTER_SIGN_IN_KEY, JSON.stringify(record));
}

export function readSignIn(): OpenRouterSignInRecord | null {
  const text = readWindowValue(OPENROUTER_SIGN_IN_KEY) ?? "";
  const record = text.length <= LONGEST_RECORD ? parseJson(text) : undefined;
  return isSignInRecord(record) ? record : null;
}

export function forgetSignIn(): void {
  keepWindowValue(OPENROUTER_SIGN_IN_KEY, null);
}

/** Earlier versions also signed in for one purpose alone, which is over. */
function isSignInRecord(value: unknown): value is OpenRouterSignInRecord {
  if (!isRecord(value) || "purpose" in value) return false;
  const texts = [value.state, value.verifier, value.returnUrl, value.connectionFence, value.databaseGeneration];
  return texts.every(isText) && typeof value.createdAt === "number";
}
