/*
 * Shows and changes the frame for meetings: the switches, the places, the times and the exhibitors
 * who take part. The overview comes in from the parent and is split between four cards. The first
 * three cards change things through useNetworkingActions and hold no copy of the records, so what
 * they show changes when a new overview arrives. Their only state is which dialog is open. Without
 * the right to manage, the switches are locked and the buttons to add, edit or remove are left
 * out.
 */
import { useState } from "react";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { groupBy } from "@/kit/values/group-by";
import { networkingWalkthrough } from "@/kit/walkthrough/definitions/site";
import { AddTimesDialog } from "../AddTimesDialog";
import { MEETING_LENGTHS } from "../meeting-times";
import { useNetworkingLabels } from "../useNetworkingLabels";
import { ExhibitorMeetingsList } from "./ExhibitorMeetingsList";
import { MeetingPlaceDialog } from "./MeetingPlaceDialog";
import type { MeetingPlace, MeetingTime, NetworkingOverview, NetworkingSettings } from "./networking";
import { useNetworkingActions } from "./useNetworkingActions";

const { anchors } = networkingWalkthrough;

interface SetupProps {
  eventId: string;
  canManage: boolean;
}

/** Who can meet, where and when. */
export function NetworkingSetup({ overview, ...rest }: SetupProps & { overview: NetworkingOverview }) {
  // The rest carries eventId and canManage to the three cards that can change something; the list
  // of exhibitors needs neither.
  const { settings, places, times, exhibitors } = overview;
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-5 tw:xl:grid-cols-2">
      <Switches settings={settings} {...rest} />
      <Places places={places} {...rest} />
      <Times times={times} minutes={settings.meetingMinutes} {...rest} />
      <ExhibitorMeetingsList exhibitors={exhibitors} />
    </div>
  );
}

/**
 * The controls show the saved settings, not a local choice, so a switch takes its new position
 * from the settings that come in after saving.
 */
function Switches({ eventId, canManage, settings }: SetupProps & { settings: NetworkingSettings }) {
  const { t } = useNetworkingLabels();
  const { saveSettings } = useNetworkingActions(eventId);
  const { directoryOpen, requestsOpen, meetingMinutes, version } = settings;
  // Sends only what changed, along with the version of the settings on screen. Turning the
  // directory off sends two changes in one save, directoryOpen and requestsOpen both false.
  // Turning it on again sends directoryOpen alone, so requests stay off until somebody switches
  // them on.
  const save = (changes: Partial<NetworkingSettings>) => saveSettings.start({ version, changes });
  // The saved length is added to the offered ones, since the Select looks its value up in this
  // list and would otherwise show nothing for a length that is not offered. If 15 and 30 were
  // offered and 20 saved, the options would be 15, 20 and 30. The Set drops the double when the
  // saved length is offered already, and the sort compares numbers, as the default one would
  // compare them as text.
  const lengths = [...new Set([...MEETING_LENGTHS, meetingMinutes])]
    .toSorted((one, other) => one - other)
    .map((value) => ({ value, label: t("setup.minutes", { count: value }) }));
  // All the controls save with the same version, so they are locked together until the running
  // save has ended. The switch for requests is locked as well while the directory is off.
  const isLocked = !canManage || saveSettings.isPending;
  return (
    <Card title={t("setup.title")} data-walkthrough={anchors.switches} contentClassName="tw:flex tw:flex-col tw:gap-4">
      <SwitchField
        label={t("setup.directory")}
        description={t("setup.directoryHelp")}
        checked={directoryOpen}
        disabled={isLocked}
        // Nobody can be asked where nobody is shown.
        onChange={({ target }) =>
          save({ directoryOpen: target.checked, ...(!target.checked && { requestsOpen: false }) })
        }
      />
      <SwitchField
        label={t("setup.requests")}
        description={t("setup.requestsHelp")}
        note={canManage && !directoryOpen && t("setup.requestsFirst")}
        checked={requestsOpen}
        disabled={isLocked || !directoryOpen}
        onChange={({ target }) => save({ requestsOpen: target.checked })}
      />
      <label className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2" htmlFor="networking-length">
        {t("setup.length")}
        <Select
          id="networking-length"
          options={lengths}
          value={lengths.find(({ value }) => value === meetingMinutes) ?? null}
          disabled={isLocked}
          onChange={(option) => option && save({ meetingMinutes: option.value })}
        />
      </label>
    </Card>
  );
}

/**
 * Lists the places with their table counts. Adding and editing share one dialog, and removing goes
 * through the action's own dialog.
 */
function Places({ eventId, canManage, places }: SetupProps & { places: MeetingPlace[] }) {
  const { t } = useNetworkingLabels();
  // start is called from the row menu, but what the action has to show comes back as
  // removePlace.dialog. The card must render it, or it would never appear.
  const { removePlace } = useNetworkingActions(eventId);
  // Undefined means that no dialog is open, "new" an empty form, and a place the form for that
  // place. The value goes through currentOf with the present list before it reaches the dialog, so
  // the form is not tied to the record as it was when clicked.
  const [edited, setEdited] = useState<MeetingPlace | "new">();
  return (
    <Card
      title={t("places.title")}
      data-walkthrough={anchors.places}
      rightAction={
        canManage && (
          <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("places.add")}
          </Button>
        )
      }
    >
      {places.length ? (
        <RecordList>
          {places.map((place) => (
            <RecordRow
              key={place.id}
              title={place.name}
              rowMenu={
                canManage && [
                  { label: t("actions.edit"), onClick: () => setEdited(place) },
                  { label: t("actions.remove"), variant: "danger", onClick: () => removePlace.start(place) },
                ]
              }
            >
              {t("places.count", { count: place.tableCount })}
            </RecordRow>
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("places.empty")}</p>
      )}
      {edited && (
        <MeetingPlaceDialog eventId={eventId} place={currentOf(places, edited)} onClose={() => setEdited(undefined)} />
      )}
      {removePlace.dialog}
    </Card>
  );
}

/**
 * Groups the times under the day on which they start, so one that runs past midnight stands under
 * its first day only. Times that are booked show how often, and they keep their remove button.
 */
function Times({ eventId, canManage, times, minutes }: SetupProps & { times: MeetingTime[]; minutes: number }) {
  // The event may have no timezone or start date yet. The fallback gives the hooks below a string
  // in any case, and without a start date the dialog gets no day. Otherwise the day is the first
  // ten characters, so "2030-05-04T09:00" gives "2030-05-04".
  const { timezone = "", startDate } = usePlannedEvent();
  // The labels, the actions and the dialog for adding all get the same timezone, so that the times
  // shown and the times entered are meant in one zone.
  const { t, dayOf, timeLabel } = useNetworkingLabels(timezone);
  const { addTimes, removeTime } = useNetworkingActions(eventId, timezone);
  const [isAdding, setAdding] = useState(false);
  return (
    <Card
      title={t("times.title")}
      data-walkthrough={anchors.times}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        canManage && (
          <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setAdding(true)}>
            {t("times.addBlock")}
          </Button>
        )
      }
    >
      {times.length === 0 && <p className="tw:text-ink-soft">{t("times.empty")}</p>}
      {[...groupBy(times, ({ startsAt }) => dayOf(startsAt))].map(([day, ofDay]) => (
        <section key={day}>
          <h3 className="tw:mb-2 tw:text-sm tw:font-medium">{day}</h3>
          <ul className="tw:flex tw:flex-wrap tw:gap-2">
            {ofDay.map((time) => {
              // Used twice: as the visible text and in the label of the remove button, which has
              // only an icon and would otherwise sound the same for every time.
              const span = `${timeLabel(time.startsAt)}–${timeLabel(time.endsAt)}`;
              return (
                <li
                  key={time.id}
                  className="tw:flex tw:min-h-9 tw:items-center tw:gap-1 tw:rounded-control tw:border tw:border-line tw:pl-3 tw:tabular-nums"
                >
                  {span}
                  {time.booked > 0 && (
                    <span className="tw:text-sm tw:text-ink-soft">· {t("times.booked", { count: time.booked })}</span>
                  )}
                  {canManage ? (
                    <Button
                      size="icon"
                      variant="transparent"
                      aria-label={t("times.remove", { time: span })}
                      startIcon={<Icon name="cross" size={14} />}
                      onClick={() => removeTime.start(time)}
                    />
                  ) : (
                    <span className="tw:w-2" />
                  )}
                </li>
              );
            })}
          </ul>
        </section>
      ))}
      {isAdding && (
        <AddTimesDialog
          addTimes={addTimes}
          timezone={timezone}
          minutes={minutes}
          day={startDate?.slice(0, 10)}
          onClose={() => setAdding(false)}
        />
      )}
      {removeTime.dialog}
    </Card>
  );
}
