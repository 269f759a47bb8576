/*
 * Lists the crawled pages of one website source and lets the organiser include a page, exclude it
 * or leave it to the automatic choice. The dialog owns the query and the switch for dropped pages,
 * sorts the answer and gives each page a card. A card sends its own decision and names the brand's
 * sources path as what to refresh, so the badges follow the server's verdict and not the click.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { ChevronDown } from "lucide-react";
import { memo, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { conciergeCrawlReviewWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { shortPageAddress } from "../addresses";
import { crawledPagesQuery, sourcesPath, type CrawledPage, type PageDecision } from "./external-sources";
import { OutsideLink, ReadContent } from "./source-parts";

const { anchors } = conciergeCrawlReviewWalkthrough;

/**
 * Each key is both the decision sent to the server and an option of the switch, shown in the order
 * written here. A new decision therefore needs its label and its toast in the same entry.
 */
const DECISIONS = {
  include: { label: "decisionInclude", toast: "toastIncluded" },
  exclude: { label: "decisionExclude", toast: "toastExcluded" },
  auto: { label: "decisionAuto", toast: "toastAuto" },
};

interface OfSource {
  brandId: string;
  sourceId: string;
}

/** The pages found on a website, where the organiser overrules which of them the concierge answers from. */
export function CrawlReviewDialog({ brandId, sourceId, onClose }: OfSource & { onClose: () => void }) {
  const { t, i18n } = useTranslation("concierge", { keyPrefix: "crawlReview" });
  const [showsDropped, setShowsDropped] = useState(false);
  // The switch is part of the query, so turning it asks for another list. Keeping the previous
  // data leaves the old list on screen until the new one arrives, where the dialog would otherwise
  // fall back to its loading state.
  const crawl = useQuery({ ...crawledPagesQuery(brandId, sourceId, showsDropped), placeholderData: keepPreviousData });
  // The counts and the decision switch that the walkthrough points at are rendered only from an
  // answer, so it waits until the query is no longer pending.
  useWalkthrough(conciergeCrawlReviewWalkthrough, { enabled: !crawl.isPending });

  // Numeric collation puts "Page 2" before "Page 10", which a plain string comparison would turn
  // round. `compare` is bound to its collator, so it can be taken out and passed about.
  const { compare } = new Intl.Collator(i18n.language, { numeric: true });
  // For a kept `b` and an unkept `a` the subtraction gives 1 - 0 = 1, which moves `a` behind. Two
  // pages with the same verdict give 0, and the title decides, or the full address where there is
  // no title.
  const keptFirst = (a: CrawledPage, b: CrawledPage) =>
    Number(b.effectiveUseful) - Number(a.effectiveUseful) || compare(a.title || a.url, b.title || b.url);

  // `toSorted` copies the pages, because the array belongs to the query's cache and must not be
  // reordered in place. `isFirst` is worked out after sorting, so the walkthrough's anchor sits on
  // the top card alone. An empty list has its own wording while the crawl is still active, since
  // pages may yet come.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("title")}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("done")}</Button>}
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p data-walkthrough={anchors.intro} className="tw:text-ink-soft">
          {t("intro")}
        </p>
        {crawl.data?.isActive && (
          <Callout iconName="info">
            <output>{crawl.data.isSelecting ? t("selecting") : t("crawling")}</output>
          </Callout>
        )}
        <LoadState of={crawl} failedTitle={t("loadError")}>
          {({ pages, kept, total, isActive }) => (
            <>
              <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
                <p data-walkthrough={anchors.counts} className="tw:font-medium">
                  {t("keptOfTotal", { kept, total })}
                </p>
                <SwitchField
                  label={t("showDropped")}
                  checked={showsDropped}
                  onChange={(_, isOn) => setShowsDropped(isOn)}
                />
              </div>
              {!pages.length && (
                <p className="tw:py-8 tw:text-center tw:text-ink-soft">{isActive ? t("emptyCrawling") : t("empty")}</p>
              )}
              <ul className="tw:flex tw:flex-col tw:gap-2">
                {pages.toSorted(keptFirst).map((page, index) => (
                  <CrawledPageCard
                    key={page.id}
                    brandId={brandId}
                    sourceId={sourceId}
                    page={page}
                    isFirst={index === 0}
                  />
                ))}
              </ul>
            </>
          )}
        </LoadState>
      </div>
    </BaseModal>
  );
}

/**
 * Memoised so that a new render of the dialog skips the cards whose props are unchanged. That
 * rests on plain props: an inline callback or object passed in here would undo it.
 */
const CrawledPageCard = memo(function CrawledPageCard(props: OfSource & { page: CrawledPage; isFirst: boolean }) {
  const { brandId, sourceId, page, isFirst } = props;
  const { t } = useTranslation("concierge", { keyPrefix: "crawlReview" });
  const [isOpen, setOpen] = useState(false);
  const path = sourcesPath(brandId);
  // One write per card, so deciding on one page disables only that card's options.
  const decide = useWrite({
    write: (decision: PageDecision, attempt) =>
      apiClient.put(`${path}/${sourceId}/pages/${page.id}`, { decision }, attempt),
    refreshes: { path },
    // The toast follows the decision that was sent: "exclude" gives `toastExcluded`.
    success: (_, decision) => t(DECISIONS[decision].toast),
    failure: t("toastDecisionError"),
  });

  // The order of the checks matters: the second one relies on the first having dealt with pages
  // that have content.
  function state() {
    if (page.effectiveUseful && page.hasContent) return <Badge variant="success" text={t("inUse")} />;
    // A page that is kept but has no content yet counts as being prepared. With the status "empty"
    // there is nothing to wait for, so it falls through to "not in use" although it is kept.
    if (page.effectiveUseful && page.status !== "empty") return <Badge variant="tertiary" text={t("preparing")} />;
    return <Badge variant="silver" text={t("notInUse")} />;
  }

  const name = page.title || shortPageAddress(page.url);
  // While a write runs the switch shows the pending decision, and afterwards the one in the page's
  // record. Choosing the decision already on record sends nothing. The text is tied to
  // `cachedContent` as well as to `isOpen`, so an opened card shows no empty block if a refresh
  // brings the page back without its text.
  return (
    <li
      aria-label={name}
      className={cn(
        "tw:flex tw:flex-col tw:gap-1.5 tw:rounded-control tw:border tw:border-line tw:p-3",
        !page.isActive && "tw:bg-canvas tw:text-ink-soft",
      )}
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <span className="tw:truncate tw:font-medium">{name}</span>
        {page.aiCategory && <Badge variant="orin" text={t(`category.${page.aiCategory}`)} />}
        {state()}
        {!page.isActive && <Badge variant="silver" text={t("dropped")} />}
      </div>
      <p className="tw:text-sm">
        <OutsideLink to={page.url}>{page.url}</OutsideLink>
      </p>
      {page.aiReason && <p className="tw:text-sm tw:text-ink-soft">{page.aiReason}</p>}
      <div className="tw:mt-1 tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <SegmentedSwitch
          size="small"
          isAutoWidth
          ariaLabel={name}
          walkthroughId={isFirst ? anchors.decision : undefined}
          options={(Object.keys(DECISIONS) as PageDecision[]).map((value) => ({
            value,
            label: t(DECISIONS[value].label),
            disabled: decide.isPending,
          }))}
          value={decide.pendingInput ?? page.operatorDecision}
          onChange={(decision) => decision !== page.operatorDecision && decide.start(decision)}
        />
        {page.hasContent && page.cachedContent && (
          <Button
            variant="ghost"
            size="xs"
            aria-expanded={isOpen}
            endIcon={<ChevronDown size={14} className={cn("tw:transition-[rotate]", isOpen && "tw:rotate-180")} />}
            onClick={() => setOpen(!isOpen)}
          >
            {t("viewContent")}
          </Button>
        )}
      </div>
      {isOpen && page.cachedContent && <ReadContent>{page.cachedContent}</ReadContent>}
    </li>
  );
});
