/*
 * Picks what fills the page's screen slot: a startup error with a retry, a loading placeholder, or
 * the active screen. A screen part with useLastingKey stays mounted after its first showing and is
 * merely hidden, while the others are mounted anew for each visit. Both kinds go through Screen,
 * which finds the part by id, waits for its code and the records it needs, and then calls its
 * useProps. The page's route store drives the choice and the scrolling, and its data store drives
 * the waiting.
 */
import {
  type ComponentType,
  type ReactNode,
  useDeferredValue,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { useStore } from "zustand";
import type { PageFrame } from "../createPage";
import { DEFAULT_SCREEN, isPrimaryScreen, type ScreenId } from "../navigation/screens";
import type { Page, ScreenPart } from "../pagePart";
import { DialogSuspendedContext, Notice, SecondaryButton } from "../ui";
import { goToHeading } from "../ui/place";
import { ScreenFailed, ScreenLoadingPlaceholder, ScreenMissing } from "./ScreenPlaceholder";
import { useCode } from "./useCode";

/** The active screen, and those that stay as they are while others are shown. */
export function ScreenArea({ parts, page }: PageFrame) {
  // Drawn in a step of its own: the page takes input before it fetches a screen's code.
  const ready = useDeferredValue(useStore(page.data, (data) => data.ready));
  const startupError = useStore(page.data, (data) => data.startupError);
  const activeScreen = useStore(page.route, (route) => route.activeScreen);
  const visit = useStore(page.route, (route) => route.visit);
  const screens = parts.flatMap((part) => part.screens ?? []);

  useEffect(
    () =>
      page.route.subscribe((now, before) => {
        // Tests the state before the change, so the update that first makes the history ready
        // doesn't move the reader to the heading.
        if (before.historyReady && now.moves !== before.moves) goToHeading();
      }),
    [page],
  );

  if (startupError) {
    return (
      <Notice tone="danger">
        <p>{startupError}</p>
        <SecondaryButton onClick={page.refresh}>Retry loading kitchen</SecondaryButton>
      </Notice>
    );
  }
  if (!ready) return <ScreenLoadingPlaceholder screen={DEFAULT_SCREEN} />;

  const lasting = screens.filter((screen) => screen.useLastingKey);
  // Lasting screens keep their keys whether active or not, so React keeps their state. Another
  // screen's key holds the visit: going from pantry:4 to pantry:5 drops the old state and mounts
  // again.
  return (
    <>
      {lasting.map((screen) => (
        <LastingScreen key={screen.id} screen={screen} active={screen.id === activeScreen} page={page} />
      ))}
      {!lasting.some((screen) => screen.id === activeScreen) && (
        <FreshScreen key={`${activeScreen}:${visit}`} page={page}>
          <Screen id={activeScreen} screens={screens} page={page} />
        </FreshScreen>
      )}
    </>
  );
}

/** A screen begins at its top. On the way back, the browser returns to where the reader was. */
function FreshScreen({ page, children }: { page: Page; children: ReactNode }) {
  useLayoutEffect(() => {
    if (!page.route.getState().cameThroughHistory) window.scrollTo(0, 0);
  }, [page]);
  return children;
}

type LastingScreenProps = { screen: ScreenPart; active: boolean; page: Page };

/** Mounted from its first showing on. While hidden, its open dialogs wait out of reach. */
function LastingScreen({ screen, active, page }: LastingScreenProps) {
  const [wasShown, setWasShown] = useState(active);
  // Setting state while drawing makes React draw again at once. It is never set back, so the
  // screen stays mounted from here on.
  if (active && !wasShown) setWasShown(true);
  const scrollTop = useRef(0);
  const key = screen.useLastingKey?.(page);
  const chosenAgain = useStore(page.route, ({ destination }) =>
    destination?.reselected && destination.screen === screen.id ? destination : null,
  );

  // All screens share the window's scroll position, so each lasting one remembers its own. React
  // runs this cleanup before the next screen's layout effects, so their scroll to 0 isn't recorded
  // here: a reader who left at 900 returns to 900.
  useLayoutEffect(() => {
    if (!active) return;
    window.scrollTo(0, scrollTop.current);
    const remember = () => {
      scrollTop.current = window.scrollY;
    };
    window.addEventListener("scroll", remember, { passive: true });
    return () => window.removeEventListener("scroll", remember);
  }, [active]);

  // Has to follow the effect above, so that the top wins over the remembered position when both
  // run.
  useLayoutEffect(() => {
    if (chosenAgain) window.scrollTo(0, 0);
  }, [chosenAgain]);

  if (!wasShown) return null;
  return (
    <div key={key} data-pv-lasting-screen="" hidden={!active}>
      <DialogSuspendedContext value={!active}>
        <Screen id={screen.id} screens={[screen]} page={page} />
      </DialogSuspendedContext>
    </div>
  );
}

type ScreenProps = { id: ScreenId; screens: readonly ScreenPart[]; page: Page };

function Screen({ id, screens, page }: ScreenProps) {
  const screen = screens.find((candidate) => candidate.id === id);
  if (screen) return <LoadedScreen screen={screen} page={page} />;
  return <ScreenMissing screen={id} onClose={isPrimaryScreen(id) ? undefined : () => page.goBack()} />;
}

type LoadedScreenProps = { screen: ScreenPart; page: Page };

function LoadedScreen({ screen, page }: LoadedScreenProps) {
  const { code, failed, retry } = useCode(screen.load);
  const { needs = [] } = screen;
  const complete = useStore(page.data, (data) => needs.every((name) => data.arrived.has(name)));
  // Lost records count only while something is still lacking. A screen without needs is complete
  // from the start, as every holds for an empty list.
  const isLost = useStore(page.data, (data) => !complete && needs.some((name) => data.lost.has(name)));
  if (failed) return <ScreenFailed screen={screen.id} onRetry={retry} />;
  if (isLost) return <ScreenFailed screen={screen.id} onRetry={page.refresh} />;
  if (!code || !complete) return <ScreenLoadingPlaceholder screen={screen.id} />;
  return <WiredScreen component={code} screen={screen} page={page} />;
}

/**
 * A component of its own, because useProps may call hooks and must not run before the code and
 * records are there.
 */
function WiredScreen({ component: Component, screen, page }: LoadedScreenProps & { component: ComponentType }) {
  return <Component {...screen.useProps(page)} />;
}
