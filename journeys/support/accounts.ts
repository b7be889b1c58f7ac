import type { FastifyInstance, FastifyRequest } from "fastify";

type Body = Readonly<Record<string, unknown>>;

/**
 * Plays the readers that need registrations of the publisher's: ChatGPT, Poe and Google Drive, in place of the app
 * server's own answers. Tests change what they find; whoever doesn't send the marker is refused.
 */
export function createAccounts() {
  const accounts = {
    /** ChatGPT accounts, and what is going on with their sign-in. */
    chatgpt: [] as Body[],
    authorization: undefined as Body | undefined,
    poe: { supported: true, connected: false } as Body,
    drive: { state: "sign-in-required", message: "Sign in to Google.", capabilityVerified: false, id: "" } as Body,
    driveSignIn: undefined as Body | undefined,
    operation: undefined as Body | undefined,
    /** Whether the publisher's setup is saved, which only the installed Windows app takes. */
    publisherConfigured: false,
    /** The code with which the Drive reader refuses, such as "reading_busy". */
    driveRefusal: undefined as string | undefined,
    /** Every action so far, such as "drive connect". */
    actions: [] as string[],
    /** What each of them comes to, beside being noted. */
    onAction: {} as Record<string, (body: Body) => void>,
    async plugin(app: FastifyInstance): Promise<void> {
      const answer = (service: string, marker: string, read: () => object) => async (request: FastifyRequest) => {
        if (!request.headers[marker]) throw new Error("This request did not come from the app.");
        const body = (request.body ?? {}) as Body;
        if (body.action) {
          const action = `${service} ${body.action}`;
          accounts.actions.push(action);
          accounts.onAction[action]?.(body);
        }
        return { protocolVersion: 1, ok: true, ...read() };
      };
      const offer = (url: string, handler: ReturnType<typeof answer>) =>
        app.route({ method: ["GET", "POST"], url, bodyLimit: 100_000_000, handler });
      offer(
        "/api/user-ai",
        answer("chatgpt", "x-provendi-user-ai", () => ({
          supported: true,
          photoKinds: ["product", "receipt"],
          accounts: accounts.chatgpt,
          authorization: accounts.authorization,
        })),
      );
      offer(
        "/api/user-ai/poe-reader",
        answer("poe", "x-provendi-user-ai", () => accounts.poe),
      );
      offer(
        "/api/user-ai/drive-reader",
        answer("drive", "x-provendi-drive-reader", () => ({
          supported: true,
          connection: accounts.drive,
          authorization: accounts.driveSignIn,
          operation: accounts.operation,
          publisherConfigured: accounts.publisherConfigured,
          ...(accounts.driveRefusal && { ok: false, error: { code: accounts.driveRefusal } }),
        })),
      );
    },
  };
  return accounts;
}
