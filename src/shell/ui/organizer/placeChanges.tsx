import { useEffect, useRef, useState } from "react";
import { messageOf } from "../../../base/errors";
import { ConfirmationDialog } from "../dialogs/ConfirmationDialog";
import type { Say } from "../ScreenMessage";
import { useSaving } from "../useSaving";

/** One change of where a thing stands, as it was asked for. It does that and nothing else, whatever changed meanwhile. */
export interface PlaceChange {
  readonly title: string;
  readonly question: string;
  readonly confirmLabel: string;
  readonly confirmingLabel?: string;
  readonly isDestructive?: boolean;
  /** Answers with the sentence for the user, or throws the one that says why nothing was changed. */
  readonly run: () => Promise<string>;
  /** What is said where the error has no sentence of its own. */
  readonly failure: string;
}

export type PlaceChanges = ReturnType<typeof usePlaceChanges>;

/**
 * Changes of place: asked about first in `PlaceQuestion`, or made at once. Things that are dropped one after the other
 * are all moved.
 */
export function usePlaceChanges(say: Say) {
  const [asked, setAsked] = useState<PlaceChange>();
  const focusCard = useRef<() => void>(undefined);
  const ask = (change: PlaceChange | undefined) => {
    focusCard.current = change && rememberCard(document.activeElement);
    setAsked(change);
  };
  useEffect(() => {
    if (asked) return;
    // The list is drawn with the change first.
    const frame = requestAnimationFrame(() => focusCard.current?.());
    return () => cancelAnimationFrame(frame);
  }, [asked]);
  const [isSaving, save] = useSaving();
  const make = async ({ run, failure }: PlaceChange) => {
    try {
      say(await run());
    } catch (error) {
      say(messageOf(error, failure), "danger");
    }
  };
  const confirm = (change: PlaceChange) => save(() => make(change).then(() => setAsked(undefined)), console.error);
  return { asked, ask, make, confirm, isSaving, save };
}

/** The way back to the card of a pressed shortcut, or to the next one where it is gone: the shortcut itself changes. */
function rememberCard(pressed: Element | null): (() => void) | undefined {
  const card = pressed?.parentElement;
  const list = card?.parentElement;
  if (!card || !list) return undefined;
  const position = [...list.children].indexOf(card);
  return () => {
    const focused = document.activeElement;
    if (focused !== pressed && !focused?.matches("body, :disabled")) return;
    const next = card.isConnected ? card : (list.children[position] ?? list.lastElementChild);
    next?.querySelector<HTMLElement>("button:not(:disabled)")?.focus();
  };
}

export function PlaceQuestion({ changes: { asked, ask, confirm, isSaving } }: { changes: PlaceChanges }) {
  if (!asked) return null;
  return (
    <ConfirmationDialog
      open
      title={asked.title}
      message={asked.question}
      confirmLabel={asked.confirmLabel}
      confirmingLabel={asked.confirmingLabel}
      confirming={isSaving}
      destructive={asked.isDestructive}
      onCancel={() => ask(undefined)}
      onConfirm={() => confirm(asked)}
    />
  );
}
