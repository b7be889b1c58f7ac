import { useState } from "react";
import { useAskingBeforeReload } from "../../shell/ui";

/** Notes in a field. What is typed stays until it is saved, whatever the saved ones become elsewhere. */
export function useTypedNotes(saved: string) {
  /** With what was saved when the typing began. */
  const [typed, setTyped] = useState<{ readonly text: string; readonly over: string }>();
  /** What somebody else had written, and what was typed here has replaced. */
  const [replaced, setReplaced] = useState<string>();
  const isOvertaken = typed !== undefined && saved !== typed.over && saved !== typed.text;
  const elsewhere = isOvertaken ? saved : replaced;
  const text = typed?.text ?? saved;
  const isUnsaved = text !== saved;
  useAskingBeforeReload(isUnsaved);
  return {
    text,
    isUnsaved,
    change(next: string) {
      if (!typed) setReplaced(undefined);
      setTyped({ text: next, over: typed?.over ?? saved });
    },
    /** These were saved. More may have been typed since. */
    settle(sent: string) {
      setReplaced(elsewhere);
      setTyped((latest) => (latest?.text === sent ? undefined : latest && { ...latest, over: sent.trim() }));
    },
    /** Says, where it happened, that the notes were changed elsewhere, and how. */
    notice: elsewhere !== undefined && (
      <small role="status">
        {elsewhere === ""
          ? "These notes were removed elsewhere."
          : `These notes were changed elsewhere: “${elsewhere}”`}
      </small>
    ),
  };
}
