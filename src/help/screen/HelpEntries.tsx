import { Check, CircleCheck, Info, Move, TriangleAlert } from "lucide-react";
import {
  HELP_CONTROL_STATUS_LABELS,
  type HelpCapability,
  type HelpCommandGroup,
  type HelpControl,
  type HelpFieldGroup,
  type HelpFlow,
  type HelpGlossaryEntry,
  type HelpPrimerEntry,
} from "../helpContent";
import { HELP_ICONS } from "../icons";
import { fieldTargetName, helpTargetId } from "../targets";
import { Fold } from "./Fold";

export function HelpPrimerCard({ entry, targetId }: { entry: HelpPrimerEntry; targetId: string }) {
  const Icon = HELP_ICONS[entry.icon];
  return (
    <article id={targetId} className="pv-help-primer">
      <Icon />
      <h3>{entry.title}</h3>
      <p>{entry.explanation}</p>
    </article>
  );
}

export function HelpFlowDiagram({ flow, targetId }: { flow: HelpFlow; targetId: string }) {
  return (
    <article id={targetId} className="pv-help-flow">
      <header>
        <h3>{flow.title}</h3>
        <p className="pv-body-muted">{flow.summary}</p>
      </header>
      <ol>
        {flow.stages.map(({ icon, title, explanation }, index) => {
          const Icon = HELP_ICONS[icon];
          return (
            <li key={title}>
              <Icon />
              <span className="pv-help-number">{index + 1}</span>
              <strong>{title}</strong>
              <p>{explanation}</p>
            </li>
          );
        })}
      </ol>
      {flow.note && (
        <p className="pv-help-example">
          <Info />
          <span>{flow.note}</span>
        </p>
      )}
    </article>
  );
}

export function HelpCapabilityRow({ capability, targetId }: { capability: HelpCapability; targetId: string }) {
  const { item, userCan, protectedRule, where } = capability;
  return (
    <article id={targetId} className="pv-help-may">
      <h3>{item}</h3>
      <p className="pv-tone-success">
        <CircleCheck />
        <span>
          <b>You can:</b> {userCan}
        </span>
      </p>
      <p className="pv-tone-warning">
        <TriangleAlert />
        <span>
          <b>Protected rule:</b> {protectedRule}
        </span>
      </p>
      <p className="pv-tone-info">
        <Move />
        <span>
          <b>Where:</b> {where}
        </span>
      </p>
    </article>
  );
}

export function HelpControlRow({ control, targetId }: { control: HelpControl; targetId: string }) {
  const { icon, label, purpose, effect, status = "active" } = control;
  const Icon = HELP_ICONS[icon];
  return (
    <li id={targetId} className="pv-row pv-help-control">
      <span className="pv-help-tile">
        <Icon />
      </span>
      <div className="pv-row-text">
        <strong>{label}</strong>
        {status !== "active" && (
          <span className="pv-availability-chip pv-tone-neutral">{HELP_CONTROL_STATUS_LABELS[status]}</span>
        )}
        <p>{purpose}</p>
        <small>
          <Check />
          {effect}
        </small>
      </div>
    </li>
  );
}

export function HelpFieldGroupPanel({ group, chapterId }: { group: HelpFieldGroup; chapterId: string }) {
  const { title, purpose, where, fields } = group;
  const targetOf = (label: string) => helpTargetId(chapterId, "field", fieldTargetName(title, label));
  return (
    <Fold
      id={helpTargetId(chapterId, "field", title)}
      holds={(targetId) => fields.some(({ label }) => targetOf(label) === targetId)}
      summary={
        <span className="pv-row-text">
          <strong>{title}</strong>
          <small>
            <b>Why this group exists:</b> {purpose}
          </small>
          <small>
            <b>Where to find it:</b> {where}
          </small>
        </span>
      }
    >
      <dl className="pv-list">
        {fields.map(({ label, explanation }) => (
          <div key={label} id={targetOf(label)} className="pv-help-term">
            <dt>{label}</dt>
            <dd>{explanation}</dd>
          </div>
        ))}
      </dl>
    </Fold>
  );
}

export function HelpGlossaryRow({ entry, targetId }: { entry: HelpGlossaryEntry; targetId: string }) {
  const { term, expansion, meaning, example } = entry;
  return (
    <div id={targetId} className="pv-help-term">
      <p>
        <strong>{term}</strong>
        {expansion && <small>{expansion}</small>}
      </p>
      <p>{meaning}</p>
      {example && (
        <p className="pv-help-example">
          <Info />
          <span>
            <em>Example:</em> {example}
          </span>
        </p>
      )}
    </div>
  );
}

export function HelpCommandGroupPanel({ group, targetId }: { group: HelpCommandGroup; targetId: string }) {
  return (
    <section id={targetId} className="pv-section-card">
      <header>
        <h2 className="pv-section-title">{group.title}</h2>
        <p className="pv-body-muted">{group.summary}</p>
      </header>
      <dl className="pv-list">
        {group.commands.map(({ phrase, action, note }) => (
          <div key={phrase} className="pv-help-command">
            <dt>
              <kbd>{phrase}</kbd>
            </dt>
            <dd>
              <p>{action}</p>
              {note && <small>{note}</small>}
            </dd>
          </div>
        ))}
      </dl>
    </section>
  );
}
