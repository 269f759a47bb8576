/*
 * Lets a block be carried by mouse or by keyboard and put into a gap between others. Both ways
 * share two pieces of state: what is carried and the gap it hovers over. A drag sets them through
 * `source` and `area`, the grip button through a press and the arrow keys, and both finish in
 * `putDown`, which moves an existing block or adds a new one. Every way out runs `end`, so that no
 * carried block or gap is left behind.
 */
import { useState, type ComponentProps, type DragEvent } from "react";
import { useTranslation } from "react-i18next";
import { useEscape } from "@/kit/browser/useEscape";
import { announce } from "@/kit/status/announce";
import type { BlockType, DesignBlock, EmailDesignDocument } from "../design-document";
import { isSameList, locate, mayStandIn, placesIn, type BlockList, type BlockLocation } from "./block-tree";
import type { BlockActions } from "./useBlockActions";

/**
 * The handlers take the block from `carried`; the data under this type isn't read back here.
 */
const DRAG_TYPE = "application/x-email-block";

interface Carried {
  type: BlockType;
  /** A block from the library has none yet. */
  id?: string;
  isByKeyboard?: boolean;
}

const isSamePlace = (one: BlockLocation, other: BlockLocation) => isSameList(one, other) && one.index === other.index;

/** Carries a block of the canvas or a tile of the library to any gap, at the top level or in a column. */
export function useBlockDrag(document: EmailDesignDocument, actions: BlockActions) {
  const { t } = useTranslation("emailDesigner");
  const [carried, setCarried] = useState<Carried>();
  const [gap, setGap] = useState<BlockLocation>();

  function end() {
    setCarried(undefined);
    setGap(undefined);
  }
  function putDown(at: BlockLocation) {
    if (carried?.id) actions.drop(carried.id, at);
    else if (carried) actions.add(carried.type, at);
    end();
  }
  // Escape is claimed only during a keyboard carry.
  useEscape(!!carried?.isByKeyboard, end);

  /** The gap nearest to the pointer; none where the list doesn't take the block, so that the list around it may. */
  function gapAt(drag: DragEvent<HTMLElement>, list: BlockList) {
    // Leaving before `stopPropagation` lets the event bubble to the surrounding list, which may
    // accept the block.
    if (!carried || !mayStandIn(carried.type, list)) return undefined;
    // Without this the browser refuses the drop.
    drag.preventDefault();
    drag.stopPropagation();
    const blocks = [...drag.currentTarget.querySelector("[data-blocks]")!.children];
    // Counts the blocks whose middle lies above the pointer. With blocks at 0–100 and 100–200 and
    // the pointer at 120, only the first counts, which gives gap 1.
    const above = blocks.filter((block) => {
      const { top, height } = block.getBoundingClientRect();
      return block.hasAttribute("data-designer-block") && top + height / 2 < drag.clientY;
    });
    return { ...list, index: above.length };
  }

  function step({ id, type }: DesignBlock, delta: number) {
    const from = locate(document, id)!;
    // The gaps right before and right after a block both leave it where it stands. For a block at
    // index 1, gap 2 is skipped, so that no arrow press seems to do nothing.
    const ownOtherSide = { ...from, index: from.index + 1 };
    const places = placesIn(document.blocks).filter((at) => mayStandIn(type, at) && !isSamePlace(at, ownOtherSide));
    const next = places[places.findIndex((at) => isSamePlace(at, gap ?? from)) + delta];
    if (!next) return;
    setGap(next);
    // The announced position counts from one, as if the block had already left its old place: from
    // index 1, gap 3 is position 3 and gap 0 is position 1.
    const position = next.index + (isSameList(from, next) && from.index < next.index ? 0 : 1);
    announce(t(next.parentId ? "announce.overColumn" : "announce.over", { position, column: next.column + 1 }));
  }

  return {
    carried,
    gap,
    source: (picked: Carried) => ({
      draggable: true,
      onDragStart(drag: DragEvent) {
        // A block inside a column would otherwise also start the drag of the block around it,
        // which would replace `carried`.
        drag.stopPropagation();
        drag.dataTransfer.setData(DRAG_TYPE, picked.type);
        drag.dataTransfer.effectAllowed = picked.id ? "move" : "copy";
        setCarried(picked);
      },
      onDragEnd: end,
    }),
    area(list: BlockList) {
      function follow(drag: DragEvent<HTMLElement>) {
        const at = gapAt(drag, list);
        // Drag-over events fire continuously; keeping the old object for an unchanged gap avoids a
        // render for each one.
        if (at) setGap((before) => (before && isSamePlace(before, at) ? before : at));
      }
      return {
        onDragEnter: follow,
        onDragOver: follow,
        onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
          // Moving onto a child also fires a leave event, so the gap goes only when the pointer
          // really leaves the top-level list.
          if (!list.parentId && !currentTarget.contains(relatedTarget as Node | null)) setGap(undefined);
        },
        onDrop(drag: DragEvent<HTMLElement>) {
          const at = gapAt(drag, list);
          if (at) putDown(at);
        },
      };
    },
    grip: (block: DesignBlock): ComponentProps<"button"> => ({
      "aria-pressed": !!carried?.isByKeyboard,
      onClick({ detail }) {
        // A mouse drags the whole block instead.
        if (detail > 0) return;
        if (gap) return putDown(gap);
        setCarried({ id: block.id, type: block.type, isByKeyboard: true });
        setGap(locate(document, block.id));
        announce(t("announce.lifted"));
      },
      onKeyDown(press) {
        const delta = { ArrowUp: -1, ArrowLeft: -1, ArrowDown: 1, ArrowRight: 1 }[press.key];
        if (!carried || !delta) return;
        press.preventDefault();
        step(block, delta);
      },
      onBlur: () => carried?.isByKeyboard && end(),
    }),
  };
}

export type BlockDrag = ReturnType<typeof useBlockDrag>;
