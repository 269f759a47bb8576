/*
 * Opens a drawer with one post's results: figures, their course over time, a written summary and
 * the top comments. A single query feeds all of it and is polled while the summary is being
 * refreshed, so the figures can be read before the text is ready. The drawer picks between
 * results, unavailable, loading and failure, and the parts below it only display what they are
 * handed. A timeout of the polling travels down to the summary, whose retry button leads back up
 * to the polling hook.
 */
import { useTranslation } from "react-i18next";
import { labelled } from "@/kit/values/labelled";
import { failureStatus } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { Button } from "@/kit/actions/Button";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { Drawer } from "@/kit/dialogs/Drawer";
import { StatStrip } from "@/kit/display/StatStrip";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { FocusedItemUnavailable } from "../frame/focused-item";
import { MediaPicture } from "../posts/MediaPicture";
import { PostSalesLine } from "../posts/PostSalesLine";
import { SentimentBadge } from "../accounts/SocialBadges";
import { PostLink } from "./MediaCard";
import { postAnalyticsQuery, type PostAnalytics, type PostIntelligence } from "./post-insights";
import { SentimentSplit } from "./SentimentSplit";

/** A post's results, which ask again while the server still writes its summary. */
function usePostAnalytics(brandId: string, mediaId: number | null) {
  // Polling hinges on `isRefreshing` alone. A post without intelligence counts as not busy, so it
  // is loaded without repeated asking. The 0 stands in for a missing id and is never requested, as
  // `enabled` is false then.
  const { hasTimedOut, keepWaiting, ...query } = usePolledQuery(
    { ...postAnalyticsQuery(brandId, mediaId ?? 0), enabled: !!brandId && !!mediaId },
    { isBusy: ({ intelligence }) => !!intelligence?.isRefreshing },
  );
  // The polling's own names are replaced by ones that say what is waited for, since the rest of
  // the result is an ordinary query and its `error` and `refetch` concern the whole post.
  return { ...query, intelligencePollingTimedOut: hasTimedOut, retryIntelligence: keepWaiting };
}

interface PostDetailDrawerProps {
  brandId: string;
  /** Null closes it. */
  mediaId: number | null;
  onClose: () => void;
}

export function PostDetailDrawer({ brandId, mediaId, onClose }: PostDetailDrawerProps) {
  const { t } = useTranslation("socialPosts");
  const analytics = usePostAnalytics(brandId, mediaId);
  const { data, isFetching, refetch } = analytics;
  // The order of the cases matters. Data comes first, so results already loaded stay visible if a
  // later poll fails. A 404 is told apart next, because trying again wouldn't help there, and only
  // what remains is offered a retry.
  return (
    <Drawer
      open={mediaId !== null}
      title={t("detail.title")}
      closeLabel={t("detail.close")}
      onClose={onClose}
      headerActions={<PostLink address={data?.media.permalink}>{t("detail.viewOnPlatform")}</PostLink>}
      panelClassName="tw:w-[min(96vw,800px)]"
      isBodyTabStop
      className="tw:flex tw:flex-col tw:gap-6"
    >
      {data ? (
        <PostDetail
          analytics={data}
          hasTimedOut={analytics.intelligencePollingTimedOut}
          onRetry={analytics.retryIntelligence}
        />
      ) : failureStatus(analytics.error) === 404 ? (
        <FocusedItemUnavailable onBack={onClose} />
      ) : isFetching && !analytics.isError ? (
        <LoadingPanel rows={6} />
      ) : (
        <EmptyState
          role="alert"
          title={t("errors.loadFailedTitle")}
          description={t("errors.loadFailedBody")}
          actions={
            <Button variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
              {t("errors.retry")}
            </Button>
          }
        />
      )}
    </Drawer>
  );
}

interface SummaryProps {
  /** The page has stopped waiting for the summary. */
  hasTimedOut: boolean;
  /**
   * Resumes the wait for the summary. This differs from the button in the drawer's failure state,
   * which fetches the post again through `refetch`.
   */
  onRetry: () => void;
}

/**
 * `summary` gathers the timeout flag and the retry callback, which this component doesn't use
 * itself but passes on to Summary.
 */
function PostDetail({ analytics, ...summary }: SummaryProps & { analytics: PostAnalytics }) {
  const { t } = useTranslation("socialPosts");
  const format = useFormat();
  const { media, metrics, metricsSeries, engagementRate, hotnessScore, sentiment, topComments, intelligence, sales } =
    analytics;
  // Pairs of key and formatted value, shown in this order. The key also selects the label under
  // `metrics.`, so a figure added here needs a text of the same name. The `as const` keeps the
  // keys as literals instead of widening them to string.
  const figures = [
    ...(["reach", "views", "likes", "comments"] as const).map((key) => [key, format.number(metrics[key])] as const),
    ["engagementRate", format.percent(engagementRate)] as const,
    ["hotness", format.number(hotnessScore)] as const,
  ];
  // Some parts depend on the data: the chart needs at least two days, as a single point shows no
  // course, the summary needs an intelligence record, and the sentiment split appears only
  // together with comments.
  return (
    <>
      <header className="tw:flex tw:items-start tw:gap-4">
        <MediaPicture from={[media.thumbnailUrl, media.mediaUrl]} className="tw:size-24 tw:shrink-0" />
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
          <p className="tw:whitespace-pre-line tw:wrap-anywhere">{media.caption || t("noCaption")}</p>
          <p className="tw:text-sm tw:text-ink-soft" title={format.moment(media.postedAt)}>
            {labelled(t("columns.posted"), format.relative(media.postedAt))}
          </p>
          <PostSalesLine sales={sales} />
        </div>
      </header>
      <StatStrip
        ariaLabel={t("detail.results")}
        items={figures.map(([key, value]) => ({ key, label: t(`metrics.${key}`), value }))}
      />
      {metricsSeries.length > 1 && (
        <section className="tw:flex tw:flex-col tw:gap-3">
          <SectionTitle level={3} title={t("detail.overTime")} />
          <SeriesChart
            height={200}
            data={metricsSeries}
            xKey="date"
            series={[
              { key: "reach", name: t("metrics.reach") },
              { key: "views", name: t("metrics.views") },
            ]}
            formatLabel={(date) => format.day(date, { day: "numeric", month: "short" })}
          />
        </section>
      )}
      {intelligence && <Summary intelligence={intelligence} {...summary} />}
      <section className="tw:flex tw:flex-col tw:gap-3">
        <SectionTitle level={3} title={t("detail.topComments")} />
        {topComments.length ? (
          <>
            <SentimentSplit counts={sentiment} />
            <TopComments comments={topComments} />
          </>
        ) : (
          <p className="tw:text-ink-soft">{t("detail.noComments")}</p>
        )}
      </section>
    </>
  );
}

function Summary({ intelligence, hasTimedOut, onRetry }: SummaryProps & { intelligence: PostIntelligence }) {
  const { t } = useTranslation("socialPosts", { keyPrefix: "detail.summary" });
  const format = useFormat();
  const { status, isRefreshing, postSummary, commentThreadSummary, generatedAt, sampledComments } = intelligence;
  // A timeout counts as stuck even while the server still reports refreshing. A failed status
  // doesn't count if a new attempt is under way: "failed" with `isRefreshing` true shows the
  // writing panel, and the warning comes once that attempt ends without success. Text from an
  // earlier run stays above in either case.
  const isStuck = hasTimedOut || (status === "failed" && !isRefreshing);
  return (
    <section className="tw:flex tw:flex-col tw:gap-2">
      <SectionTitle level={3} title={t("title")} />
      {postSummary && <p className="tw:whitespace-pre-line">{postSummary}</p>}
      {commentThreadSummary && <p className="tw:whitespace-pre-line">{commentThreadSummary}</p>}
      {generatedAt && (
        <p className="tw:text-xs tw:text-ink-faint">
          {t("basis", { count: sampledComments, time: format.relative(generatedAt) })}
        </p>
      )}
      {isStuck ? (
        <Callout iconName="warning">
          {t(hasTimedOut ? "timedOut" : "failed")}
          <Button variant="tertiary" size="sm" onClick={onRetry}>
            {t("retry")}
          </Button>
        </Callout>
      ) : (
        isRefreshing && <LoadingPanel rows={1} title={t("writing")} />
      )}
    </section>
  );
}

function TopComments({ comments }: { comments: PostAnalytics["topComments"] }) {
  const { t } = useTranslation("socialPosts", { keyPrefix: "detail" });
  const format = useFormat();
  // The translation needs both values: the plain number selects the plural form, and the formatted
  // one is meant for display. With 1 the singular is chosen, with 1200 the plural, whatever
  // separators the locale puts in.
  const counted = (count: number) => ({ count, formattedCount: format.number(count) });
  // Rows are keyed by their place, which suffices because they hold no state of their own. A
  // comment without a username gets a general name instead of a bare "@", and replies are
  // mentioned only when there are some, while likes are shown even at zero.
  return (
    <ul className="tw:divide-y tw:divide-line">
      {comments.map(({ username, text, sentiment, likeCount, replyCount, commentedAt }, place) => (
        <li key={place} className="tw:flex tw:flex-col tw:gap-1 tw:py-3">
          <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
            <span className="tw:font-medium">{username ? `@${username}` : t("unknownFan")}</span>
            <SentimentBadge sentiment={sentiment} />
          </p>
          <p className="tw:whitespace-pre-line tw:wrap-anywhere">{text}</p>
          <p className="tw:flex tw:flex-wrap tw:gap-x-3 tw:text-sm tw:text-ink-soft">
            <span>{t("likesCount", counted(likeCount))}</span>
            {replyCount > 0 && <span>{t("repliesCount", counted(replyCount))}</span>}
            <span>{format.relative(commentedAt)}</span>
          </p>
        </li>
      ))}
    </ul>
  );
}
