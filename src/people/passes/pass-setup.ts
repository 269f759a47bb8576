import { eventDays } from "@/artists/event-days";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useCollection } from "@/workspace/useCollection";
import { passGroups, passTypes, zones, type PassRecord } from "../passes";

/** The days between two, with both. */
function daysFrom(first: string, last: string): string[] {
  const days: string[] = [];
  for (let at = Date.parse(first); at <= Date.parse(last) && days.length < 60; at += 24 * 3600_000)
    days.push(new Date(at).toISOString().slice(0, 10));
  return days;
}

/** What an event's passes are made of. */
export function usePassSetup() {
  const { startDate, endDate } = useOpenEvent();
  const types = useCollection(passTypes);
  const groups = useCollection(passGroups).rows;
  const allZones = useCollection(zones).rows;
  const planned = useCollection(eventDays).rows.map(({ date }) => date);
  const shown = startDate ? daysFrom(startDate.slice(0, 10), (endDate || startDate).slice(0, 10)) : [];
  const typeOf = ({ credentialId }: Pick<PassRecord, "credentialId">) =>
    types.rows.find((type) => !!credentialId && type.credentialId === credentialId);
  return {
    types: types.rows,
    groups,
    zones: allZones,
    /** Those with an audience, and those of building and breaking down. */
    days: [...new Set([...planned, ...shown])].toSorted(),
    typeOf,
    groupOf: ({ groupId }: Pick<PassRecord, "groupId">) => groups.find(({ id }) => id === groupId),
    /** What a pass opens: its own zones and days, or else its type's. */
    zonesOf(pass: PassRecord) {
      const ids = pass.zoneIds ?? typeOf(pass)?.access.zone_ids ?? [];
      return allZones.filter(({ id }) => ids.includes(Number(id)));
    },
    daysOf: (pass: PassRecord): string[] => pass.validDates ?? typeOf(pass)?.access.valid_dates ?? [],
    /** Passes name their type by its credential. */
    typeOptions: types.rows.flatMap(({ credentialId, name }) =>
      credentialId ? { value: credentialId, label: name } : [],
    ),
    groupOptions: groups.map(({ id, name }) => ({ value: id, label: name })),
  };
}
