/*
 * Shows one day of a volunteer's work: their shifts, the key times and whom to call. The day comes
 * from useChosenDay if it is one of theirs, or else from dayToOpen, and it selects which sheet is
 * queried. Choosing another day in the list therefore leads to another read. It needs at least one
 * day to be given.
 */
import { useQuery } from "@tanstack/react-query";
import { useId } from "react";
import { dayToOpen } from "@/artists/event-clock";
import { useChosenDay } from "@/artists/useChosenDay";
import { FormControl } from "@/kit/form/FormControl";
import { Card } from "@/kit/layout/Card";
import { callTo } from "@/kit/phone/call-to";
import { Select } from "@/kit/select/Select";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { useTeamWord } from "@/people/useTeamWord";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import { volunteeringApi } from "@/people/volunteering-api";
import { labelled } from "@/kit/values/labelled";
import { NotLoaded } from "./NotLoaded";

/** What somebody has to know of one of their days. */
export function VolunteerDaySheet({ token, days }: { token: string; days: string[] }) {
  const { t, format, dayLabel, shiftTimes } = useVolunteeringLabels();
  const teamWord = useTeamWord();
  const id = useId();
  const [chosen = "", setChosen] = useChosenDay();
  // A remembered day may not be among this volunteer's days, so it is checked before use. With
  // days A and B, a chosen C is ignored and dayToOpen decides. The exclamation mark rests on days
  // not being empty, which the portal page sees to by leaving the sheet out otherwise.
  const day = days.includes(chosen) ? chosen : dayToOpen(days)!;
  // The day is part of what is asked for, so each day has a read of its own.
  const read = useQuery(volunteeringApi.daySheet(token, day));
  const sheet = read.data;
  const options = days.map((value) => ({ value, label: dayLabel(value) }));
  // The loading panel goes away once the first read has ended, whether well or badly; NotLoaded
  // gets the query for the second case. The sheet needs data, so a day without shifts says so only
  // after its sheet has come. Parts that are empty are filtered out before joining, so a shift
  // without a zone reads as times, team and role with no dangling dot.
  return (
    <Card title={t("portal.daySheet")} contentClassName="tw:flex tw:flex-col tw:gap-3">
      <FormControl label={t("portal.chooseDay")} htmlFor={id}>
        <Select
          id={id}
          options={options}
          value={options.find(({ value }) => value === day)}
          onChange={(option) => option && setChosen(option.value)}
        />
      </FormControl>
      {!read.isFetched && <LoadingPanel title={t("portal.loading")} />}
      <NotLoaded of={read} />
      {sheet && (
        <>
          {!sheet.shifts.length && <p>{t("portal.noSheet")}</p>}
          {sheet.shifts.map(({ startsAt, endsAt, department, role, zone }) => (
            <p key={startsAt}>
              {[shiftTimes(startsAt, endsAt), teamWord(department), role, zone].filter(Boolean).join(" · ")}
            </p>
          ))}
          {sheet.keyTimes.length > 0 && (
            <div>
              <strong className="tw:font-semibold">{t("portal.keyTimes")}</strong>
              {sheet.keyTimes.map(({ startsAt, title, stage }) => (
                <p key={`${startsAt} ${title} ${stage}`}>
                  {format.clock(startsAt)} {title} {stage && `(${stage})`}
                </p>
              ))}
            </div>
          )}
          {sheet.leads.length > 0 && (
            <div>
              <strong className="tw:font-semibold">{t("portal.leads")}</strong>
              {sheet.leads.map(({ team, name, phone }) => (
                <p key={`${team} ${name}`}>
                  {labelled(teamWord(team), name)}
                  {phone && (
                    <>
                      {" · "}
                      <a href={callTo(phone)}>{phone}</a>
                    </>
                  )}
                </p>
              ))}
            </div>
          )}
        </>
      )}
    </Card>
  );
}
