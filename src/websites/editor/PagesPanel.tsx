/*
 * Lists a site's pages and lets the user open, add, reorder, hide and delete them. PagesPanel
 * loads the pages and owns the dialog for a new one; PageList draws the rows once the pages are
 * there. Which page is open lies in the editor view, which both parts use, so a click on a row and
 * a newly created page both go through selectPage. Changes to the pages go through
 * usePageMutations.
 */
import { useQuery } from "@tanstack/react-query";
import { EyeOff, House } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { RowMenu } from "@/kit/actions/Actions";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { SortableList } from "@/kit/drag/SortableList";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { useEditorView } from "./editor-view";
import type { PanelProps } from "./panels";
import { useLocalOrder } from "../saving/useLocalOrder";
import { clearFailedWrites } from "../saving/useSaveStatus";
import { pagesQuery } from "../sites/site-queries";
import type { SitePage } from "../sites/site-records";
import { homePageOf } from "./home-page";
import { usePageMutations } from "./usePageMutations";

/** The site's pages, one of which is on the canvas. */
export function PagesPanel(props: PanelProps) {
  const { brandId, site } = props;
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.pages" });
  const { selectPage } = useEditorView();
  // Resolves to the new page, whose id is then selected. If it rejects, selectPage is not reached
  // and the open page stays as it was. The title is trimmed first, so " Shop " is created as
  // "Shop".
  const { createPage } = usePageMutations(brandId, site.id);
  const pages = useQuery(pagesQuery(brandId, site.id));
  // Concerns the dialog alone; the list stays rendered behind it.
  const [isAdding, setIsAdding] = useState(false);
  return (
    <div data-walkthrough="site-editor-pages" className="tw:flex tw:flex-col tw:gap-3">
      <LoadState of={pages} isEmpty={() => false}>
        {(loaded) => <PageList {...props} pages={loaded} />}
      </LoadState>
      <Button
        variant="tertiary"
        fitContent
        startIcon={<Icon name="plus" size={16} />}
        onClick={() => setIsAdding(true)}
      >
        {t("add")}
      </Button>
      <FormDialog
        isOpen={isAdding}
        title={t("addTitle")}
        submitLabel={t("add")}
        size="sm"
        initialValues={{ title: "" }}
        onSubmit={async ({ title }) => selectPage((await createPage({ title: title.trim() })).id)}
        onClose={() => {
          // Closing the dialog gives up an attempt that failed, so its failed write is cleared
          // along with it. The key "newPage" stands for the attempt, since a page that was not
          // created has no id.
          clearFailedWrites(site.id, "newPage");
          setIsAdding(false);
        }}
      >
        <TextField name="title" label={t("name")} required isFirst />
      </FormDialog>
    </div>
  );
}

function PageList({ brandId, site, pages }: PanelProps & { pages: SitePage[] }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.pages" });
  // pageId marks the row of the open page, by colour and through aria-current.
  const { pageId, selectPage, openPageSettings } = useEditorView();
  const { updatePageOptions, deletePage, reorderPages } = usePageMutations(brandId, site.id);
  // The rows are drawn from order.items and not from pages, so that the list follows the order
  // kept by this hook, which also takes the result of a drag.
  const order = useLocalOrder(pages, reorderPages);
  // Looked up among all the pages by homePageOf, as a row can't tell from its own page alone. The
  // result may be missing, and then no row counts as home.
  const home = homePageOf(site, pages);
  return (
    <>
      <SortableList
        aria-label={t("label")}
        items={order.items}
        getItemId={({ id }) => id}
        getItemLabel={({ title }) => title}
        onReorder={order.onDragEnd}
        className="tw:gap-0.5"
        renderItem={(page, { handle }) => {
          const { id, title, showInNav, status } = page;
          // The home page gets the house icon, and its delete action is disabled with a tooltip
          // that says why. Its other actions stay available.
          const isHome = id === home?.id;
          return (
            <div
              className={cn(
                "tw:flex tw:items-center tw:gap-1 tw:rounded-control tw:pr-1 tw:hover:bg-hover",
                id === pageId && "tw:bg-accent-soft tw:hover:bg-accent-soft",
              )}
            >
              {handle}
              <button
                type="button"
                aria-current={id === pageId || undefined}
                onClick={() => selectPage(id)}
                className="tw:flex tw:min-h-10 tw:min-w-0 tw:grow tw:items-center tw:gap-2 tw:rounded-control tw:text-left tw:font-medium tw:-outline-offset-2"
              >
                <span className="tw:truncate">{title}</span>
                {isHome && <House size={14} aria-label={t("home")} className="tw:shrink-0 tw:text-ink-faint" />}
                {!showInNav && (
                  <EyeOff size={14} aria-label={t("notInMenu")} className="tw:shrink-0 tw:text-ink-faint" />
                )}
                {status === "draft" && <Badge variant="silver" text={t("statuses.draft")} />}
              </button>
              <RowMenu
                name={title}
                actions={[
                  { label: t("settings"), startIcon: "settings", onClick: () => openPageSettings(id) },
                  {
                    label: t(showInNav ? "hideFromMenu" : "showInMenu"),
                    startIcon: "eye",
                    // Sends the opposite of what the row shows: a page with showInNav true is sent
                    // show_in_nav: false. The label is chosen by the same value, so the two must
                    // change together.
                    onClick: () => updatePageOptions.start({ id, options: { show_in_nav: !showInNav } }),
                  },
                  {
                    label: t("delete"),
                    startIcon: "trash",
                    variant: "danger",
                    disabled: isHome,
                    tooltip: isHome && t("homeStays"),
                    // Takes the whole page, not just its id. The dialog that belongs to the
                    // deletion is rendered once below the list, whichever row started it, and has
                    // to stay mounted there.
                    onClick: () => deletePage.start(page),
                  },
                ]}
              />
            </div>
          );
        }}
      />
      {deletePage.dialog}
    </>
  );
}
