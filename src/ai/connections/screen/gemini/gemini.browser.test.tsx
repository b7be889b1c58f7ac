/*
 * Drives the Gemini dialog in a real browser, from pasting to the answer, with the server call and
 * the clipboard replaced by mocks. The shared setup renders the dialog and moves it to the paste
 * step; a test then sets the variable copied or the answer of onConnect before it presses a
 * button. The checks cover what the user sees, what was sent and whether the code stays hidden.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { render } from "../../../../testing/render";
import { UserAiError } from "../../../accounts/accountFailure";
import type { UserAiAccountsStatus } from "../../../accounts/accountStatus";
import { ConnectGeminiDialog } from "./ConnectGeminiDialog";

/**
 * Four characters and 35 more are exactly the length that the AIza form asks for, so
 * isGoogleKeyCode accepts it.
 */
const CODE = `AIza${"x".repeat(35)}`;
/**
 * Meets the conditions of isConfirmed in useGeminiConnection. A test gets a refusal by spoiling
 * one field, such as models.
 */
const account = {
  id: "g",
  provider: "gemini",
  label: "Gemini",
  mode: "api",
  connected: true,
  canRead: true,
  allowApiUsage: true,
  models: [{ id: "lite", label: "lite" }],
} as const;

const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const box = page.getByLabelText("Code from Google");
const permission = page.getByRole("checkbox");
const onConnect = vi.fn<(code: string) => Promise<UserAiAccountsStatus>>();
const onConnected = vi.fn();
const onClose = vi.fn();
/** What the clipboard holds. An error where the browser doesn't let the page read it. */
let copied: string | Error = "";

beforeEach(async () => {
  // A reset also drops an answer that an earlier test set, so onConnect gets its default again
  // below.
  for (const mock of [onConnect, onConnected, onClose]) mock.mockReset();
  onConnect.mockResolvedValue({ supported: true, accounts: [account] });
  // Looks at copied when it is called, so a test may change it after the dialog is on screen.
  vi.spyOn(navigator.clipboard, "readText").mockImplementation(async () => {
    if (copied instanceof Error) throw copied;
    return copied;
  });
  render(<ConnectGeminiDialog supported onConnect={onConnect} onConnected={onConnected} onClose={onClose} />);
  await button("I already copied my code").click();
});
afterEach(() => void vi.restoreAllMocks());

test("a copied code is sent once and shown nowhere", async () => {
  await expect.element(box).toBeDisabled();
  await permission.click();
  await expect.element(box).toHaveFocus();
  // The outer space and line break must be trimmed away: further down, onConnect has to receive
  // the bare code.
  copied = ` ${CODE}\n`;
  await button("Paste code").click();
  let answer = (_: UserAiAccountsStatus) => {};
  // This promise stays open until answer is called, which holds the dialog in its checking state
  // for the lines below.
  onConnect.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await button("ENTER").click();
  await expect.element(page.getByText(/^Please wait/)).toBeVisible();
  expect(document.body.outerHTML).not.toContain(CODE);
  // Markup need not show what an input holds at the moment, so the values are read too.
  expect([...document.querySelectorAll("input")].map(({ value }) => value)).not.toContain(CODE);
  expect(onConnect.mock.calls).toEqual([[CODE]]);
  await expect.element(button("Cancel")).toBeDisabled();
  answer({ supported: true, accounts: [account] });
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
  expect(onConnected).toHaveBeenCalledTimes(1);
});

test("what is no code stays out of the box and says why; without permission, nothing is kept or sent", async () => {
  await permission.click();
  copied = "milk, eggs, bread";
  await button("Paste code").click();
  await expect.element(page.getByText(/not the code from Google/)).toBeVisible();
  await expect.element(box).toHaveValue("");
  copied = new Error("denied");
  await button("Paste code").click();
  await expect.element(page.getByText(/^Automatic Paste is unavailable/)).toBeVisible();

  await box.fill(CODE);
  await expect.element(button("ENTER")).toBeEnabled();
  await permission.click();
  await expect.element(box).toHaveValue("");
  await userEvent.keyboard("{Enter}");
  await permission.click();
  await expect.element(box).toHaveValue("");
  // Typed text may be anything; connect refuses it on Enter and empties the box.
  await box.fill("milk");
  await userEvent.keyboard("{Enter}");
  await expect.element(box).toHaveValue("");
  expect(onConnect).not.toHaveBeenCalled();
});

test.each<[what: string, answer: () => Promise<UserAiAccountsStatus>, message: RegExp]>([
  [
    "a refusal that quotes the code",
    async () => {
      throw new UserAiError({ kind: "authentication", code: "x", message: `No such code: ${CODE}` });
    },
    /No such code: \[code from Google\]/,
  ],
  [
    "an account that can't read",
    async () => ({ supported: true, accounts: [{ ...account, models: [] }] }),
    /could not confirm this Gemini connection/,
  ],
])("%s leaves the guide open, ready to begin again", async (_, answer, message) => {
  onConnect.mockImplementation(answer);
  await permission.click();
  await box.fill(CODE);
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByText(message)).toBeVisible();
  // connect withdraws the permission before it sends, so another try needs a new tick.
  await expect.element(permission).not.toBeChecked();
  expect([onConnected.mock.calls.length, onClose.mock.calls.length]).toEqual([0, 0]);
});
