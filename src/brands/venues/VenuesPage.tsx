/*
 * Lists the venues a brand manages and is the way into each venue's page and into claiming another
 * one. The open brand determines the query and the links. Claiming happens in a dialog over the
 * list, and once it reports a venue id the user is taken to that venue's page, by the same path
 * the rows use.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { venuePagesListWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { managedVenuesQuery } from "./venue-claims";
import { VenueClaimDialog } from "./VenueClaimDialog";

export function VenuesPage() {
  const { t } = useTranslation("venuePages");
  const brand = useOpenBrand();
  const navigate = useNavigate();
  const venues = useShowMore(managedVenuesQuery(brand.id));
  const [isClaiming, setClaiming] = useState(false);
  // Waits for the first answer; an empty list is enough, since an empty array is truthy as well.
  useWalkthrough(venuePagesListWalkthrough, { enabled: !!venues.data });
  // The one place where the path is built, so a row and a finished claim lead to the same screen.
  const pageOf = (venueId: string) => `/brand/${brand.id}/venues/${venueId}`;
  // Stands in the header when there are rows and in the empty state when there are none, never in
  // both. While the list has no data, the header doesn't offer it.
  const addButton = (
    <Button startIcon={<Icon name="plus" />} onClick={() => setClaiming(true)}>
      {t("claim.add")}
    </Button>
  );

  // The count prefers the total over the rows loaded: 40 venues with 25 loaded read as 40, and
  // without a total as 25. Each open button has the same text, so aria-describedby ties it to the
  // venue's name. City and state are joined only where present, which avoids a stray comma. The
  // dialog is mounted just while claiming, so its component state starts afresh each time.
  return (
    <DashboardSectionShell
      width="focused"
      title={t("title")}
      subtitle={t("intro")}
      actions={!!venues.data?.length && addButton}
      walkthroughId={venuePagesListWalkthrough.anchors.intro}
    >
      <LoadState
        of={venues}
        failedTitle={t("list.loadFailed")}
        empty={
          <EmptyState
            iconName="location-pin"
            title={t("list.empty.title")}
            description={t("list.empty.message")}
            actions={addButton}
          />
        }
      >
        {(rows) => (
          <div className="tw:flex tw:flex-col tw:gap-3">
            <p className="tw:text-sm tw:text-ink-soft">{t("list.count", { count: venues.total ?? rows.length })}</p>
            <ul className="tw:flex tw:flex-col tw:gap-3">
              {rows.map(({ id, name, city, state }) => (
                <SurfaceCard as="li" key={id} className="tw:flex tw:items-center tw:justify-between tw:gap-4">
                  <div className="tw:min-w-0 tw:wrap-anywhere">
                    <h2 id={`venue-${id}`} className="tw:text-base tw:font-semibold">
                      {name}
                    </h2>
                    {(city || state) && <p className="tw:text-ink-soft">{[city, state].filter(Boolean).join(", ")}</p>}
                  </div>
                  <Button as={Link} to={pageOf(id)} variant="tertiary" aria-describedby={`venue-${id}`}>
                    {t("list.open")}
                  </Button>
                </SurfaceCard>
              ))}
            </ul>
            <ShowMoreButton of={venues} label={t("list.loadMore")} />
          </div>
        )}
      </LoadState>
      {isClaiming && (
        <VenueClaimDialog
          brandId={brand.id}
          brandName={brand.displayName ?? ""}
          onClose={() => setClaiming(false)}
          onClaimed={(venueId) => void navigate(pageOf(venueId))}
        />
      )}
    </DashboardSectionShell>
  );
}
