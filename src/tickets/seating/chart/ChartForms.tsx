/*
 * Offers two dialogs that give an event a seat chart, one by linking an existing chart and one by
 * creating it. Both ask for the event type through `EventTypeFields`, turn it into the sent `type`
 * and `name` with `linkOf`, post with `postToChart` and refresh `chartPath`. Linking also has its
 * own wording for known failures.
 */
import { useTranslation } from "react-i18next";
import { failureCode, failureMessage, isPassingFailure } from "@/kernel/api/failures";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { chartPath, postToChart } from "./chart-service";

interface ChartFormProps {
  event: Event;
  onClose: () => void;
}

/**
 * Both forms start from these values. For a PLX event they are also what is sent, as its fields
 * aren't shown.
 */
const SINGLE_DAY = { eventType: "event", eventName: "" };

/**
 * " Spring " for a season is sent as "Spring". A name typed before switching back to a single day
 * is dropped and goes out as null.
 */
const linkOf = ({ eventType: type, eventName }: typeof SINGLE_DAY) => ({
  type,
  name: type === "season" ? eventName.trim() : null,
});

/** An event that PLX manages has no seasons. */
function EventTypeFields({ event, hint }: { event: Event; hint: string }) {
  const { t } = useTranslation("events", { keyPrefix: "seatsIo" });
  const { values } = useForm<typeof SINGLE_DAY>();
  // Stands after the hooks, because React needs the same hooks to run on each render.
  if (event.isPlxEvent) return null;
  const options = [
    { value: "event", label: t("eventTypeOptions.singleDay") },
    { value: "season", label: t("eventTypeOptions.multiDay") },
  ];
  return (
    <>
      <SelectField name="eventType" label={t("eventType")} options={options} />
      {values.eventType === "season" && (
        <TextField name="eventName" label={t("mainSeatMapName")} placeholder={t("seasonNamePlaceholder")} hint={hint} />
      )}
    </>
  );
}

/**
 * Leads from a failure's code to a key under `seatsIo.attachErrors`, so a code added here needs
 * its translation there.
 */
const ATTACH_ERRORS: Record<string, string> = {
  CHART_KEY_REQUIRED: "chartKeyRequired",
  CHART_KEY_INVALID: "chartKeyInvalid",
  CHART_KEY_NOT_FOUND: "chartKeyNotFound",
  SEAT_MAP_NOT_YOURS: "seatMapNotYours",
  SEAT_MAP_ATTACH_REJECTED: "attachRejected",
};

/** `chart` is one of the venue's, whose key and name are filled in. */
export function SeatChartEventLinkForm({
  event,
  chart,
  onClose,
}: ChartFormProps & { chart?: { id: string; name: string } }) {
  const { t } = useTranslation("events");
  const initialValues = { chartKey: chart?.id ?? "", chartName: chart?.name ?? "", ...SINGLE_DAY };

  // Goes from the exact to the general. A category conflict shows the failure's own message, a
  // listed code its translation, a passing failure the advice to try again, and the rest the
  // generic error. A failure without a code becomes an empty string, which isn't in the table.
  function wordsFor(failure: unknown): string {
    const code = failureCode(failure) ?? "";
    if (code === "SEAT_MAP_CATEGORY_CONFLICT") return failureMessage(failure);
    const key = ATTACH_ERRORS[code] ?? (isPassingFailure(failure) && "tryAgain");
    return key ? t(`seatsIo.attachErrors.${key}`) : t("common:genericError");
  }

  const link = useWrite({
    // `kind` collects the remaining `eventType` and `eventName`, which are sent as `type` and
    // `name`. Key and name are trimmed, so spaces copied along with them don't count.
    write({ chartKey, chartName, ...kind }: typeof initialValues, attempt) {
      const sent = { eventId: event.id, chartKey: chartKey.trim(), chartName: chartName.trim(), ...linkOf(kind) };
      return postToChart(event.id, "/link", sent, attempt);
    },
    refreshes: { path: chartPath(event.id) },
    success: t("seatsIo.eventLinkedSuccess"),
    failure: wordsFor,
  });

  return (
    <FormDialog
      title={t("seatsIo.attachExistingMap")}
      submitLabel={t("seatsIo.setEvent")}
      draftName={false}
      initialValues={initialValues}
      onSubmit={link}
      onClose={onClose}
    >
      <TextField name="chartKey" label={t("seatsIo.chartKey")} required isFirst />
      <TextField name="chartName" label={t("seatsIo.chartName")} required />
      <EventTypeFields event={event} hint={t("seatsIo.seasonSeatMapHint")} />
    </FormDialog>
  );
}

export function SeatChartCreateForm({ event, onCreated, onClose }: ChartFormProps & { onCreated: () => void }) {
  const { t } = useTranslation("events");
  const initialValues = { name: "", venueType: "withoutSections", ...SINGLE_DAY };
  // Posts with an empty suffix where linking uses "/link". Without a `failure` of its own, the
  // wording of errors is left to `useWrite`.
  const create = useWrite({
    write: ({ name, venueType, ...kind }: typeof initialValues, attempt) =>
      postToChart(event.id, "", { chartName: name.trim(), venueType, ...linkOf(kind) }, attempt),
    refreshes: { path: chartPath(event.id) },
    success: t("seatsIo.eventMapCreatedSuccess"),
  });
  // `onCreated` runs once the write has resolved, and a rejected write skips it. The promise is
  // returned, so the dialog can wait for both.
  return (
    <FormDialog
      title={t("seatsIo.createMap")}
      submitLabel={t("common:save")}
      cancelLabel={t("common:close")}
      initialValues={initialValues}
      onSubmit={(values) => create(values).then(onCreated)}
      onClose={onClose}
    >
      <TextField name="name" label={t("seatsIo.chartName")} required isFirst />
      <SelectField
        name="venueType"
        label={t("seatsIo.venueType")}
        options={["withoutSections", "withSections"].map((value) => ({
          value,
          label: t(`seatsIo.venueTypeOptions.${value}`),
        }))}
      />
      <EventTypeFields event={event} hint={t("seatsIo.mainSeatMapNameHint")} />
    </FormDialog>
  );
}
