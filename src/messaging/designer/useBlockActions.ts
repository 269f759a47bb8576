/*
 * Turns what the user does to blocks into reducer commands and tells a screen reader the outcome.
 * Each action reads the document of the current render, checks what it needs there, dispatches,
 * and then announces. Dragging and stepping both end in `move`, which holds the one rule for
 * announcing a position. Because `document` doesn't change within a call, every count is taken
 * from before the command.
 */
import { useTranslation } from "react-i18next";
import { announce } from "@/kit/status/announce";
import {
  BRAND_LOGO_MARKER,
  DEFAULT_TEXT_NAMES,
  createBlock,
  createContentBlock,
  type BlockType,
  type DesignMode,
} from "../design-document";
import {
  TOP_LEVEL,
  blocksIn,
  findBlock,
  hasRoomFor,
  insertionPoint,
  isSameList,
  locate,
  type BlockLocation,
} from "./block-tree";
import { isProtected } from "./editor-state";
import type { useDesignEditorState } from "./useDesignEditorState";

export function useBlockName() {
  const { t, i18n } = useTranslation("emailDesigner");
  return (type: string) => (i18n.exists(`emailDesigner:blocks.${type}.name`) ? t(`blocks.${type}.name`) : type);
}

/** The commands that change where blocks stand, each with its words for a screen reader. */
export function useBlockActions(editor: ReturnType<typeof useDesignEditorState>, mode: DesignMode) {
  const { document, selectedId, dispatch } = editor;
  const { t } = useTranslation("emailDesigner");
  const nameOf = useBlockName();
  const texts = () => Object.fromEntries(DEFAULT_TEXT_NAMES.map((name) => [name, t(`defaults.${name}`)]));

  function move(id: string, to: BlockLocation) {
    const [block, from, list] = [findBlock(document, id), locate(document, id), blocksIn(document, to)];
    if (!block || !from || !list) return;
    dispatch({ type: "move", id, to });
    // A move within a list of three still announces three; a move into another list of three
    // announces four, as the list was read before the block arrived.
    const total = list.length + (isSameList(from, to) ? 0 : 1);
    announce(t("announce.moved", { block: nameOf(block.type), position: to.index + 1, total }));
  }

  return {
    add(type: BlockType, at = insertionPoint(document, selectedId, type)) {
      const blocks = [createBlock(type, texts())];
      dispatch({ type: "insert", blocks, at });
      // The insert is dispatched either way; only the announcement waits for room, so that no
      // block is reported as added to a full document.
      if (hasRoomFor(document, blocks)) announce(t("announce.added", { block: nameOf(type) }));
    },
    addStarterBlocks() {
      const logo = createBlock("image", {}, { src: BRAND_LOGO_MARKER, widthPercent: 40, paddingTop: 24 });
      const area = document.blocks[0] ?? createContentBlock();
      const blocks =
        mode === "design"
          ? [logo, area, createBlock("footer", texts())]
          : (["heading", "text", "button"] as const).map((type) => createBlock(type, texts()));
      dispatch({ type: "insert", blocks, at: { ...TOP_LEVEL, index: 0 }, select: false });
      announce(t(mode === "design" ? "announce.basicsAdded" : "announce.contentBasicsAdded"));
    },
    /** `gap` counts the dragged block where it still stands. */
    drop(id: string, gap: BlockLocation) {
      const from = locate(document, id);
      // Taking the block out shifts the later gaps of its own list down by one. A block at index 1
      // dropped in gap 3 therefore lands at index 2, while gap 0 or a gap of another list is used
      // as it is.
      move(id, from && isSameList(from, gap) && from.index < gap.index ? { ...gap, index: gap.index - 1 } : gap);
    },
    moveWithAnnouncement(id: string, delta: number) {
      const at = locate(document, id);
      // Stepping past either end finds no neighbour, for example index -1 from the first block,
      // and then nothing moves or is announced.
      if (at && blocksIn(document, at)?.[at.index + delta]) move(id, { ...at, index: at.index + delta });
    },
    remove(id: string) {
      const block = findBlock(document, id);
      if (!block || isProtected(document, mode, id)) return;
      dispatch({ type: "remove", id });
      announce(t("announce.removed", { block: nameOf(block.type) }));
    },
  };
}

export type BlockActions = ReturnType<typeof useBlockActions>;
