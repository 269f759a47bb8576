/*
 * Reads the interest records of an event or brand as a stream, keeps those that belong to the
 * section, and shows them as a category list beside a table. Rows go from `useStreamedRead`
 * through the section's filter to `Categories`, which holds the chosen category and narrows the
 * table to it. With each batch that arrives, the counts, the bars and the list are worked out
 * anew, while the choice stays in state. Users with the right to advertise also get a row menu
 * that leads to the form for a new ad.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { StreamStatus } from "@/kernel/api/json-stream";
import { useBrands } from "@/kernel/brands/brand-service";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { cn } from "@/kit/cn";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { toWebAddress } from "@/kit/values/web-address";
import { useStreamedRead } from "../streamed-read";
import {
  interestsRead,
  type AudienceInterestRecord,
  type AudienceOwner,
  type AudienceSection,
} from "../audience-service";
import { AudienceState } from "../demographics/AudienceState";
import { shareOf } from "../groups";
import { ALL_CATEGORIES, belongsTo, categoriesOf } from "./interests";

interface AudienceCategoryBrowserProps {
  owner: AudienceOwner;
  section: AudienceSection;
}

/** What the buyers like or stream, by category. The list shows, and grows, while it is still arriving. */
export function AudienceCategoryBrowser({ owner, section }: AudienceCategoryBrowserProps) {
  const { t } = useTranslation(["common", "events"]);
  const read = useStreamedRead(interestsRead(owner, section));
  // Filtered before anything is counted, so the category figures cover just the records of this
  // section. Stays undefined until the first batch, which is not the same as an empty list. The
  // memo keeps the array the same between renders, and the memo of `shown` in `Categories` depends
  // on that.
  const interests = useMemo(() => read.data?.filter(belongsTo[section]), [read.data, section]);
  const type = t(owner.type === "event" ? "audienceTypeEvent" : "audienceTypeBrand");

  // An empty list counts as "none" only at DONE, because the first batches may hold nothing that
  // passes the filter. The alert needs rows to stand above; a failure without rows is left to
  // `AudienceState`. The loading bar counts the records downloaded, not those shown: 1,000 read of
  // which 300 belong here still says 1,000.
  return (
    <>
      {read.data && read.status === StreamStatus.FAILED && (
        <RefreshFailedAlert message={t("events:demographics.interests.incomplete")} onRetry={read.refetch} />
      )}
      <AudienceState
        of={{ ...read, data: interests }}
        loading={<LoadingPanel rows={8} title={t("audienceLoadingStats", { type })} />}
        isEmpty={(rows) => !rows.length && read.status === StreamStatus.DONE}
        empty={
          <EmptyState
            iconName="statistics"
            title={t("events:demographics.interests.none")}
            description={t("events:demographics.interests.noneHint")}
          />
        }
      >
        {(rows) => <Categories interests={rows} isStreaming={section === "streaming"} />}
      </AudienceState>
      {read.status === StreamStatus.DOWNLOADING && (
        <LoadingBar title={t("audienceDownloaded", { count: read.data?.length })} />
      )}
    </>
  );
}

/** Opens a new ad that is aimed at an interest, for those who may advertise for the brand. */
function useCreateAd(): ((interest: string) => void) | undefined {
  const navigate = useNavigate();
  const { user, event, brand: openBrand } = useFrameNavigation().viewer;
  const brands = useBrands().data;
  // For an event the brand is its owner, found in the list of brands. Until that list has loaded
  // there is no brand, and so no menu.
  const brand = event ? brands?.find(({ id }) => id === event.owner.id) : openBrand;
  // Comes after the hooks, which must run on every render. The caller takes undefined as "no row
  // menu".
  if (!brand || !may({ user, brand }, "brand.ads")) return undefined;
  // URLSearchParams escapes the interest, so "Rock & Roll" travels as "Rock+%26+Roll" and its "&"
  // doesn't start another parameter. Without an open event the spread adds nothing.
  return (interest) =>
    void navigate(
      `/brand/${brand.id}/meta-ads/new?${new URLSearchParams({ interest, ...(event && { event: event.id }) })}`,
    );
}

function Categories({ interests, isStreaming }: { interests: AudienceInterestRecord[]; isStreaming: boolean }) {
  const { t } = useTranslation(["common", "events"]);
  const format = useFormat();
  const column = useColumn<AudienceInterestRecord>();
  const createAd = useCreateAd();
  const [category, setCategory] = useState(ALL_CATEGORIES);
  // An empty category is shown as unknown. Just the streaming section can have one, since the
  // filters of the other two demand a category.
  const titleOf = (key: string) =>
    key === ALL_CATEGORIES ? t("audienceAllCategories") : key || t("events:devices.unknown");
  // `value` keeps the raw key, which is compared with the records' category; only the label is
  // changed. The spaces let a long name wrap at its slash: "Musician/Band" becomes "Musician /
  // Band".
  const entries = categoriesOf(interests).map(({ key, count }) => ({
    value: key,
    label: titleOf(key).replaceAll("/", " / "),
    count: format.number(count),
  }));
  const shown = useMemo(
    () => interests.filter((one) => category === ALL_CATEGORIES || one.category === category),
    [interests, category],
  );
  // The largest count among the rows shown is a full bar, so the bars rescale with the category:
  // with counts of 400 and 100 they stand at 100 and 25 per cent. Starting from 0 covers an empty
  // list, for which `shareOf` gives 0.
  const most = shown.reduce((highest, { count }) => Math.max(highest, count), 0);

  const columns: DataTableColumn<AudienceInterestRecord>[] = [
    {
      key: "name",
      title: t("events:demographics.interests.name"),
      width: "minmax(160px, 2fr)",
      sortable: true,
      isMobileSummary: true,
      // A link that yields no web address leaves the plain name.
      render({ name, link }) {
        const address = toWebAddress(link);
        if (!address) return name;
        return (
          <a href={address} target="_blank" rel="noreferrer" title={t("audienceVisitPage")} className="tw:link">
            {name}
          </a>
        );
      },
    },
    {
      key: "category",
      title: t("events:demographics.interests.category"),
      width: "minmax(130px, 1fr)",
      sortable: true,
    },
    column.count("count", t(isStreaming ? "audienceListeners" : "audienceFans"), {
      isMobileSummary: true,
      width: "minmax(160px, 2fr)",
      render: ({ name, count }) => (
        <span className="tw:flex tw:w-full tw:items-center tw:gap-3">
          <ProgressBar value={shareOf(count, most)} ariaLabel={name} hasDotAtZero={false} className="tw:grow" />
          <span className="tw:min-w-12">{format.number(count)}</span>
        </span>
      ),
    }),
    column.count("followers", t("audienceFollowers"), { width: "120px" }),
  ];

  // The select and the card offer the same entries and share one state; the screen's width decides
  // which is visible. The `key` on the table mounts it anew for each category, so that state it
  // holds itself, such as a search, starts over. Row ids are places in `shown`, so they mean
  // nothing across categories.
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:lg:grid-cols-[240px_minmax(0,1fr)]">
      <Select
        className="tw:lg:hidden"
        ariaLabel={t("audienceCategories")}
        options={entries}
        value={entries.find(({ value }) => value === category)}
        formatOptionLabel={({ label, count }) => `${label} (${count})`}
        onChange={(entry) => entry && setCategory(entry.value)}
      />
      <Card
        title={t("audienceCategories")}
        className="tw:max-lg:hidden"
        contentClassName="tw:-mx-2 tw:max-h-140 tw:overflow-y-auto"
      >
        {entries.map(({ value, label, count }) => (
          <button
            key={value}
            type="button"
            aria-pressed={value === category}
            onClick={() => setCategory(value)}
            className={cn(
              "tw:flex tw:w-full tw:justify-between tw:gap-2 tw:rounded-control tw:px-2 tw:py-1.5 tw:text-left tw:-outline-offset-2",
              value === category ? "tw:bg-accent-soft tw:font-medium tw:text-accent-strong" : "tw:hover:bg-hover",
            )}
          >
            {label} <span className="tw:text-ink-soft tw:tabular-nums">{count}</span>
          </button>
        ))}
      </Card>
      <DataTable
        key={category}
        tableHeader={{ title: titleOf(category), isCopyAction: true }}
        columns={columns}
        data={shown}
        getRowId={(_, index) => index}
        initialSort={{ key: "count", direction: "desc" }}
        rowMenu={createAd && (({ name }) => [{ label: t("audienceCreateFacebookAd"), onClick: () => createAd(name) }])}
        isSearchable
        searchColumnKeys={["name"]}
        isPaginationEnabled
        initialPageSize={20}
      />
    </div>
  );
}
