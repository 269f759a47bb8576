/*
 * Shows the open page as an editable canvas. PageCanvas loads the blocks and clears the selection
 * on a click beside the page; EditedPage draws them through SitePageView and wraps each one in a
 * CanvasSection with insert points around it. The list called shown, in local order and with
 * unsaved content, is what positions, moves and inserts are reckoned from. The selection belongs
 * to the parent, while the picker's place is kept here. Edits go through the mutation hooks.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, useSyncExternalStore } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { queryClient } from "@/kernel/cache/query-client";
import { cleanHtml } from "@/kit/html/clean-html";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sectionAddress } from "@/workspace/sections";
import { useEditorView } from "../editor-view";
import { blockFieldPatch } from "../../page/block-fields";
import { collectionsFor, sectionTypeOf } from "../../page/section-types";
import { SitePageView } from "../../page/SitePageView";
import { DEFAULT_TOKENS } from "../../page/theme-tokens";
import { siteWrites, watchSiteWrites } from "../../saving/site-writes";
import { useLocalOrder } from "../../saving/useLocalOrder";
import { useSiteFonts } from "../../design/site-fonts";
import { blocksQuery, collectionsQuery, designQuery } from "../../sites/site-queries";
import type { Site, SiteBlock, SitePage } from "../../sites/site-records";
import { useSiteData } from "../useSiteData";
import { DEVICES, type Device } from "../devices";
import { hasPicture, useAddBlock, useBlockImageActions } from "../useAddBlock";
import { useBlockMutations } from "../useBlockMutations";
import { BlockInsertPoint } from "./BlockInsertPoint";
import { BlockPicker } from "./BlockPicker";
import { CanvasSection } from "./CanvasSection";
import { withUnsavedContent } from "./unsaved-content";

interface PageCanvasProps {
  brandId: string;
  site: Site;
  pages: SitePage[];
  page: SitePage | undefined;
  device: Device;
  /** A panel lies over it. */
  isCovered: boolean;
  /**
   * Undefined when no section is selected.
   */
  selectedId: string | undefined;
  /** Nothing clears the selection. */
  onSelect: (blockId: string | undefined) => void;
  onDeleted: (blockId: string) => void;
}

/** The open page as visitors will see it, and as it is edited. */
export function PageCanvas({ page, ...rest }: PageCanvasProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  // A click clears the selection only if it hits the scroll area itself; one on the page inside
  // bubbles up with another target and is ignored.
  const { brandId, site, device, onSelect, isCovered } = rest;
  // Stays disabled until a page is open. EditedPage is keyed by that page's id, so an open picker
  // and other local state do not carry over to the next page.
  const blocks = useQuery({ ...blocksQuery(brandId, site.id, page?.id ?? ""), enabled: !!page });
  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- the inspector's own button closes it too
    <div
      data-walkthrough="site-editor-blocks"
      onClick={({ target, currentTarget }) => target === currentTarget && onSelect(undefined)}
      inert={isCovered}
      className="tw:isolate tw:min-w-0 tw:grow tw:overflow-y-auto tw:overscroll-contain tw:p-3 tw:md:p-5"
    >
      {page ? (
        <LoadState of={blocks} isEmpty={() => false}>
          {(loaded) => (
            <div
              data-walkthrough="site-design-preview"
              style={{ maxWidth: DEVICES[device].maxWidth }}
              className="tw:mx-auto tw:overflow-clip tw:rounded-card tw:shadow-floating tw:transition-[max-width]"
            >
              <EditedPage key={page.id} {...rest} page={page} blocks={loaded} />
            </div>
          )}
        </LoadState>
      ) : (
        <EmptyState title={t("selectPage")} />
      )}
    </div>
  );
}

type EditedPageProps = PageCanvasProps & { page: SitePage; blocks: SiteBlock[] };

function EditedPage({ brandId, site, pages, page, blocks, selectedId, onSelect, onDeleted }: EditedPageProps) {
  const { t, i18n } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { previewTokens } = useEditorView();
  const design = useQuery(designQuery(brandId, site.id));
  // Tokens under preview go first, then the saved design, then the defaults while no design has
  // loaded.
  const tokens = previewTokens ?? design.data?.tokens ?? DEFAULT_TOKENS;
  useSiteFonts(tokens);
  const data = useSiteData(brandId, site, blocks);

  const { updateBlock, deleteBlock, reorderBlocks } = useBlockMutations(brandId, site.id, page.id);
  const { addBlock, isBlocked } = useAddBlock(brandId, site.id, page.id);
  const { insertImageAt, replaceBlockImage, isInsertingImage } = useBlockImageActions(brandId, site.id, page.id);
  const order = useLocalOrder(blocks, reorderBlocks);
  // Built in two steps: the order first, with any move made here, then the site's writes applied
  // to the content. The subscription redraws the page when those writes change.
  const shown = withUnsavedContent(order.items, useSyncExternalStore(watchSiteWrites, siteWrites));
  // Taken from shown, so that an index from an insert point and the ids sent with it describe the
  // same order.
  const ids = shown.map(({ id }) => id);
  // Index and anchor are set and cleared together. The index is also the picker's key, so opening
  // it at another place starts with an empty search.
  const [picker, setPicker] = useState<{ index: number; anchor: HTMLElement }>();

  // Closes the picker before anything is awaited, then adds the section and selects it. If
  // addBlock rejects, the selection is left alone.
  async function add(blockType: string, insertIndex: number) {
    setPicker(undefined);
    // An unknown type gives an empty object, and the section is then added without a collection or
    // first content.
    const { collection, suits, firstContent } = sectionTypeOf(blockType) ?? {};
    // Collections are looked up only for a type that needs one, from the cache where possible. A
    // failed load counts as an empty list, so the section is still added, just without a
    // collection.
    const offered = collection
      ? collectionsFor(blockType, await queryClient.ensureQueryData(collectionsQuery(brandId, site.id)).catch(() => []))
      : [];
    // Where a type sets suits, that decides which collection is taken; otherwise collection does.
    // The first match wins, and no match leaves the id undefined.
    const collectionId = offered.find(({ collectionType }) => collectionType === (suits ?? collection))?.id;
    const block = await addBlock({ blockType, collectionId, insertIndex, orderedIds: ids, content: firstContent });
    onSelect(block.id);
  }
  // Takes the section out first and puts it in at its index in the shortened list. With A, B, C,
  // move(0, 1) leaves B, C and then gives B, A, C; move(2, 1) gives A, C, B. Both indexes must lie
  // within shown, which the callers below check. The result goes the same way as a drag.
  const move = (from: number, to: number) => () =>
    order.onDragEnd(shown.toSpliced(from, 1).toSpliced(to, 0, shown[from]!));

  // Blocked while a section is being added or a picture inserted. After a dropped picture the new
  // block is selected, provided there is one; a rejection leaves the selection unchanged.
  const insertPoint = (index: number) => (
    <BlockInsertPoint
      index={index}
      disabled={isBlocked || isInsertingImage}
      onOpenPicker={(at, anchor) => setPicker({ index: at, anchor })}
      onDropPicture={(at, source) =>
        void insertImageAt(at, source, ids).then(
          (block) => block && onSelect(block.id),
          () => {},
        )
      }
    />
  );

  return (
    <>
      <SitePageView
        site={site}
        pages={pages}
        page={page}
        blocks={shown}
        tokens={tokens}
        data={data}
        locale={i18n.language}
        t={t}
        cleanHtml={cleanHtml}
        editing={{
          selectedId,
          // Only the block whose update is pending counts as saving; with nothing pending, none
          // does.
          isSaving: ({ id }) => updateBlock.pendingInput?.id === id,
          lineupLink: site.eventId && (
            <Link to={sectionAddress(site.eventId, "lineup")} className="tw:text-inherit tw:underline">
              {t("eventLineup.publish")}
            </Link>
          ),
          saveText(block, key, text) {
            // The field decides how the typed text becomes a content patch. If the section type or
            // the key is unknown, there is no patch and nothing is sent.
            const field = sectionTypeOf(block.blockType)?.fields.find((each) => each.key === key);
            const changes = field && { content: blockFieldPatch(field, text) };
            if (changes) updateBlock.start({ id: block.id, version: block.lockVersion, changes });
          },
          // Each section has an insert point before it, and the last has one after it as well:
          // three sections give the indexes 0, 1, 2 and 3. An empty page has no section to wrap,
          // so the button for the first one opens the picker at index 0.
          wrap: (block, section, index) => (
            <div key={block.id}>
              {insertPoint(index)}
              <CanvasSection
                block={block}
                isSelected={block.id === selectedId}
                isBusy={isBlocked}
                onSelect={() => onSelect(block.id)}
                onMove={{
                  up: index > 0 ? move(index, index - 1) : undefined,
                  down: index < shown.length - 1 ? move(index, index + 1) : undefined,
                }}
                onToggle={() => updateBlock.start({ id: block.id, changes: { is_enabled: !block.isEnabled } })}
                onDelete={() =>
                  void deleteBlock(block).then(
                    () => onDeleted(block.id),
                    () => {},
                  )
                }
                onPicture={
                  hasPicture(block) ? (source) => void replaceBlockImage(block, source).catch(() => {}) : undefined
                }
              >
                {section}
              </CanvasSection>
              {index === shown.length - 1 && insertPoint(shown.length)}
            </div>
          ),
        }}
      >
        {shown.length === 0 ? (
          <div className="tw:grid tw:min-h-72 tw:place-content-center tw:justify-items-center tw:gap-4 tw:font-sans">
            <p>{t("canvas.emptyPage")}</p>
            <Button
              startIcon={<Icon name="plus" size={16} />}
              disabled={isBlocked}
              onClick={({ currentTarget }) => setPicker({ index: 0, anchor: currentTarget })}
            >
              {t("canvas.addFirst")}
            </Button>
          </div>
        ) : undefined}
      </SitePageView>
      <BlockPicker
        key={picker?.index}
        anchor={picker?.anchor ?? null}
        isEventSite={!!site.eventId}
        onPick={(blockType) => picker && void add(blockType, picker.index).catch(() => {})}
        onClose={() => setPicker(undefined)}
      />
      {deleteBlock.dialog}
    </>
  );
}
