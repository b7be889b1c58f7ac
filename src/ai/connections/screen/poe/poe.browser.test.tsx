import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { render } from "../../../../testing/render";
import { PoeReaderSection } from "./PoeReaderSection";

afterEach(() => void vi.restoreAllMocks());

test("a connection that lasts longer than timers do isn't asked for over and over", async () => {
  const status = { supported: true, connected: true, expiresAt: Date.now() + 40 * 86_400_000 };
  const ask = vi
    .spyOn(window, "fetch")
    .mockImplementation(async () => Response.json({ protocolVersion: 1, ok: true, ...status }));
  const { unmount } = render(<PoeReaderSection first={undefined} />);
  await expect.element(page.getByRole("checkbox", { name: "Recipe photos" })).toBeEnabled();
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(ask).toHaveBeenCalledOnce();
  unmount();
});
