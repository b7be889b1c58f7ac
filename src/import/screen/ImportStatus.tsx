import { Notice } from "../../shell/ui";

/** What an import is doing, or what went wrong with it. */
export interface ImportWork {
  readonly isBusy?: boolean;
  readonly message: string;
}

export function ImportStatus({ work }: { work: ImportWork | undefined }) {
  if (!work) return null;
  if (!work.isBusy) return <Notice tone="danger">{work.message}</Notice>;
  return (
    <p className="pv-cluster" role="status">
      <span className="pv-button-spinner" aria-hidden="true" />
      {work.message}
    </p>
  );
}
