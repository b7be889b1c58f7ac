import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { createServer } from "vite";
import { createAppServer } from "../server/app";
import { drawPictures } from "./pictures/drawPictures";
import { DATA_FOLDER, ROOT } from "./steps";

// The page reloads itself as files change; endpoints and ingredient pictures come from the app server beside it.
const PORT = Number(process.env.PORT || 4311);
const CLIENT = join(ROOT, "dist/client");

await drawPictures(CLIENT);
const endpoints = await createAppServer({ folder: CLIENT, dataFolder: DATA_FOLDER });
await endpoints.listen({ host: "127.0.0.1", port: 0 });
const { port } = endpoints.server.address() as AddressInfo;
const target = `http://127.0.0.1:${port}`;
const page = await createServer({
  root: ROOT,
  server: { port: PORT, strictPort: true, proxy: { "/api": target, "/ingredient-": target } },
});
await page.listen();
console.log(`Provendi AI with live reload: http://localhost:${PORT}/framework/`);
