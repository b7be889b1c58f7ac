import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { createServer, type Plugin } from "vite";
import { createAppServer } from "../server/app";
import { type DevRoutesOptions, devRoutes } from "../server/dev/devRoutes";
import { APP_RELEASE } from "../src/shell/release";
import { drawPictures } from "./pictures/drawPictures";
import { DATA_FOLDER, ROOT } from "./steps";

const CLIENT = join(ROOT, "dist/client");

/** Pages for those who look after the app, each with its screen in `src/dev/screen`. No build has any of them. */
const DEV_PAGES = new Map([
  ["/framework/dev/link-tester", "LinkTesterScreen"],
  ["/framework/dev/recipe-timing-maintenance", "RecipeTimingMaintenanceScreen"],
  ["/framework/dev/stock-seeder", "TestStockSeederScreen"],
  ["/framework/dev/till-slip-review", "TillSlipReviewFixtureScreen"],
  ["/admin/help-capture", "HelpScreenshotCaptureScreen"],
  ["/show-me-how-admin", "ShowMeHowAdmin"],
]);

const devPages: Plugin = {
  name: "dev-pages",
  configureServer(server) {
    server.middlewares.use(async (request, response, next) => {
      const { pathname, search } = new URL(request.url ?? "/", "http://localhost");
      if (pathname === "/framework") return response.writeHead(302, { Location: `/framework/${search}` }).end();
      // The page from these sources is always the newest, whatever was built last.
      if (pathname === "/api/app-version") return response.end(JSON.stringify(APP_RELEASE));
      const screen = DEV_PAGES.get(pathname.replace(/\/$/, ""));
      if (!screen) return next();
      try {
        const page = await server.transformIndexHtml(pathname, renderDevPage(screen));
        response.writeHead(200, { "Content-Type": "text/html" }).end(page);
      } catch (error) {
        next(error);
      }
    });
  },
};

const renderDevPage = (screen: string) => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>Provendi AI development</title>
    <link rel="icon" href="/icons/icon.svg" />
  </head>
  <body>
    <div id="dev-page" data-screen="${screen}"></div>
    <script type="module" src="/src/dev/screen/openDevPage.tsx"></script>
  </body>
</html>`;

/** The page reloads itself as files change; endpoints and ingredient pictures come from the app server beside it. */
export async function startDevServer({ port, ...options }: { readonly port: number } & DevRoutesOptions) {
  const endpoints = await createAppServer({ folder: CLIENT, ...options });
  await endpoints.register(devRoutes, options);
  await endpoints.listen({ host: "127.0.0.1", port: 0 });
  const target = `http://127.0.0.1:${(endpoints.server.address() as AddressInfo).port}`;
  const page = await createServer({
    root: ROOT,
    plugins: [devPages],
    server: { port, strictPort: true, proxy: { "/api": target, "/ingredient-": target } },
  });
  await page.listen();
  return {
    url: `http://localhost:${(page.httpServer!.address() as AddressInfo).port}`,
    endpoints,
    async close() {
      await page.close();
      endpoints.server.closeAllConnections();
      await endpoints.close();
    },
  };
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href) {
  await drawPictures(CLIENT);
  const { url } = await startDevServer({ port: Number(process.env.PORT || 4311), dataFolder: DATA_FOLDER });
  console.log(`Provendi AI with live reload: ${url}/framework/`);
}
