/*
 * Shows the pictures of a media library in a popover and hands the chosen one to the caller. The
 * button's element serves as the state: while `anchor` holds it, the popover is open and placed by
 * it, and null means closed. `Pictures` loads the library page by page and reports a click, upon
 * which the popover is closed and `onChoose` runs.
 */
import { useInfiniteQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { pagesInOrder } from "@/kernel/cache/queries";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { PopoverPanel } from "@/kit/popups/PopoverPanel";
import { toPicture } from "../page/links";
import { mediaQuery } from "../sites/site-queries";
import { isPicture, type SiteMedia } from "../sites/site-records";

interface MediaChooserProps {
  brandId: string;
  siteId: string;
  /**
   * Gets the whole media record, so the caller can take the alt text along with the address.
   */
  onChoose: (picture: SiteMedia) => void;
}

/** A button that offers the pictures of the site's media library. */
export function MediaChooser({ brandId, siteId, onChoose }: MediaChooserProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  return (
    <>
      <Button
        variant="tertiary"
        size="sm"
        aria-haspopup="dialog"
        aria-expanded={!!anchor}
        onClick={({ currentTarget }) => setAnchor(anchor ? null : currentTarget)}
      >
        {t("choose")}
      </Button>
      <PopoverPanel open={!!anchor} onClose={() => setAnchor(null)} anchor={anchor} ariaLabel={t("choose")}>
        <Pictures
          brandId={brandId}
          siteId={siteId}
          onChoose={(picture) => {
            setAnchor(null);
            onChoose(picture);
          }}
        />
      </PopoverPanel>
    </>
  );
}

/**
 * Counts entries before the filter for pictures: a page of 24 with 4 other files adds 20 to the
 * grid.
 */
const PAGE_SIZE = 24;

function Pictures({ brandId, siteId, onChoose }: MediaChooserProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const source = mediaQuery(brandId, siteId);
  // The added "chooser" gives these pages a cache entry of their own, apart from other readers of
  // the library. The key still begins with the library's key, so a refresh by that prefix reaches
  // them too.
  const media = useInfiniteQuery({
    queryKey: [...source.key, "chooser"],
    ...pagesInOrder(source, { pageSize: PAGE_SIZE }),
  });
  // Stays undefined until a page has arrived, which keeps a library not yet read apart from one
  // without pictures.
  const pictures = media.data?.pages.flatMap(({ rows }) => rows).filter(isPicture);
  // The filtered pictures replace the query's pages as `data`, so whether the library counts as
  // empty depends on pictures and not on other files. In the grid the button carries the name,
  // which is the alt text or else the file name. The image's own alt is empty so that a screen
  // reader doesn't read it twice.
  return (
    <LoadState of={{ ...media, data: pictures }} empty={<EmptyState title={t("none")} />}>
      {(rows) => (
        <>
          <ul className="tw:grid tw:grid-cols-3 tw:gap-2">
            {rows.map((picture) => (
              <li key={picture.id}>
                <button
                  type="button"
                  aria-label={picture.altText || picture.fileName}
                  title={picture.altText || picture.fileName}
                  onClick={() => onChoose(picture)}
                  className="tw:block tw:aspect-square tw:w-full tw:overflow-hidden tw:rounded-control tw:bg-sunken"
                >
                  <img src={toPicture(picture.url)} alt="" className="tw:size-full tw:object-cover" />
                </button>
              </li>
            ))}
          </ul>
          {media.hasNextPage && (
            <Button
              variant="ghost"
              size="sm"
              isLoading={media.isFetchingNextPage}
              onClick={() => void media.fetchNextPage()}
            >
              {t("showMore")}
            </Button>
          )}
        </>
      )}
    </LoadState>
  );
}
