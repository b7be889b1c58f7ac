import "../ui/styles/kit.css";
import { createRoot, hydrateRoot } from "react-dom/client";
import { createPage } from "../createPage";
import { ProvendiFrameworkApp } from "../frame/ProvendiFrameworkApp";
import { pageParts } from "../pageParts";

const root = document.getElementById("provendi-root");
if (root) {
  const frame = createPage(pageParts);
  const app = <ProvendiFrameworkApp frame={frame} />;
  // The built document holds the page as it is first drawn; the development server's doesn't.
  if (root.hasChildNodes()) hydrateRoot(root, app);
  else createRoot(root).render(app);
  frame.start();
}
