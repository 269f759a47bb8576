/*
 * Fetches a forecast of staff by hour and team for one day, and offers to add the shifts that the
 * rota still lacks for it. The form is filled with the facts that came back with the forecast, and
 * submitting it changes the query's input, which leads to a new forecast. The shifts to add are
 * worked out from the forecast and the current rota on each render, then sent together in one
 * request. The dialog closes when that succeeds.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { toSnakeCase } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { NumberField, TimeField } from "@/kit/form/fields";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { useCollection } from "@/workspace/useCollection";
import { shifts } from "../shifts";
import { useStaffingLabels } from "./useStaffingLabels";
import { forecastToShifts, stillLacking } from "./coverage";
import { HourTable } from "./HourTable";
import { forecastQuery, rotaPath, type ForecastFacts } from "./rota";

interface ForecastDialogProps {
  eventId: string;
  day: string;
  onClose: () => void;
}

/** How many people the assistant would have on each team through a day, and the shifts that this makes. */
export function ForecastDialog({ eventId, day, onClose }: ForecastDialogProps) {
  const { t, format, dayLabel, timeLabel, errorMessage } = useStaffingLabels();
  // Empty until the form is submitted, so the first query carries no facts from the user. The form
  // shows the facts in the answer, not this state.
  const [facts, setFacts] = useState<Partial<ForecastFacts>>({});
  const forecast = useQuery(forecastQuery(eventId, day, facts));
  // The team's key is passed as the fallback text, for a team that has no translation.
  const teamLabel = (key: string) => t(`forecast.departments.${key}`, key);
  // The rota as it stands, so that shifts already on it can be taken off the suggestions.
  const { rows: rota } = useCollection(shifts);
  // Stays empty while there is no forecast, which also hides the button that adds shifts. It isn't
  // stored, so it follows every change of the forecast or the rota.
  const suggested = forecast.data ? stillLacking(forecastToShifts(forecast.data, teamLabel), rota) : [];
  // Posts the whole list as one batch and then refreshes the rota's path.
  const add = useWrite({
    // Takes the shifts as an argument, so the request holds the list as it was when the button was
    // pressed, even if the suggestions are worked out anew meanwhile.
    write: (added: typeof suggested, attempt) =>
      apiClient.post(`${rotaPath(eventId)}/batch`, { shifts: added.map(toSnakeCase) }, attempt),
    refreshes: { path: rotaPath(eventId) },
    // Counts the shifts that were sent, not the current suggestions, which may shrink once the
    // rota holds the new ones.
    success: (_, added) => t("rota.toasts.added", { count: added.length }),
    failure: errorMessage,
    onSuccess: onClose,
  });

  // A team's counts are matched to the hours by position: the figure at index 2 stands under the
  // third hour, so both lists must have the same order. The last row, with the people on site, is
  // read from the hours themselves. Without any hours the form stays, its button becomes the
  // primary one, and a notice asking for the facts replaces the table.
  return (
    <BaseModal
      isOpen
      size="xl"
      title={t("forecast.title", { day: dayLabel(day) })}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          {suggested.length > 0 && (
            <Button data-confirms isLoading={add.isPending} onClick={() => add.start(suggested)}>
              {t("forecast.addShifts", { count: suggested.length })}
            </Button>
          )}
        </>
      }
    >
      <LoadState of={forecast} loading={<LoadingPanel title={t("forecast.loading")} />}>
        {({ facts: known, hours, departments }) => (
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-5">
            <p className="tw:text-ink-soft">{t("forecast.explainer")}</p>
            <Form<ForecastFacts>
              aria-label={t("forecast.open")}
              draftName={false}
              initialValues={known}
              onSubmit={setFacts}
            >
              <div className="tw:grid tw:gap-4 tw:sm:grid-cols-3">
                <NumberField
                  name="capacity"
                  label={t("forecast.capacity")}
                  hint={t("forecast.capacityHint")}
                  min={1}
                  required
                />
                <TimeField name="doorsOpen" label={t("forecast.doorsOpen")} required />
                <TimeField name="doorsClose" after="doorsOpen" label={t("forecast.doorsClose")} required />
              </div>
              <SubmitButton variant={hours.length ? "tertiary" : "primary"}>{t("forecast.update")}</SubmitButton>
            </Form>
            {hours.length ? (
              <>
                <HourTable
                  caption={t("forecast.caption")}
                  heading={t("filters.department")}
                  hours={hours.map(({ hour }) => timeLabel(hour))}
                  rows={[
                    ...departments.map(({ key, hours: counts }) => ({
                      name: teamLabel(key),
                      cells: hours.map((_, at) => ({ text: format.number(counts[at]) })),
                    })),
                    {
                      name: t("forecast.onSite"),
                      className: "tw:text-ink-soft",
                      cells: hours.map(({ onSite }) => ({ text: format.number(onSite) })),
                    },
                  ]}
                />
                <p className="tw:text-sm tw:text-ink-soft">{t("forecast.howItWorks")}</p>
              </>
            ) : (
              <EmptyState
                iconName="sparkle"
                title={t("forecast.needFactsTitle")}
                description={t("forecast.needFactsBody")}
              />
            )}
          </div>
        )}
      </LoadState>
    </BaseModal>
  );
}
