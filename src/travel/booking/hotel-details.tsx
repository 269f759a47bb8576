/*
 * Turns the hotel, rate and check-in records that hotels.ts describes into sections of a page:
 * score, cancellation terms, guest opinions, deposit and notes, arrival details and rooms. The
 * components don't depend on each other's state; each gets its slice of the data as props and
 * takes its words from the "organisationTravel" texts. Most return null when their data has
 * nothing to show, so a parent can place them without checking first; CancellationTimeline and
 * RoomDetails render in any case. Hooks are called before those early returns, because React needs
 * the same hooks in the same order on every render. The one piece of state is whether a room's
 * photos are open.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Icon } from "@/kit/icons/Icon";
import { callTo } from "@/kit/phone/call-to";
import { isValidEmail, mailTo } from "@/kit/values/email-address";
import { comma } from "@/kit/values/sentences";
import {
  scoreBand,
  type CheckIn,
  type GuestSentiment,
  type Hotel,
  type HotelRate,
  type RoomDetails as Room,
} from "./hotels";
import { useTravelFormat } from "./useTravelFormat";

const heading = "tw:text-base tw:font-semibold";
/** Long text from a property: it keeps its lines, and scrolls by itself. */
const longText = "tw:max-h-48 tw:overflow-y-auto tw:text-sm tw:whitespace-pre-line tw:text-ink-soft";

interface HotelScoreProps {
  /**
   * On a scale up to 10, as the bands of scoreBand imply. Null means no rating, and then nothing
   * is rendered.
   */
  rating: number | null;
  /**
   * Null leaves out the count but keeps the score.
   */
  reviews: number | null;
  /**
   * "end" reverses the row, so the score box stands at the right edge with the words to its left.
   */
  align?: "start" | "end";
  size?: "default" | "compact";
}

export function HotelScore({ rating, reviews, align = "end", size = "default" }: HotelScoreProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // Compared with null and not by truthiness, so a rating of 0 is still shown.
  if (rating === null) return null;
  // Undefined below 7, and then the score stands without a word. A rating of 8.4 gives
  // "scoreVeryGood", which is itself the key of the text.
  const band = scoreBand(rating);
  // `count` picks the plural form, while `reviewCount` is the formatted number that the text can
  // print. An empty string stands for an unknown count, and the trim of the label below removes
  // the space that it may leave at the end.
  const count = reviews === null ? "" : t("reviews", { count: reviews, reviewCount: format.number(reviews) });
  // Exactly one decimal, so that 8 and 8.4 take the same form: "8.0" and "8.4" in English.
  const score = format.number(rating, { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  return (
    <div
      role="img"
      aria-label={t("scoreAria", { score, reviews: count }).trim()}
      className={cn("tw:flex tw:items-center tw:gap-2", align === "end" && "tw:flex-row-reverse tw:text-right")}
    >
      <span
        className={cn(
          "tw:grid tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-accent-soft tw:font-semibold tw:text-accent-strong tw:tabular-nums",
          size === "compact" ? "tw:size-8 tw:text-sm" : "tw:size-10",
        )}
      >
        {score}
      </span>
      <span className="tw:min-w-0 tw:text-xs tw:text-ink-soft">
        {band && <span className="tw:block tw:font-medium tw:text-ink">{t(band)}</span>}
        {count}
      </span>
    </div>
  );
}

/**
 * Wider than HotelRate, whose `refundable` is a plain flag: here null keeps "not stated" apart
 * from "not refundable", and the timeline words the two differently. Anything with these three
 * fields can be passed, not just a rate.
 */
interface CancellationTerms extends Pick<HotelRate, "freeCancellationUntil" | "cancellationCharges"> {
  /** Null where nobody says so. */
  refundable: boolean | null;
}

/** What cancelling costs, and from when. */
export function CancellationTimeline({ offer }: { offer: CancellationTerms }) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  const { refundable, freeCancellationUntil, cancellationCharges } = offer;
  // Whether there is a date or a charge to list. If not, the last branch below adds one item, so
  // the timeline isn't left empty.
  const isKnown = freeCancellationUntil || cancellationCharges.length > 0;
  // A rate that is explicitly not refundable and lists no charges gets a single item, even if a
  // free cancellation date is set. Otherwise come the free date, the charges in the order given,
  // and a fallback if neither exists. With `refundable` null and nothing known, that fallback is
  // titled "hotel.checkTerms" and has no body; with true it is titled "hotel.refundableRate" and
  // the same advice becomes its body. It can't meet false, because false without charges has
  // already taken the first branch.
  return (
    <Timeline ariaLabel={t("hotel.cancellationTimeline")}>
      {refundable === false && !cancellationCharges.length ? (
        <TimelineItem tone="warning" spacing="compact" title={t("hotel.nonRefundableRate")}>
          {t("hotel.nonRefundableDetail")}
        </TimelineItem>
      ) : (
        <>
          {freeCancellationUntil && (
            <TimelineItem
              tone="success"
              spacing="compact"
              title={t("hotel.freeCancellationUntil", { date: format.moment(freeCancellationUntil) })}
            >
              {t("hotel.freeCancellationDetail")}
            </TimelineItem>
          )}
          {cancellationCharges.map((charge) => {
            // The charge itself carries `amount` and `currency`, so it can be formatted as a sum.
            // Where that yields nothing, the item still shows its date and refers to the terms.
            // `fromAt` is unparsed text, so the title falls back to it as it came.
            const amount = format.sum(charge);
            return (
              <TimelineItem
                key={charge.fromAt}
                tone="warning"
                spacing="compact"
                title={t("hotel.chargeFrom", { date: format.moment(charge.fromAt, { fallback: charge.fromAt }) })}
              >
                {amount ? t("hotel.chargeAmount", { amount }) : t("hotel.checkTerms")}
              </TimelineItem>
            );
          })}
          {!isKnown && (
            <TimelineItem spacing="compact" title={refundable ? t("hotel.refundableRate") : t("hotel.checkTerms")}>
              {refundable && t("hotel.checkTerms")}
            </TimelineItem>
          )}
        </>
      )}
    </Timeline>
  );
}

/**
 * Relies on guestSentiment having cleaned the data: names are trimmed and not empty, and scores
 * lie from 0 to 10. Null means that nothing was left to show.
 */
export function GuestSentimentSection({ sentiment }: { sentiment: GuestSentiment | null }) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  if (!sentiment) return null;
  // Builds one column of opinions, with at most the first five texts. An empty list gives false,
  // which React renders as nothing, so its heading disappears too. The text is the key of its row,
  // as the opinions have no id.
  const points = (title: string, icon: "check" | "info", texts: string[]) =>
    texts.length > 0 && (
      <div className="tw:min-w-0">
        <h4 className="tw:mb-1 tw:text-sm tw:font-medium">{title}</h4>
        <ul className="tw:flex tw:flex-col tw:gap-1 tw:text-sm tw:text-ink-soft">
          {texts.slice(0, 5).map((text) => (
            <li key={text} className="tw:flex tw:gap-1.5">
              <Icon name={icon} size={16} className="tw:mt-0.5 tw:shrink-0" />
              {text}
            </li>
          ))}
        </ul>
      </div>
    );
  // Shows the first eight categories in the order given. The bar takes ten percent per point, so a
  // score of 8.4 fills 84% of it. A score over 10 would ask for more than the full width, which is
  // why the range is checked when the data is read.
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <h3 className={heading}>{t("hotel.guestsSay")}</h3>
      <ul className="tw:grid tw:gap-x-6 tw:gap-y-2 tw:sm:grid-cols-2">
        {sentiment.categories.slice(0, 8).map(({ name, score }) => (
          <li key={name} className="tw:text-sm">
            <span className="tw:flex tw:justify-between tw:gap-2">
              {name}
              <b className="tw:font-medium tw:tabular-nums">
                {format.number(score, { minimumFractionDigits: 1, maximumFractionDigits: 1 })}
              </b>
            </span>
            <span className="tw:mt-1 tw:block tw:h-1.5 tw:overflow-hidden tw:rounded-full tw:bg-sunken">
              <span className="tw:block tw:h-full tw:bg-accent" style={{ width: `${score * 10}%` }} />
            </span>
          </li>
        ))}
      </ul>
      <div className="tw:grid tw:gap-4 tw:sm:grid-cols-2">
        {points(t("hotel.guestsLike"), "check", sentiment.pros)}
        {points(t("hotel.guestsMention"), "info", sentiment.cons)}
      </div>
    </section>
  );
}

export function GuestReviewQuotes({ highlights }: { highlights: Hotel["reviewHighlights"] }) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // Drops quotes of no stated kind or with blank text, then puts the liked ones first. For a
  // disliked `a` and a liked `b` the comparison gives 1 - 0 = 1, which moves `b` ahead. The sort
  // is stable, so quotes of one kind keep their order, and `toSorted` leaves the prop unchanged.
  const quotes = highlights
    .filter(({ kind, text }) => kind && text.trim())
    .toSorted((a, b) => Number(b.kind === "liked") - Number(a.kind === "liked"));
  // Checked after the filter, so that highlights which were all dropped don't leave a heading
  // alone.
  if (!quotes.length) return null;
  // An empty `language` becomes undefined, so no `lang` attribute is set and the quote inherits
  // the language of the page. In the caption, a missing date or source is filtered out before
  // joining, which avoids stray separators.
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <h3 className={heading}>{t("hotel.guestWords")}</h3>
      {quotes.map(({ kind, text, language, date, source }) => (
        <figure key={text} className="tw:border-l-2 tw:border-line tw:pl-3 tw:text-sm">
          <blockquote lang={language || undefined}>{t("common:quoted", { text: text.trim() })}</blockquote>
          <figcaption className="tw:text-xs tw:text-ink-faint">
            {[
              t(kind === "liked" ? "hotel.reviewLiked" : "hotel.reviewDisliked"),
              date && format.day(date, { fallback: date }),
              source,
            ]
              .filter(Boolean)
              .join(" · ")}
          </figcaption>
        </figure>
      ))}
    </section>
  );
}

export function BeforeYouGoSection({ information, deposit }: Pick<Hotel, "information" | "deposit">) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  const basis = deposit?.basis;
  // When the formatter gives null or undefined, the amount and currency are joined as they came,
  // leaving out what is missing. Without a deposit this ends as an empty string, which hides the
  // deposit block.
  const amount = format.sum(deposit) ?? [deposit?.amount, deposit?.currency].filter(Boolean).join(" ");
  // The basis is looked up as a text key. One that has no text is shown with its underscores as
  // spaces: "per_stay" would read "per stay".
  const depositText =
    amount &&
    [amount, basis && t(`hotel.depositBasis.${basis}`, { defaultValue: basis.replaceAll("_", " ") })]
      .filter(Boolean)
      .join(" ");
  const notes = information.trim();
  // The deposit and the notes are independent: either is enough to show the section, and each
  // block below tests its own value.
  if (!depositText && !notes) return null;
  return (
    <section aria-label={t("hotel.beforeYouGo")} className="tw:flex tw:flex-col tw:gap-4">
      {depositText && (
        <div>
          <h3 className={heading}>{t("hotel.securityDeposit")}</h3>
          <p className="tw:mt-1 tw:text-sm">{depositText}</p>
          <p className="tw:text-xs tw:text-ink-faint">{t("hotel.securityDepositHint")}</p>
        </div>
      )}
      {notes && (
        <div>
          <h3 className={heading}>{t("hotel.importantInformation")}</h3>
          <p className={cn(longText, "tw:mt-1")}>{notes}</p>
        </div>
      )}
    </section>
  );
}

/**
 * Accepts undefined as well as null, so a caller can pass an optional field straight through.
 */
export function CheckInInstructions({ value }: { value: CheckIn | null | undefined }) {
  const { t } = useTranslation("organisationTravel");
  if (!value) return null;
  // Each entry is the translated sentence or false. The order here is the order of the list on the
  // page.
  const flags: (string | false)[] = [
    value.idRequired && t("checkin.idRequired"),
    value.arrivalTimeRequested && t("checkin.arrivalTime"),
    value.contactBeforeArrival && t("checkin.contactBefore"),
  ];
  // Compares with false instead of testing truthiness, which is enough to narrow the type to
  // strings.
  const notes = flags.filter((each) => each !== false);
  // The names on the left match the fields on the right by position, so change both together. The
  // cast is needed because `map` returns a plain array, whose length TypeScript doesn't know.
  const [instructions, phone, email] = [value.instructions, value.propertyPhone, value.propertyEmail].map((each) =>
    each.trim(),
  ) as [string, string, string];
  if (!notes.length && !instructions && !phone && !email) return null;
  // The phone button needs at least one digit, so a text such as "n/a" gives no link, and the
  // email button needs a valid address. If neither qualifies, their row is empty and its
  // `empty:hidden` class takes it out of the layout, so it adds no gap.
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <h3 className={heading}>{t("checkin.title")}</h3>
      {notes.length > 0 && (
        <ul className="tw:list-disc tw:pl-5 tw:text-sm">
          {notes.map((each) => (
            <li key={each}>{each}</li>
          ))}
        </ul>
      )}
      {instructions && <p className={longText}>{instructions}</p>}
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
        {/\d/.test(phone) && (
          <Button
            as="a"
            href={callTo(phone)}
            size="sm"
            variant="tertiary"
            aria-label={t("checkin.callHotel", { phone })}
          >
            {phone}
          </Button>
        )}
        {isValidEmail(email) && (
          <Button
            as="a"
            href={mailTo(email)}
            size="sm"
            variant="tertiary"
            aria-label={t("checkin.emailHotel", { email })}
          >
            {email}
          </Button>
        )}
      </div>
    </section>
  );
}

/**
 * With `details` null, just the title is shown. The title comes separately, so a rate without room
 * details still has one.
 */
export function RoomDetails({ details, title }: { details: Room | null; title: string }) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // An address that was refused on reading is an empty string. Those are removed here, so that
  // RoomPhotos doesn't get an image without a source.
  const photos = details?.photos.filter(Boolean) ?? [];
  // Leaves out whatever is unknown. The `!!` turns a size or occupancy of null or 0 into false,
  // which the last filter drops, as it drops an empty list of beds. Two beds with types "Double"
  // and "" give just "Double".
  const facts = [
    !!details?.sizeSqm && t("hotel.roomSize", { size: format.number(details.sizeSqm) }),
    !!details?.maxOccupancy && t("hotel.sleeps", { count: details.maxOccupancy }),
    details?.bedTypes
      .map(({ type }) => type)
      .filter(Boolean)
      .join(comma()),
  ].filter(Boolean);
  return (
    <div className="tw:flex tw:min-w-0 tw:gap-3">
      {photos.length > 0 && <RoomPhotos photos={photos} room={title} />}
      <div className="tw:min-w-0">
        <h3 className={heading}>{title}</h3>
        {facts.length > 0 && <p className="tw:text-sm tw:text-ink-soft">{facts.join(" · ")}</p>}
        {!!details?.amenities.length && (
          <p className="tw:line-clamp-2 tw:text-xs tw:text-ink-faint">{details.amenities.slice(0, 8).join(" · ")}</p>
        )}
      </div>
    </div>
  );
}

/**
 * Needs at least one photo, since the first is the thumbnail; RoomDetails checks that before
 * rendering it. The images have an empty `alt`, so the button's label and the dialog's title carry
 * the room's name.
 */
function RoomPhotos({ photos, room }: { photos: string[]; room: string }) {
  const { t } = useTranslation("organisationTravel");
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        aria-label={t("hotel.openRoomPhotos", { room })}
        onClick={() => setOpen(true)}
        className="tw:h-18 tw:w-24 tw:shrink-0 tw:cursor-zoom-in tw:overflow-hidden tw:rounded-control tw:bg-sunken"
      >
        <img src={photos[0]} alt="" loading="lazy" className="tw:size-full tw:object-cover" />
      </button>
      <BaseModal isOpen={isOpen} onClose={() => setOpen(false)} size="lg" title={room} destroyOnClose>
        <div className="tw:flex tw:flex-col tw:gap-3">
          {photos.map((photo) => (
            <img key={photo} src={photo} alt="" className="tw:w-full tw:rounded-control" />
          ))}
        </div>
      </BaseModal>
    </>
  );
}
