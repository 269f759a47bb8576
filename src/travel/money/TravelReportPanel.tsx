/*
 * Takes the choices for a travel report, has the server start it and follows the task to its end.
 * The task id from useStoredExportTask decides what is shown: the form while there is none,
 * ReportState as soon as there is one. ReportState asks for the status repeatedly and ends in a
 * download, a cancelled notice or a failure. Forgetting the id leads back to the form.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { BrandPicker } from "@/brands/BrandPicker";
import { failureStatus, isPassingFailure } from "@/kernel/api/failures";
import { keepAnswer } from "@/kernel/cache/patch";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { ExportDate } from "@/kernel/downloads/ExportBanner";
import { useExportTaskDownload } from "@/kernel/downloads/export-task";
import { useStoredExportTask } from "@/kernel/downloads/useStoredExportTask";
import { Form } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, DateField, RadioField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { travelEarningsWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { cancelReport, isBeingMade, reportPath, reportQuery, startReport, type ReportMode } from "./travel-report";

interface TravelReportPanelProps {
  /** Whoever is signed in: nobody else follows their report. */
  actorId: string;
  mode: ReportMode;
  /** Whose purchases they are. */
  eventId?: string;
}

/**
 * Also the type of what the form submits. An empty date means no limit on that side and is sent as
 * null, so the untouched form asks for both booking types over all time.
 */
const CHOICES = { bookingTypes: ["hotel", "flight"], from: "", until: "", scope: "all", brandId: "", eventId: "" };

/** Has a report of hotels and flights made, follows it, and downloads it. It can be left and found again. */
export function TravelReportPanel({ actorId, mode, eventId }: TravelReportPanelProps) {
  const { t } = useTranslation("travelReports");
  // For "purchases" the event id is part of the path; for "earnings" the path is fixed and an
  // event can only be named in the body.
  const path = reportPath(mode, eventId);
  // Actor, mode and event are all in the key, so an earnings report and the purchases reports of
  // two events are each followed separately.
  const { taskId, startedAt, remember } = useStoredExportTask(`ksr_travel-report-${actorId}-${mode}-${eventId ?? ""}`);
  const isEarnings = mode === "earnings";
  // Scope itself isn't sent; it only decides which id goes along. With scope "event", eventId
  // "101" and a brandId still holding "5", the body names event 101 and no brand. For purchases
  // neither id is put in the body.
  const start = useWrite({
    write: ({ scope, ...choices }: typeof CHOICES, attempt) =>
      startReport(
        path,
        {
          ...choices,
          brandId: isEarnings && scope === "brand" ? choices.brandId : undefined,
          eventId: isEarnings && scope === "event" ? choices.eventId : undefined,
        },
        attempt,
      ),
    // Remembering the id is what swaps the form for ReportState.
    onSuccess: (id) => remember(id),
    failure: { otherwise: t("startFailed") },
    unclear: t("startFailed"),
  });

  // The form compares the two dates as text, which works because they are written year first. The
  // same day in both is allowed and gives a report of one day, since reportBody moves the end to
  // the next midnight.
  return (
    <Card
      title={t(isEarnings ? "earningsTitle" : "purchasesTitle")}
      subtitle={t(isEarnings ? "earningsDescription" : "purchasesDescription")}
      data-walkthrough={travelEarningsWalkthrough.anchors.panel}
    >
      {taskId ? (
        <ReportState path={path} taskId={taskId} startedAt={startedAt} onForget={() => remember(null)} />
      ) : (
        <Form
          draftName={false}
          initialValues={CHOICES}
          validate={({ from, until, scope, brandId, eventId: event }) => ({
            until: !!from && !!until && until < from && t("dateOrder"),
            brandId: scope === "brand" && !brandId && t("brandRequired"),
            eventId: scope === "event" && !event && t("eventRequired"),
          })}
          onSubmit={async (choices) => void (await start(choices))}
        >
          {({ values, isSubmitting }) => (
            <>
              <CheckboxGroupField
                isInline
                name="bookingTypes"
                label={t("bookingTypes")}
                required={t("bookingTypeRequired")}
                options={(["hotel", "flight"] as const).map((value) => ({ value, label: t(value) }))}
              />
              <FieldRow>
                <DateField name="from" label={t("dateFrom")} hint={t("datesHint")} />
                <DateField name="until" label={t("dateTo")} />
              </FieldRow>
              {isEarnings && (
                <RadioField
                  name="scope"
                  label={t("scope")}
                  options={[
                    { value: "all", label: t("scopeAll") },
                    { value: "brand", label: t("scopeBrand") },
                    { value: "event", label: t("scopeEvent") },
                  ]}
                />
              )}
              {values.scope === "brand" && (
                <Field<string> name="brandId" label={t("brand")}>
                  {({ id, value, set }) => <BrandPicker id={id} value={value ?? ""} onChange={set} />}
                </Field>
              )}
              {values.scope === "event" && (
                <Field<string> name="eventId" label={t("event")}>
                  {({ id, value, set }) => <EventPicker id={id} value={value ?? ""} onChange={set} />}
                </Field>
              )}
              <Button type="submit" variant={isEarnings ? "primary" : "tertiary"} fitContent isLoading={isSubmitting}>
                {t("start")}
              </Button>
            </>
          )}
        </Form>
      )}
    </Card>
  );
}

/**
 * The path must be the one the report was started with, because status and cancel addresses are
 * built from it and the task id.
 */
interface ReportStateProps {
  path: string;
  taskId: string;
  startedAt: number | null;
  onForget: () => void;
}

/**
 * The order of the checks matters: error, still being made, cancelled, no file, ready. Each one
 * relies on those before it having been ruled out.
 */
function ReportState({ path, taskId, startedAt, onForget }: ReportStateProps) {
  const { t } = useTranslation("travelReports");
  const query = reportQuery(path, taskId);
  const report = useQuery({
    ...query,
    // The parameter is the live query, not the options of the same name above. looksAgainAfter has
    // the first say; if it gives nothing, the status is asked for every 5000 ms while the last
    // answer is without error and still being made. Otherwise the result is false, which stops the
    // polling.
    refetchInterval: (query) =>
      looksAgainAfter(query) || (!!query.state.data && !query.state.error && isBeingMade(query.state.data) && 5000),
  });
  const download = useExportTaskDownload();
  // The answer to a cancel is itself a report, so it is kept under the key that useQuery watches,
  // and the view changes without waiting for the next poll.
  const cancel = useWrite({
    write: (_: void, attempt) => cancelReport(path, taskId, attempt),
    onSuccess: async (answer) => {
      await keepAnswer(query.queryKey, answer);
      notifySuccess(t("cancelled"));
    },
    // After a failed cancel the shown status may be out of date, for instance if the report was
    // finished meanwhile, so it is fetched again.
    failure: () => {
      void refresh({ queryKey: query.queryKey });
      return t("cancelFailed");
    },
  });
  // Only forgets the task id here; nothing is sent to the server until the form is submitted
  // again.
  const again = (
    <Button size="sm" variant="tertiary" onClick={onForget}>
      {t("startAgain")}
    </Button>
  );

  // Tested before the data, because a query keeps its last data when a later fetch fails.
  if (report.isError) {
    // A failure with a status that isn't a passing one won't be mended by asking again, so only a
    // new start is offered. In the other cases the task id is kept and the same report can be
    // checked again.
    const isGone = !isPassingFailure(report.error) && !!failureStatus(report.error);
    return (
      <Callout iconName="warning" role="alert">
        <p>{t(isGone ? "failed" : "statusFailed")}</p>
        {isGone ? (
          again
        ) : (
          <Button size="sm" variant="tertiary" isLoading={report.isFetching} onClick={() => void report.refetch()}>
            {t("checkAgain")}
          </Button>
        )}
      </Callout>
    );
  }
  // No data yet counts as being made, so the cancel button is there during the first fetch too.
  if (!report.data || isBeingMade(report.data))
    return (
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-3">
        <LoadingBar title={t("preparing")} />
        <p className="tw:text-ink-soft">{t("keepGoing")}</p>
        <Button size="sm" variant="tertiary" data-confirms isLoading={cancel.isPending} onClick={() => cancel.start()}>
          {t("cancel")}
        </Button>
      </div>
    );

  // Whether there is something to download is read from the actions, not from the status.
  const file = report.data.actions.find(({ type }) => type === "download");
  // Has to precede the test for a file, or a cancelled report without one would be shown as
  // failed.
  if (report.data.status === "cancelled")
    return (
      <Callout>
        <p>{t("cancelled")}</p>
        {again}
      </Callout>
    );
  // Any other finished status without a download action counts as failed, whatever the status
  // says.
  if (!file)
    return (
      <Callout iconName="warning" role="alert">
        <p>{t("failed")}</p>
        {again}
      </Callout>
    );
  // The download takes two steps: the mutation asks for an address with the task and action ids,
  // and the browser is sent there once it arrives.
  return (
    <Callout iconName="tick-circle">
      <p>{t("ready")}</p>
      <ExportDate startedAt={startedAt} />
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button
          size="sm"
          isLoading={download.isPending}
          onClick={() =>
            download.mutate({ taskId, actionId: file.id }, { onSuccess: (address) => location.assign(address) })
          }
        >
          {t("download")}
        </Button>
        {again}
      </div>
      {download.isError && <p>{t("downloadFailed")}</p>}
    </Callout>
  );
}
