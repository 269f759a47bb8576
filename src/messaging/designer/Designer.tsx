/*
 * Lays out the email editor: a toolbar, a block library, a canvas or preview, and a side panel for
 * the selected block, the style or the issues. The document comes from useDesignEditorState, and
 * edits made here go through dispatch or through the block actions, which are built on the same
 * editor object. Designer itself holds just view state: edit or preview, device, the heading being
 * typed in and the panel asked for. What the side panel shows is worked out on each render from
 * that request, the selection and the measured width.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useMemo, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { guidelinesQuery } from "@/brands/brand-guidelines";
import { useWidthBelow } from "@/kit/browser/useElementWidth";
import { cn } from "@/kit/cn";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Callout } from "@/kit/status/Callout";
import {
  MAX_DESIGN_BLOCKS,
  flattenBlocks,
  hasOwnBlocks,
  readDesignDocument,
  type BlockType,
  type DesignBlock,
} from "../design-document";
import { collectDesignIssues } from "../design-issues";
import { buildBrandKit, resolveEmailStyle } from "../design-style";
import type { DesignEditorProps } from "./DesignEditor";
import { designListQuery } from "../hub/messaging-api";
import { findBlock } from "./block-tree";
import { BlockLibrary } from "./BlockLibrary";
import { BlockPanel } from "./BlockPanel";
import { DesignCanvas } from "./DesignCanvas";
import { DesignerEmptyState } from "./DesignerEmptyState";
import { Note } from "./DesignerFields";
import { DesignerStylePanel } from "./DesignerStylePanel";
import { DesignerToolbar, type Device, type View } from "./DesignerToolbar";
import { useWholeDesign } from "./design-service";
import { DesignIssuesList } from "./DesignIssuesList";
import { DesignPreview, MOBILE_PREVIEW_WIDTH } from "./DesignPreview";
import { useBlockActions, useBlockName } from "./useBlockActions";
import { useBlockDrag } from "./useBlockDrag";
import { useDesignEditorState, useDesignerShortcuts } from "./useDesignEditorState";

/** Below these widths the library joins the side panel, and the side panel becomes a drawer. */
const [THREE_PANES, TWO_PANES] = [960, 680];
const PANE = "tw:flex tw:shrink-0 tw:flex-col tw:gap-4 tw:overflow-y-auto tw:border-line";

type Panel = "library" | "style" | "issues" | "block";

/** The brand kit, and the design that a content document goes into. */
function useLook({ brandId, brandName = "", mode, design, designId }: DesignEditorProps) {
  const guidelines = useQuery(guidelinesQuery(brandId)).data;
  const designs = useQuery({ ...designListQuery(brandId), enabled: mode === "content" && !design }).data;
  // The design named by designId wins, and an id that isn't in the list falls back to the default
  // design. Until the list arrives this is undefined.
  const chosen = designs?.find(({ id }) => id === designId) ?? designs?.find(({ isDefault }) => isDefault);
  const whole = useWholeDesign(brandId, chosen).data;
  // A design passed in by the caller takes precedence over the fetched one. In design mode this is
  // null, since the document being edited is itself the design and has nothing around it.
  const stored = mode === "content" ? (design ?? whole?.designDocument) : null;
  return {
    kit: useMemo(() => buildBrandKit(guidelines, brandName), [guidelines, brandName]),
    around: useMemo(() => readDesignDocument(stored), [stored]),
  };
}

export function Designer(props: DesignEditorProps) {
  const { value, onChange, mode = "design", readOnly = false, brandId, purpose, designId, eventId, preheader } = props;
  const { t } = useTranslation("emailDesigner");
  const nameOf = useBlockName();
  const editor = useDesignEditorState(value, onChange, readOnly, mode);
  const { document, selectedId, dispatch } = editor;
  const actions = useBlockActions(editor, mode);
  const drag = useBlockDrag(document, actions);
  const { kit, around } = useLook(props);
  // Content is styled by the design around it, not by its own settings. When around is nullish the
  // document's own settings apply.
  const { settings } = around ?? document;
  const style = useMemo(() => resolveEmailStyle(settings, kit.values), [settings, kit]);
  const issues = useMemo(
    () =>
      collectDesignIssues(document, { mode, purpose, design: around }).filter(({ code }) => code !== "empty_design"),
    [document, mode, purpose, around],
  );

  const [view, setView] = useState<View>("edit");
  const [device, setDevice] = useState<Device>("desktop");
  const [typedId, setTypedId] = useState<string | null>(null);
  // A panel that was asked for stays until another block is selected.
  const [asked, setAsked] = useState<{ panel: Panel; selectedId: string | null }>();
  // Setting state while rendering makes React render again at once, before an outdated panel
  // reaches the screen. If style was asked for with block a selected and the selection moves to b,
  // the request is dropped and panel below becomes block.
  if (asked && asked.selectedId !== selectedId) setAsked(undefined);
  // Kept in state rather than a ref because the shortcut and focus hooks take the element as an
  // argument: storing it causes a render that hands them the node in place of null.
  const [root, setRoot] = useState<HTMLElement | null>(null);
  // Null while the side pane isn't rendered, as in preview, read-only and narrow layouts. The pane
  // is keyed by panel and selectedId, so a change of either mounts a new element and resets the
  // state of the fields inside.
  const side = useRef<HTMLElement>(null);
  const [measureWide, hasNoLibraryPane] = useWidthBelow(THREE_PANES);
  const [measureNarrow, isNarrow] = useWidthBelow(TWO_PANES);

  const isEditable = !readOnly && view === "edit";
  const selected = findBlock(document, selectedId);
  const blockCount = flattenBlocks(document.blocks).length;
  const select = (id: string | null) => dispatch({ type: "select", id });
  // Puts the same id in the selection and in the request, because a request whose id differs from
  // selectedId is dropped on the next render. It also leaves preview, as the panels are rendered
  // in edit view alone.
  function open(panel: Panel, id = selectedId) {
    select(id);
    setView("edit");
    setAsked({ panel, selectedId: id });
  }
  function edit({ id, type }: DesignBlock) {
    if (type === "heading" && !isNarrow) return setTypedId(id);
    open("block", id);
    // The panel's fields don't exist until React has rendered the new state, so the focus waits
    // for the next frame. File inputs are passed over, and in the narrow layout side is null and
    // nothing is focused from here.
    requestAnimationFrame(() =>
      side.current?.querySelector<HTMLElement>("[contenteditable=true], input:not([type=file]), textarea")?.focus(),
    );
  }

  // Shortcuts pause during a drag as well as in preview and read-only use. Without a selection the
  // move and remove callbacks do nothing.
  useDesignerShortcuts(root, {
    enabled: isEditable && !drag.carried,
    undo: () => dispatch({ type: "undo" }),
    redo: () => dispatch({ type: "redo" }),
    moveSelected: (delta) => selectedId && actions.moveWithAnnouncement(selectedId, delta),
    removeSelected: () => selectedId && actions.remove(selectedId),
    clearSelection: selectedId ? () => select(null) : undefined,
  });
  useFocusFollowsSelection(root, selectedId, typedId, document);

  const hasArea = document.blocks.some(({ type }) => type === "content");
  // In content mode the library offers neither a content area nor a footer. A design loses the
  // content entry once one of its top-level blocks is a content area: a heading and a content
  // block give ["content"], a heading alone gives [].
  const hiddenTypes: BlockType[] = mode === "content" ? ["content", "footer"] : hasArea ? ["content"] : [];
  const library = (
    <BlockLibrary
      canAdd={blockCount < MAX_DESIGN_BLOCKS}
      onAdd={actions.add}
      dragSource={drag.source}
      hiddenTypes={hiddenTypes}
      columns={isNarrow ? 1 : 2}
    />
  );
  const issueList = <DesignIssuesList issues={issues} onSelect={(id) => open("block", id)} />;
  // What the side pane shows with no request and no selection. At 800 pixels the library has no
  // pane of its own and takes this place; at 1000 it is style for a design and issues for content.
  // The drawer opens for a request alone.
  const resting = hasNoLibraryPane ? "library" : mode === "design" ? "style" : "issues";
  const panel = asked?.panel ?? (selected ? "block" : resting);
  // All four entries are built on every render and panel picks one, so the block entry has to
  // guard against selected being absent even while another panel is showing.
  const [title, content] = {
    library: [t("toolbar.addBlock"), library],
    style: [
      t("toolbar.emailStyle"),
      <DesignerStylePanel
        key="style"
        settings={settings}
        resolved={style}
        kit={kit}
        onChange={(patch, key) => dispatch({ type: "settings", patch, key, now: Date.now() })}
      />,
    ],
    issues: issues.length
      ? [t("issues.title"), issueList]
      : [t("panel.title"), <Note key="help">{t("panel.help")}</Note>],
    block: [
      selected && nameOf(selected.type),
      selected && (
        <BlockPanel
          key={selected.id}
          block={selected}
          style={style}
          kit={kit}
          onChange={(name, to) =>
            dispatch({
              type: "update",
              id: selected.id,
              patch: { [name]: to },
              key: `${selected.id}:${name}`,
              now: Date.now(),
            })
          }
        />
      ),
    ],
  }[panel] as [string, ReactNode];

  const canvas = {
    ...editor,
    mode,
    style,
    readOnly,
    typedId,
    actions,
    drag,
    onEdit: edit,
    onTyped: () => setTypedId(null),
  };
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions
    <div
      ref={setRoot}
      tabIndex={-1}
      className="tw:min-w-0 tw:overflow-clip tw:rounded-card tw:border tw:border-line tw:bg-surface tw:outline-none"
      // Enter in one of the editor's fields doesn't submit the form around it.
      onKeyDown={(press) => press.key === "Enter" && press.target instanceof HTMLInputElement && press.preventDefault()}
    >
      <div ref={measureWide}>
        <DesignerToolbar
          readOnly={readOnly}
          mode={view}
          device={device}
          canUndo={editor.canUndo}
          canRedo={editor.canRedo}
          blockCount={blockCount}
          issueCount={issues.length}
          showAddBlock={hasNoLibraryPane}
          showStyle={mode === "design"}
          onModeChange={setView}
          onDeviceChange={setDevice}
          onUndo={() => dispatch({ type: "undo" })}
          onRedo={() => dispatch({ type: "redo" })}
          onAddBlock={() => open("library")}
          onOpenStyle={() => open("style")}
          onShowIssues={() => open("issues")}
        />
      </div>
      {editor.refused && (
        <Callout role="alert" iconName="warning" className="tw:m-2">
          {t("canvas.full", { max: MAX_DESIGN_BLOCKS })}
        </Callout>
      )}
      <div ref={measureNarrow} className="tw:flex tw:h-[var(--designer-height,clamp(480px,72dvh,860px))]">
        {isEditable && !hasNoLibraryPane && (
          <section aria-label={t("toolbar.addBlock")} className={cn(PANE, "tw:w-48 tw:border-r tw:p-3")}>
            {library}
          </section>
        )}
        <div className="tw:relative tw:isolate tw:min-w-0 tw:grow tw:overflow-y-auto tw:bg-canvas">
          {view === "preview" ? (
            <DesignPreview
              brandId={brandId}
              input={
                mode === "design"
                  ? { kind: "document", document, eventId }
                  : { kind: "content", content: document, document: around, designId, eventId }
              }
              preheader={preheader}
              device={device}
            />
          ) : (
            <DesignCanvas
              canvas={canvas}
              around={around}
              width={device === "mobile" ? MOBILE_PREVIEW_WIDTH : style.contentWidth}
              empty={
                !hasOwnBlocks(document) && (
                  <DesignerEmptyState
                    {...props}
                    kind={mode}
                    readOnly={readOnly}
                    onStartWithBasics={actions.addStarterBlocks}
                  />
                )
              }
            />
          )}
        </div>
        {isEditable && !isNarrow && (
          <section
            ref={side}
            key={panel + selectedId}
            aria-label={title}
            className={cn(PANE, "tw:relative tw:w-76 tw:border-l tw:p-4")}
          >
            <p className="tw:font-semibold">{title}</p>
            {content}
          </section>
        )}
      </div>
      {isEditable && isNarrow && (
        <Drawer open={!!asked} title={title} onClose={() => setAsked(undefined)}>
          <div className="tw:flex tw:flex-col tw:gap-4">{content}</div>
        </Drawer>
      )}
    </div>
  );
}

/**
 * Brings the selected block into view. It also takes the focus from another block, or where the focused element has
 * just gone, so that the shortcuts go on working.
 */
function useFocusFollowsSelection(
  root: HTMLElement | null,
  selectedId: string | null,
  typedId: string | null,
  shown: object,
) {
  // The element in the editor that last received focus, or null once focus has landed outside. It
  // is remembered because an element that is removed or disabled can lose focus without a focusin
  // event elsewhere, and document.activeElement then no longer tells where the user was.
  const lastFocused = useRef<Element>(null);
  useEffect(() => {
    const remember = ({ target }: Event) =>
      (lastFocused.current = root?.contains(target as Node) ? (target as Element) : null);
    window.addEventListener("focusin", remember);
    return () => window.removeEventListener("focusin", remember);
  }, [root]);

  // Focus moves in two cases: the remembered element has gone or is disabled, or focus sits on a
  // block, perhaps the one selected before. A field in the side panel therefore keeps its focus
  // while its edits change the document. Without a remembered element nothing scrolls, so the page
  // doesn't jump to the editor on mounting.
  useEffect(() => {
    const block = root?.querySelector<HTMLElement>("[data-designer-block][aria-current]");
    const last = lastFocused.current;
    const isGone = last && (!last.isConnected || last.matches(":disabled"));
    const isOnBlock = block && window.document.activeElement?.hasAttribute("data-designer-block");
    // Without a selected block the root takes the focus, which its tabIndex of -1 allows.
    if (isGone || isOnBlock) (block ?? root)?.focus({ preventScroll: true });
    // A block under the pointer stays where it is.
    if (last && !block?.matches(":hover")) block?.scrollIntoView({ block: "nearest" });
  }, [root, selectedId, typedId, shown]);
}
