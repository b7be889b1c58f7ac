import { ConnectToAiControl } from "../../../ai/connections/screen/ConnectToAiControl";
import { describePause, type PhotoReading } from "../../../products/scans/readings";
import { Notice } from "../../../shell/ui";

type PausedReadingProps = {
  groupId: string;
  reading: PhotoReading;
  /** There is somebody who can read it now. */
  onConnected: () => void;
  /** Before the way to an account leaves the dialog. */
  onLeave: () => Promise<void>;
};

/** Why nobody goes on reading the photos of a package, and what helps. */
export function PausedReading({ groupId, reading, onConnected, onLeave }: PausedReadingProps) {
  return (
    <>
      <Notice tone="warning">
        <strong>Product processing paused</strong>{" "}
        {describePause(reading, "Checking stopped. Photos are saved; retry when ready.")}
      </Notice>
      {reading.needs && (
        <ConnectToAiControl
          taskId={groupId}
          kind="product"
          reconnect={reading.needs === "reconnection"}
          onConnected={onConnected}
          onLeave={onLeave}
        />
      )}
    </>
  );
}
