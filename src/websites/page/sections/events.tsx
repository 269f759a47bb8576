/*
 * Renders the sections of a site's page that deal with events: card lists, a calendar, an embedded
 * checkout, a countdown, a line-up and sponsors. They all take SectionProps, with settings in the
 * block and records in of.view.data, and fetch nothing themselves. The lists and the calendar
 * share one path: cardsOf merges the site's events with those sold elsewhere, and Card or Month
 * draws them. The calendar keeps its filter, month and length in the page's query, so its controls
 * are plain links.
 */
import { useEffect, useState } from "react";
import { dayWithNightOf } from "@/artists/set-times";
import { lastDayOf } from "@/kernel/events/event-time";
import { readDate } from "@/kernel/format/dates";
import { groupBy } from "@/kit/values/group-by";
import type { SiteEvent } from "../../sites/site-records";
import { isTruthySetting, PAGE_SIZE, readNumber, type BlockContent } from "../block-fields";
import { toEventCard, toExternalCard, type EventCard } from "../event-cards";
import { toPicture } from "../links";
import { addressIn, Picture, Placeholder, read, SectionHead, SiteLink, type SectionProps } from "../section";
import type { EventLineup as EventLineupData, Loaded, SiteData } from "../view";
import { withoutSet } from "../without-set";
import { nameDay } from "../wording";

const MOST_SHOWN = 12;
const USUAL_LIMIT = 12;

/**
 * Null counts as loaded, which is why EventLineup tests for it separately.
 */
const isLoaded = <Value,>(value: Loaded<Value>): value is Value => value !== undefined && value !== "failed";

function Card({ card, of }: { card: EventCard; of: SectionProps }) {
  const { view } = of;
  // A card with an eventId leads to its tickets, any other to its own address. Without an address,
  // or in the editor, the card is an article instead of a link.
  const href = card.eventId ? view.links?.toTickets(card.eventId) : addressIn(view, card.href);
  const content = (
    <>
      <Picture src={toPicture(card.image)} className="ksw-wide" />
      <h3>{card.title}</h3>
      <p className="ksw-quiet">{card.meta}</p>
      <p className="ksw-accent">{card.availabilityKey ? view.t(card.availabilityKey) : card.price}</p>
    </>
  );
  return href && !view.editing ? (
    <a href={href} className="ksw-card">
      {content}
    </a>
  ) : (
    <article className="ksw-card">{content}</article>
  );
}

/**
 * A start may have a space or a T between date and time. A space sorts before T, so "2025-06-07
 * 22:00" would come ahead of "2025-06-07T09:00" unless both take one form.
 */
const clockOf = ({ startsAt }: EventCard) => startsAt.replace(" ", "T");
const byStart = (one: EventCard, other: EventCard) => clockOf(one).localeCompare(clockOf(other));

interface EventListProps {
  of: SectionProps;
  limit?: number;
  isShown?: (listed: SiteEvent) => boolean;
  /** Whether events sold elsewhere stay once they are over. */
  showPast?: boolean;
  slug?: string;
}

/** An event sold elsewhere has no end, and may be a weekend's festival. */
const DAYS_SHOWN = 3;
/**
 * Counts back in UTC and keeps the date alone: on 10 June it gives 7 June. As YYYY-MM-DD, days can
 * be compared as strings.
 */
const firstDayShown = () => new Date(Date.now() - DAYS_SHOWN * 86_400_000).toISOString().slice(0, 10);

/** The events that the site lists, with those of the section's list of events sold elsewhere, by date. */
function cardsOf({ of, isShown = () => true, showPast = false, slug }: EventListProps): EventCard[] {
  const { events, collections } = of.view.data;
  const { t, locale } = of.view;
  // Events that failed to load count as none, so those sold elsewhere can still appear. The slug
  // given on the site comes before the event's own.
  const listed = (isLoaded(events) ? events : [])
    .filter(isShown)
    .filter((each) => !slug || (each.slug || each.event.slug) === slug)
    .flatMap((each) => toEventCard(each, locale, t) ?? []);
  const elsewhere = of.block.collectionId ? collections[of.block.collectionId] : undefined;
  // A slug asks for one of the site's events, so the other list is left out. On this path the
  // events keep the order they came in.
  if (!isLoaded(elsewhere) || slug) return listed;
  const extra = elsewhere.items.map((item) => toExternalCard(item, locale));
  const first = firstDayShown();
  // The first day applies only to events sold elsewhere; the site's own are filtered by isShown.
  // An entry without a day stays.
  return [...listed, ...extra.filter(({ day }) => showPast || !day || day >= first)].toSorted(byStart);
}

function EventListPreview(props: EventListProps) {
  const { of, limit = USUAL_LIMIT } = props;
  const cards = cardsOf(props).slice(0, limit);
  if (!cards.length) return <Placeholder of={of}>{of.view.t("sections.noEvents")}</Placeholder>;
  return (
    <div className={limit === 1 ? "ksw-single" : "ksw-grid ksw-grid-3"}>
      {cards.map((card) => (
        <Card key={card.key} card={card} of={of} />
      ))}
    </div>
  );
}

export function EventList(of: SectionProps) {
  // For any other block type the test in isShown lets every event through.
  const isFeaturedOnly = of.block.blockType === "event_list_featured";
  return (
    <>
      <SectionHead of={of} />
      <EventListPreview
        of={of}
        limit={readNumber(read(of, "limit"), { min: 1, max: 60, usual: USUAL_LIMIT })}
        isShown={({ isFeatured }) => isFeatured || !isFeaturedOnly}
      />
    </>
  );
}

export function SingleEvent(of: SectionProps) {
  // Without a slug cardsOf would return all events and the limit of 1 would show the first, so
  // that case gets a placeholder.
  const slug = read(of, "event_slug");
  return (
    <>
      <SectionHead of={of} />
      {slug ? (
        <EventListPreview of={of} limit={1} slug={slug} />
      ) : (
        <Placeholder of={of}>{of.view.t("sections.noEvent")}</Placeholder>
      )}
    </>
  );
}

/**
 * A setting that is missing counts as on, and any view but "month" means the list.
 */
function readEventCalendarSettings(content: BlockContent) {
  return {
    view: content.view === "month" ? ("month" as const) : ("list" as const),
    pageSize: readNumber(content.page_size, PAGE_SIZE),
    showFilters: isTruthySetting(content.show_filters ?? true),
    showPast: isTruthySetting(content.show_past ?? true),
    category: typeof content.category === "string" ? content.category.trim() : "",
  };
}

export function EventCalendar(of: SectionProps) {
  const { view, pageSize, showFilters, showPast, category } = readEventCalendarSettings(of.block.content);
  const { data, links, t } = of.view;
  const query = links?.query ?? {};
  const events = isLoaded(data.events) ? data.events : [];
  const categories = [...new Set(events.map(({ event }) => event.category).filter(Boolean))];
  // The block's own category wins over the visitor's choice, and the chips are hidden then.
  const chosen = category || query.category || "";
  // If no event has a category, the choice is ignored instead of hiding them all. Events sold
  // elsewhere don't pass through this test and stay under every category.
  const isShown = ({ event }: SiteEvent) =>
    (showPast || event.availability !== "past") && (!chosen || !categories.length || event.category === chosen);
  const cards = cardsOf({ of, isShown, showPast });
  const months = [...new Set(cards.map((card) => card.day.slice(0, 7)))].filter(Boolean).toSorted();
  // Kept from the first render, so a later render can't move the calendar to another month.
  const [thisMonth] = useState(() => new Date().toISOString().slice(0, 7));
  // The month in the query counts only if it has cards. Next comes the first month from now on,
  // then the last one past: with cards in 2025-03 and 2025-06, both April and August 2025 open on
  // June.
  const month =
    months.find((each) => each === query.month) ?? months.find((each) => each >= thisMonth) ?? months.at(-1);
  // The link below the list adds one page at a time: with a page size of 9 it asks for 18, then
  // 27.
  const shown = readNumber(query.events, { min: pageSize, max: 1000, usual: pageSize });
  // Keeps the rest of the query, so going to another month doesn't lose the category. The fragment
  // brings the visitor back to this section.
  const hrefWith = (change: Record<string, string>) =>
    `?${new URLSearchParams({ ...query, ...change })}#section-${of.block.id}`;

  return (
    <>
      <SectionHead of={of} />
      {showFilters && !category && categories.length > 1 && (
        <nav className="ksw-chips">
          {["", ...categories].map((each) => (
            <a key={each} href={links && hrefWith({ category: each })} aria-current={each === chosen || undefined}>
              {each || t("canvas.places.all")}
            </a>
          ))}
        </nav>
      )}
      {!cards.length && <Placeholder of={of}>{t("sections.noEvents")}</Placeholder>}
      {view === "month" && month ? (
        <>
          <nav className="ksw-chips">
            {months.map((each) => (
              <a key={each} href={links && hrefWith({ month: each })} aria-current={each === month || undefined}>
                {monthName(each, of.view.locale)}
              </a>
            ))}
          </nav>
          <Month month={month} cards={cards} of={of} />
        </>
      ) : (
        <div className="ksw-grid ksw-grid-3">
          {cards.slice(0, shown).map((card) => (
            <Card key={card.key} card={card} of={of} />
          ))}
        </div>
      )}
      {view === "list" && cards.length > shown && (
        <a className="ksw-more" href={links && hrefWith({ events: String(shown + pageSize) })}>
          {t("canvas.moreItems", { count: cards.length - shown })}
        </a>
      )}
    </>
  );
}

/**
 * The first of the month is read as midnight UTC, so it is formatted in UTC too. In a zone west of
 * it, "2025-06" would be named May.
 */
const monthName = (month: string, locale: string) =>
  new Intl.DateTimeFormat(locale, { month: "long", year: "numeric", timeZone: "UTC" }).format(new Date(`${month}-01`));

function Month({ month, cards, of }: { month: string; cards: EventCard[]; of: SectionProps }) {
  const first = new Date(`${month}-01`);
  // Day 0 of the next month is the last day of this one: for "2024-02" it is 29 February, which
  // gives 29.
  const count = new Date(Date.UTC(first.getUTCFullYear(), first.getUTCMonth() + 1, 0)).getUTCDate();
  const days = Array.from({ length: count }, (_, place) => `${month}-${String(place + 1).padStart(2, "0")}`);
  const weekday = new Intl.DateTimeFormat(of.view.locale, { weekday: "short", timeZone: "UTC" });
  return (
    <ol className="ksw-month">
      {days.map((day, place) => {
        // Sorted here because cardsOf leaves the site's events unsorted when there is no list of
        // others.
        const ofDay = cards.filter((card) => card.day === day).toSorted(byStart);
        const date = new Date(day);
        // Only the first day is given a column, and the rest follow it. The week starts on Monday:
        // a Monday (1) gives column 1, a Sunday (0) gives 7.
        return (
          <li
            key={day}
            className={ofDay.length ? undefined : "ksw-free"}
            style={place ? undefined : { gridColumnStart: ((date.getUTCDay() + 6) % 7) + 1 }}
          >
            <small>
              {weekday.format(date)} {place + 1}
            </small>
            {ofDay.map(({ key, hour, title, eventId, href }) => {
              const target = eventId ? of.view.links?.toTickets(eventId) : addressIn(of.view, href);
              return (
                <a key={key} href={of.view.editing ? undefined : target}>
                  {hour && `${hour} `}
                  {title}
                </a>
              );
            })}
          </li>
        );
      })}
    </ol>
  );
}

export function Checkout(of: SectionProps) {
  const { data, links, t } = of.view;
  const slug = read(of, "event_slug");
  const listed = isLoaded(data.events) && data.events.find((each) => (each.slug || each.event.slug) === slug);
  // A slug that matches no event gives no checkout; the page's own event is used only when no slug
  // is set.
  const eventId = listed ? listed.shopProductId : !slug && data.event?.id;
  return (
    <>
      <SectionHead of={of} />
      {eventId && links ? (
        <iframe className="ksw-checkout" src={links.toCheckout(eventId)} title={t("sections.tickets")} loading="lazy" />
      ) : (
        <Placeholder of={of}>{t(eventId ? "sections.checkout" : "sections.noEvent")}</Placeholder>
      )}
    </>
  );
}

/**
 * The order matters: each unit counts what the one before it leaves over. With 90,061 seconds
 * left, the countdown shows 1 day, then 3,661 / 3600 = 1 hour, 61 / 60 = 1 minute and 1 second.
 */
const UNITS = [
  ["days", 86_400],
  ["hours", 3600],
  ["minutes", 60],
  ["seconds", 1],
] as const;

interface CountdownProps {
  /** As it was entered, in the time zone. */
  date: string;
  /** None while it isn't known. */
  timeZone: string | undefined;
  /** It is each visitor's own, which a page from the server learns only in the browser. */
  isVisitors?: boolean;
  view: SectionProps["view"];
}

function CountdownPreview({ date, timeZone, isVisitors, view }: CountdownProps) {
  // Undefined means that the zone isn't known yet, and NaN that the date can't be read. Only the
  // second gets a note.
  const target = timeZone ? (readDate(date, timeZone)?.getTime() ?? NaN) : undefined;
  const isValid = target !== undefined && !Number.isNaN(target);
  const [now, setNow] = useState(() => Date.now());
  // Each tick reads the clock instead of subtracting a second, so late or skipped ticks don't add
  // up to an error.
  useEffect(() => {
    if (!isValid) return undefined;
    const clock = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(clock);
  }, [isValid]);

  const left = isValid ? Math.max(0, Math.floor((target - now) / 1000)) : 0;
  const note = target === undefined ? undefined : !isValid ? "noDate" : target <= now ? "ended" : undefined;
  // For a visitor's own zone data-until holds the date as entered, since the moment differs
  // between visitors. Otherwise it is the exact moment in UTC.
  return (
    <>
      <dl className="ksw-stats" data-until={!isValid ? undefined : isVisitors ? date : new Date(target).toISOString()}>
        {UNITS.map(([unit, seconds], place) => (
          <div key={unit}>
            <dt>{view.t(`canvas.countdown.${unit}`)}</dt>
            <dd>{Math.floor((place ? left % UNITS[place - 1]![1] : left) / seconds)}</dd>
          </div>
        ))}
      </dl>
      {note && <p className="ksw-quiet ksw-centred">{view.t(`canvas.countdown.${note}`)}</p>}
    </>
  );
}

export function Countdown(of: SectionProps) {
  const { event } = of.view.data;
  const ownDate = read(of, "date");
  // Without a date of its own, the countdown of an event's website runs to the event's start.
  const isToEvent = !ownDate && !!event;
  // The section's zone belongs to its own date, so it is ignored when counting to the event's
  // start.
  const zone = (!isToEvent && read(of, "timezone")) || event?.timezone;
  return (
    <>
      <SectionHead of={of} />
      <CountdownPreview
        view={of.view}
        date={isToEvent ? event.startsAt : ownDate}
        timeZone={zone || Intl.DateTimeFormat().resolvedOptions().timeZone}
        isVisitors={!zone}
      />
    </>
  );
}

function Performers({ performers }: Pick<EventLineupData, "performers">) {
  if (!performers.length) return null;
  // One usable picture is enough to show all performers as figures.
  return performers.every(({ imageUrl }) => !toPicture(imageUrl)) ? (
    <div className="ksw-tiles">
      {performers.map(({ key, name }) => (
        <div key={key} className="ksw-tile">
          {name}
        </div>
      ))}
    </div>
  ) : (
    <div className="ksw-grid ksw-grid-4">
      {performers.map(({ key, name, imageUrl }) => (
        <figure key={key} className="ksw-figure">
          <Picture src={toPicture(imageUrl)} className="ksw-square" />
          <figcaption>{name}</figcaption>
        </figure>
      ))}
    </div>
  );
}

/** The hours of an event that is over within a day or a night. Those of several days aren't known here. */
function showsOf({ startsAt, endsAt }: NonNullable<SiteData["event"]>) {
  const date = startsAt.slice(0, 10);
  const show = { date, startTime: startsAt.slice(11, 16), endTime: endsAt.slice(11, 16) };
  return lastDayOf(startsAt, endsAt) === date ? [show] : [];
}

export function EventLineup(of: SectionProps) {
  const { event, lineup } = of.view.data;
  const { t } = of.view;
  // With Infinity, slice keeps everything and the line that counts the rest never appears.
  const most = of.view.editing ? MOST_SHOWN : Infinity;
  if (lineup === undefined) return <Placeholder of={of} />;
  const shows = event ? showsOf(event) : [];
  // A line-up without performers is shown as a timetable whatever the setting, as the other view
  // would be empty.
  const isTimetable = read(of, "view") === "timetable" || (isLoaded(lineup) && !lineup?.performers.length);
  return (
    <>
      <SectionHead of={of} />
      {!isLoaded(lineup) || !lineup ? (
        <Placeholder of={of}>
          {t("eventLineup.notPublished")} {of.view.editing?.lineupLink}
        </Placeholder>
      ) : isTimetable ? (
        <>
          {groupBy(lineup.sets.slice(0, most), ({ startsAt }) => dayWithNightOf(shows, startsAt)).map(([day, sets]) => (
            <div key={day}>
              <h3 className="ksw-day">{nameDay(day, of.view.locale)}</h3>
              <ol className="ksw-rows">
                {sets.map(({ key, startsAt, title, stageName }) => (
                  <li key={key}>
                    <span className="ksw-accent">{startsAt.slice(11, 16)}</span>
                    <strong>{title}</strong>
                    <span className="ksw-quiet">{stageName}</span>
                  </li>
                ))}
              </ol>
            </div>
          ))}
          {lineup.sets.length > most && <p>{t("eventLineup.more", { count: lineup.sets.length - most })}</p>}
          <Performers performers={withoutSet(lineup.performers, lineup.sets).slice(0, most)} />
        </>
      ) : (
        <Performers performers={lineup.performers.slice(0, most)} />
      )}
    </>
  );
}

export function EventSponsors(of: SectionProps) {
  const { sponsors } = of.view.data;
  const { t } = of.view;
  const most = of.view.editing ? MOST_SHOWN : Infinity;
  if (sponsors === undefined) return <Placeholder of={of} />;
  // This has to come before the test of length: "failed" is a string with a length of its own and
  // would pass as a list.
  if (sponsors === "failed") return <Placeholder of={of}>{t("eventSponsors.loadFailed")}</Placeholder>;
  if (!sponsors.length) return <Placeholder of={of}>{t("eventSponsors.empty")}</Placeholder>;
  return (
    <>
      <SectionHead of={of} />
      <div className="ksw-tiles">
        {sponsors.slice(0, most).map(({ id, sponsorName, logoUrl, websiteUrl }) => (
          <SiteLink key={id} view={of.view} href={websiteUrl} className="ksw-tile">
            {logoUrl ? <Picture src={logoUrl} alt={sponsorName} /> : sponsorName}
          </SiteLink>
        ))}
      </div>
      {sponsors.length > most && <p className="ksw-more">{t("eventLineup.more", { count: sponsors.length - most })}</p>}
    </>
  );
}
