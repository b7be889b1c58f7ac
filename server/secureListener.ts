import { readFile } from "node:fs/promises";
import { createServer } from "node:https";
import type { FastifyInstance } from "fastify";

interface SecureListenerOptions {
  publicOrigin: string;
  /** The files of the certificate for the origin's name, and of its key. */
  certificate: string;
  certificateKey: string;
}

/** Opens the server to the home network, at the public origin's port. Phones trust a page only over HTTPS. */
export async function listenSecurely(
  app: FastifyInstance,
  { publicOrigin, certificate, certificateKey }: SecureListenerOptions,
): Promise<void> {
  const [cert, key] = await Promise.all([readFile(certificate), readFile(certificateKey)]);
  await app.ready();
  const { requestTimeout, headersTimeout } = app.server;
  const server = createServer({ cert, key, requestTimeout, headersTimeout, maxHeaderSize: 16 * 1024 }, app.routing);
  const port = Number(new URL(publicOrigin).port || 443);
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(port, resolve);
  });
  app.server.once("close", () => {
    server.close();
    server.closeAllConnections();
  });
}
