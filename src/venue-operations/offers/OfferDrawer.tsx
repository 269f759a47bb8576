/*
 * Shows one offer in a drawer: its status, the notices its state calls for, its terms and its
 * history, with actions in the footer. OfferDrawer loads the offer first and then the settlements
 * of its event, and hands both to the caller's actionsOf to decide what can be done. OfferFacts
 * receives the loaded offer and turns it into labelled rows, leaving out what the offer doesn't
 * state. The helpers below it pick the notices and texts, and they are read at render time, so
 * their order in the module doesn't matter.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useBookedAct } from "@/artists/useBookedAct";
import { toDayText } from "@/kernel/format/dates";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import { SecondaryActions, type Action } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { sectionAddress } from "@/workspace/sections";
import { OfferSpaceNotice } from "../OfferSpaceNotice";
import { eventSettlementsQuery } from "../settlements/settlements";
import { useSpaceName } from "../spaces/useSpaceName";
import type { VenueOffer, VenueSettlement } from "../work/records";
import { useVenueWork } from "../work/venue-work";
import { BookingNote } from "./BookingNote";
import { useDealText } from "./deal-text";
import { isAgreed, offerQuery, type OfferDetail } from "./offers";

/**
 * The caller decides on the actions and owns the open state: the drawer is open for as long as it
 * is mounted.
 */
interface OfferDrawerProps {
  offerId: string;
  /**
   * Order matters: the first action becomes the main button and the rest go to SecondaryActions.
   * The settlements can be undefined, for instance when their query failed.
   */
  actionsOf: (offer: VenueOffer, settlements?: VenueSettlement[]) => Action[];
  onClose: () => void;
}

export function OfferDrawer({ offerId, actionsOf, onClose }: OfferDrawerProps) {
  const { t } = useTranslation("venueOps");
  const { brandId } = useVenueWork();
  // Until this has data the footer stays empty, while LoadState covers the body.
  const offer = useQuery(offerQuery(brandId, offerId));
  // Depends on the offer, so the event id is undefined until that has loaded. The actions wait
  // while this is loading, so that the main button doesn't change under the pointer. After a
  // failure isLoading is false again, and actionsOf runs without settlements.
  const settlements = useQuery(eventSettlementsQuery(brandId, offer.data?.eventId));
  // Once they are there, another action may come first.
  const [main, ...others] = offer.data && !settlements.isLoading ? actionsOf(offer.data, settlements.data) : [];
  // An action with an address is rendered as a link; one without it runs its onClick and can show
  // that it is loading.
  return (
    <Drawer
      open
      isBodyTabStop
      title={offer.data?.performerName ?? t("offers.title")}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        main && (
          <>
            <SecondaryActions actions={others} />
            {main.to ? (
              <Button as={Link} to={main.to}>
                {main.label}
              </Button>
            ) : (
              <Button isLoading={main.isLoading} onClick={main.onClick}>
                {main.label}
              </Button>
            )}
          </>
        )
      }
    >
      <LoadState of={offer} failedTitle={t("errors.load")}>
        {(data) => <OfferFacts offer={data} />}
      </LoadState>
    </Drawer>
  );
}

/** Whether the show can still take place. */
const needsSpace = (offer: VenueOffer): boolean =>
  !isOff(offer) && (offer.showEndDate || offer.showDate) >= toDayText(new Date());

/**
 * Both ends count alike here: such an offer needs no space, and with an event it gets the note
 * about its act.
 */
const isOff = ({ status }: VenueOffer): boolean => status === "declined" || status === "withdrawn";

/** An act isn't dropped with its offer: another one may follow. It is removed in the event's list. */
function ActStaysNote({ eventId, offerId }: { eventId: string; offerId: string }) {
  const { t } = useTranslation("venueOps");
  // Without a booked act for this offer there is nothing to point at, so the note disappears.
  const act = useBookedAct(eventId, offerId);
  if (!act) return null;
  // The name is encoded because it goes into a query string: "A & B" becomes "A%20%26%20B", where
  // a bare "&" would cut the search off after "A ".
  const listed = `${sectionAddress(eventId, "artists")}?search=${encodeURIComponent(act.performerName)}`;
  return (
    <Callout iconName="warning">
      <Link to={listed} className="tw:link">
        {t("offers.actStays")}
      </Link>
    </Callout>
  );
}

/**
 * The small formatters return false for a value that isn't there, and facts drops such rows. A new
 * row should follow this, or an empty label shows up.
 */
function OfferFacts({ offer }: { offer: OfferDetail }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers" });
  const { brandId } = useVenueWork();
  const format = useFormat();
  const dealText = useDealText();
  const spaceNameOf = useSpaceName();
  // The event is asked for by id only if the offer carries no eventName; its displayName then
  // labels the link.
  const { data: event } = useEvent(offer.eventName ? null : offer.eventId);
  // Tests for null and not for falsiness, so an agreed amount of 0 is still shown as money.
  const money = (cents: number | null) => cents !== null && format.money(cents, offer.currency);
  // Days are texts, and an empty one means that no day was given.
  const day = (text: string) => !!text && format.day(text);
  // A percentage wins over an amount: with 10 percent and 50000 cents the row shows the 10
  // percent. If both are null, money returns false and the row is dropped.
  const share = (percent: number | null, cents: number | null) =>
    percent === null ? money(cents) : format.percent(percent);

  /** Only what the offer says: most leave most of it open. */
  const facts = (all: Record<string, ReactNode>) => {
    // Drops null, false and empty text but keeps the number 0, so a capacity of 0 still gets its
    // row. The keys are translated labels: two labels with the same wording in one call would
    // merge into one row.
    const given = Object.entries(all).filter(([, value]) => value || value === 0);
    // Avoids an empty definition list; the heading of the surrounding Part stays.
    if (!given.length) return null;
    return (
      <DefinitionList>
        {given.map(([label, value]) => (
          <DefinitionItem key={label} label={label}>
            {value}
          </DefinitionItem>
        ))}
      </DefinitionList>
    );
  };
  // The order of the names is the order on screen. Each name serves twice, as key into TEXTS and
  // as the end of a "form." text key, so a new one needs both.
  const wording = (["bonuses", "hospitality", "clauses", "cancellation", "radius", "notes"] as const)
    .map((name) => ({ name, text: TEXTS[name](offer) }))
    .filter(({ text }) => text);

  // The notices depend on status and event: an agreed offer without an event asks for one, an
  // agreed offer with an event gets the booking note, and a declined or withdrawn one with an
  // event gets the note on its act. A one-day show passes its first day as the last day too.
  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
        <StatusBadge status={offer.status} texts="venueOps:offers.status" exceptions={{ sent: "orin" }} />
        {offer.status === "sent" && offer.expiresOn && t("detail.expires", { date: format.day(offer.expiresOn) })}
      </div>
      {needsSpace(offer) && <OfferSpaceNotice brandId={brandId} offerId={offer.id} />}
      {isAgreed(offer) && !offer.eventId && <Callout iconName="warning">{t("detail.linkEvent")}</Callout>}
      {isAgreed(offer) && offer.eventId && <BookingNote eventId={offer.eventId} offerId={offer.id} />}
      {isOff(offer) && offer.eventId && <ActStaysNote eventId={offer.eventId} offerId={offer.id} />}
      <Part title={t("detail.show")}>
        {facts({
          [t("form.showDate")]: offer.showDate
            ? format.dayRange(offer.showDate, offer.showEndDate || offer.showDate)
            : t("detail.noShow"),
          [t("form.space")]: spaceNameOf(offer),
          [t("form.event")]: offer.eventId && (
            <Link to={sectionAddress(offer.eventId, "contracts")} className="tw:link">
              {offer.eventName || event?.displayName}
            </Link>
          ),
          [t("form.capacity")]: offer.capacity && format.number(offer.capacity),
          [t("form.setLength")]: offer.setLengthMinutes,
        })}
      </Part>
      <Part title={t("detail.deal")}>
        <p className="tw:font-medium">{dealText(offer)}</p>
        {facts({
          [t("form.dealType")]: offer.dealKind !== "other" && offer.dealType,
          [t("form.ticketPrice")]: money(offer.ticketPriceCents),
          [t("form.ticketNotes")]: offer.ticketPriceNotes,
          [t("form.expenses")]: money(offer.expensesCents),
          [t("form.production")]: money(offer.productionBudgetCents),
          [t("form.buyout")]: money(offer.buyoutCents),
          [t("form.deposit")]: share(offer.depositPercent, offer.depositCents),
          [t("form.depositDue")]: day(offer.depositDueOn),
          [t("form.balanceDue")]: day(offer.balanceDueOn),
          [t("form.agencyFee")]: share(offer.agencyFeePercent, offer.agencyFeeCents),
          [t("form.agentName")]: offer.agentName,
          [t("form.agentEmail")]: offer.agentEmail,
        })}
      </Part>
      {wording.length > 0 && (
        <Part title={t("detail.wording")}>
          {wording.map(({ name, text }) => (
            <div key={name}>
              <div className="tw:text-sm tw:text-ink-soft">{t(`form.${name}`)}</div>
              <p className="tw:wrap-anywhere tw:whitespace-pre-line">{text}</p>
            </div>
          ))}
        </Part>
      )}
      <OfferHistory entries={offer.history} />
    </>
  );
}

/**
 * Needed because some names differ from the offer's fields, such as clauses for clausesText and
 * radius for radiusClause.
 */
const TEXTS = {
  bonuses: (offer: VenueOffer) => offer.bonuses,
  hospitality: (offer: VenueOffer) => offer.hospitality,
  clauses: (offer: VenueOffer) => offer.clausesText,
  cancellation: (offer: VenueOffer) => offer.cancellationTerms,
  radius: (offer: VenueOffer) => offer.radiusClause,
  notes: (offer: VenueOffer) => offer.notes,
};

/**
 * Shows the last entry of the list first. The list is copied with toReversed, since reversing in
 * place would change the query's cached data.
 */
function OfferHistory({ entries }: { entries: OfferDetail["history"] }) {
  const { t } = useTranslation("venueOps");
  const { moment } = useFormat();
  // The kind of actor is checked before the name, so a name on an "orin" entry is ignored. An
  // entry with neither gets a fixed text.
  const actor = ({ actorKind, actorName }: OfferDetail["history"][number]) => {
    if (actorKind === "orin") return t("shared.byOrin");
    return actorName ? t("shared.byPerson", { name: actorName }) : t("shared.byKestrune");
  };
  // The title is given two keys: i18next takes the first that exists, so a kind without its own
  // text falls back to the one for terms.
  return (
    <Part title={t("shared.history")}>
      {!entries.length && <p className="tw:text-ink-soft">{t("shared.noHistory")}</p>}
      <Timeline ariaLabel={t("shared.history")}>
        {entries.toReversed().map((entry) => (
          <TimelineItem
            key={entry.id}
            spacing="compact"
            title={t([`offers.history.${entry.kind}`, "offers.history.terms"])}
            timestamp={moment(entry.at)}
            meta={actor(entry)}
          />
        ))}
      </Timeline>
    </Part>
  );
}
