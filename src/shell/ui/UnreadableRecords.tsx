import { Notice } from "./Notice";

/** Stands on every screen while a part of the kitchen can't be read, so that nobody takes it for an empty one. */
export default function UnreadableRecords({ title, message }: { title: string; message: string }) {
  return (
    <Notice tone="danger">
      <div>
        <strong>{title}</strong>
        <p>{message}</p>
      </div>
    </Notice>
  );
}
