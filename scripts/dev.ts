import type { AddressInfo } from "node:net";
import { createServer } from "vite";
import { createAppServer } from "../server/app";
import { ROOT } from "./steps";

// The page reloads itself as files change; the endpoints come from the app server beside it.
const PORT = Number(process.env.PORT || 4311);

const endpoints = await createAppServer({ folder: ROOT });
await endpoints.listen({ host: "127.0.0.1", port: 0 });
const { port } = endpoints.server.address() as AddressInfo;
const page = await createServer({
  root: ROOT,
  server: { port: PORT, strictPort: true, proxy: { "/api": `http://127.0.0.1:${port}` } },
});
await page.listen();
console.log(`Provendi AI with live reload: http://provendi.localhost:${PORT}/framework/`);
