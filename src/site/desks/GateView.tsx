/*
 * Lets the user pick one of an event's gates and mounts the scanning gate for it. The choice
 * starts from tab storage, or from SITE where nothing is stored, and each change goes to both
 * storage and state, so it outlasts this component. The chosen id is looked up among the fetched
 * zones on every render, which is how a deleted zone takes its gate away.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { EventStaffGate } from "@/desks/EventStaffGate";
import { useDesksLabels } from "@/desks/useDesksLabels";
import { tabStorage } from "@/kit/browser/stored";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { gateZonesQuery, SITE } from "./on-site";

/**
 * Stands in where the event has no zones, so that SITE, the default choice, still finds a match.
 */
const ENTRANCE = [{ id: SITE, name: null }];

/** This device as one of the event's staff gates. */
export function GateView({ eventId }: { eventId: string }) {
  const { t, zoneLabel } = useDesksLabels();
  const zones = useQuery(gateZonesQuery(eventId));
  // The event's id is in the key, so a gate chosen for one event is not taken up by another.
  const place = `staff-gate:${eventId}`;
  const [chosen, setChosen] = useState(() => tabStorage.read(place) ?? SITE);
  function choose(zoneId: string): void {
    tabStorage.write(place, zoneId);
    setChosen(zoneId);
  }
  return (
    <LoadState of={zones}>
      {({ zones: known }) => {
        const gates = (known.length ? known : ENTRANCE).map((zone) => ({ value: zone.id, label: zoneLabel(zone) }));
        // Where its zone is gone, nobody is let in until this device has another.
        const gate = gates.find(({ value }) => value === chosen);
        return (
          <div className="tw:flex tw:max-w-[640px] tw:flex-col tw:gap-5">
            <FormControl label={t("gate.whichGate")} htmlFor="which-gate">
              <Select
                id="which-gate"
                options={gates}
                value={gate ?? null}
                onChange={(option) => option && choose(option.value)}
              />
            </FormControl>
            {gate && <EventStaffGate eventId={eventId} zoneId={gate.value} zoneName={gate.label} />}
          </div>
        );
      }}
    </LoadState>
  );
}
