import react from "@vitejs/plugin-react";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { shipCatalogue } from "./scripts/catalogue/ship.ts";
import { findChromium } from "./scripts/chromium.ts";

// Tests named *.browser.test.ts(x) run in the system's Chromium, all others in Node. Journeys drive the built app.
export default defineConfig({
  test: {
    projects: [
      {
        plugins: [shipCatalogue()],
        test: {
          name: "unit",
          environment: "node",
          include: ["{src,server,scripts}/**/*.test.{ts,tsx}"],
          exclude: ["**/*.browser.test.*", "**/node_modules/**"],
        },
      },
      {
        test: {
          name: "journeys",
          environment: "node",
          include: ["journeys/**/*.journey.ts"],
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        plugins: [react(), shipCatalogue()],
        // Every library that src uses: one found only during a run would reload the tests halfway.
        optimizeDeps: {
          include: [
            "@noble/hashes/sha2.js",
            "@noble/hashes/utils.js",
            "entities/decode",
            "fflate",
            "idb",
            "lucide-react",
            "react",
            "react-dom",
            "react-dom/client",
            "react/jsx-dev-runtime",
            "zustand",
            "zustand/vanilla",
          ],
        },
        test: {
          name: "browser",
          include: ["src/**/*.browser.test.{ts,tsx}"],
          // On a busy machine the page may rightly take 1.5 s to find an idle moment.
          expect: { poll: { timeout: 5000 } },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: findChromium() ?? undefined } }),
            instances: [{ browser: "chromium" }],
          },
        },
      },
    ],
  },
});
