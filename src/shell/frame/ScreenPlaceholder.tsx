import { PRIMARY_SCREENS, type ScreenId, SECONDARY_SCREENS } from "../navigation/screens";
import { BrandMark, EmptyCard, SecondaryButton } from "../ui";
import { ReturnScreenSection } from "./ReturnScreenSection";

/** What stands in a screen's place while it loads: title, question and message. */
const LOADING_TEXTS: Readonly<Record<ScreenId, readonly [title: string, question: string, message: string]>> = {
  dashboard: ["Home", "Home", "Loading your kitchen..."],
  pantry: ["Pantry", "Pantry", "Loading pantry..."],
  recipes: ["Recipes", "Recipes", "Loading recipes..."],
  cook: ["Cook", "Cook", "Loading cook mode..."],
  shop: ["Shop", "Shop", "Loading shopping..."],
  settings: ["Settings", "Settings", "Loading settings..."],
  "account-connections": ["Account & Connections", "Account & Connections", "Checking connections..."],
  "devices-sync": ["Devices & Sync", "Devices & Sync", "Checking your household..."],
  "prices-costs": ["Prices & Costs", "Prices & Costs", "Loading price history..."],
  help: ["Help", "Help", "Loading help..."],
  "data-backup": ["Data & Backup", "Data & Backup", "Loading data tools..."],
  feedback: ["Feedback", "Feedback", "Loading report tools..."],
  about: ["About Provendi", "About", "Loading app information..."],
  "import-review": ["Import Review", "Import Review", "Loading import review..."],
};

export function ScreenLoadingPlaceholder({ screen }: { screen: ScreenId }) {
  // The message is both drawn and used as the label of the polite status region, while the
  // skeleton bars are hidden from assistive technology.
  const [title, question, message] = LOADING_TEXTS[screen];
  return (
    <ReturnScreenSection title={title} question={question}>
      <div className="pv-loading-surface" role="status" aria-live="polite" aria-label={message}>
        <div className="pv-loading-heading">
          <BrandMark />
          <h2 className="pv-section-title">{title}</h2>
          <p>{message}</p>
        </div>
        <div className="pv-skeleton" aria-hidden="true" />
        <div className="pv-skeleton" aria-hidden="true" />
        <div className="pv-skeleton" aria-hidden="true" />
      </div>
    </ReturnScreenSection>
  );
}

/** A screen whose code could not be fetched. */
export function ScreenFailed({ screen, onRetry }: { screen: ScreenId; onRetry: () => void }) {
  // LoadedScreen also shows this when records that the screen needs are lost. The caller decides
  // what a retry means: fetching the code again, or refreshing the page.
  const [title] = LOADING_TEXTS[screen];
  return (
    <ReturnScreenSection title={title} question={findQuestion(screen)}>
      <EmptyCard
        title={`${title} could not open`}
        message="This part of the app could not be loaded. Your kitchen is safe on this device."
        action={<SecondaryButton onClick={onRetry}>Try again</SecondaryButton>}
      />
    </ReturnScreenSection>
  );
}

/** A screen that this release doesn't have. */
export function ScreenMissing({ screen, onClose }: { screen: ScreenId; onClose?: () => void }) {
  // Without onClose the title is no way back, which is how ScreenArea shows a missing primary
  // screen.
  const [title] = LOADING_TEXTS[screen];
  return (
    <ReturnScreenSection title={title} question={findQuestion(screen)} onTitleClick={onClose}>
      <EmptyCard title="Not here yet" message={`${title} comes with one of the next releases.`} />
    </ReturnScreenSection>
  );
}

function findQuestion(screen: ScreenId): string | undefined {
  const question = [...PRIMARY_SCREENS, ...SECONDARY_SCREENS].find(({ id }) => id === screen)?.question;
  // A question that merely repeats the title is left out: a screen titled Pantry with the question
  // Pantry gets no line above its heading. A screen in neither list has no question either.
  return question === LOADING_TEXTS[screen][0] ? undefined : question;
}
