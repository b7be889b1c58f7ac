import { getNativeShellMode } from "../shell/native/shellMode";

/** What the browser says of itself and of how the page was opened. */
export function readBrowserFacts() {
  const { userAgent, platform, maxTouchPoints } = navigator;
  const isApple = /iPhone|iPad|iPod/i.test(userAgent) || (/mac/i.test(platform) && maxTouchPoints > 1);
  const isWindowsApp = /ProvendiWindows\//i.test(userAgent) || getNativeShellMode() === "windows";
  const isAndroid = /Android/i.test(userAgent);
  const isStandalone =
    matchMedia("(display-mode: standalone)").matches || (navigator as { standalone?: boolean }).standalone === true;
  return {
    isApple,
    isAndroid,
    isWindowsApp,
    /** Chrome and its relatives on a computer: they take extensions, and install from the address bar. */
    isDesktopChromium: isWindowsApp || (/(?:Chrome|Chromium|Edg)\//i.test(userAgent) && !isAndroid && !isApple),
    isInstalled: isStandalone || isWindowsApp,
  };
}

export type BrowserFacts = ReturnType<typeof readBrowserFacts>;
