import { join } from "node:path";
import { createAppServer } from "../server/app";
import { build } from "./build";
import { DATA_FOLDER, ROOT } from "./steps";

// The kitchen belongs to the address: another port or host name would open another, empty one.
const PORT = Number(process.env.PORT || 4310);

await build();
const server = await createAppServer({ folder: join(ROOT, "dist/client"), dataFolder: DATA_FOLDER });
try {
  await server.listen({ host: "localhost", port: PORT });
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
  console.error(`Port ${PORT} is taken. Stop what uses it, or choose another with PORT (that opens another kitchen).`);
  process.exit(1);
}
console.log(`Provendi AI is ready: http://provendi.localhost:${PORT}/framework/`);
