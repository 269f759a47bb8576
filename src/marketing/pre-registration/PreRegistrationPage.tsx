/*
 * Edits an event's pre-registration settings: the dates of both phases, the actions that earn
 * points, and the prizes. The saved record is turned into form values, checked for the order of
 * its dates on submit, and written back whole. The prizes are shown within the form but save
 * themselves; their number still matters here, since it helps decide whether pre-registration may
 * be switched off. The cards read and write the surrounding form's values by field name, so they
 * work only inside it.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useSalesStart } from "@/events/useSalesStart";
import { apiClient } from "@/kernel/api/api-client";
import { parse } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { validators } from "@/kit/form/validators";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { toFieldClock } from "../promotions/wall-clock";
import { PreRegistration, preRegistrationPath, preRegistrationQuery, prizesQuery } from "./pre-registration";
import { renderInitialValues, SOCIAL_ACTIONS, toPreRegistrationBody, validateDates } from "./pre-registration";
import type { PreRegistrationValues } from "./pre-registration";
import { PreRegPrizes } from "./PreRegPrizes";

const STACK = "tw:flex tw:flex-col tw:gap-4";

export function PreRegistrationPage() {
  const { t } = useTranslation("events", { keyPrefix: "preRegistration" });
  const event = useOpenEvent();
  // Serves as the address of the write, the key of what is refreshed after it, and the place under
  // which the form's draft is kept.
  const path = preRegistrationPath(event.id);
  const settings = useQuery(preRegistrationQuery(event.id));
  // The same query as in the prizes card, so both share one cache entry, and adding the first
  // prize or deleting the last one also updates the lock below.
  const prizes = useQuery(prizesQuery(event.id));
  // False until the prizes have loaded, as their data is undefined till then.
  const areRewardsActive = !!event.hasSales && !!prizes.data?.length;
  const save = useWrite({
    // Sends the complete settings, not just the changes, so the values must hold all that is to be
    // kept.
    write: (values: PreRegistrationValues, attempt) => apiClient.put(path, toPreRegistrationBody(values), attempt),
    refreshes: { path },
    success: t("saved"),
  });

  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")} width="focused">
      <LoadState of={settings}>
        {(saved) => (
          <Form
            initialValues={renderInitialValues(saved)}
            draftPlace={path}
            valuesOf={(copy) => renderInitialValues(parse(PreRegistration, copy))}
            validate={(values) => validateDates(values, t)}
            onSubmit={save}
          >
            <DatesCard isLocked={saved.flagPreRegEnabled && areRewardsActive} />
            <ActionsCard />
            <PreRegPrizes eventId={event.id} />
            <SaveBar />
          </Form>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

/**
 * The lock comes from the saved flag, not from the switch as it stands in the form. Whoever has
 * just switched pre-registration on can therefore switch it off again before saving, even when
 * there are prizes.
 */
function DatesCard({ isLocked }: { isLocked: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "preRegistration" });
  const event = useOpenEvent();
  // The value being edited, so the hint about sales appears or goes as the end date changes,
  // before any save.
  const { preRegEndDate } = useForm<PreRegistrationValues>().values;
  // Both sides are date strings on the field's clock, which sort in order of time: a start of
  // sales at 2027-01-05T12:00:00 comes before an end at 2027-01-10T12:00:00 and brings up the
  // hint. An empty end date gives false, as no string sorts before an empty one. It is only a hint
  // and doesn't stop the save.
  const isOnSaleBefore = toFieldClock(useSalesStart(event)) < preRegEndDate;
  // The name is at once the form field and the key of its label, so a new date needs a text of the
  // same name. Names that end in "EndDate" are marked as the end of a period.
  const date = (name: string, hint?: string) => (
    <DateField
      name={name}
      label={t(name)}
      placeholder={t("dateTimePlaceholder")}
      hint={hint}
      withTime
      isEnd={name.endsWith("EndDate")}
      required
    />
  );
  return (
    <Card
      title={t("datesTitle")}
      subtitle={event.timezone && t("datesHint", { zone: event.timezone })}
      contentClassName={STACK}
    >
      <ToggleField
        name="flagPreRegEnabled"
        label={t("enablePreRegistration")}
        hint={isLocked && t("rewardsCannotDisableTooltip")}
        disabled={isLocked}
      >
        <FieldRow>
          {date("preRegStartDate")}
          {date("preRegEndDate", isOnSaleBefore ? t("salesStartBeforeEnd") : undefined)}
        </FieldRow>
      </ToggleField>
      <ToggleField name="flagPreSaleEnabled" label={t("enablePreSale")}>
        <FieldRow>
          {date("preSalesStartDate")}
          {date("preSalesEndDate")}
        </FieldRow>
      </ToggleField>
    </Card>
  );
}

/**
 * Each action has up to three fields whose names are built from its key, such as
 * actions.tiktok_follow, actions.tiktok_follow_active and actions.tiktok_follow_url. They must
 * match the keys that renderInitialValues writes and toPreRegistrationBody reads.
 */
function ActionsCard() {
  const { t } = useTranslation("events", { keyPrefix: "preRegistration" });
  // An address without a scheme, such as pictures.example/hall, is accepted and saved as typed.
  const checkUrl = validators.webAddress({ isSchemeOptional: true });
  return (
    <Card title={t("actionsTitle")} subtitle={t("actionsHint")} contentClassName={STACK}>
      {SOCIAL_ACTIONS.map(({ action, label, hasUrl }) => (
        <ToggleField key={action} name={`actions.${action}_active`} label={t(label)}>
          <FieldRow>
            <NumberField
              name={`actions.${action}`}
              label={t("points")}
              placeholder={t("pointsForAction")}
              min={1}
              required
            />
            {hasUrl && (
              <TextField name={`actions.${action}_url`} label={t("url")} inputMode="url" check={checkUrl} required />
            )}
          </FieldRow>
        </ToggleField>
      ))}
    </Card>
  );
}
