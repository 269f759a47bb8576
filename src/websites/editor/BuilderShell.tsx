/*
 * Loads a website and lays out its editor: header, section rail, side panel, canvas and inspector.
 * Builder holds the state they share. The open section and page live in the address, as panel and
 * shown, while folding, device, previewed tokens and the inspected entry are component state.
 * Moving to another section, page or entry asks the leave guard first and changes state only
 * afterwards, so a refused move leaves everything as it was. Page selection and the token preview
 * are handed down through EditorViewContext.
 */
import { useQuery } from "@tanstack/react-query";
import { use, useMemo, useState, type Ref } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { appConfig } from "@/kernel/config";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { PageTitleContext } from "@/kit/layout/page-title";
import { LoadState } from "@/kit/status/LoadState";
import { websiteBuilderEditorWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { EditorViewContext } from "./editor-view";
import { setUploadsHost } from "../page/links";
import type { SiteThemeTokens } from "../page/theme-tokens";
import { BUILDER_SECTIONS, type BuilderPlace, type BuilderSection, type PanelProps } from "./panels";
import { ConflictChoiceProvider, useConflictChoice } from "../saving/ConflictChoiceProvider";
import { blocksQuery, newSubmissionsQuery, pagesQuery } from "../sites/site-queries";
import type { Site, SitePage } from "../sites/site-records";
import { useSiteIdeas } from "../ideas/useSiteIdeas";
import { useSiteQuery } from "../sites/useSiteQuery";
import { AiFillNotice } from "./AiFillNotice";
import { BuilderRail } from "./BuilderRail";
import { BuilderSidePanel } from "./BuilderSidePanel";
import type { Device } from "./devices";
import { EditorHeader } from "./EditorHeader";
import "./editor.css";
import { homePageOf } from "./home-page";
import { Inspector } from "./Inspector";
import { PageCanvas } from "./canvas/PageCanvas";
import { PageSettings } from "./PageSettings";
import { BlockContentEditor } from "./sections/BlockContentEditor";
import { useAiFillStatus } from "./useAiFillStatus";
import { useLeaveGuard, type LeaveGuard } from "./useLeaveGuard";

// Runs once, when this module is first loaded, and so before any component below renders.
setUploadsHost(appConfig.CDN_URL);

interface BuilderShellProps {
  brandId: string;
  siteId: string;
  /** Whether the user may save and delete the brand's themes. */
  canManagePresets?: boolean;
}

/** The editor of one website, of a brand or of an event. It fills the page around it. */
export function BuilderShell({ brandId, siteId, canManagePresets = true }: BuilderShellProps) {
  const { t } = useTranslation("websiteBuilder");
  const site = useSiteQuery(brandId, siteId, true);
  if (!site.data)
    return (
      <DashboardSectionShell
        title={t("page.title")}
        back={{ to: `/brand/${brandId}/websites`, label: t("page.title") }}
      >
        <LoadState of={site} failedTitle={t("editor.loadError")}>
          {() => null}
        </LoadState>
      </DashboardSectionShell>
    );
  // The key joins brand and site, so opening another website mounts a new Builder. Without it, the
  // inspected section, the previewed tokens and other state would carry over to the next site.
  return (
    <ConflictChoiceProvider key={`${brandId}:${siteId}`}>
      <Builder brandId={brandId} site={site.data} canManagePresets={canManagePresets} />
    </ConflictChoiceProvider>
  );
}

/** An event's website lives at the event's own link. */
const hiddenSections = ({ eventId }: Site): BuilderSection[] => (eventId ? ["domains"] : []);

/** What the inspector beside the canvas shows: the settings of the open page, or a section of it. */
type Inspected = "page" | { blockId: string } | undefined;

interface BuilderProps {
  brandId: string;
  site: Site;
  canManagePresets: boolean;
}

/**
 * Owns the editor's shared state and the guarded ways to change it. It is mounted only once the
 * site is loaded, so it needs no loading case for the site itself.
 */
function Builder({ brandId, site, canManagePresets }: BuilderProps) {
  const { t } = useTranslation("websiteBuilder");
  const nameDocument = use(PageTitleContext);
  const isSmall = useWindowWidth((width) => width < 900);
  // An event's website is edited beside the dashboard's own menu.
  const isWide = useWindowWidth((width) => width >= (site.eventId ? 1500 : 1200));
  const [search, setSearch] = useSearchParams();
  const hidden = hiddenSections(site);
  // A panel in the address that is missing, unknown or hidden falls back to the first section. An
  // event's website opened with panel=domains therefore shows the first section instead.
  const section =
    BUILDER_SECTIONS.find((each) => each === search.get("panel") && !hidden.includes(each)) ?? BUILDER_SECTIONS[0];
  // The initial value counts only at mounting: a small screen starts with the canvas in view,
  // unless the address asks for a panel. Later changes of width do not fold or unfold the panel by
  // themselves.
  const [isCollapsed, setIsCollapsed] = useState(isSmall && !search.has("panel"));
  const [device, setDevice] = useState<Device>("desktop");
  const [previewTokens, setPreviewTokens] = useState<SiteThemeTokens>();
  const [inspected, setInspected] = useState<Inspected>();
  // State rather than a ref, because the context must get a new value once the element is there,
  // and a ref would not cause a render.
  const [toolsPlace, setToolsPlace] = useState<HTMLElement | null>(null);
  // The last target of goTo. The section is kept beside the place so that the place is not given
  // to another section's panel.
  const [led, setLed] = useState<{ section: BuilderSection; place?: BuilderPlace }>();
  const guard = useLeaveGuard(site.id);
  const aiFill = useAiFillStatus(brandId, site);
  useWalkthrough(websiteBuilderEditorWalkthrough, { enabled: !isSmall });

  const ideas = useSiteIdeas(brandId, site.id);
  const newReplies = useQuery(newSubmissionsQuery(brandId, site.id));
  const pages = useQuery(pagesQuery(brandId, site.id));
  // An id in the address that matches none of the loaded pages, such as that of a deleted page,
  // falls back to the home page.
  const page = pages.data?.find(({ id }) => id === search.get("shown")) ?? homePageOf(site, pages.data ?? []);

  function show(next: { panel?: string; shown?: string }) {
    // Reads the browser's current address instead of the search value of this render, because
    // callers get here after awaiting the guard and that value may be outdated by then. Parameters
    // not named in next are kept, and replacing the entry keeps these moves out of the browser's
    // history.
    const address = new URLSearchParams(location.search);
    for (const [name, value] of Object.entries(next)) address.set(name, value);
    setSearch(address, { replace: true, preventScrollReset: true });
  }

  // Asks about unsaved input in the inspector and in the panel being left, then switches all parts
  // together. Going from design to media asks about section, pages and design; going from content
  // to media asks only about section and pages.
  async function goTo(next: BuilderSection, place?: BuilderPlace) {
    // The content panel keeps its input while another is shown.
    const left = next === section || section === "content" ? [] : [section];
    if (!(await guard.confirmLeave("section", "pages", ...left))) return;
    setLed({ section: next, place });
    // A target without a block closes the inspector, so it does not go on showing an entry of the
    // place just left.
    setInspected(place?.blockId ? { blockId: place.blockId } : undefined);
    show({ panel: next, ...(place?.pageId && { shown: place.pageId }) });
    // On a small screen the panel covers the canvas, so it folds away when a page was asked for
    // and opens otherwise. On larger screens it opens in either case.
    setIsCollapsed(isSmall && !!place?.pageId);
  }
  /** Opens something else in the inspector, also of another page. */
  async function inspect(next: Inspected, pageId = page?.id) {
    // The side panel stays mounted and is at most folded here, so its own input is not at risk and
    // is not asked about.
    if (!(await guard.confirmLeave("section", "pages"))) return;
    // The folding below depends on the width. For a brand's site at 1000 pixels, opening an entry
    // folds the side panel and closing one leaves it alone; at 800 pixels both fold it.
    setInspected(next);
    if (pageId && pageId !== page?.id) show({ shown: pageId });
    // There is no room for both.
    if (next ? !isWide : isSmall) setIsCollapsed(true);
  }

  // Taken out so that the memo below depends on the id alone and not on the page object, which can
  // be a new one after a refetch.
  const pageId = page?.id;
  // Keeps the same object until a listed dependency changes, so that other renders of Builder do
  // not by themselves update the context's readers.
  const view = useMemo(
    () => ({
      pageId,
      // Choosing the page that is already open asks nothing and only uncovers the canvas on a
      // small screen. Another page goes through inspect, which asks first and closes the
      // inspector.
      selectPage: (id: string) => (id === pageId ? isSmall && setIsCollapsed(true) : void inspect(undefined, id)),
      openPageSettings: (id: string) => void inspect("page", id),
      previewTokens,
      setPreviewTokens,
      canManagePresets,
      toolsPlace,
    }),
    // oxlint-disable-next-line react/exhaustive-deps -- selecting reads what is current when it runs
    [pageId, previewTokens, canManagePresets, toolsPlace, isSmall],
  );
  const selectedId = typeof inspected === "object" ? inspected.blockId : undefined;
  // Clears the unsaved mark before closing, since the input belonged to a section that is gone and
  // the next move should not ask about it. Deleting a section that is not open in the inspector
  // changes nothing here.
  function onDeleted(blockId: string) {
    if (blockId !== selectedId) return;
    guard.setUnsaved("section", false);
    setInspected(undefined);
  }
  // Once the address names another section, the remembered place no longer applies and the panel
  // gets none.
  const place = led?.section === section ? led.place : undefined;
  const panel = { brandId, site, goTo: (next: BuilderSection, to?: BuilderPlace) => void goTo(next, to) };

  return (
    <EditorViewContext value={view}>
      {nameDocument(site.eventId ? t("eventSite.title") : site.name)}
      <section className="site-editor tw:flex tw:flex-col tw:bg-sunken">
        <EditorHeader {...panel} device={device} onDevice={setDevice} hasUnsaved={guard.hasUnsaved} />
        <AiFillNotice {...aiFill} />
        <div className="tw:flex tw:min-h-0 tw:grow tw:max-lg:flex-col-reverse">
          <BuilderRail
            active={isCollapsed ? undefined : section}
            onSelect={(next) => (next === section ? setIsCollapsed(false) : void goTo(next))}
            orientation={isSmall ? "horizontal" : "vertical"}
            counts={{ ideas: ideas.data?.length, forms: newReplies.data?.length }}
            hidden={hidden}
          />
          <div className="tw:relative tw:flex tw:min-h-0 tw:min-w-0 tw:grow">
            <BuilderSidePanel
              {...panel}
              section={section}
              place={place}
              guard={guard}
              isSmall={isSmall}
              isCollapsed={isCollapsed}
              onCollapse={() => setIsCollapsed(true)}
            />
            <PageCanvas
              brandId={brandId}
              site={site}
              pages={pages.data ?? []}
              page={page}
              device={device}
              isCovered={isSmall && (!isCollapsed || !!inspected)}
              selectedId={selectedId}
              onSelect={(blockId) => blockId !== selectedId && void inspect(blockId ? { blockId } : undefined)}
              onDeleted={onDeleted}
            />
            {page && inspected && (
              <PageInspector
                {...panel}
                pages={pages.data ?? []}
                page={page}
                inspected={inspected}
                guard={guard}
                isSmall={isSmall}
                toolsRef={setToolsPlace}
                onClose={() => void inspect(undefined)}
              />
            )}
          </div>
        </div>
        {guard.dialogs}
      </section>
    </EditorViewContext>
  );
}

interface PageInspectorProps extends Pick<PanelProps, "brandId" | "site" | "goTo"> {
  pages: SitePage[];
  page: SitePage;
  inspected: NonNullable<Inspected>;
  guard: LeaveGuard;
  isSmall: boolean;
  toolsRef: Ref<HTMLElement>;
  onClose: () => void;
}

function PageInspector({ pages, page, inspected, guard, isSmall, toolsRef, onClose, ...rest }: PageInspectorProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { reloadTokens } = useConflictChoice();
  const { brandId, site } = rest;
  const { setUnsaved } = guard;
  const blocks = useQuery(blocksQuery(brandId, site.id, page.id));
  const block = useOpenRow(blocks.data, typeof inspected === "object" ? inspected.blockId : undefined);
  // Both callbacks stay the same for as long as setUnsaved does. Their names, pages and section,
  // are the ones that goTo and inspect pass to confirmLeave, so they must match.
  const [tellPage, tellSection] = useMemo(
    () => [(is: boolean) => setUnsaved("pages", is), (is: boolean) => setUnsaved("section", is)] as const,
    [setUnsaved],
  );
  const frame = { isSmall, onClose };
  // The reload token is part of the form's key: when it changes, the form is mounted anew and its
  // typed input is dropped. The section editor below is keyed in the same way.
  if (inspected === "page")
    return (
      <Inspector {...frame} title={t("pages.settings")}>
        <PageSettings
          key={`${page.id}:${reloadTokens[`page:${page.id}`]}`}
          brandId={brandId}
          site={site}
          page={page}
          isHome={page.id === homePageOf(site, pages)?.id}
          onUnsaved={tellPage}
        />
      </Inspector>
    );
  // With no matching section at hand, as while the list is loading, nothing is drawn although
  // inspected is still set.
  if (!block) return null;
  // A block type without a translated name shows its raw type as the title. The tools element is
  // passed on only for a small screen.
  return (
    <Inspector
      {...frame}
      title={t(`sections.names.${block.blockType}`, { defaultValue: block.blockType })}
      toolsRef={isSmall ? toolsRef : undefined}
    >
      <BlockContentEditor
        key={`${block.id}:${reloadTokens[`block:${block.id}`]}`}
        {...rest}
        page={page}
        block={block}
        onUnsaved={tellSection}
      />
    </Inspector>
  );
}
