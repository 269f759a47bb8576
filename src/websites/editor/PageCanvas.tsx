/*
 * Shows one page of a site, read-only, at the width of the chosen device. PageCanvas fetches the
 * page's blocks and waits for them; Page then gathers the design tokens, fonts and site data and
 * hands everything to SitePageView. Without an open page, a hint to select one takes the canvas's
 * place.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { cleanHtml } from "@/kit/html/clean-html";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { useEditorView } from "../editor-view";
import { SitePageView } from "../page/SitePageView";
import { DEFAULT_TOKENS } from "../page/theme-tokens";
import { blocksQuery, designQuery } from "../site-queries";
import type { Site, SiteBlock, SitePage } from "../site-records";
import { useSiteData } from "../useSiteData";
import { useSiteFonts } from "../site-fonts";
import { DEVICES, type Device } from "./devices";

interface PageCanvasProps {
  brandId: string;
  site: Site;
  pages: SitePage[];
  page: SitePage | undefined;
  device: Device;
}

/** The open page as visitors will see it. */
export function PageCanvas({ page, ...rest }: PageCanvasProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { brandId, site, device } = rest;
  // Hooks must run on each render, so the query is set up even without a page and then kept
  // disabled. It starts by itself once a page is there.
  const blocks = useQuery({ ...blocksQuery(brandId, site.id, page?.id ?? ""), enabled: !!page });
  return (
    <div
      data-walkthrough="site-editor-blocks"
      className="tw:min-w-0 tw:grow tw:overflow-y-auto tw:overscroll-contain tw:p-3 tw:md:p-5"
    >
      {page ? (
        <LoadState of={blocks} isEmpty={() => false}>
          {(loaded) => (
            <div
              style={{ maxWidth: DEVICES[device].maxWidth }}
              className="tw:mx-auto tw:overflow-clip tw:rounded-card tw:shadow-floating tw:transition-[max-width]"
            >
              <Page {...rest} page={page} blocks={loaded} />
            </div>
          )}
        </LoadState>
      ) : (
        <EmptyState title={t("selectPage")} />
      )}
    </div>
  );
}

/**
 * Is mounted inside LoadState's callback, so useSiteData is given a loaded list of blocks.
 */
function Page({ brandId, site, pages, page, blocks }: PageCanvasProps & { blocks: SiteBlock[] }) {
  const { t, i18n } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { previewTokens } = useEditorView();
  const design = useQuery(designQuery(brandId, site.id));
  // A design being tried out wins over the saved one. The defaults stand in while the design query
  // has no data, so the page can be drawn before the design arrives.
  const tokens = previewTokens ?? design.data?.tokens ?? DEFAULT_TOKENS;
  useSiteFonts(tokens);
  const data = useSiteData(brandId, site, blocks);
  return (
    <SitePageView
      site={site}
      pages={pages}
      page={page}
      blocks={blocks}
      tokens={tokens}
      data={data}
      locale={i18n.language}
      t={t}
      cleanHtml={cleanHtml}
    />
  );
}
