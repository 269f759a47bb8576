/*
 * Lays out one event's report: headline figures, sales by source, posts, conversation and
 * outreach. It fetches nothing and works from the report it is given, with the time of reading
 * printed beside the event's date. The money formatter is made once here and handed down, so that
 * amounts read alike in the headlines, the table and the outreach cards. Translation keys are
 * built from the names of the figures, which ties those names to the texts.
 */
import type { Ref } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { camelCase } from "@/kit/values/camel-case";
import { capitalised } from "@/kit/values/capitalised";
import type { PostSales } from "../posts/post-sales";
import type { SocialEventReport } from "./event-report";
import { SentimentSplit } from "./SentimentSplit";
import { TopPostsTable } from "./TopPostsTable";
import "./event-report-print.css";

interface EventReportProps {
  /**
   * Set on the article, which gives the caller the report's element without what surrounds it.
   */
  ref: Ref<HTMLElement>;
  report: SocialEventReport;
  /** When its figures were read. */
  asOf: number;
}

/** What social media has done for one event, on screen and on paper. */
export function EventReport({ ref, report, asOf }: EventReportProps) {
  const { t } = useTranslation("socialEventReport");
  const format = useFormat();
  const { event, posts, conversation, sales } = report;
  // An amount without a currency is written as a plain number, since no symbol or number of digits
  // is known. In that case a revenue of 0 is passed on as null; with a currency, 0 is formatted as
  // money like other amounts.
  const money = ({ revenue, currency, currencyExponent: digits }: PostSales) =>
    currency ? format.money(revenue, currency, { digits }) : format.number(revenue || null);
  // Turns figures into strip items in the order they are written. The key doubles as the end of
  // the text key: reach in the group "posts" is labelled by "posts.reach", so a new figure needs a
  // text of that name.
  const counted = (figures: Record<string, number>, group: string) =>
    Object.entries(figures).map(([key, value]) => ({
      key,
      label: t(`${group}.${key}`),
      value: format.number(value),
    }));
  // The sales card is left out when there are no sources, whereas the conversation card stays and
  // says that it is unavailable. Under the posts, a truncated count takes precedence as caption;
  // otherwise a note appears when insights are partial, say for 8 of 10 posts, and none when they
  // cover all 10.
  return (
    <article ref={ref} className="social-event-report tw:flex tw:flex-col tw:gap-4 tw:md:gap-5">
      <p className="social-event-report__print-note">{t("print.note")}</p>
      <header>
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <SectionTitle title={event.name} />
          <StatusBadge size="small" status={event.state} texts="socialEventReport:states" />
        </div>
        <p className="tw:text-sm tw:text-ink-soft">
          {format.moment(event.startsAt, { timeZone: event.timezone ?? undefined })} ·{" "}
          {t("asOf", { time: format.moment(asOf) })}
        </p>
      </header>
      <StatStrip
        ariaLabel={t("headlines.title")}
        items={[
          { key: "tickets", iconName: "ticket", label: t("headlines.tickets"), value: format.number(sales.tickets) },
          { key: "revenue", iconName: "money", label: t("headlines.revenue"), value: money(sales) },
          { key: "reach", iconName: "eye", label: t("headlines.reach"), value: format.number(posts.reach) },
          { key: "posts", iconName: "image", label: t("headlines.posts"), value: format.number(posts.published) },
        ]}
      />
      {Object.keys(sales.bySource).length > 0 && (
        <Card title={t("sales.title")}>
          <SalesBySource sales={sales} money={money} />
        </Card>
      )}
      <Card title={t("posts.title")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <StatStrip
          items={counted({ reach: posts.reach, impressions: posts.impressions, engagement: posts.engagement }, "posts")}
          caption={
            posts.truncated
              ? t("posts.truncated", { count: posts.published, formatted: format.number(posts.published) })
              : posts.postsWithInsights < posts.published &&
                t("posts.partial", { known: posts.postsWithInsights, all: posts.published })
          }
        />
        <TopPostsTable posts={posts.top} />
      </Card>
      <Card title={t("conversation.title")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        {conversation.available ? (
          <>
            <StatStrip
              items={counted(
                {
                  comments: conversation.comments,
                  messages: conversation.messages,
                  mentions: conversation.mentions,
                },
                "conversation",
              )}
            />
            <SentimentSplit counts={conversation.sentiment} />
          </>
        ) : (
          <EmptyState iconName="lock" description={t("conversation.unavailable")} />
        )}
      </Card>
      <Outreach outreach={report.outreach} money={money} />
    </article>
  );
}

interface SalesBySourceProps {
  sales: SocialEventReport["sales"];
  /**
   * Also used to render the revenue cells, so rows and total are written the same way.
   */
  money: (sales: PostSales) => string;
}

function SalesBySource({ sales, money }: SalesBySourceProps) {
  const { t, i18n } = useTranslation("socialEventReport", { keyPrefix: "sales" });
  const format = useFormat();
  const column = useColumn<PostSales & { source: string }>();
  // Shared by the three figure columns; the rows stay in the order in which bySource lists them.
  const own = { sortable: false };
  // Sources come from the data, so one may turn up that has no text yet. It is then named after
  // itself: "door_list" loses its underscore and is capitalised.
  function nameOf(source: string): string {
    const key = `sources.${camelCase(source)}`;
    // exists is asked on i18n itself, which knows nothing of the keyPrefix given to t, so
    // namespace and prefix are spelled out here and left out in the call to t.
    return i18n.exists(`socialEventReport:sales.${key}`) ? t(key) : capitalised(source.replaceAll("_", " "));
  }
  // Keyed by column, as the footer looks its text up by the column's key; a column added below
  // needs an entry here to have a total. The figures are those of the sales as a whole and are not
  // added up from the rows.
  const totals: Record<string, string> = {
    source: t("total"),
    tickets: format.number(sales.tickets),
    orders: format.number(sales.orders),
    revenue: money(sales),
  };
  return (
    <DataTable
      isNestedTable
      aria-label={t("title")}
      data={Object.entries(sales.bySource).map(([source, figures]) => ({ source, ...figures }))}
      getRowId={({ source }) => source}
      columns={[
        {
          key: "source",
          title: t("source"),
          width: "minmax(140px, 2fr)",
          // Only the display is translated; the row's id remains the raw source, which is unique
          // as a key of bySource.
          render: ({ source }) => nameOf(source),
        },
        column.count("tickets", t("tickets"), { ...own, isMobileSummary: true }),
        column.count("orders", t("orders"), own),
        column.money("revenue", t("revenue"), { ...own, isMobileSummary: true, render: money }),
      ]}
      footer={({ key }) => totals[key]}
    />
  );
}

interface OutreachProps {
  outreach: SocialEventReport["outreach"];
  money: (sales: PostSales) => string;
}

/** What fans were sent about the event, and what came of it. */
function Outreach({ outreach, money }: OutreachProps) {
  const { t } = useTranslation("socialEventReport", { keyPrefix: "outreach" });
  const format = useFormat();
  const { autoReplies, presale, fanMessages } = outreach;
  // Brings three differently shaped records into one form. figures picks the counts peculiar to a
  // kind, while sales keeps the whole record for the tickets and revenue they have in common. The
  // keys are also text keys: presale and invited lead to "presale.invited".
  const kinds = {
    autoReplies: { sales: autoReplies, figures: { flows: autoReplies.flows, dmsSent: autoReplies.dmsSent } },
    presale: {
      sales: presale,
      figures: { signups: presale.signups, invited: presale.invited, purchased: presale.purchased },
    },
    fanMessages: { sales: fanMessages, figures: { campaigns: fanMessages.campaigns, dmsSent: fanMessages.dmsSent } },
  };
  // One card for each kind, in the order above: first its own counts, then tickets and revenue, so
  // that the cards end alike and can be compared.
  return (
    <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:md:gap-5 tw:lg:grid-cols-3">
      {Object.entries(kinds).map(([kind, { sales, figures }]) => (
        <Card key={kind} title={t(`${kind}.title`)}>
          <DefinitionList layout="rows">
            {Object.entries(figures).map(([name, figure]) => (
              <DefinitionItem key={name} label={t(`${kind}.${name}`)}>
                {format.number(figure)}
              </DefinitionItem>
            ))}
            <DefinitionItem label={t("tickets")}>{format.number(sales.tickets)}</DefinitionItem>
            <DefinitionItem label={t("revenue")}>{money(sales)}</DefinitionItem>
          </DefinitionList>
        </Card>
      ))}
    </div>
  );
}
