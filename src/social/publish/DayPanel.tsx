/*
 * Shows one day in a drawer, fetching that day's posts itself and taking everything else from its
 * caller. The posts are queried under the same account, event and series filters as the calendar.
 * Key dates and waiting drafts are read out of calendar data that is already loaded, and each open
 * time becomes a button that opens the composer with values filled in. The sources load
 * separately, so posts can show while the calendar is still undefined; the key dates are then left
 * out and the day's total counts as 0.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { shortAccountName, socialAccountOptionLabel } from "../accounts/social-accounts";
import { dayWindow, type OpenTime } from "./calendar-days";
import { toClockTime } from "./composer/composer-values";
import type { PostComposerProps } from "./composer/PostComposer";
import { PostCell, PostStatus, usePostTime } from "./post-cells";
import type { SocialPublishingAccount } from "./publishing-accounts";
import { markersOf, milestoneDetail, type CalendarRequest, type PublishingCalendar } from "./publishing-calendar";
import { nextLookIn, postsQuery } from "./social-post";
import type { PostActions } from "./usePostActions";

/**
 * The panel asks for the first page only. On a day with 35 posts it lists 20 and adds a line
 * giving 20 shown out of 35.
 */
const SHOWN = 20;

interface DayPanelProps {
  day: string;
  brandId: string;
  /**
   * The full list and not just the accounts in view, since posts and open times are matched to
   * their accounts by id.
   */
  accounts: SocialPublishingAccount[];
  /** What the calendar is narrowed to. */
  asked: CalendarRequest;
  /**
   * Undefined until the calendar has data. The drawer can open without it.
   */
  calendar: PublishingCalendar | undefined;
  openTimes: OpenTime[];
  actions: PostActions;
  compose: (composer: Pick<PostComposerProps, "initialValues">) => void;
  onClose: () => void;
}

/** All about one day: its posts, key dates, waiting drafts and open posting times. */
export function DayPanel(props: DayPanelProps) {
  const { day, brandId, asked, calendar, openTimes, accounts, compose, onClose } = props;
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar" });
  const { t: social } = useTranslation("social");
  const format = useFormat();
  return (
    <Drawer
      open
      onClose={onClose}
      title={t("dayPosts", { date: format.day(day) })}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
    >
      <DayPosts {...props} total={calendar?.days.find(({ date }) => date === day)?.total ?? 0} />
      {calendar && <KeyDates brandId={brandId} day={day} calendar={calendar} />}
      {openTimes.length > 0 && (
        <section className="tw:flex tw:flex-col tw:gap-2">
          <h3 className="tw:font-medium">{t("openTimes", { count: openTimes.length })}</h3>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {openTimes.map(({ at, accountId }) => {
              // When no account matches, the button shows the time alone, because the missing
              // label is filtered out before joining. The account id still goes to the composer.
              const account = accounts.find(({ id }) => id === accountId);
              const event = asked.event_id ?? "";
              const series = asked.series_id ?? "";
              // An event wins over a series, and with neither the post is about the brand. With
              // event_id "42" and no series this gives context "event", eventId "42" and an empty
              // seriesId. The const assertion below keeps context from widening to a plain string.
              const context = event ? "event" : series ? "series" : "brand";
              const about = { context, eventId: event, seriesId: series } as const;
              const initialValues = { accountIds: [accountId], scheduledAt: toClockTime(at), ...about };
              return (
                <Button
                  key={`${accountId} ${at}`}
                  variant="tertiary"
                  size="sm"
                  onClick={() => compose({ initialValues })}
                >
                  {[format.moment(at, { timeStyle: "short" }), account && socialAccountOptionLabel(account, social)]
                    .filter(Boolean)
                    .join(" · ")}
                </Button>
              );
            })}
          </div>
        </section>
      )}
    </Drawer>
  );
}

/**
 * The rows come from this component's own query and the total from the calendar, so the two can
 * disagree for a while after a change. The preview line appears only when the total is the larger.
 * A failed refresh keeps the old rows under a warning, whereas a failed first load is left to
 * LoadState.
 */
function DayPosts({ day, brandId, accounts, asked, actions, total }: DayPanelProps & { total: number }) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar" });
  const { t: publishing } = useTranslation("socialPublish");
  const { t: social } = useTranslation("social");
  const { t: common } = useTranslation();
  const timeOf = usePostTime();
  const source = postsQuery(brandId);
  // Filters that are not set become empty strings, so the request has the same keys whatever the
  // calendar is narrowed to. The calendar's own window and time zone are not carried over; the
  // bounds come from dayWindow for this one day.
  const { account_id = "", event_id = "", series_id = "" } = asked;
  const request = { page: 1, pageSize: SHOWN, filters: { account_id, event_id, series_id, ...dayWindow(day) } };
  // Starting with the key of the post list means that invalidating that key by prefix refreshes
  // this query too. The request at the end gives each day and filter combination its own cache
  // entry.
  const posts = useQuery({
    queryKey: [...source.key, "day", request],
    // Passing the signal on lets the query library cancel a request that is no longer wanted, for
    // instance after the drawer closes.
    queryFn: ({ signal }) => source.fetchPage(request, signal),
    // Works like the calendar's polling but hands over the loaded posts themselves, where the
    // calendar has only statuses to offer.
    refetchInterval: (query) => looksAgainAfter(query) || nextLookIn(query.state.data?.rows ?? []),
  });
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      {posts.isError && posts.data && (
        <Callout role="alert" iconName="warning">
          {t("dayRefreshFailed")}
          <Button variant="tertiary" size="sm" onClick={() => void posts.refetch()}>
            {common("tryAgain")}
          </Button>
        </Callout>
      )}
      <LoadState
        of={posts}
        failedTitle={t("dayLoadFailed")}
        isEmpty={({ rows }) => !rows.length}
        empty={<p className="tw:text-ink-soft">{t("noPosts")}</p>}
      >
        {({ rows }) => (
          <>
            {total > rows.length && (
              <p className="tw:text-sm tw:text-ink-soft">{t("previewCount", { shown: rows.length, total })}</p>
            )}
            <ul className="tw:flex tw:flex-col">
              {rows.map((post) => {
                // Not every post has a next step. Without one the button is left out and the row
                // menu is all that remains.
                const step = actions.nextStepOf(post);
                // A post can name an account that is not in the list. The row then shows the
                // accountGone text in place of a name.
                const account = accounts.find(({ id }) => id === post.accountId);
                return (
                  <li
                    key={post.id}
                    className="tw:flex tw:items-start tw:gap-3 tw:border-line tw:py-3 tw:not-first:border-t"
                  >
                    <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:items-start tw:gap-2">
                      <PostCell post={post} shown={rows} accounts={accounts} />
                      <p className="tw:ml-15 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
                        <PostStatus post={post} />
                        {[
                          account ? shortAccountName(account, social) : publishing("composer.accountGone"),
                          timeOf(post, actions.canRetry(post)),
                        ].join(" · ")}
                      </p>
                      {step && (
                        <Button variant="tertiary" size="sm" className="tw:ml-15" onClick={step.onClick}>
                          {step.label}
                        </Button>
                      )}
                    </div>
                    <RowMenu actions={actions.menuOf(post)} name={post.payload.caption} />
                  </li>
                );
              })}
            </ul>
          </>
        )}
      </LoadState>
    </section>
  );
}

/**
 * Events and milestones are brought into one shape of title and detail and listed together, events
 * first. Drafts have a section of their own because each carries a button. A section with no
 * entries is left out, so a day without markers renders nothing here.
 */
function KeyDates({ brandId, day, calendar }: { brandId: string; day: string; calendar: PublishingCalendar }) {
  const { t: texts } = useTranslation("socialPublish");
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar.markers" });
  const format = useFormat();
  const { events, milestones, suggestedPosts } = markersOf(calendar, day);
  // Maps milestones to text keys. Any other milestone falls back to "soldOut" below, in the same
  // way that the calendar falls back to one icon for them.
  const titles: Record<string, string> = { on_sale: "onSale", last_chance: "lastChance" };
  // Event times are given in the event's own time zone, or in UTC when it has none, so they need
  // not match the viewer's clock.
  const dates = [
    ...events.map(({ name, startsAt, timeZone, soldOut }) => ({
      title: name || t("untitledEvent"),
      detail: t(soldOut ? "eventTimeSoldOut" : "eventTime", {
        time: format.moment(startsAt, { timeStyle: "short", timeZone: timeZone || "UTC" }),
      }),
    })),
    ...milestones.map((milestone) => ({
      title: t(titles[milestone.milestone] ?? "soldOut", { event: milestone.eventName || t("untitledEvent") }),
      detail: milestoneDetail(milestone, texts, format),
    })),
  ];
  return (
    <>
      {dates.length > 0 && (
        <section className="tw:flex tw:flex-col tw:gap-2">
          <h3 className="tw:font-medium">{t("keyDatesTitle")}</h3>
          {dates.map(({ title, detail }) => (
            <div key={`${title} ${detail}`}>
              <p>{title}</p>
              <p className="tw:text-sm tw:text-ink-soft">{detail}</p>
            </div>
          ))}
        </section>
      )}
      {suggestedPosts.length > 0 && (
        <section className="tw:flex tw:flex-col tw:gap-2">
          <h3 className="tw:font-medium">{t("draftsTitle", { count: suggestedPosts.length })}</h3>
          {suggestedPosts.map(({ id, caption, eventName, scheduledAt }) => {
            // Worked out once because either sentence below needs it, with or without an event
            // name. The button beside it leads to the brand's assistant page, not to the single
            // draft, since the path holds nothing but the brand id.
            const time = format.moment(scheduledAt);
            return (
              <div key={id} className="tw:flex tw:items-center tw:justify-between tw:gap-3">
                <div className="tw:min-w-0">
                  <p className="tw:truncate">{caption || t("untitledDraft")}</p>
                  <p className="tw:text-sm tw:text-ink-soft">
                    {eventName ? t("draftForEvent", { event: eventName, time }) : t("draftAt", { time })}
                  </p>
                </div>
                <Button
                  as={Link}
                  to={`/brand/${brandId}/social/assistant`}
                  variant="tertiary"
                  size="sm"
                  className="tw:shrink-0"
                >
                  {t("review")}
                </Button>
              </div>
            );
          })}
        </section>
      )}
    </>
  );
}
