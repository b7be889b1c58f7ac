import { Bot } from "lucide-react";
import type { Ref } from "react";
import { AvailabilityChip, FilterChip, SectionCard, SectionHeader } from "../../../shell/ui";
import { type ConnectionService, ConnectionServiceIcon } from "./ConnectionServiceIcon";
import { OpenRouterPanel } from "./OpenRouterPanel";
import { useOpenRouterSaved } from "./useOpenRouterSaved";

const SERVICES: readonly { id: ConnectionService; name: string }[] = [{ id: "openrouter", name: "OpenRouter" }];

type AiServiceSectionProps = {
  service: ConnectionService | null;
  onChoose: (service: ConnectionService) => void;
  ref: Ref<HTMLElement>;
};

/** The user's AI services. Only the chosen one shows its controls. */
export function AiServiceSection({ service, onChoose, ref }: AiServiceSectionProps) {
  const saved = useOpenRouterSaved();
  const badge = saved ? (
    <AvailabilityChip label="OpenRouter saved" />
  ) : (
    saved === false && <AvailabilityChip label="Needs setup" tone="warning" />
  );
  return (
    <SectionCard ref={ref} tabIndex={-1} aria-label="AI service connection">
      <SectionHeader
        icon={<Bot />}
        title="Connect to AI"
        subtitle="Choose a service to connect or manage."
        action={badge}
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways */}
      <div className="pv-chip-row" role="group" aria-label="AI service">
        {SERVICES.map(({ id, name }) => (
          <FilterChip
            key={id}
            tone="success"
            icon={<ConnectionServiceIcon service={id} />}
            active={id === service}
            ticked={id === service}
            aria-pressed={id === service}
            onClick={() => onChoose(id)}
          >
            {name}
          </FilterChip>
        ))}
      </div>
      {service === "openrouter" && <OpenRouterPanel saved={saved === true} />}
    </SectionCard>
  );
}
