/*
 * A dialog that shows the events of a brand that has agreed and lets the user choose which appear
 * on the website. One query supplies the events on offer and another those already listed, and
 * `EventChoices` receives both. The search narrows the loaded events in the browser, without a new
 * request.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { searchFor } from "@/kit/values/typed-search";
import type { BrandListing } from "../listing-requests";
import { firstSiteEventsQuery } from "../sites/site-queries";
import { EventChoices } from "./EventChoices";
import { useSiteEventName } from "./SiteEventLine";
import { brandListingEventsQuery } from "./useBrandListingMutations";

interface BrandEventsDialogProps {
  brandId: string;
  siteId: string;
  /**
   * Its id selects the events to load, and its brand name goes in the title, with a substitute
   * text when the name is empty.
   */
  listing: BrandListing;
  onClose: () => void;
}

/** Puts events of a brand that has agreed on the website. */
export function BrandEventsDialog({ brandId, siteId, listing, onClose }: BrandEventsDialogProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "otherBrands" });
  // The same function names the events for the search and for the list, so a search matches the
  // names the user sees.
  const nameOf = useSiteEventName();
  const events = useQuery(brandListingEventsQuery(brandId, siteId, listing.id));
  // The dialog doesn't wait for this query. Until its data arrives, or if it fails, `isListed`
  // answers false for all events.
  const listed = useQuery(firstSiteEventsQuery(brandId, siteId));
  const [search, setSearch] = useState("");
  // Built anew from the current text on each render, so the list follows the typing.
  const isFound = searchFor(search);
  return (
    <BaseModal
      isOpen
      title={t("eventsDialog.title", { brand: listing.brand.name || t("unnamedBrand") })}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("eventsDialog.done")}</Button>}
    >
      <LoadState
        of={events}
        loading={<LoadingPanel rows={4} label={t("eventsDialog.loading")} />}
        failedTitle={t("eventsDialog.loadError")}
        empty={
          <EmptyState
            iconName="calendar-2"
            title={t("eventsDialog.emptyTitle")}
            description={t("eventsDialog.emptyBody")}
          />
        }
      >
        {(all) => {
          // Finding nothing differs from having no events: the empty state covers a brand without
          // any, while a search without a match shows a line of text and keeps the input in place
          // to change it.
          const found = all.filter((each) => isFound(nameOf(each)));
          // Choices are identified by `shopProductId` rather than an id of the event, and
          // `isListed` compares that same field. Changing one without the other would make listed
          // events look unlisted.
          return (
            <div className="tw:flex tw:flex-col tw:gap-2">
              <SearchInput value={search} onChange={setSearch} placeholder={t("eventsDialog.searchPlaceholder")} />
              {!found.length && <p className="tw:text-sm tw:text-ink-soft">{t("eventsDialog.noMatch")}</p>}
              <EventChoices
                brandId={brandId}
                siteId={siteId}
                events={found.map((each) => ({
                  id: each.shopProductId,
                  name: nameOf(each),
                  startsAt: each.event.startsAt,
                  place: each.event.venueName,
                  imageUrl: each.event.imageUrl,
                }))}
                isListed={(id) => !!listed.data?.some(({ shopProductId }) => shopProductId === id)}
              />
            </div>
          );
        }}
      </LoadState>
    </BaseModal>
  );
}
