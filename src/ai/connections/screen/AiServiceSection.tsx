/*
 * Lets the user pick one AI service and shows the controls for it below the chips. The choice
 * itself belongs to the parent, which passes it in and hears of changes through onChoose. Account
 * data is loaded once here and shared by the chips, the section's badge and the account controls.
 * OpenRouter is kept apart from those accounts and has its own panel and saved state.
 */
import { Bot } from "lucide-react";
import { type Ref, useId } from "react";
import { AvailabilityChip, type ChipTone, FilterChip, SectionCard, SectionHeader } from "../../../shell/ui";
import type { UserAiProvider } from "../../accounts/accountFailure";
import { canReadWithUserAiAccounts } from "../../accounts/accountTimes";
import { AccountService } from "./accounts/AccountService";
import { type UserAiAccounts, useUserAiAccounts } from "./accounts/useUserAiAccounts";
import { type ConnectionService, ConnectionServiceIcon } from "./ConnectionServiceIcon";
import { OpenRouterPanel } from "./OpenRouterPanel";
import { useOpenRouterSaved } from "./useOpenRouterSaved";

/** What reads with an account of the user's own. */
export type AiService = UserAiProvider | "openrouter";

/**
 * Services marked onlyWithAccount are offered only while an account of theirs exists, so they can
 * be managed here but not chosen for a first connection.
 */
const SERVICES: readonly { id: AiService; name: string; icon?: ConnectionService; onlyWithAccount?: true }[] = [
  { id: "gemini", name: "Gemini", icon: "gemini" },
  { id: "chatgpt", name: "ChatGPT", onlyWithAccount: true },
  { id: "claude", name: "Claude", onlyWithAccount: true },
  { id: "openrouter", name: "OpenRouter", icon: "openrouter" },
];

type AiServiceSectionProps = {
  /**
   * May name a service that isn't offered now. Then no chip is active and no controls are shown.
   */
  service: AiService | null;
  /** What OpenRouter may cost stands unfolded. */
  showsCosts?: boolean;
  onChoose: (service: AiService) => void;
  ref: Ref<HTMLElement>;
};

/** The user's AI services. Only the chosen one shows its controls. */
export function AiServiceSection({ service, showsCosts = false, onChoose, ref }: AiServiceSectionProps) {
  const label = useId();
  const isOpenRouterSaved = useOpenRouterSaved();
  const accounts = useUserAiAccounts();
  // False as well while the status hasn't been loaded, so ChatGPT and Claude appear only after
  // that.
  const hasAccount = (id: AiService) => accounts.status?.accounts.some(({ provider }) => provider === id) ?? false;
  const offered = SERVICES.filter(({ id, onlyWithAccount }) => !onlyWithAccount || hasAccount(id));
  // Looked up among the offered services and not taken from the prop directly. With "claude"
  // chosen and its last account gone this is undefined, although the parent still holds "claude".
  const chosen = offered.find(({ id }) => id === service)?.id;
  // The chips are disabled while an account action is busy, so the controls can't be switched away
  // in the middle of it. The key on AccountService gives each provider a fresh instance, so no
  // local state passes from one service to the next.
  return (
    <SectionCard ref={ref} tabIndex={-1} aria-label="AI service connection">
      <SectionHeader
        icon={<Bot />}
        title="Connect to AI"
        subtitle="Choose a service to connect or manage."
        action={<AvailabilityChip {...describeSection(accounts, isOpenRouterSaved === true)} />}
      />
      <div className="pv-field">
        <span id={label}>AI service</span>
        {/* biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways */}
        <div className="pv-chip-row" role="group" aria-labelledby={label}>
          {offered.map(({ id, name, icon }) => (
            <FilterChip
              key={id}
              tone="success"
              icon={icon && <ConnectionServiceIcon service={icon} />}
              active={id === chosen}
              ticked={id === chosen}
              aria-pressed={id === chosen}
              disabled={accounts.busyKey !== ""}
              onClick={() => onChoose(id)}
            >
              {name}
            </FilterChip>
          ))}
        </div>
      </div>
      {chosen === "openrouter" && <OpenRouterPanel saved={isOpenRouterSaved === true} showsCosts={showsCosts} />}
      {chosen && chosen !== "openrouter" && <AccountService key={chosen} provider={chosen} accounts={accounts} />}
    </SectionCard>
  );
}

/**
 * The first case that holds decides the badge: loading, then a usable account, then a sign-in,
 * then a saved OpenRouter connection. Adding a sign-in while another account can read therefore
 * still says "Connected", only in the info tone.
 */
function describeSection(accounts: UserAiAccounts, isOpenRouterSaved: boolean): { label: string; tone: ChipTone } {
  const { status, now, isLoading, isSigningIn } = accounts;
  // Judged for the given time, and false without a status. OpenRouter plays no part in it, which
  // is why it is considered separately at the end.
  const canRead = status !== undefined && canReadWithUserAiAccounts(status, now);
  if (isLoading) return { label: "Checking", tone: "info" };
  if (canRead) return { label: "Connected", tone: isSigningIn ? "info" : "success" };
  if (isSigningIn) return { label: "Signing in", tone: "info" };
  return isOpenRouterSaved ? { label: "OpenRouter saved", tone: "neutral" } : { label: "Needs setup", tone: "warning" };
}
