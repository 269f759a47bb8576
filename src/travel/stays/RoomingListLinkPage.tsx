/*
 * Serves the rooming list behind a share link, with the token in the address as the only key to
 * it. The token becomes a query, TokenPage handles loading, failure and closed links, and once
 * there is data SharedRoomingList draws totals, guests and a print button. The list is fetched
 * again every minute, and the foot of the page tells when it was last updated.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { optional, pageList, record, text, type Infer } from "@/kernel/api/record";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { EmptyState } from "@/kit/status/EmptyState";
import { mailTo } from "@/kit/values/email-address";
import { sum } from "@/kit/charts/figures";
import { Organiser } from "@/portals/OrganiserMark";
import { tokenLinkQuery } from "@/portals/token-link";
import { TokenPage } from "@/portals/TokenPage";
import { RoomingGuest, roomsOf } from "./rooming-list";

/**
 * Builds on the fields of the signed-in list, so a field added to RoomingGuest is expected here
 * too. Phone and email are optional, and the page leaves out whichever is absent.
 */
const SharedGuest = record({ ...RoomingGuest.fields, phone: optional(text), email: optional(text) });
/**
 * The shape the answer is read as. `brand` and `event` may be missing, so the subtitle reads their
 * names with `?.`.
 */
const SharedList = record({
  hotel: text,
  brand: optional(Organiser),
  event: optional(record({ name: text })),
  guests: pageList(SharedGuest),
});

/**
 * The interval comes after the spread so that it wins over any in the token query. 60_000 ms is
 * one minute.
 */
const sharedListQuery = (token: string) => ({
  ...tokenLinkQuery({ kind: "rooming-list", token, of: SharedList }),
  refetchInterval: 60_000,
});

/** A hotel's rooming list, as its reservations team sees it without an account. */
export function RoomingListLinkPage() {
  const { t } = useTranslation("eventManagement");
  // An address without a token gives "", which keeps the type a plain string for the query.
  const { token = "" } = useParams();
  // One query object goes to both `useQuery` and TokenPage. With the same key they share one cache
  // entry, so the time shown belongs to the data on the page.
  const link = sharedListQuery(token);
  const { dataUpdatedAt } = useQuery(link);
  // Typed as a tuple of one text, since a plain array literal would widen to `string[]`.
  const unavailable: [string] = [t("logistics.errors.link_unavailable")];
  return (
    <TokenPage
      link={link}
      width={760}
      keepsLastPage
      closedIcon="link"
      texts={{
        loading: t("roomingList.title"),
        failed: [t("roomingList.loadError")],
        notFound: unavailable,
        // Gives the same text as `notFound`, so a visitor can't tell a closed link from one that
        // never existed.
        closed: () => unavailable,
      }}
    >
      {(shared) => <SharedRoomingList shared={shared} updatedAt={dataUpdatedAt} />}
    </TokenPage>
  );
}

/**
 * Drawn only with loaded data. The guests total adds up `people` and not rows: a party of 4 and a
 * single guest make 2 rows but 5 guests. Rooms are added through `roomsOf`, the same function each
 * row uses, so the total agrees with the rows.
 */
function SharedRoomingList({ shared, updatedAt }: { shared: Infer<typeof SharedList>; updatedAt: number }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "roomingPage" });
  const format = useFormat();
  const { hotel, brand, event, guests } = shared;
  // A date may be null while a guest's travel is still open; the fallback text then stands where
  // the day would be.
  const day = (date: string | null) => format.venueDay(date, { fallback: t("notSet") });
  return (
    <DashboardSectionShell
      title={t("title", { hotel })}
      subtitle={t("from", { brand: brand?.name, event: event?.name })}
      actions={
        <Button variant="tertiary" startIcon={<Icon name="printer" size={16} />} onClick={() => window.print()}>
          {t("print")}
        </Button>
      }
    >
      {guests.length ? (
        <SurfaceCard>
          <p className="tw:font-medium">
            {t("totals", { guests: sum(guests.map(({ people }) => people)), rooms: sum(guests.map(roomsOf)) })}
          </p>
          <ul className="tw:divide-y tw:divide-line">
            {guests.map((guest) => (
              <li
                key={`${guest.guestKind}-${guest.guestId}`}
                className="tw:break-inside-avoid tw:py-3 tw:wrap-anywhere"
              >
                <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-x-4">
                  <b className="tw:font-medium">{guest.name}</b>
                  <span>{t("people", guest)}</span>
                </div>
                <p>
                  {[
                    t("arrives", { date: day(guest.arrivalDate) }),
                    t("leaves", { date: day(guest.departureDate) }),
                    t("nights", guest),
                  ].join(" · ")}
                </p>
                <p className="tw:text-ink-soft">
                  {[guest.roomType ?? t("roomTypeTbc"), t("rooms", { rooms: roomsOf(guest) })].join(" · ")}
                </p>
                {guest.hotelNotes && <p className="tw:whitespace-pre-line">{guest.hotelNotes}</p>}
                <p className="tw:flex tw:flex-wrap tw:gap-x-4">
                  {guest.phone && <PhoneLink phone={guest.phone} />}
                  {guest.email && <a href={mailTo(guest.email)}>{guest.email}</a>}
                </p>
              </li>
            ))}
          </ul>
        </SurfaceCard>
      ) : (
        <EmptyState iconName="building" title={t("emptyTitle")} description={t("emptyBody")} />
      )}
      <p className="tw:text-sm tw:text-ink-soft">
        {t("live", { time: format.moment(updatedAt, { timeStyle: "short" }) })}
      </p>
    </DashboardSectionShell>
  );
}
