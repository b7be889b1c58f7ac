import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { shipCatalogue } from "./scripts/catalogue/ship.ts";
import { CHUNK_FOLDER, STATIC_BUILD_PREFIX } from "./src/shell/buildFolder.ts";

const scripts = `${CHUNK_FOLDER.slice(1)}[name]-[hash].js`;

export default defineConfig({
  plugins: [react(), shipCatalogue()],
  build: {
    outDir: "dist/client",
    target: "es2022",
    assetsDir: STATIC_BUILD_PREFIX.slice(1, -1),
    assetsInlineLimit: 0,
    // All styles come with the page, so that a screen is never drawn without its own.
    cssCodeSplit: false,
    // The ingredient catalogue is one large file, fetched when the page is idle.
    chunkSizeWarningLimit: 10_000,
    rolldownOptions: {
      input: "framework/index.html",
      // Everybody imports the kit by its index: only what is used of it comes along. So no file of it may do anything by being imported.
      treeshake: { moduleSideEffects: [{ test: /shell[\\/]ui[\\/].*\.tsx?$/, sideEffects: false }] },
      output: {
        entryFileNames: scripts,
        chunkFileNames: scripts,
        // What rarely changes has files of its own, which a new release leaves in the browser's cache.
        codeSplitting: {
          groups: [
            { name: "libraries", test: /node_modules[\\/](react|react-dom|scheduler|zustand)[\\/]/ },
            { name: "catalogue", test: /catalogue[\\/]data[\\/]tables/ },
            // Few files start sooner than many small ones, above all on a slow network.
            { name: "page", tags: ["$initial"] },
            {
              name: "sharing",
              test: /(sync[\\/](service[\\/]sharedStores|client[\\/](link|recordIndex|sharedValues|waitingChanges))|base[\\/]recordName)\.ts/,
            },
            // Each further file costs a slow phone some milliseconds at the start, however small it is.
            { name: "common", test: /[\\/]src[\\/]/, minShareCount: 12, maxModuleSize: 8000 },
          ],
        },
      },
    },
  },
});
