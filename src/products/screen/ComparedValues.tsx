import { Check } from "lucide-react";
import { memo, useState } from "react";
import { SecondaryButton } from "../../shell/ui";
import { COMPARED_FIELDS, type ComparedSource } from "../compare/comparedSources";
import type { ReviewForm } from "../reviewForm";

type ComparedValuesProps = {
  /** The form as it was when the others were asked. */
  current: ReviewForm;
  sources: readonly ComparedSource[];
  onUse: (values: Partial<ReviewForm>) => void;
  onSay: (message: string) => void;
};

/** Value by value what the form has, and what each source says, to be taken by itself. It doesn't follow the form. */
export const ComparedValues = memo(function ComparedValues({ current, sources, onUse, onSay }: ComparedValuesProps) {
  const [used, setUsed] = useState<Readonly<Record<string, ComparedSource>>>({});
  const answered = sources.filter(({ problem }) => problem === undefined);
  const fields = COMPARED_FIELDS.filter(([, members]) => answered.some(({ values }) => write(values, members) !== ""));
  return (
    <>
      <dl className="pv-facts">
        {sources.map(({ name, problem }, at) => (
          <div key={at}>
            <dt>{name}</dt>
            <dd>{problem ?? "Product information found"}</dd>
          </div>
        ))}
      </dl>
      {fields.map(([label, members]) => (
        <section key={label} className="pv-compare">
          <h5>{label}</h5>
          <ul>
            <li className="pv-compare-now">
              <span>{write(current, members) || "Not entered"}</span>
              <small>Current editable value</small>
            </li>
            {answered.map((source, at) => {
              const { name, values } = source;
              const text = write(values, members);
              const isUsed = used[label] === source;
              return (
                <li key={at}>
                  <span>{text || "Not supplied"}</span>
                  <small>{name}</small>
                  {text && (
                    <SecondaryButton
                      className="pv-compact"
                      aria-label={`Use ${name} ${label}`}
                      aria-pressed={isUsed}
                      onClick={() => {
                        onUse(Object.fromEntries(members.map((member) => [member, values[member] ?? ""])));
                        setUsed({ ...used, [label]: source });
                        onSay(`${label} from ${name} was copied into the editable product review.`);
                      }}
                    >
                      {isUsed && <Check />}
                      {isUsed ? "Using" : "Use"}
                    </SecondaryButton>
                  )}
                </li>
              );
            })}
          </ul>
        </section>
      ))}
    </>
  );
});

const write = (values: Partial<ReviewForm>, members: readonly (keyof ReviewForm)[]) =>
  values[members[0]!] || values[members.at(-1)!]
    ? members
        .map((member) => values[member])
        .filter(Boolean)
        .join(" ")
    : "";
