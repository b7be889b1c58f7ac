/*
 * Keeps each service running while the startup state has the readiness it asks for, and stops it
 * when that readiness is lost. `follow` compares the services with the state on every change, and
 * the `started` map holds the function that ends each one. A reset of the device's data, heard of
 * through a stored key, stops them all, and they begin again with the new epoch once no reset is
 * under way.
 */
import { createStore, type StoreApi } from "zustand/vanilla";
import { runWhenIdle } from "../../base/whenIdle";
import {
  DATA_RESET_STORAGE_KEY,
  isDeviceDataResetIdle,
  readDataEpoch,
  registerDataResetAbortController,
} from "../../storage/dataEpoch";
import { clearAbandonedDataReset } from "../../storage/deviceReset";
import { followStoredKeys } from "../../storage/followStoredKeys";
import { fetchCode } from "../code";
import type { Page, ServicePart } from "../pagePart";
import { hasReadiness, type StartupState } from "./startup";
import { startWithRetry } from "./startWithRetry";

/** Runs the services by the page's readiness. `failing` holds those that can't start for now. */
export function createServices(services: readonly ServicePart[], startup: StoreApi<StartupState>, page: Page) {
  const failing = createStore<readonly ServicePart[]>(() => []);
  const started = new Map<ServicePart, () => void>();

  function setFailing(service: ServicePart, fails: boolean): void {
    const others = failing.getState().filter((other) => other !== service);
    // Taking out a service that isn't listed changes nothing, so subscribers aren't woken for it.
    const isChange = fails || others.length < failing.getState().length;
    // `true` replaces the state. Merging would turn the array into a plain object.
    if (isChange) failing.setState(fails ? [...others, service] : others, true);
  }

  function begin(service: ServicePart): () => void {
    const controller = new AbortController();
    const unregister = registerDataResetAbortController(controller);
    const epoch = readDataEpoch();
    // Once this says no, `startWithRetry` gives up for good, because the work belongs to an epoch
    // that is over. The service then no longer counts as failing, and only a new `begin` with a
    // fresh epoch runs it again.
    const isWanted = () => {
      const wanted = isDeviceDataResetIdle() && readDataEpoch() === epoch;
      if (!wanted) setFailing(service, false);
      return wanted;
    };
    const cancel = startWithRetry(
      () => fetchCode(service.load),
      (run) => {
        const stop = run(page, { signal: controller.signal, epoch });
        setFailing(service, false);
        return stop;
      },
      (error) => {
        console.warn("[Provendi] A service of the page could not start. It will be tried again.", error);
        setFailing(service, true);
      },
      isWanted,
    );
    return () => {
      unregister();
      // The signal is aborted before the service's own stop function runs, which can therefore
      // rely on it.
      controller.abort();
      cancel();
    };
  }

  /** What starts once the page takes input must not stand in the way of the first one. */
  function beginInTurn(service: ServicePart): () => void {
    if (service.from !== "interactive") return begin(service);
    let stopService: (() => void) | undefined;
    const callOff = runWhenIdle(() => {
      stopService = begin(service);
    });
    return () => {
      callOff();
      stopService?.();
    };
  }

  function follow(state: StartupState): void {
    for (const service of services) {
      const isReady = hasReadiness(state, service.from);
      // The state changes many times during a start. The map keeps a running service from being
      // begun twice.
      if (isReady && !started.has(service)) started.set(service, beginInTurn(service));
      if (!isReady) stop(service);
    }
  }

  function stop(service: ServicePart): void {
    started.get(service)?.();
    if (started.delete(service)) setFailing(service, false);
  }

  /** Another window erases this device's data: the work on it ends, and begins anew on what there is afterwards. */
  function beginAnew(): void {
    services.forEach(stop);
    if (isDeviceDataResetIdle()) follow(startup.getState());
  }

  function start(): () => void {
    // Clearing may settle only after the caller has stopped. Nothing may be subscribed or begun
    // then.
    let running = true;
    let unfollow: (() => void)[] = [];
    const beginAll = () => {
      if (!running) return;
      unfollow = [startup.subscribe(follow), followStoredKeys([DATA_RESET_STORAGE_KEY], beginAnew)];
      // Subscribing reports only later changes, so the present state is followed by hand.
      follow(startup.getState());
    };
    // A reset that was cut off together with its page would keep all work from starting.
    clearAbandonedDataReset().then(beginAll, beginAll);
    return () => {
      running = false;
      // Unfollowed first, so that no change can begin a service again while they are being
      // stopped.
      for (const end of unfollow) end();
      services.forEach(stop);
    };
  }

  return { failing, start };
}
