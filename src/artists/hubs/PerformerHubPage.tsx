/*
 * Builds the page of one act from the hub's own answer and from lists the workspace holds for the
 * whole event: schedule, journeys, hotels and advances. Each list is narrowed to the act by its
 * booking id, taken from the address. From the results it works out what is still missing, says so
 * at the top, and hands the same pieces to the cards below. HubFrame holds back the content until
 * the hub and the lists have data, so the code before the return must cope with absent data, while
 * the render function may rely on it.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { AskOrinButton } from "@/assistant/AskOrinButton";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { accommodations } from "@/travel/accommodations";
import { isTravelling, travelReservations } from "@/travel/travel-reservations";
import { taskDueState } from "@/workspace/days";
import { isAbout } from "@/workspace/subject";
import { useTaskSuggestions } from "@/workspace/task-suggestions";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { neededSections } from "../advancing/advance-state";
import { advancesQuery } from "../advancing";
import { DressingRoomsCard } from "../DressingRoomsCard";
import { isClock } from "../set-times";
import { useHubFormat } from "./useHubFormat";
import { appearancesOf, placeOf } from "../programming-items";
import { useSchedule } from "../schedule/useSchedule";
import { ActCostsCard } from "./ActCostsCard";
import { AdvanceActivityCard, AdvanceCard, ContactsCard } from "./advance-cards";
import { AllowancesHubCard } from "./AllowancesHubCard";
import { DealCard } from "./DealCard";
import { HireNeedsHubCard } from "./HireNeedsHubCard";
import { HubColumns, HubFrame } from "./HubFrame";
import { performerHubQuery } from "./hubs";
import { HubTasksCard } from "./HubTaskList";
import { SetsCard } from "./SetsCard";
import { stillNeeded } from "./still-needed";
import { HotelCard, JourneysCard } from "./travel-cards";
import { useSectionOpener } from "./useSectionOpener";

/** All that the workspace knows of one act, and what is still missing. */
export function PerformerHubPage() {
  const { t } = useTranslation("eventHubs", { keyPrefix: "performer" });
  const { and } = useFormat();
  const format = useHubFormat();
  const { artist: bookingId = "" } = useParams();
  const { eventId, participant, permissions } = useWorkspace();
  const openerOf = useSectionOpener();
  // Brings what belongs to this act alone: open tasks, dressing rooms and finance. The name, stage
  // and times come from the schedule instead.
  const hub = useQuery(performerHubQuery(eventId, bookingId));
  const schedule = useSchedule(appearancesOf);
  const journeys = useCollection(travelReservations);
  const hotels = useCollection(accommodations);
  const advances = useQuery(advancesQuery(eventId));
  // Suggested tasks about this act, used further down just to count the overdue ones. The subject
  // takes a number, while the address gives text. The tasks shown in the card and in the figures
  // are those of the hub's answer.
  const tasks = useTaskSuggestions().tasks.filter(
    isAbout({ subject: { type: "artist", artistId: Number(bookingId) } }),
  );

  // Undefined while the schedule loads and also when it has no such booking, so the title falls
  // back to the workspace's word for a participant.
  const artist = schedule.artists.find(({ id }) => id === bookingId);
  // Undefined when the act has no advance yet, which is a normal state and not an error. The
  // callout, the figures and several cards treat it as "not started".
  const advance = advances.data?.find(({ talentBookingId }) => talentBookingId === bookingId);
  // Sorted as text by date and start time, which is the order of time as long as dates begin with
  // the year and hours have two digits: "2030-06-07 09:30" comes before "2030-06-07 21:00". The
  // first one is taken as the act's main set, so this order also decides what the figures show.
  const sets = schedule.slots
    .filter(({ participants }) => participants.some(({ artistId }) => artistId === bookingId))
    .toSorted((one, other) => `${one.date} ${one.startTime}`.localeCompare(`${other.date} ${other.startTime}`));
  // Journeys that isTravelling turns down are left out here, so they neither show in the card nor
  // count when looking for what is missing.
  const trips = journeys.rows.filter((journey) => isTravelling(journey) && journey.talentBookingId === bookingId);
  const [first] = sets;
  // The stage of the first set, in the shape placeOf expects: the slot's stage id goes in as the
  // venue id. Without any set it is undefined and the page says there is no stage.
  const place = first && placeOf({ venueId: first.stageId, venueLabel: first.venueLabel }, schedule.stages);
  const path = `/event/${eventId}/management/artists/${bookingId}`;

  // The first list without data stands for all of them, so its loading or its error is what one
  // sees. Once all four have data, "advances" is passed on merely because something must be.
  return (
    <HubFrame
      kind="performer"
      hub={hub}
      reading={[schedule.reading, journeys, hotels, advances].find(({ data }) => !data) ?? advances}
      title={artist?.name ?? participant.singular}
      subtitle={artist?.performanceType}
      list="artists"
      actions={[{ label: t("profile"), to: path }]}
    >
      {({ tasks: openTasks, dressingRooms, finance, financeHidden }) => {
        // The hub may exist while the schedule doesn't list the booking. All cards need the
        // artist, so nothing is drawn then.
        if (!artist) return null;
        const { name, setTime } = artist;
        // The booked time may be free text. A clock time is put in the reader's format and
        // anything else is shown as it was written. It is used only if the act has no set in the
        // schedule.
        const bookedTime = isClock(setTime) ? format.clock(setTime) : setTime;
        const lateTasks = tasks.filter((task) => taskDueState(task).state === "overdue").length;
        // Must get the narrowed lists, not those of the event, or the act would seem to have the
        // sets and journeys of others. Each entry has a code, which picks its text, and a count.
        const missing = stillNeeded({ artist, sets, journeys: trips, advance, lateTasks });
        const items = and(missing.map(({ code, count }) => t(`missing.${code}`, { count })));
        const sections = advance && neededSections(advance);
        // Together with the number of needed sections this gives the progress: 3 confirmed of 5
        // needed reads as 3 of 5. Without an advance both are undefined and the figure stays
        // blank.
        const confirmed = sections?.filter(({ status }) => status === "confirmed").length;
        // Both the workspace's permission and the hub's answer must allow it. If either says no,
        // the deal card is locked and the card of costs isn't rendered at all.
        const mayReadMoney = permissions.canViewFinance && !financeHidden;
        // The callout has three cases. Missing things are named, with a further sentence if there
        // is no advance; with nothing missing but no advance, only that sentence shows; "all set"
        // needs both an advance and an empty list. The icon follows the same rule.
        return (
          <>
            <Callout iconName={missing.length || !advance ? "intelligence" : "tick-circle"}>
              {sentences(
                missing.length > 0 && t("orin.missing", { name, items }),
                !advance && t("empty.advance"),
                !missing.length && advance && t("orin.allSet", { name }),
              )}
              <AskOrinButton className="tw:print:hidden" buildPrompt={() => t("orin.prompt", { name })} />
            </Callout>
            <Card>
              <DefinitionList>
                <DefinitionItem label={t("metrics.plays")}>
                  {first
                    ? format.dayTime(`${first.date} ${first.startTime}`)
                    : [artist.date && format.day(artist.date), bookedTime].filter(Boolean).join(", ") || t("noSetTime")}
                </DefinitionItem>
                <DefinitionItem label={t("metrics.stage")}>{place || t("noStage")}</DefinitionItem>
                <DefinitionItem label={t("metrics.advance")}>
                  {sections && t("advanceProgress", { done: confirmed, total: sections.length })}
                </DefinitionItem>
                <DefinitionItem label={t("metrics.tasks")}>{openTasks.open}</DefinitionItem>
              </DefinitionList>
            </Card>
            <HubColumns>
              <>
                <SetsCard
                  title={t("cards.sets")}
                  sets={sets}
                  empty={t("empty.sets")}
                  schedule={schedule}
                  ofAct
                  onOpen={openerOf("schedule")}
                />
                <AdvanceCard advance={advance} onOpen={openerOf("advancing", advance && { advance: advance.id })} />
                <JourneysCard title={t("cards.travel")} journeys={trips} onOpen={openerOf("travel")} />
                <HotelCard
                  artist={artist}
                  hotel={hotels.rows.find(({ id }) => id === artist.accommodationId)?.name}
                  onOpen={openerOf("accommodation")}
                />
                <HireNeedsHubCard eventId={eventId} bookingId={bookingId} onOpen={openerOf("hire_list")} />
              </>
              <>
                <HubTasksCard tasks={openTasks} onOpen={openerOf("tasks")} />
                <DealCard
                  artist={artist}
                  dealType={finance?.dealType}
                  isHidden={!mayReadMoney}
                  onOpen={openerOf("contracts")}
                />
                {mayReadMoney && <ActCostsCard eventId={eventId} bookingId={bookingId} />}
                <ContactsCard artist={artist} advance={advance} onOpen={openerOf("advancing")} />
                <DressingRoomsCard bookings={dressingRooms} onOpen={openerOf("run_of_show")} />
                {advance && (
                  <AllowancesHubCard
                    eventId={eventId}
                    advanceId={advance.id}
                    onOpen={openerOf("advancing", { advance: advance.id, part: "allowances" })}
                  />
                )}
                <AdvanceActivityCard advance={advance} />
              </>
            </HubColumns>
          </>
        );
      }}
    </HubFrame>
  );
}
