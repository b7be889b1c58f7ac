import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";

export default defineConfig({
  plugins: [react()],
  build: {
    outDir: "dist/client",
    target: "es2022",
    assetsInlineLimit: 0,
    rolldownOptions: { input: "framework/index.html" },
  },
});
