import { useMemo } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { asClock } from "@/kernel/format/wall-clock";
import { useCollection } from "@/workspace/useCollection";
import { toZonedInputValue } from "../event-clock";
import { placeOf, programmingItems, type ProgrammingItemRecord } from "../programming-items";
import { sessions, type SessionRecord } from "../sessions";
import { stages } from "../stages";

export interface Plan {
  /** The item of the programme, also for a session that was made from it. */
  key?: string;
  place: string;
  /** Their bookings' ids. */
  people: readonly string[];
  /** On the event's clock. */
  startAt: string;
  endAt?: string | null;
}

/** The others that need the same place or people at the same time. What has no end needs them as it starts. */
export function plannedWith<Other extends Plan>(plan: Plan, others: readonly Other[]): Other[] {
  const timesOf = ({ startAt, endAt }: Plan) => [startAt, endAt || startAt].map((at) => asClock(at).slice(0, 16));
  const [start = "", end = ""] = timesOf(plan);
  const place = plan.place.trim();
  return others.filter((other) => {
    const [otherStart = "", otherEnd = ""] = timesOf(other);
    const isThen = start === otherStart || (start < otherEnd && otherStart < end);
    const needsSame = (place && other.place.trim() === place) || other.people.some((id) => plan.people.includes(id));
    return !!start && isThen && needsSame && other.key !== plan.key;
  });
}

/** An item whose place has its name. */
export const planOf = ({ id, title, kind, venueLabel, participants, startAt, endAt }: ProgrammingItemRecord) => ({
  key: id,
  title,
  kind,
  place: venueLabel,
  people: participants.map(({ talentBookingId }) => talentBookingId),
  startAt,
  endAt,
});

/** Sessions have moments. */
export const planOfSession = (
  { id, programmingItemId, room, startsAt, endsAt }: Omit<SessionRecord, "title">,
  timezone: string | undefined,
) => ({
  key: programmingItemId ?? `session ${id}`,
  place: room?.name ?? "",
  people: [],
  startAt: toZonedInputValue(startsAt, timezone),
  endAt: toZonedInputValue(endsAt, timezone),
});

/** All that has its time at the event: the programme, and the sessions that aren't part of it. */
export function usePlans() {
  const { timezone } = useOpenEvent();
  const items = useCollection(programmingItems).rows;
  const stageList = useCollection(stages).rows;
  const picked = useCollection(sessions).rows;
  return useMemo(
    () => [
      ...items
        .filter(({ status }) => status !== "cancelled")
        .map((item) => planOf({ ...item, venueLabel: placeOf(item, stageList) })),
      ...picked
        .filter(({ status, programmingItemId }) => status !== "cancelled" && !programmingItemId)
        .map((session) => ({ ...planOfSession(session, timezone), title: session.title, kind: "session" })),
    ],
    [items, picked, stageList, timezone],
  );
}
