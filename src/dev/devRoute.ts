import { isText, membersOf, type PlainRecord, parseJson } from "../base/guards";

/** Asks the development server. Fails with the sentence that it answers, or with this one. */
export async function askDevServer(address: string, failure: string, request?: RequestInit): Promise<PlainRecord> {
  const response = await fetch(address, request);
  const answer = membersOf(parseJson(await response.text()));
  if (response.ok && answer.ok === true) return answer;
  throw new Error(isText(answer.error) && answer.error ? answer.error : failure);
}

export const sendJson = (body: object): RequestInit => ({
  method: "POST",
  headers: { "Content-Type": "application/json" },
  body: JSON.stringify(body),
});
