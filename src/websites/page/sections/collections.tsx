/*
 * Draws the sections that show entries of a collection. `CollectionSection` finds the loaded
 * collection of the block, cuts its items to the limit, turns them into `Entry` objects and hands
 * these to the layout that `RENDERERS` has for the block's type, or to `Cards`. The layouts get
 * their fields through `get`, which gives trimmed texts, and mostly group and sort them by day,
 * stage, tier or category. They don't deal with an empty list, because `CollectionSection` shows a
 * placeholder instead of calling them.
 */
import type { ReactNode } from "react";
import { asClock } from "@/kernel/format/wall-clock";
import { groupBy } from "@/kit/values/group-by";
import type { SiteCollection, SiteCollectionItem } from "../../sites/site-records";
import { ENTRY_LIMIT, readBlockField, readNumber } from "../block-fields";
import { BILLINGS, collectionTypeOf, readDetails } from "../collection-types";
import { toPicture } from "../links";
import { readItemPhotos } from "../photos";
import { addressIn, Picture, Placeholder, read, RichText, SectionHead, SiteLink, type SectionProps } from "../section";
import type { SiteData } from "../view";
import { dayIn, formatDay, nameDay, timeIn, toDate } from "../wording";

/**
 * Holds in the editor only. With 20 entries inside the limit it draws 12 and says that there are 8
 * more; visitors get all 20.
 */
const MOST_SHOWN = 12;

/** An entry with its fields as texts. */
interface Entry {
  item: SiteCollectionItem;
  id: string;
  title: string;
  get: (key: string) => string;
  picture: string | undefined;
}

interface EntriesProps {
  entries: Entry[];
  collection: SiteCollection;
  of: SectionProps;
}

function toEntry(item: SiteCollectionItem, { collectionType }: SiteCollection): Entry {
  const { fields } = collectionTypeOf(collectionType);
  // A key that the collection's type doesn't define is still looked up, by its bare name. Layouts
  // can therefore ask any collection for `stage` or `tier`.
  const get = (key: string) => readBlockField(item.fields, fields.find((field) => field.key === key) ?? { key }).trim();
  // The first photo goes before the logo.
  const picture = toPicture(readItemPhotos(item.fields)[0]?.url ?? get("logo"));
  return { item, id: item.id, title: item.title, get, picture };
}

/**
 * Compares texts, not moments, so sorting by start relies on `asClock` writing times that sort in
 * order. Entries without a start come first.
 */
const byText = (textOf: (entry: Entry) => string) => (one: Entry, other: Entry) =>
  textOf(one).localeCompare(textOf(other));
/**
 * A missing end leaves no dash behind: a start alone is shown as just that time.
 */
const timeRange = ({ get }: Entry) => [timeIn(get("starts_at")), timeIn(get("ends_at"))].filter(Boolean).join("–");
const startOf = ({ get }: Entry) => asClock(get("starts_at"));
/**
 * A day that was entered goes before the one in the start, so a set after midnight can stay with
 * the evening before.
 */
const dayOf = (entry: Entry) => entry.get("day") || dayIn(startOf(entry));
/**
 * `["Main", "", "Main", "Rock"]` becomes "Main · Rock".
 */
const uniqueText = (parts: string[]) => [...new Set(parts.filter(Boolean))].join(" · ");

function LineupLine({ entry }: { entry: Entry }) {
  const range = timeRange(entry);
  return (
    <li className={entry.get("billing") === "headliner" ? "ksw-headliner" : ""}>
      {entry.title} {range && <small>{range}</small>}
    </li>
  );
}

/** A day that is a word, such as "Saturday", stands where its first entry starts, if that is known of each such day. */
function daysOf(entries: Entry[]) {
  const days = groupBy(entries, dayOf);
  // A day that was entered but that `dayIn` can't read as a date.
  const isWord = (day: string) => !!day && !dayIn(day);
  // Undefined when no entry of the day has a start with a date in it.
  const firstStart = (ofDay: Entry[]) => ofDay.map(startOf).filter(dayIn).toSorted()[0];
  // All or nothing: if "Saturday" has a start and "Sunday" has none, neither is placed by its
  // start, since their order would come from only half of them.
  const areKnown = days.every(([day, ofDay]) => !isWord(day) || firstStart(ofDay));
  // Otherwise they stay as entered, after the dates.
  const placeOf = ([day, ofDay]: (typeof days)[number]) =>
    isWord(day) ? (areKnown && firstStart(ofDay)) || "9999" : day;
  // "9999" sorts behind the dates, and sorting keeps equal places in their order, so words without
  // a known start stay as entered. Entries without any day have an empty text and come first.
  return days.toSorted((one, other) => placeOf(one).localeCompare(placeOf(other)));
}

/**
 * Has two forms: a plain list in order of billing, or days that are split into stages, with each
 * stage in order of start.
 */
function LineupPreview({ entries, of }: EntriesProps) {
  // A single entry with a stage, room, start or day is enough for the form with days.
  const isTimed = entries.some((entry) => entry.get("stage") || entry.get("room") || startOf(entry) || dayOf(entry));
  if (!isTimed) {
    // `indexOf` gives -1 for a billing that isn't in `BILLINGS`, and `>>> 0` makes that
    // 4294967295, so such entries go last instead of first.
    const rank = ({ get }: Entry) => (BILLINGS as readonly string[]).indexOf(get("billing")) >>> 0;
    return (
      <ul className="ksw-lineup">
        {entries
          .toSorted((one, other) => rank(one) - rank(other))
          .map((entry) => (
            <LineupLine key={entry.id} entry={entry} />
          ))}
      </ul>
    );
  }
  const days = daysOf(entries);
  // A single day gets a heading only if it begins with four digits, like a date. A lone "Saturday"
  // has none, but two such days both do.
  return days.map(([day, ofDay]) => (
    <div key={day}>
      {day && (days.length > 1 || /^\d{4}/.test(day)) && <h3 className="ksw-day">{nameDay(day, of.view.locale)}</h3>}
      {groupBy(ofDay, ({ get }) => get("stage") || get("room")).map(([stage, onStage]) => (
        <div key={stage}>
          {stage && <p className="ksw-stage">{stage}</p>}
          <ul className="ksw-lineup">
            {onStage.toSorted(byText(startOf)).map((entry) => (
              <LineupLine key={entry.id} entry={entry} />
            ))}
          </ul>
        </div>
      ))}
    </div>
  ));
}

function SessionSchedulePreview({ entries, of }: EntriesProps) {
  // Only the start counts here, not an entered `day` as in the lineup. Sessions whose start gives
  // an empty day come first, without a heading.
  const days = groupBy(entries, (entry) => dayIn(startOf(entry))).toSorted(([one], [other]) =>
    one.localeCompare(other),
  );
  return days.map(([day, ofDay]) => (
    <div key={day}>
      {day && <h3 className="ksw-day">{nameDay(day, of.view.locale)}</h3>}
      <ol className="ksw-rows">
        {ofDay.toSorted(byText(startOf)).map((entry) => (
          <li key={entry.id}>
            <span className="ksw-accent">{timeRange(entry)}</span>
            <span>
              <strong>{entry.title}</strong>
              <span className="ksw-quiet">{speakersOf(entry)}</span>
              <span className="ksw-quiet">{uniqueText(["stage", "room", "track"].map(entry.get))}</span>
            </span>
          </li>
        ))}
      </ol>
    </div>
  ));
}

function speakersOf({ item, get }: Entry): string {
  const { speakers } = item.fields;
  // A list keeps its texts only: `["Ann", 3, "Ben"]` gives "Ann, Ben". Anything else is read like
  // an ordinary field.
  return Array.isArray(speakers) ? speakers.filter((name) => typeof name === "string").join(", ") : get("speakers");
}

/**
 * The order is the rank, from "title" at 0 to "community" at the end. The names are split at
 * spaces, so each has to be one word.
 */
const KNOWN_TIERS = "title presenting headline main platinum gold silver bronze supporting partner media community";
const tierRank = (tier: string) => {
  // "Gold Sponsors" and "Gold tier" both become "gold", with rank 5. The heading still shows the
  // tier as entered.
  const name = tier.toLowerCase().replace(/\s*\b(sponsors?|tier)$/, "");
  // An unsigned number puts an unknown name, at -1, behind all others.
  return tier ? KNOWN_TIERS.split(" ").indexOf(name) >>> 0 : Infinity;
};

function SponsorWallPreview({ entries, of }: EntriesProps) {
  const tiers = groupBy(entries, ({ get }) => get("tier")).toSorted(([one], [other]) => {
    const [first, second] = [tierRank(one), tierRank(other)];
    // Tiers of equal rank, such as "Gold" and "Gold Sponsor" or two unknown names, keep the order
    // in which they were grouped. Entries without a tier have the rank Infinity and so come behind
    // even the unknown ones.
    return first === second ? 0 : first - second;
  });
  // The first tier gets large tiles only when there is another to stand out from. Press logos use
  // this layout too.
  return tiers.map(([tier, ofTier], place) => (
    <div key={tier}>
      {tier && <h3 className="ksw-stage">{tier}</h3>}
      <div className={`ksw-tiles ${place === 0 && tiers.length > 1 ? "ksw-tiles-large" : ""}`}>
        {ofTier.map(({ id, title, get, picture }) => (
          <SiteLink key={id} view={of.view} href={get("website")} className="ksw-tile">
            {picture ? <Picture src={picture} alt={title} /> : title}
          </SiteLink>
        ))}
      </div>
    </div>
  ));
}

function Faq({ entries, of }: EntriesProps) {
  // The excerpt steps in only where `html` is null or undefined. Both go through `RichText`, which
  // cleans them before they become markup.
  return entries.map(({ id, title, item }) => (
    <details key={id} className="ksw-fold">
      <summary>{title}</summary>
      <RichText html={item.body.html ?? item.excerpt} view={of.view} />
    </details>
  ));
}

function Testimonials({ entries }: EntriesProps) {
  return (
    <div className="ksw-grid ksw-grid-3">
      {entries.map(({ id, title, item, get }) => (
        <blockquote key={id} className="ksw-card">
          <p className="ksw-lines">{item.excerpt}</p>
          <footer className="ksw-quiet">{[title, get("role")].filter(Boolean).join(", ")}</footer>
        </blockquote>
      ))}
    </div>
  );
}

function Menu({ entries }: EntriesProps) {
  // Nothing is sorted here, so the dishes of a category keep the order of the collection. Those
  // without a category have no heading.
  return groupBy(entries, ({ get }) => get("category")).map(([category, ofCategory]) => (
    <div key={category}>
      {category && <h3 className="ksw-day">{category}</h3>}
      <ul className="ksw-rows">
        {ofCategory.map(({ id, title, item, get }) => (
          <li key={id}>
            <span>
              <strong>{title}</strong>
              <span className="ksw-quiet">{item.excerpt}</span>
            </span>
            <span className="ksw-accent">{get("price")}</span>
          </li>
        ))}
      </ul>
    </div>
  ));
}

/** The player's address of a video on one of the two sites that are known. */
function playerOf(address: string): string | undefined {
  // Finds the id in short, watch, embed and shorts addresses, also behind other parameters:
  // `watch?t=10&v=abcdef1` gives "abcdef1".
  const youtube = /(?:youtu\.be\/|youtube\.com\/(?:watch\?(?:.*&)?v=|embed\/|shorts\/))([\w-]{6,20})/.exec(
    address,
  )?.[1];
  const vimeo = /vimeo\.com\/(?:video\/)?(\d+)/.exec(address)?.[1];
  if (youtube) return `https://www.youtube-nocookie.com/embed/${youtube}`;
  // Only the id is taken from what was typed, so a frame can't lead to a third site. Undefined
  // means that there is no player.
  return vimeo && `https://player.vimeo.com/video/${vimeo}?dnt=1`;
}

function Videos({ entries, of }: EntriesProps) {
  return (
    <div className="ksw-grid ksw-columns-2">
      {entries.map(({ id, title, get, picture }) => {
        const player = playerOf(get("video_url"));
        // In the editor, and for an address without a player, the entry's picture takes the place
        // of the frame.
        return (
          <figure key={id} className="ksw-figure">
            {player && !of.view.editing ? (
              <iframe className="ksw-wide" src={player} title={title} loading="lazy" allowFullScreen />
            ) : (
              <Picture src={picture} className="ksw-wide" />
            )}
            <figcaption>{title}</figcaption>
          </figure>
        );
      })}
    </div>
  );
}

function Downloads({ entries, of }: EntriesProps) {
  return (
    <ul className="ksw-rows">
      {entries.map(({ id, title, item, get }) => (
        <li key={id}>
          <SiteLink view={of.view} href={get("file") || get("website")}>
            <strong>{title}</strong>
          </SiteLink>
          <span className="ksw-quiet">{item.excerpt}</span>
        </li>
      ))}
    </ul>
  );
}

/**
 * `Cards` joins these into one line below the title. `detailsOf` leaves them out for that reason,
 * or a card would show them twice.
 */
const ABOUT = ["role", "company", "category", "stand"];
/** Those that a card doesn't show in any case. */
const detailsOf = ({ fields }: SiteCollectionItem, { collectionType }: SiteCollection) =>
  readDetails(fields, collectionTypeOf(collectionType)).filter(({ name }) => ![...ABOUT, "address"].includes(name));

/** Where the website's own moments, such as that of a post, are read from a calendar. */
const zoneOf = ({ event, events }: SiteData): string =>
  event?.timezone ||
  (Array.isArray(events) && events[0]?.event.timezone) ||
  Intl.DateTimeFormat().resolvedOptions().timeZone;

/** People, posts, places and whatever has no form of its own. */
function Cards({ entries, collection, of }: EntriesProps) {
  const { links, editing, locale, data } = of.view;
  return (
    <div className="ksw-grid ksw-grid-3">
      {entries.map(({ id, title, item, get, picture }) => {
        // The entry's own page goes before its website, which is used when the view has no links
        // or the entry has no page.
        const href = links?.toEntry(collection, item) ?? addressIn(of.view, get("website"));
        const postedAt = toDate(item.publishAt);
        // The zone decides the date of a post from around midnight. `zoneOf` takes that of the
        // event, then that of the first of the events, and last that of the machine this runs on.
        const postedOn = postedAt ? formatDay(postedAt, locale, zoneOf(data), "numeric") : "";
        const about = uniqueText([...ABOUT.map(get), postedOn]);
        const content: ReactNode = (
          <>
            {picture && <Picture src={picture} alt="" className="ksw-wide" />}
            <h3>{title}</h3>
            {about && <p className="ksw-quiet">{about}</p>}
            {item.excerpt && <p className="ksw-lines">{item.excerpt}</p>}
            {get("address") && <p className="ksw-lines ksw-quiet">{get("address")}</p>}
            {detailsOf(item, collection).map(({ name, value }) => (
              <p key={name} className="ksw-quiet">
                {name}: {value}
              </p>
            ))}
          </>
        );
        // In the editor a card is never a link, so that a click on it doesn't leave the page.
        return href && !editing ? (
          <a key={id} href={href} className="ksw-card">
            {content}
          </a>
        ) : (
          <article key={id} className="ksw-card">
            {content}
          </article>
        );
      })}
    </div>
  );
}

/**
 * By the type of block, not of collection: the same collection looks different in another section.
 * Types that aren't here, such as `team_grid` and `places`, get `Cards`.
 */
const RENDERERS: Partial<Record<string, (props: EntriesProps) => ReactNode>> = {
  lineup: LineupPreview,
  session_schedule: SessionSchedulePreview,
  sponsor_wall: SponsorWallPreview,
  press_logos: SponsorWallPreview,
  faq: Faq,
  testimonials: Testimonials,
  menu: Menu,
  video_gallery: Videos,
  downloads: Downloads,
};

/** A section that shows the entries of a collection. */
export function CollectionSection(of: SectionProps) {
  const { block, view } = of;
  const loaded = block.collectionId ? view.data.collections[block.collectionId] : undefined;
  // Anything but an object, such as undefined for a block without a collection, counts as no
  // items, which leads to the placeholder below.
  const { collection, items } = typeof loaded === "object" ? loaded : { collection: undefined, items: [] };
  // The limit comes before the choice of a category. With a limit of 12, a place that is 13th is
  // missing from its category too.
  const considered = items.slice(0, readNumber(read(of, "limit"), ENTRY_LIMIT));
  const shown = considered.slice(0, view.editing ? MOST_SHOWN : undefined);
  const Entries = RENDERERS[block.blockType] ?? Cards;
  const entries = collection ? shown.map((item) => toEntry(item, collection)) : [];
  // Taken from all entries within the limit, so the editor also offers categories of those that it
  // doesn't draw.
  const categories = [...new Set(considered.map((item) => String(item.fields.category ?? "").trim()))].filter(Boolean);
  const chosen = view.links?.query.category;
  // A category from the address that no entry has is ignored and everything is shown, instead of
  // an empty section.
  const isChosen = ({ get }: Entry) => !chosen || !categories.includes(chosen) || get("category") === chosen;
  // Without chips there is no filter either, so a category in the address has no effect on other
  // types of section or on places with just one category.
  const hasChips = block.blockType === "places" && categories.length > 1;

  // The empty category stands for all and is marked as current when none is chosen. The end of
  // each chip's address brings visitors back to this section after the page has loaded.
  return (
    <>
      <SectionHead of={of} />
      {hasChips && (
        <nav className="ksw-chips">
          {["", ...categories].map((each) => (
            <a
              key={each}
              href={view.links && `?${new URLSearchParams({ category: each })}#section-${block.id}`}
              aria-current={each === (chosen ?? "") || undefined}
            >
              {each || view.t("canvas.places.all")}
            </a>
          ))}
        </nav>
      )}
      {collection && entries.length ? (
        <Entries of={of} collection={collection} entries={hasChips ? entries.filter(isChosen) : entries} />
      ) : (
        <Placeholder of={of}>{view.t(block.collectionId ? "sections.noEntries" : "sections.noCollection")}</Placeholder>
      )}
      {considered.length > shown.length && (
        <p className="ksw-more">{view.t("canvas.moreItems", { count: considered.length - shown.length })}</p>
      )}
    </>
  );
}
