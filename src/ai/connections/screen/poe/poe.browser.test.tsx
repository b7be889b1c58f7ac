/*
 * Renders the Poe section against a mocked fetch and checks that a distant expiry leads to one
 * long timer and one request.
 */
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../../../testing/render";
import { PoeReaderSection } from "./PoeReaderSection";

afterEach(() => void vi.restoreAllMocks());

test("a connection that lasts longer than timers do isn't asked for over and over", async () => {
  // Forty days are 3,456,000,000 ms, more than the 2,147,483,647 that a browser timer can hold.
  const status = { supported: true, connected: true, expiresAt: Date.now() + 40 * 86_400_000 };
  const ask = vi
    .spyOn(window, "fetch")
    .mockImplementation(async () => Response.json({ protocolVersion: 1, ok: true, ...status }));
  const timer = vi.spyOn(window, "setTimeout");
  const { unmount } = render(<PoeReaderSection first={undefined} />);
  await expect.element(page.getByRole("checkbox", { name: "Recipe photos" })).toBeEnabled();
  // Other code may set short timers too, so the longest delay is taken as the one for the expiry.
  const longest = Math.max(...timer.mock.calls.map(([, delay = 0]) => delay));
  // A browser takes what is longer for no time at all.
  expect([longest > 86_400_000, longest < 2 ** 31]).toEqual([true, true]);
  expect(ask).toHaveBeenCalledOnce();
  unmount();
});
