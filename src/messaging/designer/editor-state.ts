/*
 * Keeps the state of the design editor and its undo history in a reducer that returns new states
 * and changes none. Most commands pass the present document to a function of block-tree.ts, which
 * gives back the same object if nothing may change. commitDocument takes that identity as "no
 * step"; otherwise it records the old document and lets show put up the new one. Undo, redo and
 * documents from outside go to show directly.
 */
import type { DesignBlock, DesignMode, DesignStyleSettings, EmailDesignDocument } from "../design-document";
import {
  changeBlock,
  copyOf,
  findBlock,
  hasRoomFor,
  insertBlocks,
  locate,
  moveBlock,
  neighbourOf,
  removeBlock,
  type BlockLocation,
} from "./block-tree";

const HISTORY_LIMIT = 100;
/** Edits of one field that follow each other within this time are undone together. */
export const EDIT_COALESCE_MS = 1000;

interface DesignEditorState {
  mode: DesignMode;
  present: EmailDesignDocument;
  /** Oldest first. */
  past: EmailDesignDocument[];
  /** Next first. */
  future: EmailDesignDocument[];
  selectedId: string | null;
  /**
   * Goes up with each document shown, undo and redo included, so 0 means that none has replaced
   * the opened one.
   */
  revision: number;
  origin: "local" | "external" | null;
  /**
   * Set only by an edit with both key and time. Any other shown document clears it, so typing
   * after an undo starts a new step.
   */
  lastEdit: { key: string; at: number } | null;
  refused: "full" | null;
}

interface Edit {
  key?: string;
  now?: number;
}

export type DesignEditorCommand =
  | { type: "insert"; blocks: DesignBlock[]; at: BlockLocation; select?: boolean }
  | { type: "remove" | "duplicate"; id: string }
  | { type: "move"; id: string; to: BlockLocation }
  | { type: "moveBy"; id: string; delta: number }
  | ({ type: "update"; id: string; patch: object } & Edit)
  | ({ type: "settings"; patch: DesignStyleSettings } & Edit)
  | { type: "undo" | "redo" }
  | { type: "select"; id: string | null }
  | { type: "external"; document: EmailDesignDocument };

export const openDocument = (present: EmailDesignDocument, mode: DesignMode): DesignEditorState => ({
  mode,
  present,
  past: [],
  future: [],
  selectedId: null,
  revision: 0,
  origin: null,
  lastEdit: null,
  refused: null,
});

/** A design keeps its one message area. */
export function isProtected({ blocks }: EmailDesignDocument, mode: DesignMode, id: string): boolean {
  // Looks at the top level only, where content blocks may stand. With two areas, either one may be
  // removed.
  const areas = blocks.filter(({ type }) => type === "content");
  return mode === "design" && areas.length === 1 && areas[0]!.id === id;
}

const pastWithPresent = ({ past, present }: DesignEditorState) => [...past, present].slice(-HISTORY_LIMIT);

function show(state: DesignEditorState, present: EmailDesignDocument, rest: Partial<DesignEditorState>) {
  const next: DesignEditorState = {
    ...state,
    present,
    revision: state.revision + 1,
    origin: "local",
    lastEdit: null,
    refused: null,
    ...rest,
  };
  // Drops a selection whose block isn't in the shown document, for example after undoing its
  // insertion.
  return findBlock(present, next.selectedId) ? next : { ...next, selectedId: null };
}

function commitDocument(
  state: DesignEditorState,
  document: EmailDesignDocument,
  { key, now, selectedId = state.selectedId }: Edit & { selectedId?: string | null } = {},
): DesignEditorState {
  // The selection can change without a step: a block moved to where it already stands still gets
  // selected.
  if (document === state.present) return selectedId === state.selectedId ? state : { ...state, selectedId };
  const lastEdit = key && now !== undefined ? { key, at: now } : null;
  // Time counts from the previous edit, not the first, so edits at 0, 999 and 1998 make one step.
  // A joined edit leaves past alone, and undo returns to the state before the first of them.
  const joins = lastEdit && state.lastEdit?.key === lastEdit.key && lastEdit.at - state.lastEdit.at < EDIT_COALESCE_MS;
  return show(state, document, { past: joins ? state.past : pastWithPresent(state), future: [], selectedId, lastEdit });
}

export function designEditorReducer(state: DesignEditorState, command: DesignEditorCommand): DesignEditorState {
  const { present, past, future, selectedId } = state;
  switch (command.type) {
    case "insert": {
      const { blocks, at, select = true } = command;
      if (!hasRoomFor(present, blocks)) return { ...state, refused: "full" };
      const document = insertBlocks(present, blocks, at);
      // Leaves before the selection is set, because the refused blocks aren't in the document.
      if (document === present) return state;
      return commitDocument(state, document, { selectedId: select ? blocks[0]?.id : selectedId });
    }
    case "remove": {
      const { id } = command;
      if (isProtected(present, state.mode, id)) return state;
      // Must be found before the removal, while the block still has a place.
      const next = selectedId === id ? neighbourOf(present, id) : selectedId;
      return commitDocument(state, removeBlock(present, id), { selectedId: next });
    }
    case "move":
      return commitDocument(state, moveBlock(present, command.id, command.to), { selectedId: command.id });
    case "moveBy": {
      const { id, delta } = command;
      const at = locate(present, id);
      // The index counts without the moved block, so a delta of 1 passes exactly one neighbour;
      // moveBlock clamps it at both ends.
      return at ? designEditorReducer(state, { type: "move", id, to: { ...at, index: at.index + delta } }) : state;
    }
    case "duplicate": {
      const [block, at] = [findBlock(present, command.id), locate(present, command.id)];
      if (!block || !at || block.type === "content") return state;
      return designEditorReducer(state, {
        type: "insert",
        blocks: [copyOf(block)],
        at: { ...at, index: at.index + 1 },
      });
    }
    case "update":
      return commitDocument(state, changeBlock(present, command.id, command.patch), command);
    case "settings":
      // Makes a new document even if the values are the same, so this always counts as a change.
      return commitDocument(state, { ...present, settings: { ...present.settings, ...command.patch } }, command);
    case "undo":
      if (past.length === 0) return state;
      return show(state, past.at(-1)!, {
        past: past.slice(0, -1),
        future: [present, ...future].slice(0, HISTORY_LIMIT),
      });
    case "redo":
      // The present document returns to past, so undo and redo can alternate without losing any
      // step within the limit.
      return future[0] ? show(state, future[0], { past: pastWithPresent(state), future: future.slice(1) }) : state;
    case "select":
      return command.id === selectedId ? state : { ...state, selectedId: command.id, refused: null };
    case "external": {
      if (command.document === present) return state;
      // The first document to fill a blank, untouched editor is its starting point and not a step.
      const isStep = state.revision > 0 || present.blocks.length > 0;
      return show(state, command.document, {
        past: isStep ? pastWithPresent(state) : past,
        future: [],
        origin: "external",
      });
    }
  }
}
