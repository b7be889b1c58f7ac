import { X509Certificate } from "node:crypto";
import { readFile } from "node:fs/promises";
import { createServer } from "node:https";
import { isIP } from "node:net";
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
  const { hostname, port } = new URL(publicOrigin);
  if (!isCertificateFor(hostname, cert)) throw new Error(`${certificate} was made for another name than ${hostname}.`);
  await app.ready();
  const { requestTimeout, headersTimeout } = app.server;
  const server = createServer({ cert, key, requestTimeout, headersTimeout, maxHeaderSize: 16 * 1024 }, app.routing);
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(Number(port || 443), resolve);
  });
  app.server.once("close", () => {
    server.close();
    server.closeAllConnections();
  });
}

/** As browsers judge it: by the names and addresses that it lists, never by its subject. */
export function isCertificateFor(hostname: string, cert: Buffer | string): boolean {
  const certificate = new X509Certificate(cert);
  const address = hostname.replace(/^\[|\]$/g, "");
  const listed = isIP(address) ? certificate.checkIP(address) : certificate.checkHost(hostname, { subject: "never" });
  return listed !== undefined;
}
