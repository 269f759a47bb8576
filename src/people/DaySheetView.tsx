/*
 * Lays out one day sheet: the stages running late, the cues, the dressing rooms and the contacts,
 * with a summary on top for an act. The parts are drawn from the one `sheet`, and `eventId`
 * decides for whom. With it come the day's problems, links from cues to acts and the act's stay,
 * looked up by the sheet's `scopeId`. Without it, the stay is the one that the sheet brings.
 */
import clsx from "clsx";
import type { ReactNode } from "react";
import { Link } from "react-router";
import { DressingRoomsCard } from "@/artists/DressingRoomsCard";
import { hubPath } from "@/artists/hub-ref";
import { Badge } from "@/kit/badges/Badge";
import { StageBadge } from "@/kit/badges/StageBadge";
import { Card } from "@/kit/layout/Card";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { Callout } from "@/kit/status/Callout";
import type { Cue } from "./cues";
import { isOfAct, type DaySheet } from "./day-sheet";
import { SheetContacts } from "./show-day/sheets/SheetContacts";
import { SheetProblems } from "./show-day/sheets/SheetProblems";
import { TeamWholeStay } from "./show-day/sheets/TeamWholeStay";
import { WholeStayCard } from "./show-day/sheets/WholeStayCard";
import { latenessOf, useRunningOrderLabels } from "./show-day/useRunningOrderLabels";
import { useShowDayLabels } from "./show-day/useShowDayLabels";

interface DaySheetViewProps {
  sheet: DaySheet;
  /**
   * For the event's own team, who also see what is wrong with the day. Pages behind a link leave it out: they show only
   * what the sheet brings.
   */
  eventId?: string;
}

/**
 * The day of one team, act or stage, on the screen and on paper. Needs the catalogues `eventShowDay`,
 * `eventRunningOrder` and `eventSmallItems`.
 */
export function DaySheetView({ sheet, eventId }: DaySheetViewProps) {
  // `dayLabel` gets the sheet's own day, or that of the first cue where the sheet has none, and an
  // empty text when there are no cues either.
  const { t, dayLabel, departmentName } = useShowDayLabels();
  // A department is titled by its label, other sheets by their own name. If that is empty, the
  // heading is left out.
  const name = sheet.department ? departmentName(sheet.department) : sheet.name;
  // Besides adding the act's summary, this hides the occupant in the dressing rooms' card, which
  // other sheets show.
  const isActs = isOfAct(sheet);
  return (
    <article aria-label={name} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      <header>
        {name && <h2 className="tw:text-xl tw:font-semibold tw:tracking-tight tw:wrap-anywhere">{name}</h2>}
        <p className="tw:text-ink-soft">{dayLabel(sheet.dayDate || (sheet.cues[0]?.dayDate ?? ""))}</p>
      </header>
      <RunningLate sheet={sheet} />
      {eventId && <SheetProblems eventId={eventId} day={sheet.dayDate} cues={sheet.cues} />}
      {isActs && <PerformerDay sheet={sheet} />}
      <Card title={t("sheet.cues")} className="tw:break-inside-auto">
        {sheet.cues.length ? (
          <ol className="tw:divide-y tw:divide-line">
            {sheet.cues.map((cue) => (
              <SheetCue key={cue.id} cue={cue} sheet={sheet} eventId={eventId} />
            ))}
          </ol>
        ) : (
          <p className="tw:text-ink-soft">{t("sheet.noCues")}</p>
        )}
      </Card>
      <DressingRoomsCard bookings={sheet.dressingRooms} showOccupant={!isActs} />
      <SheetContacts contacts={sheet.contacts} />
      {isActs && eventId && <TeamWholeStay eventId={eventId} bookingId={sheet.scopeId} />}
      {sheet.stay && !eventId && <WholeStayCard audience="act" stay={sheet.stay} />}
    </article>
  );
}

/**
 * Names the stages that aren't on time, and draws nothing when there are none.
 */
function RunningLate({ sheet }: { sheet: DaySheet }) {
  const { t, latenessText } = useRunningOrderLabels();
  // `latenessOf` decides what counts, not a comparison with 0 here, so the limit stays in one
  // place with the labels. An entry without a stage's name is worded as the whole site.
  const late = sheet.runningLate.filter(({ latenessMinutes }) => latenessOf(latenessMinutes) !== "onTime");
  if (!late.length) return null;
  return (
    <Callout role="status" iconName="clock-2">
      {late.map(({ stageId, stageName, latenessMinutes }) => (
        <p key={stageId}>
          {t("sheet.runningLate", {
            stage: stageName || t("report.wholeSite"),
            lateness: latenessText(latenessMinutes),
          })}
        </p>
      ))}
    </Callout>
  );
}

/**
 * Sums up an act's day: its sets, hotel and contact as paragraphs, then counts and notes in one
 * line below. Missing entries are falsy and filtered out, so they leave no empty paragraph or
 * stray separator.
 */
function PerformerDay({ sheet }: { sheet: DaySheet }) {
  const { t, clock, startOn } = useShowDayLabels();
  const { dayDate, setStartsAt, setEndsAt, stageName, hotel, contact, partySize, guestListCount, hospitalityNotes } =
    sheet;
  // The first set comes from the sheet's own times, the others from the cues. The comparison is
  // strict so that the first isn't listed twice: with `setStartsAt` at 18:00, set cues at 18:00
  // and 21:00 add just the one at 21:00. Without `setStartsAt` no cue passes. The raw values are
  // compared, so both need the same format.
  const laterSets = sheet.cues.filter(
    ({ kind, status, startsAt }) => kind === "set" && status !== "skipped" && setStartsAt && startsAt > setStartsAt,
  );
  // The order here is the order on the card. The contact's text gets an empty `phone`, because the
  // number follows as a link of its own.
  const lines: ReactNode[] = [
    setStartsAt && t("sheet.set", { start: startOn(dayDate, setStartsAt), end: clock(setEndsAt), stage: stageName }),
    ...laterSets.map(({ startsAt, endsAt, stageId }) => {
      // A cue carries only its stage's id, so the name is looked up in the sheet. If the id isn't
      // there, the text gets no name.
      const stage = sheet.stages.find(({ id }) => id === stageId);
      return t("sheet.set", { start: startOn(dayDate, startsAt), end: clock(endsAt), stage: stage?.name });
    }),
    hotel?.name && [t("sheet.hotel", { name: hotel.name }), hotel.address].filter(Boolean).join(" · "),
    contact?.name && (
      <>
        {t("sheet.yourContact", { name: contact.name, phone: "" })}
        {contact.phone && <PhoneLink phone={contact.phone} />}
      </>
    ),
  ].filter(Boolean);
  // These are joined into one text, so each has to be a plain value and not an element. A count of
  // 0 is dropped just like a missing one.
  const extras = [
    partySize && t("sheet.partySize", { count: partySize }),
    guestListCount && t("sheet.guestList", { count: guestListCount }),
    hotel?.name && t("sheet.hotel", { name: hotel.name }),
    hospitalityNotes,
  ].filter(Boolean);
  return (
    <>
      <Card title={t("sheet.yourDay")} contentClassName="tw:flex tw:flex-col tw:gap-1 tw:wrap-anywhere">
        {lines.map((line, place) => (
          <p key={place}>{line}</p>
        ))}
      </Card>
      {extras.length > 0 && <p className="tw:text-ink-soft tw:wrap-anywhere">{extras.join(" · ")}</p>}
    </>
  );
}

interface SheetCueProps {
  cue: Cue;
  /**
   * Needed besides the cue for its list of stages, and for its kind, which decides if the stage is
   * shown.
   */
  sheet: DaySheet;
  /** Links the acts to their hubs. */
  eventId?: string;
}

/**
 * Draws one cue with its times, title, kind and stage, and a badge once its status is other than
 * planned.
 */
function SheetCue({ cue, sheet, eventId }: SheetCueProps) {
  // The kind's label is left out where it equals the title, so that a cue named after its kind
  // doesn't say it twice.
  const { t, clocks, kindLabel, statusLabel } = useShowDayLabels();
  // A stage's own sheet doesn't repeat the stage. Elsewhere a stage that is found gets a badge,
  // and a cue without a stage id is marked as for the whole site, unless it is a set. An id that
  // isn't among the sheet's stages shows neither.
  const stage = sheet.stages.find(({ id }) => id === cue.stageId);
  // The title is a link only with both this and `eventId`; a cue without an act stays plain text
  // for the team too.
  const { talentBookingId } = cue;
  return (
    <li className="tw:flex tw:break-inside-avoid tw:gap-3 tw:py-2.5">
      <span className="tw:w-24 tw:shrink-0 tw:font-medium tw:tabular-nums">{clocks(cue)}</span>
      <div className="tw:min-w-0 tw:grow">
        <div className="tw:font-medium tw:wrap-anywhere">
          {eventId && talentBookingId ? (
            // Not as a HubLink, which brings the dashboard's frame to the pages behind a link.
            <Link
              to={hubPath(eventId, { kind: "performer", id: talentBookingId })}
              className="tw:text-inherit tw:hover:underline"
            >
              {cue.title}
            </Link>
          ) : (
            cue.title
          )}
        </div>
        <div className="tw:flex tw:flex-wrap tw:gap-x-2 tw:text-sm tw:text-ink-soft">
          {kindLabel(cue.kind) !== cue.title && <span>{kindLabel(cue.kind)}</span>}
          {sheet.kind !== "stage" &&
            (stage ? (
              <StageBadge size="sm" name={stage.name} color={stage.colour} />
            ) : (
              !cue.stageId && cue.kind !== "set" && t("filters.wholeSite")
            ))}
        </div>
      </div>
      {cue.status !== "planned" && (
        <Badge
          // Paper outlives how far the day is, but not that something isn't on.
          className={clsx("tw:self-start", cue.status !== "skipped" && "tw:print:hidden")}
          variant={cue.status === "live" ? "success" : "silver"}
          text={statusLabel(cue.status)}
        />
      )}
    </li>
  );
}
