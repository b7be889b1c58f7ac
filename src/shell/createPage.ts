import type { StoreApi } from "zustand/vanilla";
import { resolveStartScreen } from "../device/deviceProfile";
import { readSettingsRecords, saveSettingsRecords } from "../settings/settings";
import { withStoredData } from "../storage/withStoredData";
import { fetchCode } from "./code";
import { type CookOpening, createCookOpening } from "./cookOpening";
import { createKeptValues } from "./kept";
import { announceContent } from "./native/contentReady";
import { installedReleases } from "./native/installedApp";
import { applyNativeLaunchParameters } from "./native/launchParameters";
import { createRouter, type Router } from "./navigation/router";
import type { RoutingState } from "./navigation/routing";
import type { Load, Page, PagePart, ServicePart } from "./pagePart";
import { createDeviceState } from "./start/deviceState";
import { createLocalData } from "./start/localData";
import { createServices } from "./start/services";
import { createStartup, isStartupReady, type StartupState } from "./start/startup";
import { createUpkeep } from "./start/upkeep";

/** The page with what only its own frame uses. */
export interface PageFrame {
  readonly parts: readonly PagePart[];
  readonly page: Page;
  readonly router: Router;
  readonly startup: StoreApi<StartupState>;
  readonly cooking: CookOpening;
  /** The services that can't start for now. */
  readonly failing: StoreApi<readonly ServicePart[]>;
  /** Takes over in the browser: from here on the page reads the address, the device and its records. */
  start(): () => void;
}

/** Everything about the page that isn't drawn. Nothing here touches the browser before `start`. */
export function createPage(parts: readonly PagePart[]): PageFrame {
  const all = <Name extends "records" | "screens" | "services" | "upkeep">(name: Name) =>
    parts.flatMap((part) => (part[name] ?? []) as NonNullable<PagePart[Name]>[number][]);

  const startup = createStartup();
  const device = createDeviceState();
  const localData = createLocalData(all("records"));
  const kept = createKeptValues();
  const router = createRouter(async (id) => (await page.actions.discardImportDraft?.(id)) ?? { ok: true });
  const cooking = createCookOpening(router);
  const page: Page = {
    data: localData.state,
    device: device.profile,
    route: router.state,
    kept,
    navigateToScreen: (target, options) => router.send({ type: "navigate", target, options }),
    goBack: (fallback, steps) => router.send({ type: "back", fallback, steps }),
    returnFromCook: () => router.send({ type: "return-from-cook" }),
    openCooking: cooking.open,
    setCameraSetupOpen: (cameraSetupOpen) => router.send({ type: "open", layers: { cameraSetupOpen } }),
    setSetupOpen: (setupOpen) => router.send({ type: "open", layers: { setupOpen } }),
    returnToCameraScreen: () => router.send({ type: "return-to-camera" }),
    openImportReview: (id) => router.send({ type: "open-review", id }),
    offerImportReview: (id) => router.send({ type: "offer-review", id }),
    reportReview: (report) => router.send({ type: "review", report }),
    refresh: localData.refresh,
    updateSettings: (change) =>
      withStoredData(() => {
        const { merged } = readSettingsRecords();
        const patch = typeof change === "function" ? change(merged) : change;
        saveSettingsRecords({ ...merged, ...patch });
        kept.reset(({ resetBySetting: name }) => name !== undefined && name in patch && patch[name] !== merged[name]);
      }),
    settingRows: loadAll(parts.map(({ settings }) => settings)),
    backups: loadAll(parts.map(({ backup }) => backup)),
    erasures: loadAll(parts.map(({ erase }) => erase)),
    dataTools: loadAll(parts.map(({ dataTool }) => dataTool)),
    actions: {},
  };
  Object.assign(page.actions, ...parts.map((part) => part.actions?.(page)));

  const beginUpkeep = createUpkeep(all("upkeep"), () => import("./start/storageManifest"));
  const upkeep: ServicePart = { from: "data", load: async () => ({ default: beginUpkeep }) };
  const services = createServices([...all("services"), upkeep], startup, page);

  const screens = all("screens");
  const wantRecords = ({ activeScreen }: RoutingState) =>
    localData.want(screens.find(({ id }) => id === activeScreen)?.needs ?? []);

  function start(): () => void {
    const { animated, awaitsContent, androidInstalled, windowsInstalled } = applyNativeLaunchParameters();
    installedReleases.setState({ android: androidInstalled, windows: windowsInstalled });
    const unsubscribe = [
      announceContent(startup),
      localData.state.subscribe(({ ready, startupError }) => {
        startup.setState({ dataReady: ready, dataFailed: startupError !== undefined });
      }),
      startup.subscribe((state) => {
        if (isStartupReady(state)) openFirstScreen();
      }),
      router.state.subscribe(wantRecords),
      router.state.subscribe(({ destination }, before) => {
        if (destination && destination !== before.destination) {
          kept.reset(({ resetBy }) => resetBy === "any" || resetBy === destination.screen);
        }
      }),
    ];
    startup.setState({ mounted: true, animated, holdUntilReady: awaitsContent });
    const stops = [router.start(), device.start(), services.start()];
    startup.setState({ deviceReady: true });
    wantRecords(router.state.getState());
    stops.push(localData.start());
    return () => {
      for (const stop of [...stops, ...unsubscribe]) stop();
    };
  }

  function openFirstScreen(): void {
    const { historyReady, review } = router.state.getState();
    if (historyReady) return;
    const { preferredStartScreen } = device.profile.getState();
    const startScreen = resolveStartScreen(location.search, preferredStartScreen, review.importRecipeId !== null);
    router.send({ type: "ready", startScreen });
  }

  return { parts, page, router, startup, cooking, failing: services.failing, start };
}

/** The code of all subjects that have some. */
function loadAll<Code>(loads: readonly (Load<Code> | undefined)[]): Load<readonly Code[]> {
  return async () => ({ default: await Promise.all(loads.flatMap((load) => (load ? [fetchCode(load)] : []))) });
}
