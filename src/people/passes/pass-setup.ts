import { useCollection } from "@/workspace/useCollection";
import { passes, passGroups, passTypes, zones, type PassRecord } from "../passes";
import { useShowDays } from "../show-day/show-days";

/** Those whose badges may be printed, and go on showing what they said then. */
export const useIssuedPasses = () => useCollection(passes).rows.filter(({ status }) => status === "issued");

/** What an event's passes are made of. */
export function usePassSetup() {
  const types = useCollection(passTypes);
  const groups = useCollection(passGroups).rows;
  const allZones = useCollection(zones).rows;
  const eventDays = useShowDays().days.map(({ date }) => date);
  const chosen = types.rows.flatMap(({ access }) => access.valid_dates);
  const typeOf = ({ credentialId }: Pick<PassRecord, "credentialId">) =>
    types.rows.find((type) => !!credentialId && type.credentialId === credentialId);
  return {
    types: types.rows,
    groups,
    zones: allZones,
    /** Those with an audience, each with its night, and those of building and breaking down. */
    days: [...new Set([...eventDays, ...chosen])].toSorted(),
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
