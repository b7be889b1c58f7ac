import { createRoot } from "react-dom/client";
import "../ui/styles/kit.css";

const root = document.getElementById("provendi-root");
if (root) createRoot(root).render(<main>Provendi AI</main>);
