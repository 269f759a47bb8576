/*
 * Lists the marketplace's vendors in a table that can be searched, filtered and paged.
 * usePagedList owns the filters and the rows; the selects and chips write to it through
 * setFilters, and the table takes its rows and paging from it. The columns come from a hook of
 * their own, since their texts depend on the language. A row leads to the vendor's listing, and
 * staff also get a way to the page where listings are managed.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { asset } from "@/kernel/asset";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { useMay } from "@/kernel/roles/useMay";
import { Chip } from "@/kit/badges/Chip";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { RowLink } from "@/kit/table/RowLink";
import { VENDOR_TYPES, vendorsQuery, type Vendor } from "./vendor";
import { Rating, useVendorTexts, VendorBadges } from "./vendor-parts";

/**
 * Each filter is a string, and the empty string means that it is off. This is also the state the
 * page opens with.
 */
const FILTERS = { type: "", country: "", verified: "", deals: "", remote: "" };
/**
 * The first item of each pair must be a key of FILTERS, as the chips read and write the filter by
 * it. "as const" keeps the exact strings, without which they would widen to plain string.
 */
const MARKS = [
  ["verified", "filters.verifiedOnly"],
  ["deals", "filters.hasDeals"],
  ["remote", "filters.servesRemote"],
] as const;

/**
 * Shared by the click on a row and the link in its first cell, so that both lead to the same
 * place.
 */
const listingPath = ({ id }: Vendor) => `/marketplace/vendors/${id}`;

/** The directory of vendors. */
export function MarketplacePage() {
  const { t } = useTranslation("marketplace");
  const navigate = useNavigate();
  const vendors = usePagedList(vendorsQuery, { filters: FILTERS });
  const { filters, setFilters, filterBar } = vendors;
  const columns = useVendorColumns();
  const isStaff = useMay("staff");
  // All types are offered here, "collective" included, unlike on the page for managing listings.
  const types = VENDOR_TYPES.map((value) => ({ value, label: t(`vendorType.${value}`) }));
  // The value follows the name in brackets, so a country with the value "FR" and the label
  // "France" reads "France (FR)".
  const countries = useCountryOptions().map(({ value, label }) => ({ value, label: `${label} (${value})` }));

  // A cleared select hands over no option, which is stored as "" and shown as null. A chip
  // switches its filter between "" and "1". The empty state waits until loading has ended, so the
  // table does not give way to it while the rows for a new filter are on their way.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      secondaryActions={[isStaff && { label: t("manageListings"), to: "/marketplace/manage" }]}
    >
      <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("filters.searchPlaceholder") }}>
        <Select
          isClearable
          ariaLabel={t("columns.type")}
          placeholder={t("filters.allTypes")}
          options={types}
          value={types.find(({ value }) => value === filters.type) ?? null}
          onChange={(option) => setFilters({ type: option?.value ?? "" })}
        />
        <Select
          isClearable
          isDropdownSearchable
          ariaLabel={t("manage.country")}
          placeholder={t("filters.countryPlaceholder")}
          options={countries}
          value={countries.find(({ value }) => value === filters.country) ?? null}
          onChange={(option) => setFilters({ country: option?.value ?? "" })}
        />
        <div className="tw:flex tw:max-w-none! tw:flex-wrap tw:items-center tw:gap-2">
          {MARKS.map(([mark, label]) => (
            <Chip
              key={mark}
              text={t(label)}
              isSelected={!!filters[mark]}
              onPress={() => setFilters({ [mark]: filters[mark] ? "" : "1" })}
            />
          ))}
        </div>
      </FilterBar>
      <LoadState
        of={vendors}
        isEmpty={(rows) => rows.length === 0 && !vendors.table.isLoading}
        empty={<EmptyState iconName="basket" title={t("empty.title")} description={t("empty.body")} />}
      >
        {() => (
          <DataTable
            {...vendors.table}
            aria-label={t("title")}
            columns={columns}
            onRowClick={(vendor) => void navigate(listingPath(vendor))}
          />
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

/**
 * Builds the columns on each render, so the page must call it as a hook, before any early return.
 */
function useVendorColumns(): DataTableColumn<Vendor>[] {
  const { t } = useTranslation("marketplace");
  const texts = useVendorTexts();
  return [
    {
      key: "vendor",
      title: t("columns.vendor"),
      width: "32%",
      isMobileSummary: true,
      copyValueNormalizer: texts.name,
      // The avatar is hidden from screen readers because the name stands beside it as a link.
      render: (vendor) => (
        <div className="tw:flex tw:items-center tw:gap-3">
          <InlineAvatar
            ariaHidden
            shape="rounded"
            size={40}
            name={texts.name(vendor)}
            imageUrl={asset(vendor.avatarUrl)}
          />
          <div className="tw:min-w-0">
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
              <RowLink to={listingPath(vendor)}>{texts.name(vendor)}</RowLink>
              <VendorBadges vendor={vendor} />
            </div>
            <p className="tw:text-sm tw:text-ink-soft">{vendor.headline}</p>
          </div>
        </div>
      ),
    },
    { key: "type", title: t("columns.type"), render: ({ vendorType }) => t(`vendorType.${vendorType}`) },
    { key: "location", title: t("columns.location"), render: (vendor) => texts.place(vendor) || "—" },
    {
      key: "rating",
      title: t("columns.rating"),
      // Only null means unrated. A rating of 0 would still be drawn as a rating.
      render: (vendor) => (vendor.rating === null ? "—" : <Rating>{texts.rating(vendor)}</Rating>),
    },
    { key: "price", title: t("columns.price"), align: "right", render: texts.price },
  ];
}
