import { Watch } from "lucide-react";
import { useEffect, useState } from "react";
import { PrimaryButton, SecondaryButton, SectionCard, SectionHeader } from "../../shell/ui";
import { formatCookClock } from "../timer/clockText";

const TICK_MS = 250;

/** Whole seconds of the runs before, and when the one under way began. */
interface Run {
  readonly before: number;
  readonly startedAt?: number;
}

export function CookStopwatchCard() {
  const [run, setRun] = useState<Run>({ before: 0 });
  const [elapsed, setElapsed] = useState(0);
  const isRunning = run.startedAt !== undefined;

  useEffect(() => {
    const show = () => setElapsed(measure(run));
    show();
    if (run.startedAt === undefined) return;
    const ticks = setInterval(show, TICK_MS);
    return () => clearInterval(ticks);
  }, [run]);

  return (
    <SectionCard>
      <SectionHeader icon={<Watch />} title="Stopwatch" />
      <span className="pv-clock" role="timer">
        {formatCookClock(elapsed)}
      </span>
      <div className="pv-toolbar">
        <PrimaryButton
          className="pv-grow"
          aria-label={isRunning ? "Pause stopwatch" : "Start stopwatch"}
          onClick={() => setRun(isRunning ? { before: measure(run) } : { ...run, startedAt: Date.now() })}
        >
          {isRunning ? "Pause" : elapsed > 0 ? "Resume" : "Start"}
        </PrimaryButton>
        <SecondaryButton
          className="pv-grow"
          aria-label="Reset stopwatch"
          onClick={() => setRun({ before: 0, ...(isRunning && { startedAt: Date.now() }) })}
        >
          Reset
        </SecondaryButton>
      </div>
    </SectionCard>
  );
}

function measure({ before, startedAt }: Run): number {
  return startedAt === undefined ? before : before + Math.max(0, Math.floor((Date.now() - startedAt) / 1000));
}
