import { useLayoutEffect, useRef } from "react";
import { useStore } from "zustand";
import { resolveDeviceLayout } from "../../device/deviceProfile";
import type { PageFrame } from "../createPage";
import { isPrimaryScreen } from "../navigation/screens";
import type { Page } from "../pagePart";
import { isStartupReady, isWelcomePlaying, startupTexts, takesInput, welcomePhase } from "../start/startup";
import { MobileAppShell } from "../ui";
import { AppHeader } from "./AppHeader";
import { CookingDialog } from "./CookingDialog";
import { DrawerMenu } from "./DrawerMenu";
import { Layers, ServiceNotices } from "./Layers";
import { LeaveReviewDialog } from "./LeaveReviewDialog";
import { PrimaryNavigation } from "./PrimaryNavigation";
import { ScreenArea } from "./ScreenArea";

/** The whole page: what every subject brings, composed in one fixed order. */
export function ProvendiFrameworkApp({ frame }: { frame: PageFrame }) {
  const { page, parts, router } = frame;
  const startup = useStore(frame.startup);
  const theme = useTheme(page);
  const deviceLayout = useStore(page.device, resolveDeviceLayout);
  const { activeScreen, lastPrimaryScreen, drawerOpen } = useStore(page.route);
  const menuButton = useRef<HTMLButtonElement>(null);
  const { message, detail } = startupTexts(startup);
  const overlays = parts.flatMap((part) => part.overlays ?? []);
  const hasCameraSetup = overlays.some((overlay) => overlay.id === "camera-setup");
  const setDrawerOpen = (open: boolean) => router.send({ type: "open", layers: { drawerOpen: open } });

  return (
    <MobileAppShell
      theme={theme}
      deviceLayout={deviceLayout}
      clientMounted={startup.mounted}
      interactive={takesInput(startup)}
      startupMessage={message}
      startupDetail={detail}
      startupExperience={startup.animated ? "animated" : "standard"}
      startupPlaying={isWelcomePlaying(startup)}
      startupPhase={welcomePhase(startup)}
      startupReady={isStartupReady(startup)}
    >
      <AppHeader
        marks={parts.flatMap((part) => part.marks ?? [])}
        page={page}
        drawerOpen={drawerOpen}
        menuButtonRef={menuButton}
        onOpenDrawer={() => setDrawerOpen(true)}
      />
      <PrimaryNavigation
        activeScreen={isPrimaryScreen(activeScreen) ? activeScreen : lastPrimaryScreen}
        onNavigate={(screen) => {
          const chosen = parts.flatMap((part) => part.screens ?? []).find(({ id }) => id === screen);
          if (chosen?.choose) chosen.choose(page);
          else page.navigateToScreen(screen, { mode: "destination" });
        }}
      />
      <div className="pv-page-notices">
        <Layers layers={parts.flatMap((part) => part.notices ?? [])} page={page} />
        <ServiceNotices failing={frame.failing} />
      </div>
      <DrawerMenu
        open={drawerOpen}
        screens={parts.flatMap((part) => part.screens?.map(({ id }) => id) ?? [])}
        triggerRef={menuButton}
        onClose={() => setDrawerOpen(false)}
        onNavigate={(screen) => page.navigateToScreen(screen)}
        onOpenCameraSetup={hasCameraSetup ? () => page.setCameraSetupOpen(true) : undefined}
      />
      <ScreenArea {...frame} />
      <Layers layers={overlays} page={page} />
      <LeaveReviewDialog router={router} />
      <CookingDialog cooking={frame.cooking} />
    </MobileAppShell>
  );
}

/** Until the settings are read, the document bears the theme that an early script has found. */
function useTheme(page: Page): string | null {
  const theme = useStore(page.data, (data) => (data.arrived.has("settings") ? data.settings.appearanceTheme : null));
  useLayoutEffect(() => {
    if (theme !== null) delete document.documentElement.dataset.theme;
  }, [theme]);
  return theme;
}
