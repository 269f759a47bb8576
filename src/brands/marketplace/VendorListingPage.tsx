/*
 * Shows one vendor's public listing, found by the id in the address. The page component fetches it
 * and fills the frame: title, badges and the contact button. It also decides between the listing,
 * a notice that it is not listed, and the general failure. ListingBody is drawn only with loaded
 * data, so it needs no checks for a missing vendor, just for empty fields.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link, useParams } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { asset } from "@/kernel/asset";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { isValidEmail, mailTo } from "@/kit/values/email-address";
import { comma } from "@/kit/values/sentences";
import { toWebAddress } from "@/kit/values/web-address";
import { listingQuery, type Listing } from "./vendor";
import { DealRow, ReviewRow, Rows, ServiceAreaRow, useVendorTexts, VendorBadges } from "./vendor-parts";

/**
 * Each name serves twice: as the field of the listing and as the end of its text key under
 * "listing.". A new entry needs both. The order here is the order on the page.
 */
const LISTS = ["serviceTags", "genres", "languages", "notableClients", "certifications"] as const;
const COLUMN = "tw:flex tw:min-w-0 tw:flex-col tw:gap-4";

export function VendorListingPage() {
  const { t } = useTranslation("marketplace");
  const texts = useVendorTexts();
  const listing = useQuery(listingQuery(useParams().vendorId ?? ""));
  // A 404 is told apart from other failures because it has its own notice with a way back to the
  // marketplace. The rest go to LoadState.
  const isGone = failureStatus(listing.error) === 404;
  // A query keeps its earlier data when a later fetch fails. Without this line, a listing that has
  // since gone would still lend its name and badges to the notice.
  const vendor = isGone ? undefined : listing.data;
  // Empty while loading, so the contact button appears once a valid address is there.
  const email = vendor?.hireContactEmail ?? "";

  return (
    <DashboardSectionShell
      title={vendor ? texts.name(vendor) : t("title")}
      subtitle={vendor?.headline}
      badge={vendor && <VendorBadges vendor={vendor} />}
      back={{ to: "/marketplace", label: t("title") }}
      actions={
        isValidEmail(email) && (
          <Button as="a" href={mailTo(email)}>
            {t("listing.contact")}
          </Button>
        )
      }
    >
      {isGone ? (
        <EmptyState
          iconName="basket"
          title={t("listing.notListed.title")}
          description={t("listing.notListed.body")}
          actions={
            <Button as={Link} to="/marketplace">
              {t("listing.notListed.cta")}
            </Button>
          }
        />
      ) : (
        <LoadState of={listing} failedTitle={t("listing.loadErrorTitle")}>
          {(loaded) => <ListingBody vendor={loaded} />}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}

/**
 * Splits the listing into cards. Services and portfolio vanish when they have nothing to show,
 * while reviews, deals and service areas stay and say that they are empty.
 */
function ListingBody({ vendor }: { vendor: Listing }) {
  const { t } = useTranslation("marketplace");
  const texts = useVendorTexts();
  const format = useFormat();
  // Null gives "", which the filter on the facts removes. Zero is a real value and stays. In
  // English, 1 with "day" reads "1 day" and 3 reads "3 days".
  const timeOf = (count: number | null, unit: string) =>
    count === null ? "" : format.number(count, { style: "unit", unit, unitDisplay: "long" });
  // The link and its visible host both use this converted address, not the stored text, since new
  // URL throws on an address without a scheme.
  const website = toWebAddress(vendor.websiteUrl);
  // Lists without entries are dropped first, so the services card can be left out when none
  // remains.
  const lists = LISTS.filter((name) => vendor[name].length > 0);
  // The keys are text keys and double as React keys. Their order is the order of display, as
  // string keys like these keep the order in which they were written. A fact whose value is null
  // or "" is dropped together with its label, so an unknown year leaves no blank row.
  const facts = Object.entries({
    "columns.type": t(`vendorType.${vendor.vendorType}`),
    "columns.location": texts.place(vendor),
    "columns.price": texts.price(vendor),
    "columns.rating": texts.rating(vendor),
    "manage.teamSize": vendor.teamSize && t(`teamSize.${vendor.teamSize}`),
    "manage.yearFounded": vendor.yearFounded,
    "listing.notice": timeOf(vendor.minLeadTimeDays, "day"),
    "listing.replies": timeOf(vendor.responseTimeHours, "hour"),
    "listing.website": website && (
      <a className="tw:link" href={website} target="_blank" rel="noreferrer">
        {new URL(website).host}
      </a>
    ),
  }).filter(([, value]) => value !== null && value !== "");

  // The cover has an empty alt because it is decoration; the portfolio's pictures carry their
  // titles. Line breaks typed in the bio are kept by whitespace-pre-line. The portfolio is keyed
  // by image address, so the addresses should differ within one listing.
  return (
    <>
      {vendor.coverImageUrl && (
        <img alt="" src={asset(vendor.coverImageUrl)} className="tw:h-48 tw:w-full tw:rounded-card tw:object-cover" />
      )}
      <div className="tw:grid tw:items-start tw:gap-4 tw:lg:grid-cols-[2fr_1fr]">
        <div className={COLUMN}>
          <Card title={t("listing.about")} contentClassName={COLUMN}>
            {vendor.bio && <p className="tw:whitespace-pre-line">{vendor.bio}</p>}
            <DefinitionList>
              {facts.map(([label, value]) => (
                <DefinitionItem key={label} label={t(label)}>
                  {value}
                </DefinitionItem>
              ))}
            </DefinitionList>
          </Card>
          {lists.length > 0 && (
            <Card title={t("listing.services")}>
              <DefinitionList>
                {lists.map((name) => (
                  <DefinitionItem key={name} label={t(`listing.${name}`)}>
                    {vendor[name].join(comma())}
                  </DefinitionItem>
                ))}
              </DefinitionList>
            </Card>
          )}
          {vendor.portfolio.length > 0 && (
            <Card title={t("listing.portfolio")} contentClassName="tw:grid tw:grid-cols-2 tw:gap-3 tw:sm:grid-cols-3">
              {vendor.portfolio.map(({ imageUrl, title }) => (
                <img
                  key={imageUrl}
                  alt={title}
                  src={asset(imageUrl)}
                  className="tw:aspect-video tw:w-full tw:rounded-control tw:object-cover"
                />
              ))}
            </Card>
          )}
          <Card title={t("listing.reviews")}>
            <Rows empty={t("listing.reviewsEmpty")}>
              {vendor.reviews.map((review, place) => (
                <ReviewRow key={place} review={review} />
              ))}
            </Rows>
          </Card>
        </div>
        <div className={COLUMN}>
          <Card title={t("listing.deals")}>
            <Rows empty={t("listing.dealsEmpty")}>
              {vendor.deals.map((deal, place) => (
                <DealRow key={place} deal={deal} />
              ))}
            </Rows>
          </Card>
          <Card title={t("listing.serviceAreas")} subtitle={vendor.servesWorldwide && t("manage.worldwide")}>
            <Rows empty={t("listing.serviceAreasEmpty")}>
              {vendor.serviceAreas.map((area) => (
                <ServiceAreaRow key={area.id} area={area} />
              ))}
            </Rows>
          </Card>
        </div>
      </div>
    </>
  );
}
