/*
 * Draws a month of social posts for one brand, narrowed by filters that live in the page address.
 * The address is read into an account, a context and an id, and these shape one request that
 * drives the calendar query. A second set of queries, one per account in view with a posting
 * schedule, supplies the open posting times. Both results meet in each day cell and again in the
 * day panel, which opens for the day held in local state. While an event or series context has no
 * id yet, the calendar query is switched off and a prompt takes the place of the grid.
 */
import { keepPreviousData, useQueries, useQuery } from "@tanstack/react-query";
import { CalendarDays, Hourglass, PencilLine, Ticket, TicketX, type LucideIcon } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { seriesSource } from "@/events/SeriesField";
import { useFormat } from "@/kernel/format/useFormat";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { EntryCalendar, useCalendarPeriod } from "@/kit/calendar/EntryCalendar";
import { cn } from "@/kit/cn";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { EventUpdateBanner } from "../updates/EventUpdateBanner";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { DayPanel } from "./DayPanel";
import { dayWindow, gapAhead, openTimesOn } from "./calendar-days";
import { postingScheduleQuery } from "./posting-times";
import type { SocialPublishingAccount } from "./publishing-accounts";
import {
  countPosts,
  markersOf,
  markSummary,
  publishingCalendarQuery,
  type PublishingCalendar,
} from "./publishing-calendar";
import type { PostComposerProps } from "./composer/PostComposer";
import { nextLookIn } from "./social-post";
import type { PostActions } from "./usePostActions";

/**
 * The order here is the order of the options in the select. The last two values double as
 * parameter prefixes: "event" reads and sends event_id, "series" does the same with series_id. A
 * new value therefore needs a matching parameter, a label under filters and a picker of its own.
 */
const CONTEXTS = ["all", "event", "series"] as const;

interface CalendarTabProps {
  brandId: string;
  accounts: SocialPublishingAccount[];
  actions: PostActions;
  /**
   * Handed straight on to DayPanel, which calls it when an open posting time is picked.
   */
  compose: (composer: Pick<PostComposerProps, "initialValues">) => void;
}

/**
 * Gives nextLookIn one entry per status with a non-zero count, not one per post: counts of 3, 0
 * and 1 for three statuses give two entries. The counts carry no times, so scheduledAt is null and
 * only the statuses can speed up or stop the polling.
 */
const statesIn = (counts: Record<string, number>) =>
  Object.keys(counts).flatMap((status) => (counts[status] ? { status, scheduledAt: null } : []));

/** The account and the event or series that the calendar is about, out of the address. */
function useCalendarFilters(accounts: SocialPublishingAccount[]) {
  const [address, setAddress] = useSearchParams();
  // Merges the given values into the address: an empty string removes its parameter and unnamed
  // parameters stay. Going back to "all" thus drops context but leaves event_id, so choosing the
  // event context again brings back the earlier pick. Replacing the history entry keeps the Back
  // button from stepping through each filter change.
  const change = (values: Record<string, string>) =>
    setAddress(
      (now) => {
        for (const [name, value] of Object.entries(values))
          if (value) now.set(name, value);
          else now.delete(name);
        return now;
      },
      { replace: true },
    );
  // A missing parameter becomes 0 and text that is no number becomes NaN. Both are falsy, so both
  // end as null, which stands for all accounts.
  const accountId = Number(address.get("account_id")) || null;
  const inView = accountId ? accounts.filter(({ id }) => id === accountId) : accounts;
  // One account in view that lacks either ability hides the context select for the whole view.
  // With no account in view the test holds, because every() is true for an empty list.
  const hasContexts = inView.every((each) => each.supportsPublishingContext && each.supportsPublishingExactDay);
  // A context that is not in CONTEXTS counts as "all", so a mistyped address still gives a working
  // view.
  const asked = CONTEXTS.find((each) => each === address.get("context")) ?? "all";
  // The address may still name a context after switching to an account without support for it.
  // That value is ignored here rather than removed, so it applies again when the view changes
  // back.
  const context = hasContexts ? asked : "all";
  // Only the id that belongs to the current context is read. A series_id left over in the address
  // has no effect while the context is "event".
  const chosenId = context === "all" ? "" : (address.get(`${context}_id`) ?? "");
  return { accountId, inView, hasContexts, context, chosenId, isReady: context === "all" || !!chosenId, change };
}

export function CalendarTab({ brandId, accounts, actions, compose }: CalendarTabProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar" });
  const filters = useCalendarFilters(accounts);
  const { accountId, context, chosenId, change } = filters;
  const period = useCalendarPeriod("month");
  // The calendar request and the posting schedules share these bounds, so counts and open times
  // cover the same days. Inside this component the name hides the browser's global window.
  const window = dayWindow(period.from, period.to);
  // Holds the day as text and not its data, so an open panel picks up refreshed counts and open
  // times on the next render. The panel is rendered outside LoadState and therefore stays mounted
  // while the calendar reloads.
  const [openDay, setOpenDay] = useState<string>();

  // A filter that is not set adds no key at all, since spreading null or an empty string adds
  // nothing. Account 7 with event "42" adds account_id "7" and event_id "42". The browser's time
  // zone goes along, with UTC when it reports none.
  const request = {
    ...window,
    timezone: Intl.DateTimeFormat().resolvedOptions().timeZone || "UTC",
    ...(accountId && { account_id: String(accountId) }),
    ...(chosenId && { [`${context}_id`]: chosenId }),
  };
  const calendar = useQuery({
    ...publishingCalendarQuery(brandId, request),
    enabled: filters.isReady,
    // The buttons that turn the page stay where they are.
    placeholderData: keepPreviousData,
    // The first truthy answer wins: looksAgainAfter is asked first, and the statuses across all
    // loaded days are consulted only when it gives nothing. Before the first load that list is
    // empty.
    refetchInterval: (query) =>
      looksAgainAfter(query) || nextLookIn((query.state.data?.days ?? []).flatMap(({ counts }) => statesIn(counts))),
  });
  const openTimes = useQueries({
    queries: filters.inView
      .filter(({ supportsPostingSchedule }) => supportsPostingSchedule)
      .map(({ id }) => postingScheduleQuery(brandId, id, window)),
    // A schedule without data adds no times, so open times appear account by account and a failed
    // schedule leaves the calendar itself usable. The inner callback runs only for a slot taken
    // out of data, which is why data can be asserted there.
    combine: (schedules) =>
      schedules.flatMap(({ data }) => (data?.openSlots ?? []).map((at) => ({ at, accountId: data!.accountId }))),
  });

  const contexts = CONTEXTS.map((value) => ({ value, label: t(`filters.${value}`) }));
  return (
    <>
      <div className="tw:grid tw:gap-3 tw:sm:grid-cols-2 tw:lg:grid-cols-4">
        {accounts.length > 1 && (
          <SocialAccountSelector
            accounts={accounts}
            allowAll
            ariaLabel={t("filters.accountAria")}
            value={accountId}
            onChange={(id) => change({ account_id: id ? String(id) : "" })}
          />
        )}
        {filters.hasContexts && (
          <Select
            ariaLabel={t("filters.contextAria")}
            options={contexts}
            value={contexts.find(({ value }) => value === context)}
            onChange={(option) => change({ context: option?.value === "all" ? "" : (option?.value ?? "") })}
          />
        )}
        {context === "event" && (
          <EventPicker
            brandId={brandId}
            ariaLabel={t("filters.eventAria")}
            value={chosenId}
            onChange={(event_id: string) => change({ event_id })}
          />
        )}
        {context === "series" && (
          <SearchSelect
            source={seriesSource(brandId)}
            ariaLabel={t("filters.seriesAria")}
            value={chosenId}
            onChange={(series_id: string) => change({ series_id })}
          />
        )}
      </div>
      {!filters.isReady ? (
        <EmptyState iconName="calendar-2" title={t("filters.chooseContext")} />
      ) : (
        <>
          {calendar.isError && calendar.data && <RefreshFailedAlert onRetry={calendar.refetch} />}
          {context === "event" && (
            <EventUpdateBanner
              brandId={brandId}
              eventId={chosenId}
              placement="calendar"
              canStart
              onPostUpdate={() => change({ post_update: chosenId })}
            />
          )}
          <LoadState of={calendar} isEmpty={() => false}>
            {(data) => (
              <>
                <Notes calendar={data} today={period.today} />
                <EntryCalendar
                  views={["month"]}
                  period={period}
                  turnLabels={{ previous: t("prevMonth"), next: t("nextMonth") }}
                  dayContent={(day) => (
                    <DayButton
                      day={day}
                      calendar={data}
                      openCount={openTimesOn(openTimes, day).length}
                      onOpen={() => setOpenDay(day)}
                    />
                  )}
                />
                <Legend />
              </>
            )}
          </LoadState>
        </>
      )}
      {openDay && (
        <DayPanel
          day={openDay}
          brandId={brandId}
          accounts={accounts}
          asked={request}
          calendar={calendar.data}
          openTimes={openTimesOn(openTimes, openDay)}
          actions={actions}
          compose={compose}
          onClose={() => setOpenDay(undefined)}
        />
      )}
    </>
  );
}

/**
 * The hint is shown in every case. The two callouts are decided separately, so both, one or
 * neither can follow it.
 */
function Notes({ calendar, today }: { calendar: PublishingCalendar; today: number }) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar" });
  return (
    <>
      <p className="tw:text-sm tw:text-ink-soft">{t("hint")}</p>
      {gapAhead(calendar, today) && <Callout>{t("gapHint")}</Callout>}
      {calendar.eventsTruncated && <Callout iconName="warning">{t("markers.truncated")}</Callout>}
    </>
  );
}

const MILESTONE_ICONS: Record<string, LucideIcon> = { on_sale: Ticket, last_chance: Hourglass };
/**
 * Drawn for a milestone that has no entry in MILESTONE_ICONS. Legend lists it after the mapped
 * icons, so an icon added to the map shows up in both places.
 */
const OTHER_MILESTONE = TicketX;

interface DayButtonProps {
  day: string;
  calendar: PublishingCalendar;
  /**
   * Comes from the posting schedules, not from the calendar data, so it can change while the
   * calendar stays the same.
   */
  openCount: number;
  onOpen: () => void;
}

/**
 * The button is an empty layer stretched over the whole cell, so a click on an icon or figure also
 * opens the day. The visible marks are hidden from screen readers, and the button's label and
 * title say the same in words.
 */
function DayButton({ day, calendar, openCount, onOpen }: DayButtonProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar" });
  const format = useFormat();
  // A day without an entry passes undefined to countPosts. This also happens while the previous
  // month's data is held in place during a page turn.
  const { total, published, failed, planned } = countPosts(calendar.days.find(({ date }) => date === day));
  const markers = markersOf(calendar, day);
  const { event, moreEvents, milestones, hasDrafts } = markSummary(markers);
  const date = format.day(day, { dateStyle: "long" });
  const { milestones: keyDates, suggestedPosts: drafts } = markers;
  // Each event gets its own phrase, while key dates, drafts and open times are each summed up in
  // one. Two events and one draft with nothing else give three phrases. Conditions that do not
  // hold leave false in the list, which is filtered out before the phrases are joined.
  const marks = [
    ...markers.events.map(({ name }) => t("markers.eventAria", { event: name || t("markers.untitledEvent") })),
    keyDates.length > 0 && t("markers.keyDatesAria", { count: keyDates.length }),
    drafts.length > 0 && t("markers.draftsAria", { count: drafts.length }),
    openCount > 0 && t("openTimes", { count: openCount }),
  ];
  return (
    <div className="tw:relative tw:-mt-7 tw:flex tw:min-h-18 tw:grow tw:flex-col tw:items-start tw:gap-1 tw:overflow-hidden tw:rounded-control tw:p-1 tw:text-2xs tw:text-ink-soft tw:md:min-h-24">
      <button
        type="button"
        aria-label={total ? t("dayButtonWithPosts", { date, count: total }) : t("dayButtonEmpty", { date })}
        title={format.and(marks.filter((mark) => mark !== false))}
        onClick={onOpen}
        className="tw:absolute tw:inset-0 tw:rounded-control tw:-outline-offset-2 tw:hover:bg-ink/5"
      />
      <span aria-hidden className="tw:flex tw:min-h-5 tw:max-w-full tw:flex-wrap tw:items-center tw:gap-1 tw:pr-6">
        {event && (
          <>
            <CalendarDays size={12} className="tw:shrink-0 tw:text-accent tw:md:hidden" />
            <span className="tw:max-w-full tw:truncate tw:font-medium tw:text-ink tw:max-md:hidden">
              {event.name || t("markers.untitledEvent")}
            </span>
            {moreEvents > 0 && <span>+{moreEvents}</span>}
          </>
        )}
        {milestones.map((milestone) => {
          const Icon = MILESTONE_ICONS[milestone] ?? OTHER_MILESTONE;
          // The milestone serves as the key, so the summary has to name each one no more than once
          // per day.
          return <Icon key={milestone} size={12} className="tw:shrink-0" />;
        })}
        {hasDrafts && <PencilLine size={12} className="tw:shrink-0" />}
      </span>
      <span aria-hidden className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-0.5">
        <Count of={planned} className={PLANNED} />
        <Count of={published} className={PUBLISHED} />
        <Count of={failed} className={FAILED} />
        <Count of={openCount} className={OPEN} text={t("openShort", { count: openCount })} />
      </span>
    </div>
  );
}

/**
 * Day cells and Legend share these classes, which keeps the dots and their explanation in step.
 * DayButton stands above them but reads them only when it renders, after the module has finished
 * loading.
 */
const PLANNED = "tw:bg-accent";
const PUBLISHED = "tw:bg-positive";
const FAILED = "tw:bg-danger";
const OPEN = "tw:border tw:border-ink-faint";

const Dot = ({ className }: { className: string }) => (
  <span aria-hidden className={cn("tw:size-2 tw:shrink-0 tw:rounded-full", className)} />
);

/** A figure, which its `text` says in words where there is room. */
const Count = ({ of, className, text }: { of: number; className: string; text?: string }) =>
  of > 0 && (
    <span className="tw:flex tw:items-center tw:gap-1 tw:tabular-nums">
      <Dot className={className} />
      <span className={cn(text && "tw:md:hidden")}>{of}</span>
      {text && <span className="tw:max-md:hidden">{text}</span>}
    </span>
  );

function Legend() {
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar" });
  const { t: chips } = useTranslation("socialPublish", { keyPrefix: "chips" });
  // Each label is also the list key below, so the translated labels must differ from one another
  // in every language. The key date entry puts several icons before one label; their order is
  // fixed, so the index will do as a key.
  const entries = [
    { label: t("legendScheduled"), mark: <Dot className={PLANNED} /> },
    { label: t("legendPublished"), mark: <Dot className={PUBLISHED} /> },
    { label: chips("failed"), mark: <Dot className={FAILED} /> },
    { label: t("legendOpen"), mark: <Dot className={OPEN} /> },
    { label: t("markers.legendEvent"), mark: <CalendarDays aria-hidden size={12} /> },
    {
      label: t("markers.legendKeyDate"),
      mark: [...Object.values(MILESTONE_ICONS), OTHER_MILESTONE].map((Icon, at) => (
        <Icon key={at} aria-hidden size={12} />
      )),
    },
    { label: t("markers.legendDraft"), mark: <PencilLine aria-hidden size={12} /> },
  ];
  return (
    <ul className="tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
      {entries.map(({ label, mark }) => (
        <li key={label} className="tw:flex tw:items-center tw:gap-1.5">
          {mark}
          {label}
        </li>
      ))}
    </ul>
  );
}
