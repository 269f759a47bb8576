/*
 * Finds the artist named in the address among the event's artists and shows the profile with its
 * tabs. Each tab's content gets the artist and the profile's path, from which it can build links
 * to other tabs. When there is no artist to show, the shell gets no tabs, and the loading state or
 * a message takes their place. Someone who runs the venue can also start an offer, which offerTo
 * fills from the booking.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { OfferStart } from "@/venue-operations/offer-address";
import { useMakeOffer } from "@/venue-operations/useMakeOffer";
import { useRunsVenue } from "@/venue-operations/useRunsVenue";
import { sectionAddress } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import { eventDays } from "../event-days";
import { hubPath } from "../hub-ref";
import { eventDateOf } from "../set-times";
import { PROFILE_TABS } from "./profile-tabs";
import { useActs } from "./useActs";

/** Everything about one artist's booking. */
export function ArtistPage() {
  const { t } = useTranslation("eventManagement");
  const { artist: artistId } = useParams();
  const { eventId, brandId, participant, permissions } = useWorkspace();
  const { artists, setsOf, whenOf, placeNotesOf } = useActs();
  const days = useCollection(eventDays).rows;
  const mayOffer = useRunsVenue(brandId);
  const makeOffer = useMakeOffer();
  const list = sectionAddress(eventId, "artists");
  // Has no tab at its end, since both the shell and the tab contents add their own.
  const path = `${list}/${artistId}`;
  const artist = useOpenRow(artists.rows, artistId);
  // A tab without an isOpenTo rule is open to everyone. The ?? replaces only a missing answer, so
  // a rule that returns false still hides its tab.
  const tabs = PROFILE_TABS.filter(({ isOpenTo }) => isOpenTo?.(permissions) ?? true).map(
    ({ value, label, Content }) => ({
      value,
      label: t(label),
      content: artist && <Content artist={artist} path={path} />,
    }),
  );

  /** The form has what was entered here, and the days of the act's sets: after midnight still the night's own. */
  function offerTo(act: ArtistBooking) {
    // An act without sets falls back to the date of the booking, cut to its first ten characters
    // to drop any time. For sets on Friday, Friday and Saturday, showDate is Friday and
    // showEndDate below becomes Saturday; if all are on Friday, showEndDate stays empty.
    const [showDate = act.date.slice(0, 10), ...later] = setsOf(act).map((set) => eventDateOf(days, set));
    const { performanceFeeCurrency: currency, depositAmount } = act;
    // The offer counts in minor units, and an amount of 0 is passed on as null, meaning that none
    // was entered.
    const cents = (amount: number) => (amount ? decimalToMinor(amount, currency) : null);
    const offer: OfferStart = {
      performer: act.name,
      showDate,
      showEndDate: later.findLast((date) => date !== showDate) ?? "",
      currency,
      guarantee: cents(act.performanceFeeAmount),
      deposit: cents(depositAmount),
      depositMode: depositAmount ? "amount" : "none",
      depositDue: act.depositDueDate,
      balanceDue: act.balanceDueDate,
      agentName: act.primaryContactName ?? "",
      agentEmail: act.primaryContactEmail ?? "",
    };
    makeOffer(brandId, eventId, offer);
  }

  // For LoadState, isEmpty always says no, so that an event without any artists also reaches the
  // message that this one is gone.
  return (
    <DashboardSectionShell
      title={artist?.name ?? participant.singular}
      subtitle={artist && [artist.performanceType, whenOf(artist), ...placeNotesOf(artist)].filter(Boolean).join(" · ")}
      secondaryActions={[
        artist && mayOffer && { label: t("artists.makeOffer"), onClick: () => offerTo(artist) },
        artist && { label: t("artists.glance"), to: hubPath(eventId, { kind: "performer", id: artist.id }) },
      ]}
      back={{ to: list, label: participant.plural }}
      tabs={artist && tabs}
      tabsPath={path}
    >
      {!artist && (
        <LoadState of={artists} isEmpty={() => false}>
          {() => <EmptyState iconName="music" title={t("artists.gone")} description={t("artists.goneHint")} />}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}
