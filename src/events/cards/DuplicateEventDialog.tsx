import { useMutation } from "@tanstack/react-query";
import { useId, useState, type SubmitEvent } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { displayNameLength, type Event } from "@/kernel/events/event";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { getSafeServerMessage } from "@/kernel/api/http-errors";
import { DUPLICATE_EVENT } from "@/kernel/events/event-actions";
import { trackPixelEvent } from "@/kernel/pixel";
import { useAppDispatch } from "@/kernel/store/store";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { form_helper_reset } from "@/kit/form/edited-fields";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { Toggle } from "@/kit/inputs/Toggle";
import { COPY_OPTIONS, duplicateProblems, proposedCopy, withStart, type DuplicateValues } from "./duplicate";

const ALWAYS_COPIED = [
  "detailVenueDetails",
  "detailDescriptionMedia",
  "detailEventSettings",
  "detailTicketSettings",
  "detailTicketTypes",
  "detailExternalTracking",
  "detailAdvancedOptions",
];

const everything = Object.fromEntries(Object.keys(COPY_OPTIONS).map((option) => [option, true]));
const asSent = (moment: string) => moment.replace("T", " ");

export function DuplicateEventDialog({ event, onClose }: { event: Event; onClose: () => void }) {
  const { t } = useTranslation("events");
  const dispatch = useAppDispatch();
  const navigate = useNavigate();
  const id = useId();
  const [values, setValues] = useState(() => proposedCopy(event));
  const [options, setOptions] = useState(everything);
  const [wasTried, setWasTried] = useState(false);

  const duplication = useMutation({
    mutationFn: ({ displayName, startDate, endDate }: DuplicateValues) => {
      const dates = { startDate: asSent(startDate), endDate: asSent(endDate) };
      return dispatch(DUPLICATE_EVENT({ id: event.id, displayName: displayName.trim(), ...dates }, options));
    },
    onSuccess: async (copy) => {
      trackPixelEvent("CreateEventSuccessful", { eventId: copy.id });
      form_helper_reset();
      await navigate(copy.id ? `/event/${copy.id}/details` : "/events");
      onClose();
    },
  });
  const { isPending, error } = duplication;
  const refused = fieldErrorsOf(error);
  const problems = duplicateProblems(values);

  const field = (name: keyof DuplicateValues) => ({
    required: true,
    htmlFor: `${id}-${name}`,
    label: t(`duplicateEvent.${name}`),
    error: wasTried && problems[name] ? t(problems[name]) : refused?.[name],
  });
  function change(next: DuplicateValues) {
    setValues(next);
    if (error) duplication.reset();
  }
  function handleDuplicateSubmit(submit: SubmitEvent) {
    submit.preventDefault();
    setWasTried(true);
    if (!isPending && !Object.keys(problems).length) duplication.mutate(values);
  }

  return (
    <BaseModal
      isOpen
      title={t("duplicateEvent.modalTitle")}
      onClose={() => !isPending && onClose()}
      actions={
        <>
          <output className="tw:mr-auto tw:text-sm tw:text-ink-soft">{isPending && t("duplicateEvent.loading")}</output>
          <Button variant="tertiary" disabled={isPending} onClick={onClose}>
            {t("duplicateEvent.cancelButton")}
          </Button>
          <Button type="submit" form={id} isLoading={isPending}>
            {t("duplicateEvent.duplicateButton")}
          </Button>
        </>
      }
    >
      <form id={id} noValidate onSubmit={handleDuplicateSubmit} className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-ink-soft">{t("duplicateEvent.description")}</p>
        {error && !Object.keys(values).some((name) => refused?.[name]) && (
          <Callout role="alert" iconName="error-circle">
            {Object.values(refused ?? {})[0] ?? getSafeServerMessage(error, t("common:tryAgain"))}
          </Callout>
        )}
        <FormControl {...field("displayName")}>
          <Input
            id={`${id}-displayName`}
            data-autofocus
            maxLength={displayNameLength(event)}
            value={values.displayName}
            onChange={({ target }) => change({ ...values, displayName: target.value })}
          />
        </FormControl>
        <div className="tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2">
          <FormControl {...field("startDate")}>
            <DatePicker
              id={`${id}-startDate`}
              value={values.startDate}
              onChange={(startDate) => change(withStart(values, startDate))}
            />
          </FormControl>
          <FormControl {...field("endDate")}>
            <DatePicker
              id={`${id}-endDate`}
              value={values.endDate}
              onChange={(endDate) => change({ ...values, endDate })}
            />
          </FormControl>
        </div>
        <div className="tw:flex tw:flex-wrap tw:gap-1.5">
          <h3 className="tw:w-full tw:text-sm tw:font-medium">{t("duplicateEvent.eventDetailsTitle")}</h3>
          {ALWAYS_COPIED.map((key) => (
            <Badge key={key} iconName="check" text={t(`duplicateEvent.${key}`)} />
          ))}
        </div>
        <div className="tw:grid tw:gap-x-4 tw:gap-y-2.5 tw:border-t tw:border-line tw:pt-4 tw:sm:grid-cols-2">
          {Object.entries(COPY_OPTIONS).map(([option, key]) => (
            <Toggle
              key={option}
              checked={options[option]}
              onText={t(`duplicateEvent.${key}`)}
              offText={t(`duplicateEvent.${key}`)}
              onChange={(_, isOn) => setOptions({ ...options, [option]: isOn })}
            />
          ))}
        </div>
      </form>
    </BaseModal>
  );
}
