/*
 * Checks the editor's reducer and the choice of an insertion point without rendering anything.
 * Each test starts from one small document, runs a list of commands through the reducer and
 * compares the outcome, often as a short outline of ids. Checks with toBe compare identity, since
 * the reducer relies on unchanged documents staying the same object.
 */
import { expect, it } from "vitest";
import {
  MAX_DESIGN_BLOCKS,
  columnsOf,
  createBlock,
  flattenBlocks,
  type BlockType,
  type DesignBlock,
} from "../design-document";
import { insertionPoint } from "./block-tree";
import { EDIT_COALESCE_MS, designEditorReducer, openDocument, type DesignEditorCommand } from "./editor-state";

const block = (id: string, type: BlockType = "heading") => ({ ...createBlock(type), id }) as DesignBlock;
const columns = {
  ...createBlock("columns", {}, { columns: [{ blocks: [block("b"), block("c")] }, { blocks: [] }] }),
  id: "K",
};
/**
 * Its outline is aK[bc][]M: a heading, a columns block with b and c in the first column and
 * nothing in the second, and the one message area.
 */
const document = { blocks: [block("a"), columns, block("M", "content")] };
const at = (index: number, parentId: string | null = null, column = 0) => ({ parentId, column, index });

/**
 * Opened in design mode, where M as the only message area can't be removed.
 */
const run = (...commands: DesignEditorCommand[]) =>
  commands.reduce(designEditorReducer, openDocument(document, "design"));
const outline = (blocks: DesignBlock[]): string =>
  blocks
    .map(
      (each) =>
        each.id +
        columnsOf(each)
          .map((column) => `[${outline(column.blocks)}]`)
          .join(""),
    )
    .join("");

// Index 99 ends up last because moves are clamped. In the moveBy case b goes from 0 to 1, counted
// without b itself, and so lands after c.
it.each<[DesignEditorCommand, string]>([
  [{ type: "move", id: "a", to: at(0, "K", 1) }, "K[bc][a]M"],
  [{ type: "move", id: "b", to: at(99) }, "aK[c][]Mb"],
  [{ type: "moveBy", id: "b", delta: 1 }, "aK[cb][]M"],
  [{ type: "remove", id: "c" }, "aK[b][]M"],
])("carries out %j, and undoes and redoes it", (command, expected) => {
  expect(outline(run(command).present.blocks)).toBe(expected);
  expect(run(command, { type: "undo" }).present).toBe(document);
  expect(outline(run(command, { type: "undo" }, { type: "redo" }).present.blocks)).toBe(expected);
});

// In order: a columns block into its own column, a message area into a column, a parent that
// doesn't exist, a move before the first place, and copying and removing the message area.
it.each<DesignEditorCommand>([
  { type: "move", id: "K", to: at(0, "K", 1) },
  { type: "move", id: "M", to: at(0, "K", 1) },
  { type: "move", id: "a", to: at(0, "gone") },
  { type: "moveBy", id: "b", delta: -1 },
  { type: "duplicate", id: "M" },
  { type: "remove", id: "M" },
])("makes no step of %j", (command) => expect(run(command)).toMatchObject({ present: document, past: [] }));

it("joins quick edits of one field into one step", () => {
  const type = (text: string, now: number) => ({ type: "update", id: "b", patch: { text }, key: "b", now }) as const;
  const pause = EDIT_COALESCE_MS;
  // The edits come at 0, 999, 1998 and 3000. The first three are each 999 after the one before and
  // join, although they span more than one pause; the last follows after 1002 and starts a step,
  // so undo returns to "3".
  const state = run(type("1", 0), type("2", pause - 1), type("3", 2 * pause - 2), type("4", 3 * pause), {
    type: "undo",
  });
  expect(state.past).toEqual([document]);
  expect(flattenBlocks(state.present.blocks)[2]!.data).toMatchObject({ text: "3" });
});

it("copies columns with new ids, and passes the selection on at a removal", () => {
  // Five blocks plus copies of K, b and c make eight different ids.
  expect(new Set(flattenBlocks(run({ type: "duplicate", id: "K" }).present.blocks).map(({ id }) => id)).size).toBe(8);
  expect(run({ type: "select", id: "c" }, { type: "remove", id: "c" }).selectedId).toBe("b");
  // The selected c disappears along with its parent, and no neighbour is looked for, since K
  // itself wasn't selected.
  expect(run({ type: "select", id: "c" }, { type: "remove", id: "K" }).selectedId).toBeNull();
});

it("refuses what would pass the limit", () => {
  // Five blocks plus these leave room for two more. The insert passes, but a copy of K needs three
  // places and is refused, adding nothing to the history.
  const blocks = Array.from({ length: MAX_DESIGN_BLOCKS - 7 }, () => createBlock("spacer"));
  const state = run({ type: "insert", blocks, at: at(0) }, { type: "duplicate", id: "K" });
  expect(state).toMatchObject({ refused: "full", past: [document] });
});

it("takes a document from outside as a step, unless the editor was blank", () => {
  const external = { type: "external", document: { blocks: [block("z")] } } satisfies DesignEditorCommand;
  expect(run(external, { type: "undo" }).present).toBe(document);
  // A blank editor that nothing has changed yet takes the document without a step, so undo can't
  // lead back to the blank state.
  expect(designEditorReducer(openDocument({ blocks: [] }, "content"), external).past).toEqual([]);
});

it.each<[string | null, BlockType, object]>([
  [null, "text", at(3)],
  ["a", "text", at(1)],
  ["b", "text", at(1, "K")],
  ["b", "footer", at(2)],
  ["K", "text", at(0, "K", 1)],
  ["K", "columns", at(2)],
])("with %s selected, puts a new %s at %j", (selected, type, place) =>
  expect(insertionPoint(document, selected, type)).toEqual(place),
);
