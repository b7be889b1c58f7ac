import { memo, useState } from "react";
import { COMPARED_FIELDS, type ComparedSource } from "../compare/comparedSources";
import type { ReviewForm } from "../reviewForm";
import { ComparedField } from "./ComparedField";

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
        <ComparedField
          key={label}
          label={label}
          own={{ text: write(current, members) || "Not entered", source: "Current editable value" }}
          others={answered.map(({ name, values }) => {
            const text = write(values, members);
            return { text: text || "Not supplied", source: name, useLabel: text && `Use ${name} ${label}` };
          })}
          used={used[label] && answered.indexOf(used[label]) + 1}
          onUse={(at) => {
            const source = answered[at - 1]!;
            onUse(Object.fromEntries(members.map((member) => [member, source.values[member] ?? ""])));
            setUsed({ ...used, [label]: source });
            onSay(`${label} from ${source.name} was copied into the editable product review.`);
          }}
        />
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
