/*
 * Lists the found hotels under sorting and filter controls, and opens one in a drawer where a rate
 * can be chosen. The filters live in one state object, and the visible list is worked out from it
 * and the `hotels` prop on each render. A card reports that it was opened, the list remembers that
 * hotel, and the drawer hands the chosen rate up through `onChoose` together with its hotel and
 * room. Nothing is booked here.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { labelled } from "@/kit/values/labelled";
import type { TravelChoice } from "./choice";
import {
  BeforeYouGoSection,
  CancellationTimeline,
  GuestReviewQuotes,
  GuestSentimentSection,
  HotelScore,
  RoomDetails,
} from "./hotel-details";
import {
  arrangeHotels,
  cheapestRate,
  groupRatesByRoom,
  hotelDistanceKm,
  type FoundHotel,
  type HotelFilters,
  type Position,
} from "./hotels";
import { useTravelFormat } from "./useTravelFormat";

interface HotelResultsProps {
  hotels: FoundHotel[];
  /**
   * Divides the price of the stay into a price per night. That line appears from two nights up, so
   * a value of 0 or 1 never reaches the division.
   */
  nights: number;
  /**
   * Where distances are measured from. With null, or where `hotelDistanceKm` gives null for
   * another reason, the card leaves the distance out.
   */
  venue: Position | null;
  onChoose: (choice: TravelChoice) => void;
}

/**
 * These strings serve both as the `sort` values of the filters and as translation keys, so
 * renaming one means changing it in both places. `as const` keeps them as literal types, which
 * lets `option.value` be assigned to `sort`.
 */
const SORTS = ["sortRecommended", "sortLowestPrice", "sortTopRated", "sortMostStars"] as const;
/**
 * Zero stands for no lower limit in `stars` and `rating`, which is why the selects can use it as
 * the value of their "any" option.
 */
const NO_FILTERS: HotelFilters = { sort: "sortRecommended", stars: 0, rating: 0, isRefundable: false };

/** The hotels that were found; one opens with its rooms and rates. */
export function HotelResults({ hotels, nights, venue, onChoose }: HotelResultsProps) {
  const { t } = useTranslation("organisationTravel");
  const [filters, setFilters] = useState(NO_FILTERS);
  // Holds the hotel itself, not its place in the list, so the drawer keeps its content when a
  // change of filters or order moves that hotel or drops it from `shown`.
  const [opened, setOpened] = useState<FoundHotel>();
  // The heading counts this filtered list, not `hotels`, so the number falls as filters are
  // tightened, and the empty state appears once nothing is left.
  const shown = arrangeHotels(hotels, filters);
  // Builds a select for a lower limit on one numeric filter; `name` decides which field it reads
  // and writes. For stars, `[3, 4, 5]` becomes the values 0, 3, 4 and 5, labelled "any", "3+",
  // "4+" and "5+": 0 is falsy, so it takes the translated label instead of `write`. A cleared
  // select gives no option and falls back to 0, which lifts the limit.
  const atLeast = (label: string, values: number[], name: "stars" | "rating", write: (value: number) => string) => {
    const options = [0, ...values].map((value) => ({ value, label: value ? write(value) : t("any") }));
    return (
      <Select
        size="sm"
        label={label}
        options={options}
        value={options.find(({ value }) => value === filters[name])}
        onChange={(option) => setFilters({ ...filters, [name]: option?.value ?? 0 })}
        className="tw:w-36"
      />
    );
  };
  // Unlike the limits above, sorting has no empty value: its `onChange` ignores a cleared select
  // and keeps the present order.
  const sorts = SORTS.map((value) => ({ value, label: t(value) }));

  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-end tw:gap-3">
        <h2 className="tw:mr-auto tw:w-full tw:text-lg tw:font-semibold tw:sm:w-auto">
          {t("staysFound", { count: shown.length })}
        </h2>
        <Select
          size="sm"
          label={t("sortBy")}
          options={sorts}
          value={sorts.find(({ value }) => value === filters.sort)}
          onChange={(option) => option && setFilters({ ...filters, sort: option.value })}
          className="tw:w-44"
        />
        {atLeast(t("filterStars"), [3, 4, 5], "stars", (value) => `${value}+`)}
        {atLeast(t("filterRating"), [7, 8, 9], "rating", (value) => `${value}+`)}
        <TwCheckbox
          label={t("refundableOnly")}
          checked={filters.isRefundable}
          onChange={({ target }) => setFilters({ ...filters, isRefundable: target.checked })}
          className="tw:min-h-8 tw:items-center"
        />
      </div>
      {!shown.length && <EmptyState iconName="input-search" title={t("noResults")} />}
      <ul className="tw:flex tw:flex-col tw:gap-3">
        {shown.map((hotel) => (
          <li key={hotel.hotelId || hotel.name}>
            <HotelCard hotel={hotel} nights={nights} venue={venue} onOpen={() => setOpened(hotel)} />
          </li>
        ))}
      </ul>
      {opened && (
        <HotelDrawer hotel={opened} nights={nights} onClose={() => setOpened(undefined)} onChoose={onChoose} />
      )}
    </>
  );
}

interface HotelCardProps extends Pick<HotelResultsProps, "nights" | "venue"> {
  hotel: FoundHotel;
  onOpen: () => void;
}

/**
 * Sums up one hotel by its cheapest rate: the price, the price per night and the refund note come
 * from that same rate, so they belong together. The button only opens the drawer; the rate itself
 * is picked there.
 */
function HotelCard({ hotel, nights, venue, onOpen }: HotelCardProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // May be missing when the hotel has no rate to show, so what follows has to cope without one.
  const rate = cheapestRate(hotel.rates);
  const km = hotelDistanceKm(hotel, venue);
  // Skips empty entries and takes the first usable photo; with none, the image is left out
  // altogether.
  const photo = hotel.photos.find(Boolean);
  // Entries that do not apply turn falsy and are filtered out before joining, so no stray
  // separator remains. `!!hotel.stars` drops a hotel with 0 stars, while the distance is compared
  // with null so that 0 km at the venue still shows.
  const facts = [
    !!hotel.stars && t("starsLabel", { count: hotel.stars }),
    km !== null && format.number(km, { style: "unit", unit: "kilometer" }),
    // The rate whose price shows; others may differ.
    rate && t(rate.refundable ? "refundable" : "nonrefundable"),
  ];
  // A missing rate and a rate without an amount both end in `amount` null, which hides the price
  // block. With 300 for 3 nights the block shows 300 as the total and 100 per night.
  const { amount, currency } = rate?.total ?? { amount: null, currency: "" };
  return (
    <SurfaceCard className="tw:flex tw:gap-4 tw:max-sm:flex-col tw:md:p-4">
      {photo && (
        <img
          src={photo}
          alt=""
          loading="lazy"
          className="tw:h-28 tw:w-40 tw:shrink-0 tw:rounded-control tw:bg-sunken tw:object-cover tw:max-sm:hidden"
        />
      )}
      <div className="tw:min-w-0 tw:grow">
        <h3 className="tw:text-base tw:font-semibold">{hotel.name}</h3>
        <p className="tw:text-sm tw:text-ink-soft">{hotel.address}</p>
        <p className="tw:mb-2 tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</p>
        <HotelScore rating={hotel.rating} reviews={hotel.reviews} align="start" size="compact" />
      </div>
      <div className="tw:flex tw:shrink-0 tw:gap-x-4 tw:gap-y-2 tw:max-sm:items-end tw:max-sm:justify-between tw:sm:flex-col tw:sm:items-end tw:sm:justify-between">
        {amount !== null && (
          <div className="tw:sm:text-right">
            <div className="tw:text-lg tw:font-semibold tw:tabular-nums">{format.money(amount, currency)}</div>
            <div className="tw:text-xs tw:text-ink-soft">{t("totalForStay")}</div>
            {nights > 1 && (
              <div className="tw:text-xs tw:text-ink-soft tw:tabular-nums">
                {t("perNight", { price: format.money(amount / nights, currency) })}
              </div>
            )}
          </div>
        )}
        <Button size="sm" variant="tertiary" aria-label={labelled(t("choose"), hotel.name)} onClick={onOpen}>
          {t("choose")}
        </Button>
      </div>
    </SurfaceCard>
  );
}

interface HotelDrawerProps extends Pick<HotelResultsProps, "nights" | "onChoose"> {
  hotel: FoundHotel;
  onClose: () => void;
}

/**
 * Groups the rates by room, so a room's details appear once above its offers. An offer without a
 * readable total stays choosable and shows `amountUnknown`. Choosing passes on `offerRef` and
 * `total` along with the hotel, rate and room title, so the receiver need not look them up again.
 * The drawer does not close itself on a choice; that is up to whoever handles `onChoose`.
 */
function HotelDrawer({ hotel, onClose, onChoose }: HotelDrawerProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  return (
    <Drawer
      open
      title={hotel.name}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
    >
      {groupRatesByRoom(hotel.rates).map((room) => (
        <section key={room.key} className="tw:flex tw:flex-col tw:gap-3">
          <RoomDetails details={room.details} title={room.title} />
          {room.offers.map((rate) => (
            <div
              key={rate.offerRef}
              className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3"
            >
              <div className="tw:min-w-48 tw:flex-1">
                <CancellationTimeline offer={rate} />
              </div>
              <div className="tw:flex tw:flex-col tw:items-end tw:gap-2">
                <b className="tw:font-semibold tw:tabular-nums">{format.sum(rate.total) ?? t("amountUnknown")}</b>
                <Button
                  size="sm"
                  aria-label={labelled(t("bookHotel"), rate.title)}
                  onClick={() =>
                    onChoose({ offerRef: rate.offerRef, total: rate.total, stay: { hotel, rate, room: room.title } })
                  }
                >
                  {t("choose")}
                </Button>
              </div>
            </div>
          ))}
        </section>
      ))}
      <GuestSentimentSection sentiment={hotel.sentiment} />
      <GuestReviewQuotes highlights={hotel.reviewHighlights} />
      <BeforeYouGoSection information={hotel.information} deposit={hotel.deposit} />
    </Drawer>
  );
}
