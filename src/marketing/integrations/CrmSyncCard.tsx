/*
 * Shows one CRM connection: how its last sync went, which kinds of data are sent, and which CRM
 * field receives each contact field. A single polled status query feeds the card, and the mapping
 * grid adds a second query for the CRM's own field list. Nothing is gathered into a form: each
 * switch or select writes its one change at once. Starting a sync refreshes that same status
 * query, and while the last run is running the switches and selects are locked.
 */
import { useQuery } from "@tanstack/react-query";
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { statusColors, StatusDot } from "@/kit/badges/StatusDot";
import { FormControl } from "@/kit/form/FormControl";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import {
  crmFieldsQuery,
  crmSyncQuery,
  MarketingConnectionsApi,
  useUpdateCrmSettings,
  type ConnectionRef,
  type CrmSyncStatus,
} from "./marketing-connections";

/**
 * Each name serves three times: as a key in the saved fieldMapping, as the end of a crm.fields
 * text key, and as part of the select's element id. A new entry therefore needs its own text. The
 * order here is the order on screen.
 */
const CONTACT_FIELDS = ["first_name", "last_name", "phone", "city", "postcode", "country", "email_opt_out"];
/**
 * These are keys of settings.choices and also of the crm.choices texts. The opt-out warning reads
 * send_contacts by name, so renaming it here alone would break that check.
 */
const CHOICES = ["send_contacts", "send_activities"];
/**
 * Stands for "no CRM field". An unmapped contact field shows this option, and picking it sends
 * this value as the mapping instead of removing the key.
 */
const NOT_SENT = "";
/**
 * 60 × 60 × 1000 ms is one hour, handed to the polled query as its limit.
 */
const LONGEST_SYNC_MS = 3_600_000;

/**
 * A connection that has never synced has no lastRun and so counts as not running. Polling and the
 * locking of the controls share this test, which keeps them in step.
 */
const isRunning = ({ lastRun }: CrmSyncStatus) => lastRun?.status === "running";

/**
 * After providerName is taken out, ref holds the ids of the connection, and every query and write
 * below is bound to it.
 */
export function CrmSyncCard({ providerName, ...ref }: ConnectionRef & { providerName: string }) {
  const { t } = useTranslation("marketingPlatform");
  const query = crmSyncQuery(ref);
  const sync = usePolledQuery(query, { isBusy: isRunning, limit: LONGEST_SYNC_MS });
  // Shared by the switches and the mapping. The payload carries only what changed, for example {
  // choices: { send_activities: true } }, so other settings on screen aren't sent back.
  const update = useUpdateCrmSettings(ref, t("manage.saveFailed"));
  // The refresh uses the key of the polled query, so a new run reaches the status line and,
  // through isRunning, the locked controls. A sync that was already under way isn't an error: it
  // gets its own success text.
  const start = useWrite({
    write: (_: void, attempt) => MarketingConnectionsApi.startCrmSync(ref, attempt),
    refreshes: { queryKey: query.queryKey },
    success: ({ alreadyRunning }) => t(alreadyRunning ? "crm.alreadyRunning" : "crm.started"),
    failure: t("crm.startFailed"),
  });
  // A choice missing from the settings shows as switched off. The warning needs both conditions:
  // contacts are being sent, and email_opt_out has no CRM field.
  return (
    <Card
      title={t("crm.title", { provider: providerName })}
      data-walkthrough="marketing-platform-crm"
      rightAction={
        <Button variant="tertiary" fitContent data-confirms isLoading={start.isPending} onClick={() => start.start()}>
          {t("crm.syncNow")}
        </Button>
      }
    >
      <LoadState of={sync}>
        {(status) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            <CrmSyncStatusLine status={status} providerName={providerName} />
            {CHOICES.map((name) => (
              <SwitchField
                key={name}
                data-confirms
                label={t(`crm.choices.${name}`)}
                checked={!!status.settings.choices[name]}
                disabled={isRunning(status)}
                onChange={(_, isOn) => update.start({ choices: { [name]: isOn } })}
              />
            ))}
            <SectionHeader
              level={3}
              title={t("crm.mapping.title")}
              subtitle={t("crm.mapping.hint", { provider: providerName })}
            />
            {status.settings.choices.send_contacts && !status.settings.fieldMapping.email_opt_out && (
              <Callout iconName="warning">
                {t("crm.mapping.optOutNotSent", { provider: providerName, field: t("crm.fields.email_opt_out") })}
              </Callout>
            )}
            <CrmFieldMapping
              {...ref}
              {...{ status, providerName }}
              disabled={isRunning(status)}
              onChange={(name, crmField) => update.start({ fieldMapping: { [name]: crmField } })}
            />
          </div>
        )}
      </LoadState>
    </Card>
  );
}

interface StatusProps {
  status: CrmSyncStatus;
  providerName: string;
}

function CrmSyncStatusLine({ status: { lastRun: run }, providerName: provider }: StatusProps) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "crm" });
  const format = useFormat();
  // Without a run there are no counts or times to format, so the code below can rely on run being
  // set.
  if (!run) return <output>{t("status.never", { provider })}</output>;

  // Only "running" and "finished" keep their own name. Whatever else arrives is shown as failed,
  // so a further status would need its own case here, a colour and texts.
  const state = run.status === "running" || run.status === "finished" ? run.status : "failed";
  const colors = { running: statusColors.waiting, finished: statusColors.healthy, failed: statusColors.attention };
  const sent = { contacts: format.number(run.contactsSent), activities: format.number(run.activitiesSent) };
  // A failed run is explained by its error code. A missing code, or one that has no text, ends at
  // the provider_unavailable message. The two count lines are independent: 0 skipped and 3 failed
  // gives just the refused line.
  return (
    <output>
      <span className="tw:flex tw:items-baseline tw:gap-2">
        <StatusDot color={colors[state]} ariaLabel={t(`runStatus.${state}`)} />
        {state === "failed"
          ? t(`error.${run.errorCode || "provider_unavailable"}`, {
              provider,
              field: run.errorDetail,
              defaultValue: t("error.provider_unavailable", { provider }),
            })
          : t(`status.${state}`, { ...sent, time: format.moment(run.finishedAt) })}
      </span>
      <span className="tw:flex tw:flex-col tw:text-sm tw:text-ink-soft">
        {run.skippedCount > 0 && <span>{t("status.skipped", { number: format.number(run.skippedCount) })}</span>}
        {run.failedCount > 0 && (
          <span>{t("status.someRefused", { number: format.number(run.failedCount), provider })}</span>
        )}
      </span>
    </output>
  );
}

type MappingProps = ConnectionRef &
  StatusProps & { disabled: boolean; onChange: (name: string, crmField: string) => void };

/**
 * The field list comes from its own query, so a failure to load it replaces the grid alone and
 * leaves the status line and switches in place.
 */
function CrmFieldMapping({ status, providerName, disabled, onChange, ...ref }: MappingProps) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "crm" });
  // Prefixes the element ids, since several CRM cards can be on the page with the same field
  // names.
  const id = useId();
  const fields = useQuery(crmFieldsQuery(ref));
  // The "not sent" option comes first, then the CRM's fields. A field without a label is listed by
  // its name.
  const options = [
    { value: NOT_SENT, label: t("mapping.notSent") },
    ...(fields.data ?? []).map(({ name, label }) => ({ value: name, label: label || name })),
  ];
  return (
    <LoadState of={fields} failedTitle={t("mapping.loadFailed", { provider: providerName })}>
      {() => (
        <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:sm:grid-cols-2 tw:xl:grid-cols-4">
          {CONTACT_FIELDS.map((name) => {
            const mapped = status.settings.fieldMapping[name] ?? NOT_SENT;
            // A saved field that is absent from the CRM's list still shows, under its raw name:
            // with "mobile" saved and not offered, the select reads "mobile" and not blank.
            // Clearing the select or picking the current value writes nothing.
            return (
              <FormControl key={name} label={t(`fields.${name}`)} htmlFor={id + name}>
                <Select
                  id={id + name}
                  isSearchable
                  disabled={disabled}
                  options={options}
                  value={options.find(({ value }) => value === mapped) ?? { value: mapped, label: mapped }}
                  onChange={(option) => option && option.value !== mapped && onChange(name, option.value)}
                />
              </FormControl>
            );
          })}
        </div>
      )}
    </LoadState>
  );
}
