import type { Page } from "../../../shell/pagePart";
import { type ConnectionService, ConnectionServiceIcon } from "./ConnectionServiceIcon";

type ConnectionMarkProps = { page: Page; service: ConnectionService; state: string; label: string };

/** A service's sign in the header, which leads to its controls. */
export function ConnectionMark({ page, service, state, label }: ConnectionMarkProps) {
  return (
    <button
      type="button"
      className="pv-connection"
      data-state={state}
      aria-label={label}
      title={label}
      onClick={() => page.navigateToScreen("account-connections", { connectionService: service })}
    >
      <ConnectionServiceIcon service={service} />
    </button>
  );
}
