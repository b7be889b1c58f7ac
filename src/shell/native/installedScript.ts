import { isAndroidDocument } from "./shellOrigin";

// The Android app runs this in each document before the page's own scripts.
if (isAndroidDocument()) {
  Object.defineProperty(navigator, "standalone", { value: true });
  Object.defineProperty(window, "ProvendiAIConnectionMode", { value: "android" });
  Object.defineProperty(window, "ProvendiAIConnectVersion", { value: 2 });
}
