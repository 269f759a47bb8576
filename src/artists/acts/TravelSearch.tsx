/*
 * Starts searches for a hotel or for flights and writes the option that is picked into the act's
 * booking. A button opens the drawer for one kind, which shows either the form that starts a run
 * or the first run with its results. A pick goes through stayAt or flyWith, and both end in book,
 * which saves, tells the user and closes the drawer. A hotel is first found or added among the
 * accommodations, while a flight is kept as a line of text.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isSame } from "@/kernel/form/form-values";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Card } from "@/kit/layout/Card";
import { accommodations } from "@/travel/accommodations";
import type { FlightItinerary, HotelOption, ResearchKind } from "@/workspace/research-results";
import { useResearch } from "@/workspace/research-runs";
import { ResearchRunCard } from "@/workspace/ResearchRunCard";
import type { Subject } from "@/workspace/subject";
import { useCollection } from "@/workspace/useCollection";
import { useGuardedClose } from "@/workspace/useGuardedClose";
import { artists, type ArtistBooking } from "../artists";
import { defaultStayDates } from "./travel-research";
import { FindFlightsForm, FindHotelsForm } from "./travel-search-forms";
import { FlightCard, HotelCard, useFlightWords } from "./travel-options";
import { useActs } from "./useActs";

/** Has Orin look for an act's hotel and flights. What is chosen stands in the booking then. */
export function TravelSearch({ artist }: { artist: ArtistBooking }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.search" });
  const about: Subject = { type: "artist", artistId: Number(artist.id) };
  const hotels = useResearch("find_hotels", about);
  const flights = useResearch("find_flights", about);
  const bookings = useCollection(artists);
  const places = useCollection(accommodations);
  const wordsOf = useFlightWords();
  /** With the day that the schedule has. */
  const scheduled = { ...artist, date: useActs().dateOf(artist) };
  const [opened, setOpened] = useState<Exclude<ResearchKind, "find_vendors">>();
  const [isAsking, setAsking] = useState(false);

  const searches = { find_hotels: hotels, find_flights: flights };
  const kinds = ["find_hotels", "find_flights"] as const;
  // The first run alone is looked at. Without one this is undefined, and the form is shown
  // whatever isAsking says.
  const [run] = opened ? searches[opened].runs : [];
  const asks = isAsking || !run;
  const close = () => setOpened(undefined);
  // Closing by hand goes through the guard, to which the forms report unsaved input. The function
  // book calls close directly, as the choice is saved by then.
  const guard = useGuardedClose(close);

  function open(kind: typeof opened) {
    setOpened(kind);
    // Takes back an earlier "again", so that a kind that has a run opens on it and not on the
    // form.
    setAsking(false);
  }
  async function book(changes: Partial<ArtistBooking>, name: string) {
    // If the change is refused, the await throws and neither the notice nor the closing follows,
    // so the options stay in view.
    await bookings.change(artist, changes);
    notifySuccess(t("chosen", { name }));
    close();
  }
  async function stayAt({ name, address }: HotelOption) {
    // Name and address must both be equal. A hotel that is already among the places is used again,
    // and one of the same name elsewhere is a place of its own.
    const known = places.rows.find((place) => place.name === name && place.address === address);
    // The booking needs the id, so the place is added before it. It stays even if the booking is
    // refused afterwards.
    const { id } = known ?? (await places.add({ ...places.formOf(undefined).initialValues, name, address }));
    const { checkIn, checkOut } = defaultStayDates(scheduled);
    // The nights may have changed since Orin looked, or the act's day.
    const isAsThen = isSame(run?.usualDates, { checkInDate: checkIn, checkOutDate: checkOut });
    // Say that 1 to 5 February were asked for. They are booked while the act's usual nights equal
    // those kept with the run; if the usual nights have become 1 to 9 February, those are booked
    // instead. An empty day is stored as null.
    const nights = (isAsThen && run?.dates) || { checkInDate: checkIn || null, checkOutDate: checkOut || null };
    await book({ accommodationId: id, customAccommodation: "", selfArrangedAccommodation: false, ...nights }, name);
  }
  const output = run?.output;
  /** Takes the place of another that was chosen from the same ones. */
  function flyWith(flight: FlightItinerary, offered: FlightItinerary[]) {
    const { line } = wordsOf(flight);
    const others = offered.map((each) => wordsOf(each).line);
    // The flights share one text, parted by "; ". If it is "Aisle seat; A" and B is picked from
    // the offers A and B, A is dropped and "Aisle seat; B" remains. The picked flight is among the
    // offers too, so picking it twice doesn't write it twice.
    const kept = artist.flightRequirements.split("; ").filter((part) => part && !others.includes(part));
    return book({ flightRequirements: [...kept, line].join("; ") }, line);
  }

  return (
    <Card title={t("title")} subtitle={t("hint")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {kinds.map((kind) => (
          <Button key={kind} size="sm" variant="tertiary" onClick={() => open(kind)}>
            {t(searches[kind].isBusy ? `${kind}.busy` : `${kind}.open`)}
          </Button>
        ))}
      </div>
      {opened && (
        <Drawer
          open
          title={t(`${opened}.open`)}
          panelClassName="tw:w-[520px]"
          className="tw:flex tw:flex-col tw:gap-4"
          onClose={guard.close}
        >
          {asks && opened === "find_hotels" && (
            <FindHotelsForm
              artist={scheduled}
              onUnsaved={guard.onUnsaved}
              onSubmit={(asked) => hotels.start(asked).then(() => setAsking(false))}
            />
          )}
          {asks && opened === "find_flights" && (
            <FindFlightsForm
              artist={scheduled}
              onUnsaved={guard.onUnsaved}
              onSubmit={(asked) => flights.start(asked).then(() => setAsking(false))}
            />
          )}
          {!asks && (
            <>
              <ResearchRunCard run={run}>
                {!searches[opened].isBusy && (
                  <Button size="sm" variant="tertiary" fitContent onClick={() => setAsking(true)}>
                    {t("again")}
                  </Button>
                )}
              </ResearchRunCard>
              {output?.kind === "find_hotels" &&
                output.hotels.map((hotel) => (
                  <HotelCard key={hotel.id} hotel={hotel} onChoose={() => void stayAt(hotel).catch(() => {})} />
                ))}
              {output?.kind === "find_flights" &&
                output.itineraries.map((flight) => (
                  <FlightCard
                    key={flight.id}
                    flight={flight}
                    onChoose={() => void flyWith(flight, output.itineraries).catch(() => {})}
                  />
                ))}
            </>
          )}
          {guard.question}
        </Drawer>
      )}
    </Card>
  );
}
