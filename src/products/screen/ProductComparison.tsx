import { type ComponentProps, type ReactNode, useEffect, useRef, useState } from "react";
import { messageOf } from "../../base/errors";
import { ConfirmationDialog, SecondaryButton } from "../../shell/ui";
import type { ComparedSource } from "../compare/comparedSources";
import type { ReviewForm } from "../reviewForm";
import { ComparedValues } from "./ComparedValues";

type ProductComparisonProps = {
  title: string;
  introduction: string;
  action: string;
  form: ReviewForm;
  onUse: (values: Partial<ReviewForm>) => void;
  /** Asks the sources. What it throws is shown. */
  onCompare: (signal: AbortSignal, say: (message: string) => void) => Promise<readonly ComparedSource[]>;
  /** What has to be agreed to first. */
  question?: Pick<ComponentProps<typeof ConfirmationDialog>, "title" | "message" | "confirmLabel">;
  /** What has to happen before anybody can be asked. */
  children?: ReactNode;
  /** Another way to an answer: it hands over one at a time. */
  drawManualWay?: (onAnswer: (source: ComparedSource) => void) => ReactNode;
};

/** Asks others about the product in the form. Nothing of the form changes before somebody takes a value. */
export function ProductComparison({ title, introduction, action, form, onUse, ...props }: ProductComparisonProps) {
  const [status, setStatus] = useState("");
  const [result, setResult] = useState<{ current: ReviewForm; sources: readonly ComparedSource[] }>();
  const running = useRef<AbortController>(undefined);
  const [isRunning, setRunning] = useState(false);
  const [isAsking, setAsking] = useState(false);
  useEffect(() => () => running.current?.abort(), []);

  const add = (source: ComparedSource) => {
    setResult(({ current, sources } = { current: form, sources: [] }) => ({ current, sources: [...sources, source] }));
    setStatus(`${source.name} is ready below as a separate result. Choose every field yourself; nothing was applied.`);
  };
  const compare = async () => {
    setAsking(false);
    running.current?.abort();
    const own = new AbortController();
    running.current = own;
    setRunning(true);
    setResult(undefined);
    setStatus("");
    try {
      const sources = await props.onCompare(own.signal, (message) => own.signal.aborted || setStatus(message));
      if (own.signal.aborted) return;
      setResult({ current: form, sources });
      const isAny = sources.some(({ problem }) => problem === undefined);
      setStatus(
        isAny
          ? "Choose each value yourself; nothing was applied automatically."
          : "Nobody returned product information. Current product values are unchanged.",
      );
    } catch (error) {
      if (!own.signal.aborted) setStatus(messageOf(error, "The comparison could not finish."));
    } finally {
      if (running.current === own) setRunning(false);
    }
  };
  return (
    <details className="pv-details">
      <summary>
        <h3 className="pv-details-title">{title}</h3>
      </summary>
      <div className="pv-details-body">
        <p className="pv-card-subtitle">{introduction}</p>
        {props.children ?? (
          <SecondaryButton
            loading={isRunning}
            loadingLabel="Comparing…"
            onClick={props.question ? () => setAsking(true) : compare}
          >
            {action}
          </SecondaryButton>
        )}
        {props.question && (
          <ConfirmationDialog
            {...props.question}
            open={isAsking}
            onCancel={() => setAsking(false)}
            onConfirm={compare}
          />
        )}
        {props.drawManualWay?.(add)}
        <p role="status">{status}</p>
        {result && <ComparedValues {...result} onUse={onUse} onSay={setStatus} />}
      </div>
    </details>
  );
}
