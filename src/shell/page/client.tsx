import { createRoot } from "react-dom/client";

const root = document.getElementById("provendi-root");
if (root) createRoot(root).render(<main>Provendi AI</main>);
