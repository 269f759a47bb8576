/*
 * Shows the website's requests to list events of other brands, with the actions that each allows.
 * `OtherBrands` loads the requests and keeps in `opened` which dialog is shown and for which
 * request. `Listing` draws one row and reports presses through its callbacks, so it holds no state
 * of its own. The status drives what can be done, from withdrawing a pending request over choosing
 * events of an active one to asking again after it has ended.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { BrandListing } from "../listing-requests";
import { ListingDecisionNote } from "../ListingDecisionNote";
import type { PanelProps } from "../editor/panels";
import { AskBrandDialog } from "./AskBrandDialog";
import { BrandEventsDialog } from "./BrandEventsDialog";
import { brandListingsQuery, useBrandListingMutations } from "./useBrandListingMutations";

/**
 * One value for both dialogs means that they can't be open together. Choosing needs a listing,
 * while asking has one only when an earlier request is repeated.
 */
type Opened = { kind: "ask"; again?: BrandListing } | { kind: "choose"; listing: BrandListing };

/** Events of other brands on the website, from asking for them to choosing them. */
export function OtherBrands({ brandId, site }: Pick<PanelProps, "brandId" | "site">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "otherBrands" });
  const listings = useQuery(brandListingsQuery(brandId, site.id));
  // `withdraw.start` is given the listing of the pressed row, and one `withdraw.dialog` at the end
  // of the section serves all rows.
  const { withdraw } = useBrandListingMutations(brandId, site.id);
  const [opened, setOpened] = useState<Opened>();
  const close = () => setOpened(undefined);
  // Without any listings the list is left out, and the introduction and the ask button remain.
  // `canAsk` is worked out here rather than in the row because it depends on the other listings of
  // the same brand.
  return (
    <section aria-label={t("title")} className="tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:pt-4">
      <div>
        <h3 className="tw:text-base tw:font-semibold">{t("title")}</h3>
        <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">{t("intro")}</p>
      </div>
      <LoadState of={listings} loading={<LoadingPanel rows={1} label={t("loading")} />} failedTitle={t("loadError")}>
        {(all) =>
          all.length > 0 && (
            <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {all.map((listing) => (
                <Listing
                  key={listing.id}
                  listing={listing}
                  canAsk={!all.some((each) => isOpen(each) && each.brand.id === listing.brand.id)}
                  onChoose={() => setOpened({ kind: "choose", listing })}
                  onAskAgain={() => setOpened({ kind: "ask", again: listing })}
                  onWithdraw={() => withdraw.start(listing)}
                />
              ))}
            </ul>
          )
        }
      </LoadState>
      <Button variant="tertiary" fitContent onClick={() => setOpened({ kind: "ask" })}>
        {t("ask")}
      </Button>
      {opened?.kind === "ask" && <AskBrandDialog brandId={brandId} site={site} again={opened.again} onClose={close} />}
      {opened?.kind === "choose" && (
        <BrandEventsDialog brandId={brandId} siteId={site.id} listing={opened.listing} onClose={close} />
      )}
      {withdraw.dialog}
    </section>
  );
}

/**
 * Pending and active requests both block a new one to the same brand. If a brand declined once and
 * a second request is pending, the declined row offers no "ask again". The constant stands below
 * its first use, which works because it is called only during rendering, when the module has been
 * evaluated.
 */
const isOpen = ({ status }: BrandListing) => status === "pending" || status === "active";

interface ListingProps {
  listing: BrandListing;
  /** The website may ask this brand again. */
  canAsk: boolean;
  onChoose: () => void;
  /**
   * Offered for a declined, revoked or cancelled listing, provided that `canAsk` holds.
   */
  onAskAgain: () => void;
  /**
   * Serves both open states: the button reads as withdrawing while the request is pending and as
   * stopping once it is active.
   */
  onWithdraw: () => void;
}

/**
 * The button conditions are independent of each other. An active listing gets two buttons, to
 * choose events and to stop, a pending one only the withdrawal, and a status outside the five
 * named here gets none.
 */
function Listing({ listing, canAsk, onChoose, onAskAgain, onWithdraw }: ListingProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "otherBrands" });
  const format = useFormat();
  // The date and the note are left out when empty. A brand without a name gets the same substitute
  // in the heading and in the label of the row, so the row can still be told by name.
  const { status, brand, createdAt, note } = listing;
  return (
    <NamedItem
      as="li"
      aria-label={brand.name || t("unnamedBrand")}
      className="tw:flex tw:flex-col tw:items-start tw:gap-1 tw:py-3 tw:first:pt-0"
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <h4 className="tw:text-base tw:font-medium">{brand.name || t("unnamedBrand")}</h4>
        <StatusBadge size="small" status={status} texts="websiteBuilder:otherBrands.status" />
      </div>
      {createdAt && <p className="tw:text-sm tw:text-ink-soft">{t("askedOn", { date: format.day(createdAt) })}</p>}
      {note && (
        <p className="tw:text-sm tw:whitespace-pre-line tw:wrap-anywhere tw:text-ink-soft">{t("yourNote", { note })}</p>
      )}
      <ListingDecisionNote listing={listing} />
      <div className="tw:mt-1 tw:flex tw:flex-wrap tw:gap-2">
        {status === "active" && (
          <Button variant="tertiary" size="sm" onClick={onChoose}>
            {t("chooseEvents")}
          </Button>
        )}
        {isOpen(listing) && (
          <Button variant="ghost" size="sm" onClick={onWithdraw}>
            {t(status === "active" ? "stop" : "withdraw")}
          </Button>
        )}
        {canAsk && ["declined", "revoked", "cancelled"].includes(status) && (
          <Button variant="tertiary" size="sm" onClick={onAskAgain}>
            {t("askAgain")}
          </Button>
        )}
      </div>
    </NamedItem>
  );
}
