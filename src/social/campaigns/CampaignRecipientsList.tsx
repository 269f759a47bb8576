/*
 * Lists the conversions a campaign brought in, 25 at a time, with states for loading, failure and
 * no results. The two exported helpers turn a conversion's value and date into text; they take the
 * locale as an argument and use no hooks, so they can be called outside a component.
 */
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { getFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { conversionsQuery, type CampaignConversion } from "./campaign";

interface CampaignRecipientsListProps {
  brandId: string;
  campaignId: number;
  locale: string;
}

/**
 * Each conversion type needs an entry here, because the row looks its badge up by type.
 */
const TYPE_LOOKS = { click: "silver", registration: "orin", purchase: "success" } as const;

/** "" where it isn't known. */
export function conversionValue(
  { valueAmount, currency }: Pick<CampaignConversion, "valueAmount" | "currency">,
  locale: string,
): string {
  // Compared with null so that an amount of 0 is still shown.
  if (valueAmount === null || !currency) return "";
  const format = getFormat(locale);
  // A three-letter code in either case is formatted as money, from minor units: 12.50 EUR goes in
  // as 1250. Any other unit is put after the number, so 300 with "points" reads "300 points".
  return /^[a-z]{3}$/i.test(currency)
    ? format.money(decimalToMinor(valueAmount, currency), currency)
    : `${format.number(valueAmount)} ${currency}`;
}

/**
 * Leaves out the year, and passes "" as the fallback so that a row's note can stay empty.
 */
export const conversionDay = (occurredAt: string, locale: string): string =>
  getFormat(locale).day(occurredAt, { day: "numeric", month: "short", fallback: "" });

/** Who has done something with the link, and what. */
export function CampaignRecipientsList({ brandId, campaignId, locale }: CampaignRecipientsListProps) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "recipients" });
  // The prefix gives this list names of its own, as the page's campaign table is there at the same
  // time.
  const conversions = useShowMore(conversionsQuery(brandId, campaignId), { prefix: "recipients_", pageSize: 25 });
  // Both can be set at once: after a failed refresh, the alert stands above the rows already
  // loaded. The empty text needs the absence of an error, since a failure doesn't prove that
  // nobody has reacted.
  const { data, isError } = conversions;
  return (
    <section aria-label={t("title")} className="tw:flex tw:flex-col tw:gap-3">
      <SectionHeader title={t("title")} level={3} />
      {isError && (
        <Callout role="alert" iconName="error-circle">
          <p>{t("error")}</p>
          <Button
            variant="tertiary"
            size="sm"
            isLoading={conversions.isFetching}
            onClick={() => void conversions.refetch()}
          >
            {t("retry")}
          </Button>
        </Callout>
      )}
      {!data && !isError && <LoadingPanel rows={3} />}
      {data?.length === 0 && !isError && <EmptyState title={t("emptyTitle")} description={t("emptyBody")} />}
      {!!data?.length && (
        <RecordList>
          {data.map((each) => (
            <RecordRow
              key={each.id}
              title={each.fanUsername ? `@${each.fanUsername}` : each.fanName || t("unknownFan")}
              notes={conversionDay(each.occurredAt, locale)}
            >
              <span className="tw:tabular-nums">{conversionValue(each, locale)}</span>
              <Badge size="small" variant={TYPE_LOOKS[each.conversionType]} text={t(`types.${each.conversionType}`)} />
            </RecordRow>
          ))}
        </RecordList>
      )}
      <ShowMoreButton of={conversions} label={t(conversions.isLoadingMore ? "loadingMore" : "loadMore")} />
    </section>
  );
}
