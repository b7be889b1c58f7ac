import { readFile } from "node:fs/promises";
import { join } from "node:path";
import fastifyStatic from "@fastify/static";
import fastify, { type FastifyInstance } from "fastify";
import { STATIC_BUILD_PREFIX } from "../src/shell/buildFolder";

import { signInCallback } from "./ai/signInCallback";
import { nameDraftOwner } from "./import/draftOwner";
import { type ImportOptions, importRoutes } from "./import/importRoutes";
import { heifPhotos } from "./media/heifPhotos";

import { recipeTimings } from "./recipes/recipeTimings";

interface AppServerOptions extends ImportOptions {
  /** The built page with its assets. */
  folder: string;
}

/** This machine's own names. Others are refused, so that no foreign site can reach the server through its own name. */
const OWN_HOSTS = new Set(["localhost", "provendi.localhost", "127.0.0.1", "[::1]"]);

/** The server of the page, its assets and its endpoints. The kitchen lives in the browser: only imports wait here. */
export async function createAppServer({ folder, ...imports }: AppServerOptions): Promise<FastifyInstance> {
  const hashedFiles = join(folder, STATIC_BUILD_PREFIX);
  const app = fastify({
    bodyLimit: 1024 * 1024,
    requestTimeout: 60_000,
    http: { maxHeaderSize: 16 * 1024 },
  });

  app.addHook("onRequest", async (request, reply) => {
    const host = (request.headers.host ?? "").replace(/:\d+$/, "").toLowerCase();
    if (!OWN_HOSTS.has(host))
      return reply.code(421).type("text/plain").send("This server does not answer for that host.");
    reply.headers({ "X-Content-Type-Options": "nosniff", "Referrer-Policy": "same-origin" });
  });

  await app.register(fastifyStatic, {
    root: folder,
    index: false,
    redirect: false,
    preCompressed: true,
    cacheControl: false,
    setHeaders(reply, path) {
      let keep = "no-cache";
      if (path.startsWith(hashedFiles)) keep = "public, max-age=31536000, immutable";
      // Pictures seen at home are there in the shop, also before an offline worker keeps them: they are checked behind.
      if (path.endsWith(".jpg")) keep = "max-age=0, stale-while-revalidate=86400";
      reply.setHeader("Cache-Control", keep);
    },
  });
  const pages = {
    "/framework": "framework/index.html",
    "/framework/": "framework/index.html",
    "/privacy": "privacy.html",
  };
  for (const [path, file] of Object.entries(pages)) {
    app.get(path, (request, reply) => {
      // Before the first import: two windows that import at once are one browser.
      nameDraftOwner(request, reply);
      return reply.sendFile(file);
    });
  }
  app.get("/openrouter/callback", signInCallback(OWN_HOSTS));
  // Read each time, so that a build made while the server runs is known at once.
  app.get("/api/app-version", async (_request, reply) => {
    const release = await readFile(join(folder, "release.json"), "utf8");
    return reply.header("Cache-Control", "no-store").type("application/json").send(release);
  });
  await app.register(heifPhotos);
  await app.register(recipeTimings);
  await app.register(importRoutes, imports);
  // The page asks before it starts afresh. There is nothing to clear here; that we answer is what it needs to know.
  app.get("/api/runtime-cache-reset", (_request, reply) => reply.header("Cache-Control", "no-store").code(204).send());
  app.setNotFoundHandler((_request, reply) => reply.code(404).type("text/plain").send("Not found"));
  return app;
}
