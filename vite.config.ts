import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { shipCatalogue } from "./scripts/catalogue/ship.ts";

export default defineConfig({
  plugins: [react(), shipCatalogue()],
  build: {
    outDir: "dist/client",
    target: "es2022",
    assetsInlineLimit: 0,
    // The ingredient catalogue is one large file, fetched when the page is idle.
    chunkSizeWarningLimit: 3000,
    rolldownOptions: { input: "framework/index.html" },
  },
});
