/*
 * Keeps the edited document in a reducer with undo steps and synchronises it with a parent that
 * owns the value. Two layout effects form the loop: `report` sends local changes up, and `follow`
 * takes in values that come down, unless they merely echo what is already known. Comparison is by
 * content, because a parent may return an equal copy. The second hook maps key presses inside the
 * editor to the handlers it is given.
 */
import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useMemo, useReducer, useRef } from "react";
import { isObject } from "@/kernel/api/loose-values";
import { useEscape } from "@/kit/browser/useEscape";
import { parseDesignDocument, type DesignMode, type EmailDesignDocument } from "../design-document";
import { designEditorReducer, openDocument, type DesignEditorCommand } from "./editor-state";

/** A server may hand a document back with its members in another order. */
const contentOf = (document: EmailDesignDocument | undefined) =>
  JSON.stringify(document, (_, value: unknown) =>
    isObject(value)
      ? Object.fromEntries(Object.entries(value).sort(([one], [other]) => (one < other ? -1 : 1)))
      : value,
  );

/** The open document with its history. The user's changes go to `onChange`; a different `value` is taken in as a step. */
export function useDesignEditorState(
  value: EmailDesignDocument | null,
  onChange: ((document: EmailDesignDocument) => void) | undefined,
  readOnly: boolean,
  mode: DesignMode = "design",
) {
  // Must keep its identity between renders, as the effect that follows new values depends on it.
  const given = useMemo(() => parseDesignDocument(value, mode), [value, mode]);
  const [state, send] = useReducer(designEditorReducer, undefined, () => openDocument(given, mode));
  const { present, origin, selectedId, refused } = state;
  const reported = useRef<EmailDesignDocument>(undefined);

  const followed = useRef(contentOf(given));
  const follow = useEffectEvent(() => {
    const content = contentOf(given);
    if (content === followed.current) return;
    // Noted before the echo check, so that an echo also counts as the last value seen.
    followed.current = content;
    // The parent is returning the last report or already agrees with the editor; a step here would
    // fill the history with duplicates.
    if (content === contentOf(reported.current) || content === contentOf(present)) return;
    // Forgetting the report lets the parent later hand that same older content back and have it
    // taken as a real change.
    reported.current = undefined;
    send({ type: "external", document: given });
  });
  // Before the next key press, so that a value that is handed back is never older than the last report.
  useLayoutEffect(() => follow(), [given]);

  const report = useEffectEvent(() => {
    // A document that came from the parent isn't sent back to it.
    if (origin !== "local") return;
    reported.current = present;
    onChange?.(present);
  });
  useLayoutEffect(() => report(), [present]);

  const dispatch = useCallback(
    (command: DesignEditorCommand) => {
      // Selecting changes no content, so it stays possible in read-only mode.
      if (!readOnly || command.type === "select") send(command);
    },
    [readOnly],
  );
  const [canUndo, canRedo] = [state.past, state.future].map((steps) => !readOnly && steps.length > 0);
  return { document: present, selectedId, canUndo: !!canUndo, canRedo: !!canRedo, refused, dispatch };
}

interface ShortcutHandlers {
  enabled: boolean;
  undo: () => void;
  redo: () => void;
  moveSelected: (delta: number) => void;
  removeSelected: () => void;
  /** Only while a block is selected; otherwise Escape belongs to the dialog around the editor. */
  clearSelection?: () => void;
}

/**
 * Sliders, checkboxes and radio buttons hold no typed text, so the shortcuts keep working while
 * they have the focus.
 */
const TYPED_IN = "input:not([type=range], [type=checkbox], [type=radio]), textarea, select, [contenteditable=true]";

export function useDesignerShortcuts(root: HTMLElement | null, handlers: ShortcutHandlers): void {
  useEscape(handlers.enabled && !!handlers.clearSelection, () => {
    if (!document.activeElement?.closest(TYPED_IN)) handlers.clearSelection?.();
  });
  const answer = useEffectEvent((press: KeyboardEvent) => {
    const target = press.target as Element;
    // Text fields keep their own undo and delete keys.
    if (target.closest(TYPED_IN)) return;
    const key = press.key.toLowerCase();
    const isCommand = press.ctrlKey || press.metaKey;
    // Shift has to be ruled out here, since Ctrl+Shift+Z goes to redo in the next branch.
    if (isCommand && key === "z" && !press.shiftKey) handlers.undo();
    else if (isCommand && (key === "z" || key === "y")) handlers.redo();
    else if (press.altKey && (key === "arrowup" || key === "arrowdown"))
      handlers.moveSelected(key === "arrowup" ? -1 : 1);
    else if (!isCommand && (key === "delete" || key === "backspace") && target.closest("[data-designer-block]"))
      handlers.removeSelected();
    else return;
    // Reached only by keys that were handled; all others keep their browser behaviour.
    press.preventDefault();
  });
  useEffect(() => {
    if (!root || !handlers.enabled) return undefined;
    const listener = (press: KeyboardEvent) => answer(press);
    root.addEventListener("keydown", listener);
    return () => root.removeEventListener("keydown", listener);
  }, [root, handlers.enabled]);
}
