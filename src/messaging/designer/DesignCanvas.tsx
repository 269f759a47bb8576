/*
 * Draws the editable design: the document's blocks, with the fixed design around them where there
 * is one. `DesignCanvas` renders `Blocks`, which renders a `CanvasBlock` per block; a columns
 * block renders a `Column` per column, and that leads back to `Blocks`. The same `canvas` object
 * travels down this whole path with the document, the selection, the drag and the callbacks.
 * Nothing here changes the document: clicks, keys and typing become commands or callbacks, and the
 * result returns through `canvas`. A `BlockList` tells the nested lists apart.
 */
import { Fragment, type CSSProperties, type KeyboardEvent, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { labelled } from "@/kit/values/labelled";
import {
  blockSummary,
  flattenBlocks,
  type DesignBlock,
  type DesignMode,
  type EmailDesignDocument,
} from "../design-document";
import { SIDE_SPACE, spacingOf, type ResolvedEmailStyle } from "../design-style";
import { TOP_LEVEL, hasRoomFor, isSameList, type BlockList } from "./block-tree";
import { BlockToolbar, InlineTextEdit } from "./BlockToolbar";
import { BlockView, Placeholder, headingLook } from "./BlockView";
import { isProtected, type DesignEditorCommand } from "./editor-state";
import { useBlockName, type BlockActions } from "./useBlockActions";
import type { BlockDrag } from "./useBlockDrag";

interface Canvas {
  document: EmailDesignDocument;
  mode: DesignMode;
  style: ResolvedEmailStyle;
  readOnly: boolean;
  selectedId: string | null;
  /** The heading that is being typed in place. */
  typedId: string | null;
  dispatch: (command: DesignEditorCommand) => void;
  actions: BlockActions;
  drag: BlockDrag;
  onEdit: (block: DesignBlock) => void;
  onTyped: () => void;
}

/**
 * A block inside a column gets no side padding, because the columns block around it already has
 * `SIDE_SPACE`; adding it again would indent the content twice. Types without an `align` setting
 * are set to the left.
 */
function boxOf(block: DesignBlock, { parentId }: BlockList): CSSProperties {
  const [paddingTop, paddingBottom] = spacingOf(block);
  const textAlign = "align" in block.data ? block.data.align : "left";
  return { paddingTop, paddingBottom, paddingInline: parentId ? 0 : SIDE_SPACE, textAlign };
}

/**
 * Columns stack until the container is 440px wide and then stand side by side. The measure is the
 * sheet that `DesignCanvas` marks as a container, not the window, so a narrow preview stacks them
 * on a wide screen too.
 */
function Columns({ block, children }: { block: DesignBlock<"columns">; children: ReactNode }) {
  return (
    <div className="tw:grid tw:auto-cols-fr tw:@min-[440px]:grid-flow-col" style={{ gap: block.data.gap }}>
      {children}
    </div>
  );
}

/** The design around an email's own blocks, which is changed elsewhere. */
function Surrounding({
  blocks,
  style,
  list = TOP_LEVEL,
}: {
  blocks: DesignBlock[];
  style: ResolvedEmailStyle;
  /**
   * Serves just the side padding here, since these blocks take no drops.
   */
  list?: BlockList;
}) {
  // `inert` keeps focus and clicks out of the whole subtree, so the surrounding design can't be
  // selected or edited from here.
  return (
    <div inert>
      {blocks.map((block) => (
        <div key={block.id} style={boxOf(block, list)}>
          {block.type === "columns" ? (
            <Columns block={block}>
              {block.data.columns.map((each, column) => (
                <Surrounding key={column} blocks={each.blocks} style={style} list={{ parentId: block.id, column }} />
              ))}
            </Columns>
          ) : (
            <BlockView block={block} style={style} />
          )}
        </div>
      ))}
    </div>
  );
}

/**
 * “nearest” scrolls no further than needed and leaves a visible marker where it is.
 */
const showMarker = (marker: HTMLElement | null) => marker?.scrollIntoView({ block: "nearest" });

function Blocks({
  canvas,
  list,
  blocks,
  empty,
}: {
  canvas: Canvas;
  list: BlockList;
  blocks: DesignBlock[];
  empty?: ReactNode;
}) {
  const { gap, carried } = canvas.drag;
  // Draws the drop line if the gap lies before this index. A list of three blocks has four such
  // places, 0 to 3, the last one after the final block. The list is compared as well, because
  // every list on the canvas sees the same gap and index 1 exists in many of them. For a keyboard
  // drag the line is scrolled into view as it appears, since no pointer is there to lead the way.
  const marker = (index: number) =>
    gap?.index === index &&
    isSameList(gap, list) && (
      <div
        ref={carried?.isByKeyboard ? showMarker : undefined}
        className="tw:pointer-events-none tw:relative tw:z-10 tw:-my-0.5 tw:h-1 tw:scroll-my-8 tw:rounded-full tw:bg-accent"
      />
    );
  return (
    <div data-blocks className="tw:flex tw:flex-col">
      {blocks.map((block, index) => (
        <Fragment key={block.id}>
          {marker(index)}
          <CanvasBlock
            canvas={canvas}
            list={list}
            block={block}
            isFirst={!index}
            isLast={index === blocks.length - 1}
          />
        </Fragment>
      ))}
      {marker(blocks.length)}
      {empty}
    </div>
  );
}

function Column({ canvas, list, blocks }: { canvas: Canvas; list: BlockList; blocks: DesignBlock[] }) {
  const { t } = useTranslation("emailDesigner");
  const { drag, readOnly } = canvas;
  // An empty column would have no height to aim at, so it shows a hint while the design can be
  // edited.
  const hint = !readOnly && blocks.length === 0 && <Placeholder>{t("canvas.emptyColumn")}</Placeholder>;
  return (
    <div
      data-column={list.column}
      {...drag.area(list)}
      className={cn(
        "tw:rounded-card",
        drag.gap && isSameList(drag.gap, list) && "tw:bg-accent-soft tw:ring-2 tw:ring-accent-line",
      )}
    >
      <Blocks canvas={canvas} list={list} blocks={blocks} empty={hint} />
    </div>
  );
}

interface CanvasBlockProps {
  canvas: Canvas;
  list: BlockList;
  block: DesignBlock;
  isFirst: boolean;
  isLast: boolean;
}

function CanvasBlock({ canvas, list, block, isFirst, isLast }: CanvasBlockProps) {
  const { document, mode, style, readOnly, selectedId, typedId, dispatch, actions, drag, onEdit, onTyped } = canvas;
  const { id, type } = block;
  const { t } = useTranslation("emailDesigner");
  const label = labelled(useBlockName()(type), blockSummary(block));
  const isSelected = id === selectedId;
  // Being undefined here switches off the pencil, the double click and Enter together.
  const edit = readOnly || type === "content" ? undefined : () => onEdit(block);
  // Events bubble from a block in a column up to the columns block, and both have the same
  // handlers. The innermost block, toolbar or input around the target decides: a click on a nested
  // heading finds that heading, so the columns block ignores it, and a click on a toolbar button
  // matches neither.
  const isOwn = ({ target, currentTarget }: { target: EventTarget; currentTarget: Element }) =>
    (target as Element).closest("[data-designer-block], [role=toolbar], input") === currentTarget;

  function answerKey(press: KeyboardEvent) {
    // Answers when the block itself has the focus. Keys pressed in its toolbar, its input or a
    // nested block bubble through here and have to keep their own meaning, as do those with Alt.
    if (press.target !== press.currentTarget || press.altKey) return;
    const delta = { ArrowUp: -1, ArrowDown: 1 }[press.key];
    if (!delta && press.key !== "Enter") return;
    press.preventDefault();
    // The default action is already prevented, so Enter on a block that can't be edited does
    // nothing.
    if (!delta) return edit?.();
    // Walks the flattened blocks, so the arrows also reach those inside columns. Past either end
    // the lookup is undefined and the block stays selected: from index 1 of two, down asks for
    // index 2. `indexOf` compares by reference, so `block` has to be the very object in
    // `document`.
    const all = flattenBlocks(document.blocks);
    dispatch({ type: "select", id: (all[all.indexOf(block) + delta] ?? block).id });
  }

  // No block is a drag source while a heading is being typed, so that pulling the mouse across the
  // input selects text. With nothing selected, the first block is the Tab stop.
  return (
    // The blocks are one stop of the Tab key; the arrow keys walk among them.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div
      role="group"
      aria-label={label}
      aria-current={isSelected || undefined}
      data-designer-block={id}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
      tabIndex={id === (selectedId ?? document.blocks[0]?.id) ? 0 : -1}
      {...(!readOnly && !typedId && drag.source({ id, type }))}
      onFocus={(focus) => isOwn(focus) && dispatch({ type: "select", id })}
      onClick={(click) => isOwn(click) && dispatch({ type: "select", id })}
      onDoubleClick={(click) => isOwn(click) && edit?.()}
      onKeyDown={answerKey}
      style={boxOf(block, list)}
      className={cn(
        "tw:relative tw:cursor-default tw:scroll-my-12 tw:-outline-offset-1",
        isSelected ? "tw:outline-2 tw:outline-accent" : "tw:outline-accent-line tw:hover:outline-1",
        drag.carried?.id === id && !drag.carried.isByKeyboard && "tw:opacity-40",
      )}
    >
      {isSelected && !readOnly && (
        <BlockToolbar
          label={label}
          canMoveUp={!isFirst}
          canMoveDown={!isLast}
          canDuplicate={hasRoomFor(document, [block])}
          grip={drag.grip(block)}
          onEdit={edit}
          onMove={(delta) => actions.moveWithAnnouncement(id, delta)}
          onDuplicate={type === "content" ? undefined : () => dispatch({ type: "duplicate", id })}
          onRemove={isProtected(document, mode, id) ? undefined : () => actions.remove(id)}
        />
      )}
      {block.type === "columns" ? (
        <Columns block={block}>
          {block.data.columns.map(({ blocks }, column) => (
            <Column key={column} canvas={canvas} list={{ parentId: id, column }} blocks={blocks} />
          ))}
        </Columns>
      ) : block.type === "heading" && id === typedId ? (
        <InlineTextEdit
          value={block.data.text}
          ariaLabel={t("fields.headingText")}
          placeholder={t("canvas.emptyText")}
          style={headingLook(block, style)}
          onChange={(text) => dispatch({ type: "update", id, patch: { text }, key: `${id}:text`, now: Date.now() })}
          onDone={onTyped}
        />
      ) : (
        <BlockView block={block} style={style} />
      )}
    </div>
  );
}

interface DesignCanvasProps {
  canvas: Canvas;
  /** The design that the document's blocks go into. */
  around?: EmailDesignDocument | null;
  width: number;
  empty: ReactNode;
}

export function DesignCanvas({ canvas, around, width, empty }: DesignCanvasProps) {
  const { document, style, drag } = canvas;
  const frame = around?.blocks ?? [];
  // Splits the frame at its content block: for header, content and footer the index is 1, so
  // `slice(0, 1)` goes above and `slice(2)` below. Without a content block it is -1; nothing goes
  // above and the whole frame follows the blocks. `Math.max` matters there, as `slice(0, -1)`
  // would repeat nearly all of the frame above.
  const area = frame.findIndex(({ type }) => type === "content");
  // The top-level drop area is the outer element, so it includes the margins beside the sheet.
  return (
    <div
      {...drag.area(TOP_LEVEL)}
      className="tw:min-h-full tw:px-3 tw:py-8"
      style={{ background: style.backgroundColor }}
    >
      <div
        className="tw:@container tw:mx-auto tw:py-2.5 tw:wrap-anywhere"
        style={{
          maxWidth: width,
          background: style.contentBackgroundColor,
          color: style.textColor,
          font: `16px/1.5 ${style.fontFamily}`,
        }}
      >
        <Surrounding blocks={frame.slice(0, Math.max(area, 0))} style={style} />
        <Blocks canvas={canvas} list={TOP_LEVEL} blocks={document.blocks} empty={empty} />
        <Surrounding blocks={frame.slice(area + 1)} style={style} />
      </div>
    </div>
  );
}
